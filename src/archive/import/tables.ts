/** Tables as they stand in files and texts, from their headers on: titles, forms on their side, headers in two rows. */
import { plainText } from './dates.ts'
import type { Column } from './fields.ts'
import { fieldOf, headerAt, isHeaderRow, mapHeaders, mapScore, ownExport, withGroups } from './headers.ts'
import { onePersonRows } from './row_people.ts'
import { isRemark } from './text_formats.ts'
import { type Fold, LUNAR, SOLAR, textOf } from './texts.ts'
import { familyGender } from './who.ts'
import { serialText } from './xlsx/cells.ts'

export type Cells = readonly (readonly string[])[]

export interface Table {
  /** The rows that say something, from the headers on. */
  rows: string[][]
  /** Everybody's calendar, where a title, a remark or the sheet's name tells it. */
  cal: '农历' | ''
}

/** What stands further right is no part of a table of people. */
const MOST_COLUMNS = 256

/** 客户名单（农历生日）, 以上均为农历; a text that names both calendars leaves it open. */
function calendarSaid(texts: readonly string[], fold: Fold): Table['cal'] {
  const text = texts.map(one => plainText(one, fold)).join('\n')
  return LUNAR.test(text) && !SOLAR.test(text) ? '农历' : ''
}

/** `name` is that of the sheet. */
export function tableOf(cells: Cells, fold: Fold, name = ''): Table {
  const filled = cells
    .map(row => Array.from(row.slice(0, MOST_COLUMNS), cell => textOf(cell).trim()))
    .filter(row => row.some(cell => cell && !/^:?-{2,}:?$/.test(cell)))
  const said = [name]
  const isOwn = filled.slice(0, 3).some(row => ownExport(row, fold))
  const table = filled.filter(row => {
    const isMarked = isRemark(row[0]!)
    const isSaid = (isMarked && row.filter(Boolean).length < 2) || saysCalendar(row, fold)
    if (isSaid) said.push(row.join(' '))
    // somebody whom the app has exported may be called #小明, and # may head the numbers of the rows
    return !isSaid && (!isMarked || isOwn || isHeaderRow(row, fold))
  })
  const at = headerAt(table, fold)
  for (const row of table.slice(0, at)) said.push(row.join(' '))
  const rows = withGroups(upright(table.slice(at), fold), fold)
  return { rows: onePersonRows(rows, fold), cal: calendarSaid(said, fold) }
}

/** 以上均为农历, in a row of its own below the table. */
function saysCalendar(row: readonly string[], fold: Fold): boolean {
  const [text = '', ...more] = row.filter(Boolean)
  return !more.length && !/\d/.test(text) && /[都均全皆]|以[上下]|上述|all/i.test(text) && LUNAR.test(fold(text))
}

/** A form with its labels in the first column is turned; a long list is none. */
function upright(table: string[][], fold: Fold): string[][] {
  if (table.length > MOST_COLUMNS) return table
  const [labels, top] = [table.map(row => row[0]!), table[0] ?? []]
  const known = (cells: readonly string[]) => mapScore(mapHeaders(cells, fold)).count
  const isForm = table.length > 1 && isHeaderRow(labels, fold) && known(labels) > Math.max(1, known(top))
  if (!isForm || table.some(row => row.length > top.length)) return table
  const [heads = [], ...people] = top.map((_, i) => table.map(row => row[i] ?? ''))
  if ((heads[0] && people.length < 2) || fieldOf(heads[0], fold)) return [heads, ...people]
  // 男方, 女方 above their names, or all that they are called
  const isNamed = mapHeaders(heads, fold).includes('name')
  return [
    [...heads.slice(1), isNamed ? '性别' : '姓名'],
    ...people.map(([who = '', ...cells]) => [...cells, isNamed ? familyGender(fold(who)) : who]),
  ]
}

/** A table copied as text, from its headers on, and what stands above them. */
export function untitled(text: string, fold: Fold): { text: string; title: string } {
  const lines = text.split('\n', 6)
  const at = headerAt(
    lines.map(line => line.split(/[\t,，]/)),
    fold,
  )
  const title = lines.slice(0, at).join('\n')
  const below = text.slice(title.length).trimEnd()
  return { text: below.replace(/^\s*\n/, ''), title }
}

const MIDNIGHT = /[\sT]+0?0:00(:00(?:\.0+)?Z?)?$/
const isMidnight = (cell = '') => !cell || MIDNIGHT.test(cell)

/** Programs write a mere date as its midnight: with seconds, or in each row. */
export function withoutMidnights(rows: string[][], mapping: readonly Column[]): string[][] {
  const dates = mapping.map((field, i) => (/date$/.test(field) ? i : -1)).filter(i => i >= 0)
  const all = rows.length > 1 && dates.every(i => rows.every(row => isMidnight(row[i])))
  return rows.map(row =>
    row.map((cell, i) => (dates.includes(i) && (all || MIDNIGHT.exec(cell)?.[1]) ? cell.replace(MIDNIGHT, '') : cell)),
  )
}

/** 27621, 27621.35: days of the years from 1927 to 2063, as sheets count them. */
const SERIAL = /^(?:[1-5]\d{4})(\.\d+)?$/
const PART_OF_DAY = /^0?\.\d+$/

/** Dates and times whose cells have lost their format show the number by which sheets keep them. */
export function withSerials(rows: string[][], mapping: readonly Column[], from1904 = false): string[][] {
  // 0.25 is a quarter past midnight to some, 0.347222 to nobody
  const isPart = (i: number) => mapping[i] === 'time' && rows.some(row => /^0?\.\d{3,}$/.test(row[i] ?? ''))
  const times = mapping.flatMap((_, i) => (isPart(i) ? i : []))
  const read = (cell: string, i: number) => {
    const serial = /date$/.test(mapping[i]!) && SERIAL.exec(cell)
    if (serial) return serialText(cell, serial[1] ? 'dt' : 'd', from1904)
    return times.includes(i) && PART_OF_DAY.test(cell) ? serialText(cell, 't') : cell
  }
  const isHeld = mapping.some((field, i) => /date$/.test(field) && rows.some(row => SERIAL.test(row[i] ?? '')))
  return isHeld || times.length ? rows.map(row => row.map(read)) : rows
}
