/*
 * Checks which records the list picks and how its button is worded on either side of the limit of
 * six.
 */
import { expect, test } from 'vitest'
import type { ChartRecord } from '../../archive/record.ts'
import { recentHtml, recentRecords } from './recent.ts'

const records = (count: number): ChartRecord[] =>
  Array.from({ length: count }, (_, i) => ({ id: `c${i}`, name: `n${i}`, cal: 'solar', y: 1990, m: 5, d: i + 1 }))

test('starred charts come first, each kind in its order, six in all', () => {
  const list = records(8)
  // Starring indexes 5 and 7 moves them to the front, which pushes c4 and c6 past the limit.
  list[5]!.fav = true
  list[7]!.fav = true
  expect(recentRecords(list).map(({ id }) => id)).toEqual(['c5', 'c7', 'c0', 'c1', 'c2', 'c3'])
})

test('the button tells how many there are once some are not shown', () => {
  expect(String(recentHtml(records(6), null))).toContain('管理记录 · 导入导出 · 最近删除 ›')
  expect(String(recentHtml(records(7), null))).toContain('查看全部 7 条 · 搜索 · 导入导出 ›')
})
