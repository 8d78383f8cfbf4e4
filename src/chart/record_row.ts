/** One saved chart as a row, below the form and on the records screen. */
import './record_row.css'
import { ppNoName } from '../archive/names.ts'
import { views } from '../archive/ports.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qwRelLabel, recRels } from '../archive/rel_tags.ts'
import { type RecordSummary, recSummary } from '../archive/summary.ts'
import { actions } from '../base/actions.ts'
import { all } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { lunarEn } from '../i18n/en_dates.ts'
import { EN_XZ, EN_ZOD } from '../i18n/en_names.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { columnsHtml } from './pillar_markup.ts'
import { chartCalls } from './ports.ts'
import { noPlaceMark, recSyncIco, recSyncState, reportsMark } from './record_marks.ts'

/** The row as an item of a list. `current` marks the chart that the form edits. */
export function recRowHtml(record: ChartRecord, current: boolean): Markup {
  const summary = recSummary(record)
  const pillars = summary.sz.split(' ')
  const name = record.name || ppNoName()
  const who = html`<span class="nm${recNmCls(name)}"><b class="qw-raw">${name}</b>${record.fav && recStar()}${sex(record)}${recTags(record)}${reportsMark(record)}${noPlaceMark(record)}</span>`
  const born = html`<span class="note num"><span>${recDateLine(summary)}</span><span>${lunarDate(summary)}${summary.xz && recXz(summary.xz)}${recSyncIco(recSyncState(record))}</span></span>`
  const notes = guard('notes of a row', () => views.qnRecLine(record), '')
  const chart =
    pillars.length === 4
      ? html`<span class="gz wx low">${columnsHtml(pillars, html`<i class="none">—</i>`)}</span>`
      : html`<span class="soft">${summary.sz}</span>`
  return html`<li class="rec-row" data-id="${record.id}"><button class="rec-in" data-tap="openRecent" data-id="${record.id}" aria-haspopup="menu" aria-current="${current && 'true'}"><span class="rec-who">${who}${born}${notes}</span>${chart}</button></li>`
}

/** The class for a long name, which is set smaller. */
function recNmCls(name: string): '' | ' nm-s' | ' nm-xs' {
  let width = 0
  for (const char of name) width += /[\u2E80-\u9FFF\uF900-\uFAFF]/.test(char) ? 1 : 0.55
  return width > 9 ? ' nm-xs' : width > 7 ? ' nm-s' : ''
}

export function recStar(): Markup {
  return html`<span class="fav" role="img" aria-label="${qnT('星标', 'Starred')}">${icon('star')}</span>`
}

export function recTags(record: ChartRecord): Markup[] {
  return recRels(record).map(tag => html`<span class="tag${tag === '本人' && ' self'}">${qwRelLabel(tag)}</span>`)
}

function sex({ gender }: ChartRecord): Markup {
  const [seal, word, title, english] = gender
    ? ['乾', '男', '乾造（男）', 'Male']
    : ['坤', '女', '坤造（女）', 'Female']
  return html`<span class="sex" title="${qnT(title, english)}">${qnEn() ? english.charAt(0) : html`${seal}<small aria-hidden="true">${word}</small>`}</span>`
}

/** The date of birth with its animal, in Chinese with its lunar date, too, such as 1990-05-12 · 马年四月十八. */
export function recDateLine({ date, sx, nl }: RecordSummary): string {
  if (qnEn()) return [date, sx && (EN_ZOD[sx] ?? sx)].filter(Boolean).join(' · ')
  return [date, (sx && `${sx}年`) + (nl?.zh ?? '')].filter(Boolean).join(' · ')
}

/** The lunar date in English, which is long and begins the second line. */
function lunarDate({ nl }: RecordSummary): string {
  return qnEn() && nl ? `lunar ${lunarEn({ month: nl.m, day: nl.d, leap: nl.leap })} · ` : ''
}

/** English short forms of the star signs. */
const EN_XZ3: Readonly<Record<string, string>> = {
  白羊: 'Ari',
  金牛: 'Tau',
  双子: 'Gem',
  巨蟹: 'Can',
  狮子: 'Leo',
  处女: 'Vir',
  天秤: 'Lib',
  天蝎: 'Sco',
  射手: 'Sag',
  摩羯: 'Cap',
  水瓶: 'Aqu',
  双鱼: 'Pis',
}

/** The star sign; a short form explains itself. */
function recXz(sign: string): Markup {
  if (!qnEn()) return html`${sign}座 `
  const english = EN_XZ[sign] ?? sign
  return html`<span title="${english}" aria-label="${english}" role="img">${EN_XZ3[sign] ?? english}</span> `
}

/**
 * Draws a list of rows anew. A focus inside it stays with its chart, and when that is gone with what stands in its
 * place, so that the keyboard goes on where it was.
 */
export function redrawRows(list: HTMLElement, draw: () => void): void {
  const focused = list.contains(document.activeElement) ? document.activeElement : null
  const row = focused?.closest<HTMLElement>('.rec-row')
  const { left = 0, top = 0 } = row?.getBoundingClientRect() ?? {}
  draw()
  if (!row || list.contains(document.activeElement)) return
  const next =
    all('.rec-row', list).find(other => other.dataset.id === row.dataset.id) ??
    document.elementFromPoint(left + 1, top + 1)?.closest('.rec-row')
  focusRow(next)
}

/** Focuses what opens a row: the whole row, or its first button. */
export function focusRow(row: Element | null | undefined): void {
  row?.querySelector<HTMLElement>('button.rec-in, .rec-in button')?.focus({ preventScroll: true })
}

actions('tap', { openRecent: ({ dataset }) => chartCalls.ppLoadRecord(dataset.id ?? '') })
