import { expect, test } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import { recDateLine, recRowHtml } from './record_row.ts'

test('a record that makes no sense has a row that can be opened', () => {
  const broken = { id: 'c"1', name: '<i>x', cal: 'solar', y: 1990, m: 13, d: 1, rel: '<b>' } as ChartRecord
  const row = String(recRowHtml(broken, false))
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
