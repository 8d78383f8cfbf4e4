/** How the preview of an import shows people: who they are, and what is the matter with them. */
import type { ImportRow } from '../../archive/import/analyze.ts'
import type { ImportIssue } from '../../archive/import/issues.ts'
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import { ppNoName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { qwRelLabel, recRels } from '../../archive/rel_tags.ts'
import { html, type Markup } from '../../base/html.ts'
import { oneLine, two } from '../../base/text.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { ppPlaceEn } from '../../i18n/place_names.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { icon } from '../../shell/icons.ts'

type Shown = ImportedRecord | Readonly<ChartRecord>

/** A row of the preview. A backup's charts have no problems to tell. */
export type ShownRow = Pick<ImportRow, 'n' | 'name' | 'lv' | 'issues'> & {
  rec?: Shown
  /** What the user has said to the questions of the row. */
  answers?: ReadonlyMap<string, number>
  /** The user leaves it out. */
  out?: boolean
}

/** Who a row is about, for pages in any language: a line without a name speaks for itself. */
export function nameHtml({ rec, name, issues }: ShownRow): Markup {
  const line = issues.find(({ code }) => code === 'no_date' || code === 'no_year')?.v
  return qnRaw(rec?.name || name || (line && oneLine(line, 40)) || ppNoName())
}

/** A row with its number; a row with a problem has a bar at its edge and says below what it is. */
export function rowHtml(row: ShownRow): Markup {
  const { n, rec, out } = row
  const lv = out ? 'skip' : row.lv === 'warn' && !reasonsOf(row).length ? 'ok' : row.lv
  const why =
    lv !== 'ok' &&
    html`<p class="why">${icon(lv === 'err' ? 'danger' : 'warn')}<span>${out ? qnT('不导入', 'Left out') : whyHtml(row)}</span></p>`
  return html`<div class="came ${lv}"><i class="num">${n}</i><div><b>${nameHtml(row)}</b>${rec && html`<p class="num">${detailsHtml(rec, asksGender(row))}</p>`}${why}</div></div>`
}

/** Nobody is shown as a man before the user has said so. */
const asksGender = ({ issues, answers }: ShownRow) =>
  issues.some(({ code }) => code === 'gender_default') && !answers?.has('gender_default')

function detailsHtml(rec: Shown, noGender: boolean): Markup {
  const place = b21ImpPlace(rec)
  const tags = recRels(rec).map(qwRelLabel).join(qnT('、', ', '))
  return html`${!noGender && `${rec.gender ? qnT('男', 'M') : qnT('女', 'F')} · `}${b21ImpWhen(rec)}${place && html` · ${qnRaw(place)}`}${tags && html` · ${tags}`}`
}

/** By what a person is told from others of that name: the birth as far as it is not in question, and its place. */
export function birthHtml(rec: Shown, asked: { day: boolean; time: boolean }): Markup {
  const when = !asked.day && b21ImpWhen(rec, !asked.time)
  const place = b21ImpPlace(rec)
  return html`${when}${when && place && ' · '}${qnRaw(place)}`
}

/** The date and time of birth with their calendar, or the pillars. */
function b21ImpWhen({ cal, gan = [], zhi = [], y, m, d, h, mi, leap, hu }: Shown, withTime = true): Markup {
  if (cal === 'ganzhi') return html`${qnT('四柱 ', 'Pillars ')}${qnRaw(gan.map((stem, i) => stem + zhi[i]).join(' '))}`
  const calendar = cal === 'lunar' ? qnT('农历 ', 'Lunar ') : qnT('公历 ', 'Solar ')
  return html`${calendar}${y}-${leap && qnT('闰', 'L')}${two(m)}-${two(d)}${withTime && ` ${hu ? qnT('时辰未知', 'hour unknown') : `${two(h)}:${two(mi)}`}`}`
}

/** The birthplace in the page's language; empty without one. */
function b21ImpPlace({ prov = '', place, dist }: Shown): string {
  if (!place) return ''
  const [city = '', district = ''] = [place, dist ?? ''].map(token => token.split('|')[0])
  return qnEn() ? ppPlaceEn(prov, city, district) : [city, district].filter(Boolean).join('·')
}

/** What is still the matter with a row: no answered questions, and of one that cannot be imported only the reasons for that. */
export const reasonsOf = ({ lv, issues, answers }: ShownRow): ImportIssue[] =>
  issues.filter(issue => (lv !== 'err' || issue.lv === 'err') && !answers?.has(issue.code))

export function whyHtml(row: ShownRow): Markup {
  const reasons = reasonsOf(row)
  const between = (before?: ImportIssue) =>
    before && (qnT(before.zh, before.en).endsWith(qnT('？', '?')) ? qnT('', ' ') : qnT('；', '; '))
  return html`${reasons.map((reason, i) => html`${between(reasons[i - 1])}${saidHtml(reason)}`)}`
}

/** An issue in the page's language, with the text in question as it was written. */
export function saidHtml({ zh, en, v }: ImportIssue): Markup {
  const [before = '', after] = qnT(zh, en).split('{v}')
  return html`${before}${after !== undefined && html`${qnRaw(oneLine(v ?? '', 60))}${after}`}`
}
