/*
 * Checks in which order saved charts are listed and how they fall into groups by letter or tag.
 * Small charts are built from a few fields, sorted or grouped by the real functions, and the
 * result is squeezed into a string of ids to compare. Names need the pinyin data, which is
 * therefore loaded before the first test.
 */
import { beforeAll, expect, test } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import { loadPinyin } from '../i18n/pinyin.ts'
import { CHART_ORDERS, letterGroups, recSorted, relGroups } from './order.ts'

beforeAll(loadPinyin)

const list = (...records: Partial<ChartRecord>[]): ChartRecord[] =>
  records.map((record, i) => ({ id: `c${i}`, cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, ...record }))
const by = (key: string) => CHART_ORDERS.find(order => order.key === key)!
/**
 * Drops the first character of each id, so '201' means c2, c0, c1.
 */
const ids = (records: readonly ChartRecord[]) => records.map(({ id }) => id.slice(1)).join('')

// Nameless charts get the key '~', which sorts before '~…', hence 5 before 0 at the end of the
// names. By birth, the first day of the twelfth lunar month of 1999 falls in January 2000, after
// charts 2 and 3 but before 2001; month 13 is no date and gets '9999'.
test.each<[string, string, ChartRecord[], string]>([
  ['recent', 'the last change first, without a time last', list({ updatedAt: 1 }, {}, { updatedAt: 9 }), '201'],
  ['recent', 'stars before all others', list({ updatedAt: 9 }, { updatedAt: 1, fav: true }), '10'],
  [
    'name',
    'pinyin, digits before letters, other signs last, equal names as they were',
    list({ name: '…' }, { name: '张三' }, { name: 'Zhang San' }, { name: '阿明' }, { name: '8号' }, {}),
    '431250',
  ],
  [
    'birth',
    'the earliest first, those without a date last, the same day as it was',
    list(
      { cal: 'ganzhi', gan: [...'甲甲甲甲'], zhi: [...'子子子子'] },
      { y: 2001 },
      { h: 20 },
      { h: 2 },
      { cal: 'lunar', y: 1999, m: 12, d: 1 },
      { m: 13 },
      { y: 850 },
    ),
    '6234105',
  ],
  [
    'created',
    'the time in the id, also of a copy, else the last change',
    [
      { id: 'x0', updatedAt: 1_700_000_000_002 },
      { id: 'c1700000000001', updatedAt: 1_800_000_000_000 },
      { id: 'c1700000000003d' },
    ],
    '1700000000003d01700000000001',
  ],
])('by %s: %s', (key, _rule, records, order) => {
  expect(ids(recSorted(records, by(key)))).toBe(order)
})

test('names are grouped by their first letters, all that have none at the end', () => {
  // A leading '…' is passed over, so '…赵' belongs to Z, while the digit of '8号' counts and leads
  // to #.
  const groups = letterGroups(
    list({ name: '8号' }, { name: '张三' }, { name: 'alice' }, { name: '…赵' }, { name: '張三' }),
  )
  expect(groups.map(({ key, records }) => key + ids(records))).toEqual(['A2', 'Z134', '#0'])
})

test('by relation a chart stands in the group of each of its tags, the last change first', () => {
  // 客户 is not among the listed tags, so chart 2 lands with the untagged ones, and its star does
  // not lift it above chart 3.
  const records = list(
    { updatedAt: 1, rel: '朋友' },
    { updatedAt: 2, rel: '家人', rels: ['家人', '朋友'] },
    { updatedAt: 3, rel: '客户', fav: true },
    { updatedAt: 4 },
  )
  const groups = relGroups(recSorted(records, by('rel')))
  expect(groups.map(({ label, records }) => label + ids(records))).toEqual(['家人1', '朋友10', '未标记32'])
})
