import { expect, test } from 'vitest'
import type { ChartRecord } from '../../archive/record.ts'
import { recDateLine, recentHtml, recentRecords } from './recent.ts'

const records = (count: number): ChartRecord[] =>
  Array.from({ length: count }, (_, i) => ({ id: `c${i}`, name: `n${i}`, cal: 'solar', y: 1990, m: 5, d: i + 1 }))

test('starred charts come first, each kind in its order, six in all', () => {
  const list = records(8)
  list[5]!.fav = true
  list[7]!.fav = true
  expect(recentRecords(list).map(({ id }) => id)).toEqual(['c5', 'c7', 'c0', 'c1', 'c2', 'c3'])
})

test('the button tells how many there are once some are not shown', () => {
  expect(String(recentHtml(records(6), null))).toContain('管理记录 · 导入导出 · 最近删除 ›')
  expect(String(recentHtml(records(7), null))).toContain('查看全部 7 条 · 搜索 · 导入导出 ›')
})

test('a record that makes no sense has a row that can be opened', () => {
  const broken = { id: 'c"1', name: '<i>x', cal: 'solar', y: 1990, m: 13, d: 1, rel: '<b>' } as ChartRecord
  const row = String(recentHtml([broken], 'c"1'))
  expect(row).toContain('data-id="c&quot;1"')
  expect(row).toContain('&lt;i&gt;x')
  expect(row).not.toContain('<b>')
})

test.each([
  [{ date: '1990-05-12', sx: '马', nl: { m: 4, d: 18, leap: false, zh: '四月十八' } }, '1990-05-12 · 马年四月十八'],
  [{ date: '干支盘', sx: '' }, '干支盘'],
  [{ date: '', sx: '' }, ''],
])('the date line of %j', (summary, line) => {
  expect(recDateLine({ sz: '', ...summary })).toBe(line)
})
