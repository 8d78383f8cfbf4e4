/** The orders in which the records screen lists saved charts. */
import type { ChartRecord } from '../archive/record.ts'
import { recSummary } from '../archive/summary.ts'
import { pyIni, pyOf } from '../i18n/pinyin.ts'
import type { IconName } from '../shell/icons.ts'

type Texts = readonly [zh: string, en: string]

export interface SortOption {
  key: string
  icon: IconName
  label: Texts
  about: Texts
  /** What the records are sorted by, from the smallest. */
  by(record: ChartRecord): number | string
}

export const B19_SORT: readonly SortOption[] = [
  {
    key: 'recent',
    icon: 'clock',
    label: ['最近编辑', 'Recently edited'],
    about: ['最近改过的排在前面', 'Last edited first'],
    by: ({ updatedAt }) => -Number(updatedAt) || 0,
  },
  {
    key: 'name',
    icon: 'az',
    label: ['姓名 A–Z', 'Name A–Z'],
    about: ['按拼音首字母 · 带索引条', 'By pinyin, with an index'],
    by: recNameKey,
  },
  {
    key: 'birth',
    icon: 'cal',
    label: ['出生日期', 'Birth date'],
    about: ['从早到晚', 'Oldest first'],
    by: recBirthKey,
  },
]

/** The order of this key; the first one for a key that is none. */
export function sortOption(key: string): SortOption {
  return B19_SORT.find(option => option.key === key) ?? B19_SORT[0]!
}

/** The records in an order, starred ones first. Those with equal keys keep their places. */
export function recSorted(records: readonly ChartRecord[], { by }: SortOption): ChartRecord[] {
  const sorted = records
    .map(record => ({ record, key: by(record) }))
    .sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0))
    .map(({ record }) => record)
  return [...sorted.filter(({ fav }) => fav), ...sorted.filter(({ fav }) => !fav)]
}

/** The name in pinyin; names without any come after all others. */
function recNameKey({ name }: ChartRecord): string {
  return pyOf(String(name ?? '')) || `~${name ?? ''}`
}

/** The date of birth; charts without one come last. */
function recBirthKey(record: ChartRecord): string {
  return (record.cal !== 'ganzhi' && record.y && recSummary(record).date) || '9999'
}

export interface LetterGroup {
  /** A to Z, or # for all other signs. */
  letter: string
  records: ChartRecord[]
}

/** The records by the first letter of their names, each group in the order given. */
export function letterGroups(records: readonly ChartRecord[]): LetterGroup[] {
  const groups = new Map<string, ChartRecord[]>()
  for (const record of records) {
    const letter = recInitial(record)
    groups.set(letter, [...(groups.get(letter) ?? []), record])
  }
  return REC_LETTERS.filter(letter => groups.has(letter)).map(letter => ({ letter, records: groups.get(letter)! }))
}

export const REC_LETTERS: readonly string[] = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#']

function recInitial({ name }: ChartRecord): string {
  const first = pyIni(String(name ?? ''))
    .charAt(0)
    .toUpperCase()
  return /[A-Z]/.test(first) ? first : '#'
}
