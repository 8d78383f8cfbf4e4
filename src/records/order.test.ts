import { beforeAll, expect, test } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import { loadPinyin } from '../i18n/pinyin.ts'
import { letterGroups, recSorted, sortOption } from './order.ts'

beforeAll(loadPinyin)

const list = (...records: Partial<ChartRecord>[]): ChartRecord[] =>
  records.map((record, i) => ({ id: `c${i}`, cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, ...record }))
const ids = (records: readonly ChartRecord[]) => records.map(({ id }) => id.slice(1)).join('')

test.each<[string, string, ChartRecord[], string]>([
  ['recent', 'the last change first, without a time last', list({ updatedAt: 1 }, {}, { updatedAt: 9 }), '201'],
  ['recent', 'stars before all others', list({ updatedAt: 9 }, { updatedAt: 1, fav: true }), '10'],
  ['unheard-of', 'as the first order', list({ updatedAt: 1 }, { updatedAt: 9 }), '10'],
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
])('by %s: %s', (key, _rule, records, order) => {
  expect(ids(recSorted(records, sortOption(key)))).toBe(order)
})

test('names are grouped by their first letters, all that have none at the end', () => {
  const groups = letterGroups(
    list({ name: '8号' }, { name: '张三' }, { name: 'alice' }, { name: '…赵' }, { name: '張三' }),
  )
  expect(groups.map(({ letter, records }) => letter + ids(records))).toEqual(['A2', 'S4', 'Z13', '#0'])
})
