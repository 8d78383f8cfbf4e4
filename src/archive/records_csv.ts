/** Saved charts as a sheet for other programs. The import reads it back. */
import { guard } from '../base/guard.ts'
import { two } from '../base/text.ts'
import { QN_WX, wxOf } from '../engine/elements.ts'
import { views } from './ports.ts'
import { type ChartRecord, madeAt } from './record.ts'
import { recRels } from './rel_tags.ts'
import { ppFmtTime, type RecordSummary, recSummary } from './summary.ts'

/** The columns; their headers are Chinese on every page, so that any import finds them. */
const COLUMNS: readonly [header: string, value: (record: ChartRecord, summary: RecordSummary) => unknown][] = [
  ['姓名', ({ name }) => name],
  ['性别', ({ gender }) => (gender ? '男' : '女')],
  ['关系', record => recRels(record).join('、')],
  ['星标', ({ fav }) => fav && '★'],
  ['历法', ({ cal = 'solar' }) => ({ solar: '公历', lunar: '农历', ganzhi: '干支' })[cal]],
  ['出生日期', ({ cal, y, m, d }) => cal !== 'ganzhi' && `${y}-${two(m)}-${two(d)}`],
  ['出生时间', ({ cal, h, mi, hu }) => cal !== 'ganzhi' && typeof h === 'number' && !hu && `${two(h)}:${two(mi)}`],
  ['闰月', ({ leap }) => leap && '闰'],
  ['出生地', ({ place, dist }) => place && [place, dist].filter(Boolean).map(firstField).join('·')],
  ['夏令时', ({ dst }) => dst && '是'],
  ...['年柱', '月柱', '日柱', '时柱'].map((header, i): (typeof COLUMNS)[number] => [
    header,
    (_, { sz }) => sz.split(' ')[i],
  ]),
  ['日主', (_, { sz }) => dayMaster(sz)],
  ...QN_WX.map((element): (typeof COLUMNS)[number] => [
    element,
    (_, { sz }) => dayMaster(sz) && sz.split('').filter(char => wxOf(char) === element).length,
  ]),
  ['生肖', (_, { sx }) => sx],
  ['创建时间', ({ id }) => madeAt(id) && ppFmtTime(madeAt(id))],
  ['笔记摘要', record => views.qwNoteBrief(record, true).replace(/[\r\n]+/g, ' ')],
  ['时辰未知', ({ hu }) => hu && '是'],
]

/** The byte-order mark tells sheet programs that it is UTF-8. */
export function ppRecordsCsv(records: readonly ChartRecord[]): string {
  const lines = records.map(record => {
    const summary = recSummary(record)
    return COLUMNS.map(([header, value]) => csvCell(guard(`csv ${header}`, () => value(record, summary)))).join(',')
  })
  return `\ufeff${COLUMNS.map(([header]) => header).join(',')}\n${lines.join('\n')}`
}

/** A cell that no program takes for a formula. */
export function csvCell(value: unknown): string {
  const text = value == null || value === false ? '' : String(value)
  return csvQuoted(/^[=+\-@\t\r]/.test(text) ? `'${text}` : text)
}

/** A text in quotes where commas, quotes or line breaks ask for them. */
export function csvQuoted(text: string): string {
  return /[",\n\r]/.test(text) ? `"${text.replace(/"/g, '""')}"` : text
}

const firstField = (token = '') => token.split('|')[0]

/** The day stem with its element, such as 甲木; empty without a chart. */
function dayMaster(pillars: string): string {
  const stem = pillars.split(' ')[2]?.charAt(0) ?? ''
  const element = wxOf(stem)
  return element ? stem + element : ''
}
