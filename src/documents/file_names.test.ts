/*
 * Checks that a name loses what file names cannot hold, is cut to 24 characters and is replaced
 * when nothing remains, and that label, name and time are joined in order.
 */
import { expect, test } from 'vitest'
import { qwPrintCleanName, qwPrintFileName } from './file_names.ts'

test.each([
  ['a/b:c*?"<>|', 'abc'],
  [' ..张 \t 三. ', '张 三'],
  ['张\n三', '张三'],
  ['😀'.repeat(30), '😀'.repeat(24)],
  [`${'x'.repeat(23)}. y`, 'x'.repeat(23)],
  ['...', '案主'],
  [null, '案主'],
])('the name %j becomes %j', (name, clean) => {
  expect(qwPrintCleanName(name)).toBe(clean)
})

test('a file name says what it is, whose, and from when', () => {
  // Months count from 0, so 2 is March and appears as 03.
  const date = new Date(2025, 2, 1, 9, 15)
  expect(qwPrintFileName('manual', '张三', date)).toBe('青梧道五行说明书_张三_20250301-0915')
})
