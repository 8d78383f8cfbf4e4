/** The orders in which the records screen lists saved charts, and the groups in which it shows them. */
import { type ChartRecord, madeAt } from '../archive/record.ts'
import { qwRelLabel, qwRelList, recRelOrd, recRels } from '../archive/rel_tags.ts'
import { ymd } from '../calendar/date_text.ts'
import { isDate } from '../calendar/dates.ts'
import { solarOf } from '../calendar/lunar.ts'
import { qnT } from '../i18n/lang.ts'
import { pyIni, pyOf } from '../i18n/pinyin.ts'
import type { RecordGroup, Saved, SortOption } from './kind.ts'

const changed = ({ updatedAt }: ChartRecord) => Number(updatedAt) || 0

export const CHART_ORDERS: readonly SortOption<ChartRecord>[] = [
  {
    key: 'recent',
    icon: 'clock',
    label: ['最近编辑', 'Recently edited'],
    short: 'Recent',
    about: ['最近改过的排在前面', 'Last edited first'],
    by: record => -changed(record),
  },
  {
    key: 'created',
    icon: 'created',
    label: ['创建时间', 'Created'],
    short: 'Created',
    about: ['新建的排在前面', 'Newest first'],
    by: record => -(madeAt(record.id) ?? changed(record)),
  },
  {
    key: 'name',
    icon: 'az',
    label: ['姓名 A–Z', 'Name A–Z'],
    short: 'Name A–Z',
    about: ['按拼音首字母 · 带索引条', 'By pinyin, with an index'],
    by: recNameKey,
  },
  {
    key: 'birth',
    icon: 'cal',
    label: ['出生日期', 'Birth date'],
    short: 'Birth',
    about: ['从早到晚', 'Oldest first'],
    by: recBirthKey,
  },
  {
    key: 'rel',
    icon: 'tag',
    label: ['关系分组', 'By relation'],
    short: 'By tag',
    about: ['按标记分组 · 多标记各组都列', 'Grouped by tag'],
    // whole milliseconds: of charts changed together, the main tag decides
    by: record => -changed(record) + recRelOrd(record) / 1000,
  },
]

/** A list in an order. Those with equal keys keep their places. */
export function sortedBy<T>(list: readonly T[], by: SortOption<T>['by']): T[] {
  return list
    .map(one => ({ one, key: by(one) }))
    .sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0))
    .map(({ one }) => one)
}

/** The records in an order, starred ones first unless they are grouped by tags. */
export function recSorted(records: readonly ChartRecord[], { key, by }: SortOption<ChartRecord>): ChartRecord[] {
  const sorted = sortedBy(records, by)
  return key === 'rel' ? sorted : [...sorted.filter(({ fav }) => fav), ...sorted.filter(({ fav }) => !fav)]
}

/** The name in pinyin; names without any come after all others. */
function recNameKey({ name }: ChartRecord): string {
  return pyOf(String(name ?? '')) || `~${name ?? ''}`
}

/** The date of birth; charts without one come last. From the calendar alone: to cast thousands of charts takes too long. */
function recBirthKey({ cal, y, m, d, leap }: ChartRecord): string {
  const [year, month, day] = [Number(y), Number(m), Number(d)]
  const date =
    cal === 'lunar'
      ? solarOf({ year, month, day, leap: !!leap })
      : cal !== 'ganzhi' && isDate(year, month, day) && { y: year, m: month, d: day }
  return date ? ymd(date) : '9999'
}

export const REC_LETTERS: readonly string[] = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

/** The records by the first letter of their names, each group in the order given. */
export function letterGroups(records: readonly ChartRecord[]): RecordGroup<ChartRecord>[] {
  return grouped(records, REC_LETTERS, record => [recInitial(record)]).map(group => ({ ...group, label: group.key }))
}

function recInitial({ name }: ChartRecord): string {
  const first = pyIni(String(name ?? ''))
    .charAt(0)
    .toUpperCase()
  return /[A-Z]/.test(first) ? first : '#'
}

/** Records by their tags, each in the group of every tag that it has. */
export function relGroups<T extends Saved>(records: readonly T[]): RecordGroup<T>[] {
  const tags = qwRelList().map(({ v }) => v)
  const ofRecord = (record: T) => {
    const own = recRels(record).filter(tag => tags.includes(tag))
    return own.length ? own : ['']
  }
  return grouped(records, [...tags, ''], ofRecord).map(group => ({
    ...group,
    label: group.key ? qwRelLabel(group.key) : qnT('未标记', 'Untagged'),
    counted: true,
  }))
}

/** Groups in the order of their keys, without empty ones. */
function grouped<T>(
  records: readonly T[],
  keys: readonly string[],
  keysOf: (record: T) => string[],
): { key: string; records: T[] }[] {
  const groups = new Map<string, T[]>(keys.map(key => [key, []]))
  for (const record of records) for (const key of keysOf(record)) groups.get(key)?.push(record)
  return [...groups].map(([key, records]) => ({ key, records })).filter(group => group.records.length)
}
