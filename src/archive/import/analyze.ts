/** From a pasted text or a workbook to records with their problems: the whole way of an import before the user agrees. */
import { cut } from '../../base/text.ts'
import { askingColumn, askingLeft, askingUnused, columnLeft } from './asking_left.ts'
import { isBirth } from './birth.ts'
import type { DateHints } from './date_forms.ts'
import { datesIn, orderOf, plainText } from './dates.ts'
import { type Column, FIELDS, type Field } from './fields.ts'
import { lineFields } from './free_line.ts'
import { freeText, type Reading, withTrained } from './free_text.ts'
import {
  byWords,
  columnsOf,
  headerAt,
  isHeaderRow,
  labelKey,
  mapHeaders,
  mapScore,
  ownExport,
  PRESETS,
  withParts,
} from './headers.ts'
import { buildRec, NAME_UNITS, type RowOutcome } from './record.ts'
import { listedApart, onePersonRows } from './row_people.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import { type Progress, straight } from './steps.ts'
import { csvRows, parseKV, sniff, type TextKind, withoutMark } from './text_formats.ts'
import { attempt, chosen, cleanCell, type Fold, foldOf, LUNAR, SOLAR, textOf } from './texts.ts'

export interface ImportWorkbook {
  sheets: readonly { name: string; rows: readonly (readonly string[])[] }[]
}

export interface ImportRow extends RowOutcome {
  /** Its place among the rows, from 1. */
  n: number
  /** Also of a row that gives no record. */
  name: string
}

export interface ImportResult {
  kind: TextKind | 'xlsx'
  /** What parts the cells of a table given as text. */
  sep: string
  /** Empty without a header row. */
  headers: string[]
  /** The fields of the columns as they were recognised, and as they are read. */
  auto: Column[]
  mapping: Column[]
  /** The kind of table that was recognised. */
  preset: string
  sheet: string
  /** Which comes first in dates such as 05/03/1990, where the source settles it. */
  order?: DateHints['order']
  /** Rows of sheets that hold pairs of people; they are not imported. */
  pairs: number
  rows: ImportRow[]
  counts: Record<RowOutcome['lv'], number>
}

/** The user's own choice for each column; what is no field leaves the column as it was recognised. */
export type Override = readonly unknown[]

export function analyze(source: unknown, deps?: ImportDeps, override?: Override): ImportResult {
  return straight(analyzing(source, deps, override))
}

/** The same in steps of one row, for callers that let the page breathe between them. */
export function* analyzing(
  source: unknown,
  deps: ImportDeps = {},
  override: Override = [],
): Generator<Progress, ImportResult> {
  const fold = foldOf(deps)
  const book = isWorkbook(source) ? source : undefined
  const text = book ? '' : untitled(chosen(withoutMark(source)), fold)
  const { kind, sep = '' } = book ? { kind: 'xlsx' as const } : sniff(text, fold)
  const result: ImportResult = {
    ...{ kind, sep, headers: [], auto: [], mapping: [], preset: '', sheet: '', pairs: 0, rows: [] },
    counts: { ok: 0, warn: 0, err: 0, skip: 0 },
  }
  const line = (words: string) => () => lineFields(words, deps, fold)
  const listed = (words: string) => freeText(words, deps, fold)

  // 女，1981年5月25日午时
  const withGender = (fields: FieldSet) => {
    const { gender, date = '' } = fields
    return gender || !/[男女乾坤]/.test(date) ? fields : { ...fields, gender: lineFields(date, deps, fold).gender }
  }

  let own = false
  let order: DateHints['order']
  let people: Reading[] = []
  // a column of births that nobody reads, and its cells
  let unread: { header: string; cells: (string | undefined)[] } | undefined
  if (kind === 'lines') {
    order = orderOf([text])
    people = yield* listed(text)
  } else if (kind === 'kv') {
    // behind a label such as 备注 a date and words may stand, too
    const isPerson = (words: string, within: boolean) => {
      const { name, gender, date, pillars } = lineFields(words, deps, fold)
      if (within || pillars) return !!name && (!within || !!gender) && !!(pillars || date)
      // behind a form there may be somebody else in free words
      const plain = plainText(words, fold)
      return !!(name || gender) && datesIn(plain).dates.some(one => isBirth(one, plain))
    }
    const blocks = parseKV(text, fold, isPerson).map(({ pairs, line: words }) => ({
      words,
      pairs: pairs.map(([key, value]) => ({ key, value, id: labelKey(key, fold) })),
    }))
    const columns = new Map<string, number>()
    for (const { id, key } of blocks.flatMap(({ pairs }) => pairs)) {
      if (!columns.has(id)) columns.set(id, result.headers.push(key) - 1)
    }
    const table = blocks.map(({ pairs }) => {
      const cells: string[] = []
      for (const { id, key, value } of pairs)
        cells[columns.get(id)!] = isUnchosen(fold(key)) ? `${value} ${key}` : value
      return cells
    })
    // 本人生日, 配偶生日
    const [heads = [], ...rows] = onePersonRows([result.headers, ...table], fold)
    if (rows.length > table.length) result.headers = heads
    map(result, columnsOf(result.headers, table, fold), override)
    order = orderOf(blocks.flatMap(({ pairs }) => pairs.map(({ value }) => value)))
    const single = rows.length > table.length ? rows : table.flatMap(row => listedApart(row, result.mapping))
    const isSingle = single.length > table.length
    people = isSingle
      ? single.map(row => () => read(row, result.mapping))
      : blocks.map(({ pairs, words }, i) => () => {
          const inWords = () =>
            lineFields(words ?? pairs.map(({ key, value }) => `${key}：${value}`).join('，'), deps, fold)
          // 公历：1990-5-6 8:30 男 张三
          if (pairs.every(({ id }) => /date$/.test(result.mapping[columns.get(id)!]!))) return inWords()
          const fields = read(table[i]!, result.mapping)
          if (override.length || isWhole(fields)) return fields
          // Client: Sarah, female, 13 May 1965
          const other = inWords()
          // Full name (as in IC): Lim Kok Wai
          if (isDated(fields) && !fields.name) Object.assign(fields, { name: other.name, names: other.names })
          if (!isDated(fields) && other.date && other.name && other.gender) return other
          // 时间：15时36分，性别女
          return other.gender && !fields.gender ? { ...fields, gender: other.gender } : fields
        })
    // a form that is filled in leaves nothing to guess
    const isForm = blocks.every(({ words }) => !words) && table.every(row => isWhole(read(row, result.mapping)))
    if (!override.length && !isForm) people = yield* withTrained(text, people, deps, fold)
  } else if (kind !== 'json' && kind !== 'empty') {
    const { name, rows, pairs } = book ? pickSheet(book, fold) : { name: '', rows: csvRows(text, sep), pairs: 0 }
    Object.assign(result, { sheet: name, pairs })
    const table = tableOf(rows, fold)
    const [top] = table
    if (top && isHeaderRow(top, fold)) {
      const first = withParts(top, table[1], fold) ?? top
      const heads = first === top ? 1 : 2
      const filled = table.slice(heads)
      // sheets with the same headers, such as one for each year, go on with the table
      for (const other of book?.sheets ?? []) {
        const more = other.name === name ? [] : tableOf(other.rows, fold)
        if (more[0]?.join('\t').trim() === top.join('\t').trim()) for (const row of more.slice(heads)) filled.push(row)
      }
      result.headers = first
      own = ownExport(first, fold)
      const sheet = fold(name).trim()
      const preset = PRESETS.find(({ detect }) => attempt(() => detect(first, text, sheet), false))
      result.preset = preset?.id ?? ''
      map(result, preset?.map(first) ?? byWords(first, columnsOf(first, filled, fold), filled, fold), override)
      const below = own ? filled : withoutMidnights(filled, result.mapping)
      const dated = result.mapping.flatMap((field, i) => (/date$/.test(field) ? i : []))
      order = /dd ?[/.-] ?mm/i.test(first.join())
        ? 'day'
        : /mm ?[/.-] ?dd ?[/.-] ?yy/i.test(first.join())
          ? 'month'
          : orderOf(below.flatMap(row => dated.map(i => row[i])))
      const at = own || preset || override.length ? -1 : columnLeft(first, result.mapping, below, fold)
      if (at >= 0) unread = { header: first[at]!, cells: below.map(row => row[at]) }
      people = below.map(row => (row.length < 2 ? line(row.join(' ')) : () => withGender(read(row, result.mapping))))
      // Employees, Sex, Born: whoever reads the words finds the names, too
      if (!book && !override.length && !result.mapping.includes('name'))
        people = yield* withTrained(text, people, deps, fold)
    } else {
      if (!book) result.kind = 'lines'
      // only quoted cells go on over several lines
      people = book || /"[^"\n]*\n/.test(text) ? table.map(row => line(row.join(' '))) : yield* listed(text)
    }
  }

  if (order) result.order = order
  // 农历年, 农历月, 农历日
  const lunar = result.headers.some((header, i) => result.mapping[i] === 'y' && LUNAR.test(fold(header)))
  const isRepublic = /民國|國曆/.test(result.headers.join()) || ALL_OF_REPUBLIC.test(text)
  const republic = isRepublic ? ('all' as const) : undefined
  const traditional = !own && fold(result.headers.join()) !== result.headers.join()
  for (const fieldsOf of people) {
    const fields = fieldsOf()
    if (lunar) fields.cal ??= '农历'
    const options = { now: deps.now ?? 0, own, order, republic, traditional }
    const outcome = buildRec(fields, deps, options)
    const { rec, issues, lv } = unread
      ? askingColumn(outcome, unread.header, unread.cells[result.rows.length])
      : fields.birth
        ? askingUnused(fields, outcome)
        : result.kind === 'lines'
          ? askingLeft(fields, outcome, deps, fold, options)
          : outcome
    const name = cut(cleanCell(fields.name), NAME_UNITS) || (fields.who ?? '')
    if (rec) rec.name ||= fields.who ?? ''
    const row: ImportRow = { n: result.rows.length + 1, name, lv, issues }
    if (rec) row.rec = rec
    result.rows.push(row)
    result.counts[lv]++
    yield { done: result.rows.length, all: people.length }
  }
  return result
}

/** （民國年）, 都是民國, 民國國曆; nobody but those who count so writes 101年. */
const ALL_OF_REPUBLIC =
  /(?:都|均|全|皆|以[上下])[^\n]{0,6}民國|民國(?:紀?年(?![\d一二三四五六七八九十])|[國)）])|(?:^|[^\d])1[01]\d年/

const isDated = (fields: FieldSet) =>
  (['date', 'sdate', 'ldate', 'y', 'time', 'pillars', 'py'] as const).some(field => fields[field])
const isWhole = (fields: FieldSet) => isDated(fields) && !!fields.gender && !!fields.name

/** 生日（阳历/阴历，请圈选）, and nobody has chosen. */
const isUnchosen = (label: string) => LUNAR.test(label) && SOLAR.test(label) && /日|birth/i.test(label)

/** What stands further right is no part of a table of people. */
const MOST_COLUMNS = 256

/** A row that explains the table. Somebody may be called #小明. */
const isRemark = (row: readonly string[]) => row[0]!.startsWith('#') && row.filter(Boolean).length < 2

/** The rows that say something, from the headers on. */
function tableOf(rows: readonly (readonly string[])[], fold: Fold): string[][] {
  const table = rows
    .map(row => Array.from(row.slice(0, MOST_COLUMNS), cell => textOf(cell).trim()))
    .filter(row => row.some(cell => cell && !/^:?-{2,}:?$/.test(cell)) && !isRemark(row))
  return onePersonRows(upright(table, fold), fold)
}

/** The rows from the headers on; a form with its labels in the first column is turned. */
function upright(table: string[][], fold: Fold): string[][] {
  const [labels, top] = [table.map(row => row[0]!), table[0] ?? []]
  const known = (cells: readonly string[]) => mapScore(mapHeaders(cells, fold)).count
  const isForm = table.length > 1 && isHeaderRow(labels, fold) && known(labels) > Math.max(1, known(top))
  if (!isForm || table.some(row => row.length !== top.length)) return table.slice(headerAt(table, fold))
  return top.map((_, i) => table.map(row => row[i]!))
}

/** A table copied as text, from its headers on. */
function untitled(text: string, fold: Fold): string {
  const lines = text.split('\n', 6)
  const at = headerAt(
    lines.map(line => line.split(/[\t,，]/)),
    fold,
  )
  return text.slice(lines.slice(0, at).join('\n').length).trim()
}

const MIDNIGHT = /[\sT]+0?0:00(:00(?:\.0+)?Z?)?$/
const isMidnight = (cell = '') => !cell || MIDNIGHT.test(cell)

/** Programs write a mere date as its midnight: with seconds, or in each row. */
function withoutMidnights(rows: string[][], mapping: readonly Column[]): string[][] {
  const dates = mapping.map((field, i) => (/date$/.test(field) ? i : -1)).filter(i => i >= 0)
  const all = rows.length > 1 && dates.every(i => rows.every(row => isMidnight(row[i])))
  return rows.map(row =>
    row.map((cell, i) => (dates.includes(i) && (all || MIDNIGHT.exec(cell)?.[1]) ? cell.replace(MIDNIGHT, '') : cell)),
  )
}

function isWorkbook(source: unknown): source is ImportWorkbook {
  return typeof source === 'object' && source !== null && 'sheets' in source
}

const CHOICES = new Set<unknown>(FIELDS.map(({ k }) => k))

function map(result: ImportResult, auto: Column[], override: Override): void {
  result.auto = auto
  result.mapping = auto.map((field, i) => (CHOICES.has(override[i]) ? (override[i] as Column) : field))
}

/** The cells of a row by their fields; several columns of one field are joined. */
function read(cells: readonly (string | undefined)[], mapping: readonly Column[]): FieldSet {
  const fields: FieldSet = {}
  mapping.forEach((field, i) => {
    const cell = cells[i]
    if (!field || field === 'skip' || !cell?.trim()) return
    const before = fields[field]
    fields[field] = before ? `${before}${joint(field, before)}${cell}` : cell
  })
  return fields
}

/** Of a Chinese name no part stands apart. */
const joint = (field: Field, before: string) =>
  field === 'rel' ? '、' : field === 'name' && /[\u4e00-\u9fff]$/.test(before) ? '' : ' '

/** The sheet with the people, and how many rows stand on sheets of pairs. */
export function pickSheet(
  { sheets }: ImportWorkbook,
  fold: Fold,
): { name: string; rows: readonly (readonly string[])[]; pairs: number } {
  let best = { name: '', rows: [] as readonly (readonly string[])[], score: Number.NEGATIVE_INFINITY }
  let pairs = 0
  for (const { name, rows } of sheets) {
    const title = fold(textOf(name)).trim()
    const filled = rows.filter(row => row.some(cell => textOf(cell).trim()))
    if (title.includes('合盘')) {
      pairs += Math.max(0, filled.length - 1)
      continue
    }
    const counted = filled.filter(row => !textOf(row[0]).trim().startsWith('#'))
    const header = counted[headerAt(counted, fold)]
    const { count, key } = mapScore(header ? mapHeaders(header, fold) : [])
    const help = /^(?:说明|readme|notes?)$/i.test(title)
    const score = (title === '排盘记录' ? 1000 : 0) + (key ? 100 : 0) + count - (help ? 500 : 0)
    if (score > best.score) best = { name: textOf(name), rows, score }
  }
  return { name: best.name, rows: best.rows, pairs }
}
