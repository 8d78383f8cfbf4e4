/** Which column of a table is what: by its header, or as a known program writes its tables. */
import { CHINESE_NAME, hasSurname } from './called.ts'
import { datesIn, plainText } from './dates.ts'
import { type Column, MULTI_FIELDS, OWN_EXPORT_HEADERS, SYN, WENZHEN_HEADERS } from './fields.ts'
import { parsePillars } from './pillars.ts'
import { type Fold, halfWidth, LUNAR, SOLAR, t2s, textOf } from './texts.ts'
import { isPartOfDay } from './time_forms.ts'
import { familyGender } from './who.ts'
import { parseCal } from './words.ts'

/** A longer text is no header; it is not looked through to its end. */
const HEADER_UNITS = 200

/** A header as it is compared: 出生日期（可含时间） gives 出生日期, Birth_Date gives birth date. */
export function normKey(header: unknown, fold: Fold = t2s): string {
  return halfWidth(fold(textOf(header).trim().slice(0, HEADER_UNITS)))
    .toLowerCase()
    .replace(/[([【<《][^)\]】>》]*[)\]】>》]/g, '')
    .replace(/[*:?!"'“”‘’]/g, '')
    .replace(/([\u4e00-\u9fff])\s+(?=[\u4e00-\u9fff])/g, '$1')
    .replace(/[_\-\s]+/g, ' ')
    .trim()
}

/** The same of a label, where 出生时间（公历） and 出生时间（农历） are two. */
export function labelKey(label: string, fold: Fold = t2s): string {
  const [, calendar = ''] = /[(（][^)）]*([农阴旧公阳新])历/.exec(fold(label)) ?? []
  return normKey(label, fold) + calendar
}

interface Synonyms {
  exact: Map<string, Column>
  /** Those that may be part of a header, the longest first, each with the test for it. */
  parts: [test: (header: string) => boolean, field: Column][]
}

let known: Synonyms | undefined

function synonyms(): Synonyms {
  if (known) return known
  const exact = new Map<string, Column>()
  for (const field of Object.keys(SYN) as Column[]) {
    for (const header of SYN[field].map(text => normKey(text))) if (!exact.has(header)) exact.set(header, field)
  }
  const parts = Array.from(exact)
    .filter(([text]) => text.length > 1 && text !== '出生' && !(text.length < 3 && /^[a-z .]+$/.test(text)))
    // City of birth is a city
    .sort(([a], [b]) => (b === 'birth' ? 0 : b.length) - (a === 'birth' ? 0 : a.length))
    .map(([text, field]): Synonyms['parts'][number] => {
      const word = /^[a-z .]+$/.test(text) && new RegExp(`(^|[^a-z])${text.replace('.', '\\.')}(?![a-z])`)
      return [header => (word ? word.test(header) : header.includes(text)), field]
    })
  known = { exact, parts }
  return known
}

const OF_BIRTH = /生|birth|born|dob/
/** Whether a column is said to hold births, of whomever. */
export const isBirthHeader = (header: string, fold?: Fold) => OF_BIRTH.test(normKey(header, fold))
/** What is left of a header that says no more than that it is a date or a time. */
const MERE_MOMENT =
  /日期|时间|时辰|时刻|钟点|几点|年月日|年份?|月份?|[日号时分]|[公农阴阳新旧西国老古夏]历|北京|具体|大概|准确|是否|[\s/、和及或的.]|date|time|hour|minute|day|month|year|solar|lunar|gregorian|calendar|am|pm/g
const MOMENTS: ReadonlySet<Column> = new Set<Column>(['date', 'time', 'y', 'm', 'd', 'h', 'mi'])

/** 会员名, 宝宝名 */
const SOME_NAME = /^(?!.*(?:[地排签别网品]名|曾用名)).{1,6}名$/
const PART_OF_NAME = /^(?:姓氏?|名|(?:first|last|given|family|middle) name|surname)$/

/** The field that a header means; empty for none. */
export function fieldOf(header: unknown, fold: Fold = t2s): Column {
  const key = normKey(header, fold)
  if (!key) return ''
  const { exact, parts } = synonyms()
  const field =
    PART_OF_NAME.test(key) || (SOME_NAME.test(key) && !exact.has(key))
      ? 'name'
      : // 出生时, 出生省
        (exact.get(key) ?? exact.get(key.replace(/^出生/, '')) ?? parts.find(([test]) => test(key))?.[1] ?? '')
  // 结婚日期, 回访时间: a moment is that of the birth only when it is called so, or nothing else
  const isOther = MOMENTS.has(field) && !exact.has(key) && !OF_BIRTH.test(key) && key.replace(MERE_MOMENT, '')
  if (isOther || /^(?:创建|登记|提交)/.test(key)) return 'skip'
  if (/(?:历|日期?|calendar|date|birth|birthday) ?(?:类型?|类别|type)$|历别$/.test(key)) return 'cal'
  return inCalendar(field, key, fold(textOf(header)))
}

/** Whether a word at the beginning of a line is the label of what follows: 姓名 张三. */
export function isLabel(word: string, value = ''): boolean {
  const field = synonyms().exact.get(normKey(word).replace(/^(?:本人|配偶)的?(?=..)/, ''))
  // born at 9:15 pm is a sentence
  if (!field || field === 'skip' || fieldOf(value.split(/\s/, 1)[0]) || /^(?:at|in) /i.test(value)) return false
  return field !== 'name' || (value.length < 20 && !/\d/.test(value))
}

/** The field of a date whose header names a calendar, if only in brackets: 生日（农历）, 公历/农历, 农历年. */
function inCalendar(field: Column, key: string, header: string): Column {
  const [lunar, solar] = [LUNAR.test(header), SOLAR.test(header)]
  if (!['', 'date', 'sdate', 'ldate'].includes(field) || !(lunar || solar)) return field
  if (lunar && solar) return /[生日]|date|birth/.test(key) ? 'date' : 'cal'
  const part = synonyms().exact.get(key.replace(lunar ? LUNAR : SOLAR, '').trim())
  return part && ['y', 'm', 'd'].includes(part) ? part : lunar ? 'ldate' : 'sdate'
}

/** Each field is that of the first column that means it; but one that speaks of the birth comes before 日期 or 地址. */
export function mapHeaders(headers: readonly unknown[], fold?: Fold): Column[] {
  const isDay = headers.some(header => /月份?(?![\u4e00-\u9fff])|(?:^|[^出])生日|出生日期/.test(textOf(header)))
  const columns = headers.map(given => {
    // with neither a month nor a birthday beside it 出生日 is the whole date
    const header = isDay ? given : textOf(given).replace(/出生日(?!期)/, '出生日期')
    const key = normKey(header, fold)
    // 实际生日 beside 身份证生日, 真名 beside 微信昵称
    const truth = /实际|真[实正名]|[本大]名/.test(key)
      ? 1
      : /身份证|证件|户口|[小乳]名|微信|昵称|nick/.test(key)
        ? -1
        : 0
    const weight =
      (OF_BIRTH.test(key) || /姓名|名字|name/.test(key) ? 2 : 0) + (synonyms().exact.has(key) ? 1 : 0) + truth
    return { key, field: fieldOf(header, fold), weight }
  })
  const best = new Map<Column, (typeof columns)[number]>()
  for (const column of columns) {
    if (column.weight > (best.get(column.field)?.weight ?? Number.NEGATIVE_INFINITY)) best.set(column.field, column)
  }
  return columns.map(column => {
    const { key, field, weight } = column
    const first = best.get(field)!
    if (field === 'name' && PART_OF_NAME.test(key) && PART_OF_NAME.test(first.key)) return field
    if (field === 'place') return first.weight > 1 && weight < 2 ? '' : field
    return MULTI_FIELDS.has(field) || column === first ? field : ''
  })
}

/** How many values of a column are looked at to see what it holds. */
const SEEN = 30

/** What the columns of a table are, by their headers and by what stands below them. */
export function columnsOf(
  headers: readonly string[],
  rows: readonly (readonly (string | undefined)[])[],
  fold: Fold,
): Column[] {
  const columns = mapHeaders(headers, fold)
  // sheets put mere times into 1899 or 1900
  const isDated = (cell: string) => datesIn(plainText(cell, fold)).dates.some(({ days }) => days[0]!.y > 1900)
  const holdsDates = (i: number) => {
    const cells = rows.slice(0, SEEN).flatMap(row => row[i]?.trim() || [])
    return cells.length > 0 && cells.every(isDated)
  }
  // 出生时间 with the date, and 时辰 beside it
  const times = headers.flatMap((header, i) => (fieldOf(header, fold) === 'time' ? i : []))
  const isOpen = times.length > 1 && !columns.some(field => /date$|^y$/.test(field))
  const dated = isOpen ? times.filter(holdsDates) : []
  if (dated.length) {
    const time = times.find(i => !dated.includes(i))
    for (const i of times) columns[i] = i === dated[0] ? 'date' : i === time ? 'time' : ''
  }
  return byValues(columns, rows, fold)
}

/** Columns whose values say what their headers do not: all of them calendars, or parts of the day. */
function byValues(
  columns: readonly Column[],
  rows: readonly (readonly (string | undefined)[])[],
  fold: Fold,
): Column[] {
  let isNamed = columns.includes('name')
  return columns.map((field, i) => {
    const values: string[] = []
    for (let n = 0; n < rows.length && n < 500 && values.length < SEEN; n++) {
      const value = rows[n]![i]?.trim()
      if (value) values.push(fold(value))
    }
    if (!values.length || values.some(value => value.length > 12 || /[\d年月]/.test(value))) return field
    if (!columns.includes('cal') && values.every(value => parseCal(value) && !/^[a-z]$/i.test(value))) return 'cal'
    if (!columns.includes('gender') && values.every(value => /^(?:[男女mf]|male|female)$/i.test(value))) return 'gender'
    if (
      !field &&
      !isNamed &&
      values.every(value => CHINESE_NAME.test(value) && (hasSurname(value) || /^[小老阿]/.test(value)))
    ) {
      isNamed = true
      return 'name'
    }
    return values.every(isPartOfDay) ? 'time' : field
  })
}

/** Notes of a practice: 日期 says when somebody came, and the birth stands among the words of another column. */
export function byWords(
  headers: readonly string[],
  columns: readonly Column[],
  rows: readonly (readonly (string | undefined)[])[],
  fold: Fold,
): Column[] {
  const isMere = (i: number) => /^(?:date|time)$/.test(columns[i]!) && !OF_BIRTH.test(normKey(headers[i], fold))
  if (columns.some((field, i) => !isMere(i) && /date$|^(?:y|pillars|py)$/.test(field))) return [...columns]
  const tells = (i: number) => {
    const cells = rows.slice(0, SEEN).flatMap(row => row[i]?.trim() || [])
    const births = cells.filter(
      cell => /[男女乾坤点时:]/.test(fold(cell)) && datesIn(plainText(cell, fold)).dates.length,
    )
    return births.length * 2 > cells.length
  }
  const at = columns.findIndex((field, i) => (!field || field === 'notes') && tells(i))
  return at < 0 ? [...columns] : columns.map((field, i) => (i === at ? 'date' : isMere(i) ? '' : field))
}

const KEY_FIELDS: ReadonlySet<Column> = new Set<Column>(['name', 'date', 'sdate', 'ldate', 'y', 'pillars', 'py'])

/** How many columns of a row are known by their headers, and whether one of them tells who or when. */
export function mapScore(columns: readonly Column[]): { count: number; key: boolean } {
  return {
    count: columns.filter(field => field && field !== 'skip').length,
    key: columns.some(field => KEY_FIELDS.has(field)),
  }
}

/** Whether a table's first row names its columns. One with a date in it is a person already. */
export function isHeaderRow(row: readonly string[], fold?: Fold): boolean {
  const { count, key } = mapScore(mapHeaders(row, fold))
  if (!(key || count >= 2) || row.some(cell => /\d{4}|\d\d年/.test(cell) || parsePillars(cell))) return false
  // 民国二十三年 and 农历十二月初二 are a date together; Amy, year of the dragon, born 5 August is somebody, too
  const { dates, days } = datesIn(plainText(row.join(' '), fold))
  return !dates.length && !days.length
}

/** Rows in which a title may stand above the headers. */
const TITLED = 5

/** Where the headers of a table stand: in its first row, below a title, or below the names of groups: 基本信息, 联系方式. */
export function headerAt(rows: readonly (readonly string[])[], fold?: Fold): number {
  const countOf = (row: readonly string[] = []) => mapScore(mapHeaders(row, fold)).count
  const isTitle = (row: readonly string[]) => row.filter(cell => textOf(cell).trim()).length < 2
  // 男方 and 女方, with 姓名 and the like down the side
  const isOnSide = (below: readonly string[] = []) =>
    synonyms().exact.has(normKey(below[0], fold)) && countOf(below) < 2
  const at = rows
    .slice(0, TITLED)
    .findIndex((row, i) => !isTitle(row) && (isHeaderRow(row, fold) || isOnSide(rows[i + 1])))
  const above = rows.slice(0, Math.max(0, at))
  // a line with a date is a person
  if (above.some(row => datesIn(plainText(row.join(' '), fold)).dates.length)) return 0
  if (above.every(isTitle)) return above.length
  if (countOf(rows[at]) < 3 || /\d/.test(above.join())) return 0
  return isOfPeople(above[at - 1]!, fold) ? at - 1 : at
}

/** 男方, and 女方 beside it. */
const isOfPeople = (row: readonly string[], fold: Fold = t2s) => row.filter(cell => familyGender(fold(cell))).length > 1

/** Headers may stand in two rows, 出生 over 日期 and 时间, or over 年, 月 and 日: they become one. */
export function withGroups(table: string[][], fold: Fold): string[][] {
  const [top = [], below = [], ...rows] = table
  const parts = below.filter(Boolean)
  const isKnown = (cell: string) => fieldOf(cell, fold) !== '' && !/\d/.test(cell)
  // some may be words of the practice's own: 预约
  const others = parts.filter(part => !isKnown(part)).length
  const isGrouped =
    parts.length > 1 &&
    (!others || (others * 2 < parts.length && isHeaderRow(below, fold))) &&
    (isHeaderRow(top, fold) || (isOfPeople(top, fold) && isHeaderRow(below, fold)))
  if (!isGrouped || top.every((cell, i) => cell === below[i])) return table
  let group = ''
  const width = Math.max(top.length, below.length)
  const headers = Array.from({ length: width }, (_, i) => {
    const [above, part] = [top[i] ?? '', below[i] ?? '']
    if (above) group = above
    if (!part || part === above) return above
    // 农历 over 年; 男方 over 姓名
    const [calendar = ''] = LUNAR.exec(fold(group)) ?? []
    const whole = (calendar || group) + part
    return calendar || synonyms().exact.has(normKey(whole, fold)) || familyGender(fold(group)) ? whole : part
  })
  return [headers, ...rows]
}

export function ownExport(headers: readonly unknown[], fold: Fold = t2s): boolean {
  const cells = new Set(headers.map(header => fold(textOf(header)).trim()))
  return OWN_EXPORT_HEADERS.every(header => cells.has(header))
}

export interface Preset {
  id: string
  name: string
  /** Whether a table is of this kind, by its headers and its sheet's name. */
  detect(headers: readonly string[], text: string, sheet: string): boolean
  map(headers: readonly string[]): Column[]
}

const plain = (header: unknown) => t2s(header).trim().replace(/\(/g, '（').replace(/\)/g, '）').replace(/\s+/g, '')

export const PRESETS: readonly Preset[] = [
  {
    id: 'wenzhen',
    name: '问真八字',
    detect(headers, _text, sheet) {
      const cells = new Set(headers.map(plain))
      const all = (...names: string[]) => names.every(name => cells.has(name))
      return (
        (all('公历年', '公历月', '年柱') && (cells.has('记录ID') || sheet === '排盘记录')) ||
        all('record_id', 'birth_year', 'pillar_year')
      )
    },
    map: headers => headers.map(header => WENZHEN_HEADERS.get(plain(header)) ?? ''),
  },
]
