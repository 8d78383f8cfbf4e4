/** Notes in short, for rows, searches and files. All of it is quick enough for thousands of charts at a time. */
import './brief.css'
import type { ChartRecord } from '../archive/record.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { s2t } from '../i18n/s2t.ts'
import { isShown, type NotePrefs, qwNotePrefs } from './fields.ts'
import { type CaseNotes, qnEmpty, qnNorm } from './record.ts'
import { QN_DEF, QN_EN, QN_STR, qnL, qnWord } from './words.ts'

type Noted = Pick<ChartRecord, 'notes'>

/** The notes of a record, or null when it has none. */
function notesOf({ notes }: Noted): CaseNotes | null {
  const whole = notes ? qnNorm(notes) : null
  return whole && !qnEmpty(whole) ? whole : null
}

/** Whether a record has notes. */
export function qnHasNotes(record: Noted | null | undefined): boolean {
  return !!record?.notes && guard('notes of a record', () => notesOf(record) !== null, false)
}

/** A text on one line, cut to so many characters. */
export function qnClip(text: string | null | undefined, length: number): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trim()
  if (line.length <= length) return line
  const characters = Array.from(line)
  return characters.length > length ? `${characters.slice(0, length).join('')}…` : line
}

const MARRIAGE = QN_DEF.ren.find(({ id }) => id === 'marriage')!.options!

/** What a brief is made of; nothing of a field that is hidden. */
function partsOf({ ren, events, jian }: CaseNotes, prefs: NotePrefs) {
  return {
    job: isShown(prefs, 'ren', 'job') ? qnClip(ren.job, 20) : '',
    marriage: isShown(prefs, 'ren', 'marriage') ? ren.marriage : '',
    events: events.length,
    strength: (isShown(prefs, 'jian', 'strength') && QN_STR[jian.strength - 1]) || '',
  }
}

/** The number of events in words. */
export function eventsText(count: number, english = qnEn()): string {
  return english ? `${count} event${count === 1 ? '' : 's'}` : `大事 ${count} 件`
}

/** The notes of a record in one line of plain text, for a file in Chinese on any page; empty without notes. */
export function qwNoteBrief(record: Noted, chinese = false): string {
  const notes = notesOf(record)
  if (!notes) return ''
  const english = qnEn() && !chinese
  const word = (text: string) => (english && QN_EN.get(text)) || text
  const { job, marriage, events, strength } = partsOf(notes, qwNotePrefs())
  return [job, word(marriage), events > 0 && eventsText(events, english), word(strength)].filter(Boolean).join(' · ')
}

/** The same as markup; empty when all that is noted is hidden or does not belong into a brief. */
export function qnBriefHtml(record: Noted): Markup | '' {
  const notes = notesOf(record)
  if (!notes) return ''
  const { job, marriage, events, strength } = partsOf(notes, qwNotePrefs())
  const parts = [
    job && qnRaw(job),
    marriage && qnWord(marriage, MARRIAGE),
    events > 0 && eventsText(events),
    strength && qnL(strength),
  ].filter(Boolean)
  return parts.length ? html`${parts.map((part, i) => html`${i > 0 && ' · '}${part}`)}` : ''
}

/** The line of a record's notes in a list; empty without notes. */
export function qnRecLine(record: Noted): Markup | '' {
  if (!qnHasNotes(record)) return ''
  const noted = qnT('有笔记', 'Has notes')
  const brief = guard('notes in brief', () => qnBriefHtml(record), '')
  return html`<span class="jl"><i class="noted" title="${noted}">记</i><span>${brief || noted}</span></span>`
}

/** Notes of a record that was read for looking on stay the same object as long as they hold the same. */
const hays = new WeakMap<object, { hay: string; tables: boolean }>()

/**
 * What a search finds a record by: all that was written, also in traditional script as far as its tables are loaded
 * (`loadS2t`), and the English of the built-in words. In lower case; empty without notes.
 */
export function qnNoteHay({ notes }: Noted): string {
  if (typeof notes !== 'object' || notes === null) return ''
  const tables = s2t('记') !== '记'
  const known = hays.get(notes)
  if (known?.tables === tables) return known.hay
  const hay = guard('notes to search', () => hayOf(qnNorm(notes)), '')
  hays.set(notes, { hay, tables })
  return hay
}

function hayOf({ ren, events, jian }: CaseNotes): string {
  const chosen = [ren.edu, ren.marriage, ...ren.traits, ...jian.patterns]
  const written = [
    ren.job,
    ren.edu,
    ren.marriage,
    ren.health,
    ren.family,
    ...ren.traits,
    ...Object.values(ren.x).map(String),
    ...events.map(({ text }) => text),
    ...jian.patterns,
    jian.summary,
  ].join('\n')
  const english = chosen.map(word => QN_EN.get(word)).filter(Boolean)
  return [written, guard('traditional script', () => s2t(written), ''), ...english].join('\n').toLowerCase()
}
