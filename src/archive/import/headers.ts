/** Which column of a table is what: by its header, or as a known program writes its tables. */
import { type Column, MULTI_FIELDS, OWN_EXPORT_HEADERS, SYN, WENZHEN_HEADERS } from './fields.ts'
import { type Fold, halfWidth, t2s, textOf } from './texts.ts'

/** A longer text is no header; it is not looked through to its end. */
const HEADER_UNITS = 200

/** A header as it is compared: 出生日期（可含时间） gives 出生日期, Birth_Date gives birth date. */
export function normKey(header: unknown, fold: Fold = t2s): string {
  return halfWidth(fold(textOf(header).trim().slice(0, HEADER_UNITS)))
    .toLowerCase()
    .replace(/[([【<《][^)\]】>》]*[)\]】>》]/g, '')
    .replace(/[*:?!"'“”‘’]/g, '')
    .replace(/[_\-\s]+/g, ' ')
    .trim()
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
    .sort(([a], [b]) => b.length - a.length)
    .map(([text, field]): Synonyms['parts'][number] => {
      const word = /^[a-z .]+$/.test(text) && new RegExp(`(^|[^a-z])${text.replace('.', '\\.')}(?![a-z])`)
      return [header => (word ? word.test(header) : header.includes(text)), field]
    })
  known = { exact, parts }
  return known
}

/** The field that a header means; empty for none. */
export function fieldOf(header: unknown, fold?: Fold): Column {
  const key = normKey(header, fold)
  if (!key) return ''
  const { exact, parts } = synonyms()
  return exact.get(key) ?? parts.find(([test]) => test(key))?.[1] ?? ''
}

export function mapHeaders(headers: readonly unknown[], fold?: Fold): Column[] {
  const taken = new Set<Column>()
  return headers.map(header => {
    const field = fieldOf(header, fold)
    if (taken.has(field) && !MULTI_FIELDS.has(field)) return ''
    taken.add(field)
    return field
  })
}

const KEY_FIELDS: ReadonlySet<Column> = new Set<Column>(['name', 'date', 'sdate', 'ldate', 'y', 'pillars', 'py'])

/** How many columns of a row are known by their headers, and whether one of them tells who or when. */
export function mapScore(columns: readonly Column[]): { count: number; key: boolean } {
  return {
    count: columns.filter(field => field && field !== 'skip').length,
    key: columns.some(field => KEY_FIELDS.has(field)),
  }
}

/** Whether a table's first row names its columns. One with a year in it is a person already. */
export function isHeaderRow(row: readonly string[], fold?: Fold): boolean {
  const { count, key } = mapScore(mapHeaders(row, fold))
  return (key || count >= 2) && !row.some(cell => /\d{4}/.test(cell))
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
