/** The sheets of a workbook: which of them holds people, and which are for something else. */
import { headerAt, mapHeaders, mapScore } from './headers.ts'
import type { Cells } from './tables.ts'
import { type Fold, textOf } from './texts.ts'

export interface Sheet {
  name: string
  rows: Cells
}

export interface ImportWorkbook {
  sheets: readonly Sheet[]
  /** Its days count from 1904. */
  from1904?: boolean
}

const titleOf = ({ name }: Sheet, fold: Fold) => fold(textOf(name)).trim()
const isOfPairs = (sheet: Sheet, fold: Fold) => titleOf(sheet, fold).includes('合盘')
const isHelp = (sheet: Sheet, fold: Fold) => /^(?:说明|readme|notes?)$/i.test(titleOf(sheet, fold))
const filledOf = ({ rows }: Sheet) => rows.filter(row => row.some(cell => textOf(cell).trim()))

/** Whether headers name a column of births. */
export const tellsBirths = (headers: readonly unknown[], fold: Fold) =>
  mapHeaders(headers, fold).some(field => /date$|^(?:y|pillars|py)$/.test(field))

/** So many people tell as much as a sheet can say. */
const MANY = 50

/** The sheet with the people, and how many rows stand on sheets of pairs. */
export function pickSheet({ sheets }: ImportWorkbook, fold: Fold): { name: string; rows: Cells; pairs: number } {
  let best = { name: '', rows: [] as Cells, score: Number.NEGATIVE_INFINITY }
  let pairs = 0
  for (const sheet of sheets) {
    const filled = filledOf(sheet)
    if (isOfPairs(sheet, fold)) {
      pairs += Math.max(0, filled.length - 1)
      continue
    }
    const counted = filled.filter(row => !textOf(row[0]).trim().startsWith('#'))
    const at = headerAt(counted, fold)
    const headers = counted[at] ?? []
    const { count, key } = mapScore(mapHeaders(headers, fold))
    const isBorn = tellsBirths(headers, fold)
    const people = isBorn ? Math.min(MANY, counted.length - at - 1) : 0
    const score =
      (titleOf(sheet, fold) === '排盘记录' ? 1000 : 0) +
      (key ? 100 : 0) +
      (isBorn ? 100 : 0) +
      (people + count) -
      (isHelp(sheet, fold) ? 500 : 0)
    if (score > best.score) best = { name: textOf(sheet.name), rows: sheet.rows, score }
  }
  return { name: best.name, rows: best.rows, pairs }
}

/** The other sheets that may hold people. */
export const othersOf = ({ sheets }: ImportWorkbook, name: string, fold: Fold): Sheet[] =>
  sheets.filter(sheet => textOf(sheet.name) !== name && !isOfPairs(sheet, fold) && !isHelp(sheet, fold))
