/** How a notice reads: in the page's language, and without what does not concern this user. The texts come from outside. */
import { html, type Markup } from '../base/html.ts'
import { ymd } from '../calendar/date_text.ts'
import { localDay } from '../calendar/dates.ts'
import { serviceTime } from '../cloud/service_time.ts'
import type { Notice } from '../cloud/wire.ts'
import { EN_MONTHS } from '../i18n/en_names.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'

/** A text in the page's language; simplified Chinese stands in for the others where they are missing. */
export function qwNtcF(notice: Notice, field: 'title' | 'body' | 'linkLabel', lang = APP_LANG): string {
  const own = notice[field] ?? ''
  if (lang === 'en') return notice[`${field}En`] || own
  return lang === 'tw' ? notice[`${field}Tw`] || s2t(own) : own
}

/** Whether a text speaks of the assistant. */
export function qwIsAiText(text: string): boolean {
  return /(^|[^A-Za-z])AI([^A-Za-z]|$)|小助理|小澄|[Aa]ssistant/.test(text)
}

const SOON = /即将推出|即將推出|coming soon/i
const HEADING = /\s*(?:已为你开通：|已為你開通：|Now unlocked:)\s*$/

/** The text, without points about what this user cannot have. `ai`: the assistant is open to everybody. */
export function qwNtcBody(notice: Notice, ai: boolean, lang = APP_LANG): string {
  const body = qwNtcF(notice, 'body', lang)
  if (notice.kind !== 'system' || !body.includes('\n')) return body
  const isPoint = (line: string) => /^\s*[·•]/.test(line)
  const goes = (line: string) => isPoint(line) && ((!ai && qwIsAiText(line)) || SOON.test(line))
  const lines = body.split('\n')
  const kept = lines.filter(line => !goes(line))
  const text = kept.join('\n')
  return kept.length < lines.length && !kept.some(isPoint) ? text.replace(HEADING, '') : text
}

/** On one line, for a list. */
export function qwNtcPlain(text: string): string {
  return text.replace(/\*\*/g, '').replace(/\s+/g, ' ').trim()
}

/** With its bold words; everything else stands as it was written. */
export function qwNtcRich(text: string): Markup {
  const parts = text.split(/\*\*([^*\n]{1,200})\*\*/)
  return html`${parts.map((part, i) => (i % 2 ? html`<b>${part}</b>` : html`${part}`))}`
}

/** The day on which it appeared; the year only when it is another one. */
export function qwNtcDate({ startAt }: Notice, now = new Date(), lang = APP_LANG): string {
  const at = new Date(serviceTime(startAt))
  if (Number.isNaN(at.getTime())) return ''
  const day = localDay(at)
  if (day.y !== now.getFullYear()) return ymd(day)
  return lang === 'en' ? `${EN_MONTHS[day.m - 1]} ${day.d}` : `${day.m} 月 ${day.d} 日`
}
