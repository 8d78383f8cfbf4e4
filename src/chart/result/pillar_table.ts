/**
 * Tables of pillars. Each column is a pillar with what belongs to it; rows are named. The chart's own four columns come
 * from `natalColumns`, others (luck, year, month …) from `pillarColumn`:
 *
 *     html`<div class="leaf">${pillarTableHtml([pillarColumn(…), ...natalColumns(ppData)])}</div>`
 */
import './pillar_table.css'
import { html, type Markup } from '../../base/html.ts'
import { two } from '../../base/text.ts'
import { hm } from '../../calendar/date_text.ts'
import type { DateFace } from '../../calendar/dates.ts'
import { gzPillarCol } from '../../engine/birth_chart.ts'
import { diShi, wxColor } from '../../engine/elements.ts'
import type { ShenShaStar } from '../../engine/stars.ts'
import { timeEn } from '../../i18n/en_dates.ts'
import { EN_MONTHS } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { ppSsCell } from '../stars_card.ts'
import { shortTerm } from './short_names.ts'
import type { ShownChartData } from './shown_data.ts'

/** A column of a table. An empty text shows as "—". */
export interface TableColumn {
  head: string | Markup
  /** The lines of the row of dates and ages. */
  date: readonly string[]
  /** Stem and branch. */
  gz: string
  main: string
  hide: readonly string[]
  /** The ten god of each hidden stem. */
  hideStar: readonly string[]
  xingYun: string
  ziZuo: string
  kong: string
  nayin: string
  stars: readonly ShenShaStar[]
  /** The chart's own pillars; a line parts them from those before them. */
  natal?: 'first' | 'day' | true
}

/** The rows in the order of a whole table. `gz` is stem and branch in one row, for tables without `gan` and `zhi`. */
export type TableRow = 'sy' | 'main' | 'gan' | 'zhi' | 'gz' | 'hide' | 'xy' | 'zz' | 'kong' | 'ny' | 'ss'

const WHOLE: readonly TableRow[] = ['sy', 'main', 'gan', 'zhi', 'hide', 'xy', 'zz', 'kong', 'ny', 'ss']

/** A table of up to seven columns, without a frame. */
export function pillarTableHtml(columns: readonly TableColumn[], rows = WHOLE): Markup {
  return html`<table class="pillars wx${columns.length > 4 && ' six'}" data-walk="1">
<thead><tr><th></th>${columns.map(column => html`<th scope="col" class="${place(column)}">${column.head}</th>`)}</tr></thead>
<tbody>${rows.map(row => rowHtml(row, columns))}</tbody></table>`
}

/** The column of a pillar as the day stem sees it. */
export function pillarColumn(
  dayGan: string,
  gz: string,
  { head, date, stars = [] }: Pick<TableColumn, 'head' | 'date'> & Partial<Pick<TableColumn, 'stars'>>,
): TableColumn {
  const [stem = '', branch = ''] = gz
  return { ...gzPillarCol(dayGan, stem, branch), ziZuo: diShi(stem, branch), head, date, gz, stars }
}

/** The four columns of a chart. The column of an unknown hour has nothing but its head. */
export function natalColumns({ gans, zhis, hu, ex }: ShownChartData): TableColumn[] {
  const dates = ppSyCells(ex.solar, hu)
  return HEADS.map((head, i) => {
    const date = [dates[i]!]
    if (hu && i === 3) return { ...EMPTY, head: html`${head}<small>${qnT('未知', 'unknown')}</small>`, date }
    return {
      head,
      date,
      gz: gans[i]! + zhis[i]!,
      main: ex.mainStar[i]!,
      hide: ex.hide[i]!,
      hideStar: ex.hideStar[i]!,
      xingYun: ex.xingYun[i]!,
      ziZuo: ex.ziZuo[i]!,
      kong: ex.kong[i]!,
      nayin: ex.nayin[i]!,
      stars: ex.ssArr[i]!,
      natal: NATAL[i]!,
    }
  })
}

const HEADS = ['年柱', '月柱', '日柱', '时柱'] as const
const NATAL = ['first', true, 'day', true] as const
const EMPTY = { gz: '', main: '', hide: [], hideStar: [], xingYun: '', ziZuo: '', kong: '', nayin: '', stars: [] }

/** Year, month, day and time for the four pillars; empty texts where there is no date or no hour. */
function ppSyCells(face: Readonly<DateFace> | null, hourUnknown = false): string[] {
  if (!face) return ['', '', '', '']
  const { h, mi } = face
  const [month, time] = qnEn() ? [EN_MONTHS[face.m - 1]!, timeEn({ h, mi })] : [two(face.m), hm(face)]
  return [String(face.y), month, two(face.d), hourUnknown ? '' : time]
}

/** The lines that tell from when on a luck pillar or a year holds. */
export function ppSyAge(age: number, year: string | number): string[] {
  return [qnT(`${age}岁`, `Age ${age}`), String(year)]
}

export const agesNote = () => qnT('岁数是虚岁：出生那年算 1 岁。', 'Ages count the year of birth as 1.')

/** What the row of dates and ages is called. */
function ppSyLab(): string {
  return qnT('岁年', 'Date')
}

function rowHtml(row: TableRow, columns: readonly TableColumn[]): Markup {
  if (row === 'ss') {
    const cells = columns.map(column => ppSsCell(column.stars, `${place(column)}${column.stars.length ? '' : ' none'}`))
    return html`<tr><th scope="row">神煞</th>${cells}</tr>`
  }
  const [label, cell] = ROWS[row]
  const name = columns.length > 4 ? shortTerm : (term: string) => term
  return html`<tr class="${(row === 'gan' || row === 'zhi' || row === 'gz') && 'big'}"><th scope="row">${label()}</th>${columns.map(
    column => {
      const content = cell(column, name)
      return html`<td class="${place(column)}${content === '' && ' none'}">${content || '—'}</td>`
    },
  )}</tr>`
}

const place = ({ natal }: TableColumn) => (typeof natal === 'string' ? natal : '')

type Cell = Markup | string
/** Names a term in a cell. */
type Name = (term: string) => Cell

const ROWS: Readonly<
  Record<Exclude<TableRow, 'ss'>, readonly [label: () => string, cell: (column: TableColumn, name: Name) => Cell]>
> = {
  sy: [
    ppSyLab,
    ({ date }) =>
      date.join('') &&
      html`<span class="year num">${date.map((line, i) => html`${i > 0 && html`<br>`}${line}`)}</span>`,
  ],
  main: [() => '主星', ({ main }, name) => name(main)],
  gan: [() => '天干', ({ gz }) => coloured(gz.charAt(0))],
  zhi: [() => '地支', ({ gz }) => coloured(gz.charAt(1))],
  gz: [() => '干支', ({ gz }) => gz && html`${coloured(gz.charAt(0))}<br>${coloured(gz.charAt(1))}`],
  hide: [() => '藏干', hidden],
  xy: [() => '星运', ({ xingYun }, name) => name(xingYun)],
  zz: [() => '自坐', ({ ziZuo }, name) => name(ziZuo)],
  kong: [() => '空亡', column => column.kong],
  ny: [() => '纳音', ({ nayin }, name) => name(nayin)],
}

function coloured(char: string): Cell {
  return char && html`<span style="color:${wxColor(char)}">${char}</span>`
}

function hidden({ hide, hideStar }: TableColumn, name: Name): Cell {
  if (!hide.length) return ''
  return html`${hide.map(
    (stem, i) =>
      html`<div class="hid"><b style="color:${wxColor(stem)}">${stem}</b><small>${name(hideStar[i]!)}</small></div>`,
  )}`
}
