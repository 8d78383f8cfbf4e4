import { expect, test } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import { loadPinyin } from '../i18n/pinyin.ts'
import { recFound, recQueryOf } from './search.ts'

const base = { cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, place: '杭州|120.15|8|0|Asia/Shanghai' } as const
/** 己卯 丙子 戊午 戊午 */
const zhang: ChartRecord = { ...base, id: 'c1', name: '张三', rel: '朋友', rels: ['朋友', '同事'] }
const noHour: ChartRecord = { ...base, id: 'c2', name: '吕曾 Émile', hu: true }
const broken = { id: 'c3', name: 8, y: 2000, m: 13, d: 1 } as unknown as ChartRecord

test('before the pinyin is there, names are found as they stand', async () => {
  expect([recFound(zhang, '张'), recFound(zhang, 'zs')]).toEqual([true, false])
  await loadPinyin()
  expect(recFound(zhang, 'zs')).toBe(true)
})

test.each<[string, ChartRecord[]]>([
  [' ZhangSan ', [zhang]],
  ['angs', [zhang]],
  ['zhang san', []],
  ['lv', [noHour]],
  ['ceng', [noHour]],
  ['zeng', []],
  ['ÉMILE', [noHour]],
  ['同', [zhang]],
  ['friend', []],
  ['8', [broken]],
  // pillars, also across two of them, but not from the last back to the first
  ['丙子', [zhang, noHour]],
  ['子戊', [zhang, noHour]],
  ['午己卯', []],
  ['—', [noHour]],
])('%j finds', async (typed, found) => {
  await loadPinyin()
  expect([zhang, noHour, broken].filter(record => recFound(record, recQueryOf(typed)))).toEqual(found)
})
