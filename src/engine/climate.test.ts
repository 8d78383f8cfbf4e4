/*
 * Checks the climate stems by day stem and month, and the empty text for unknown characters.
 */
import { expect, test } from 'vitest'
import { tiaoHou } from './climate.ts'

test.each([
  ['丙', '午', '壬庚'],
  ['甲', '卯', '庚丙丁戊己'],
  ['甲', '寅', '丙癸'],
  ['癸', '丑', '丙丁'],
  ['癸', '子', '丙辛'],
  ['', '子', ''],
  ['甲', '', ''],
])('%s in the month %s: %s', (stem, branch, expected) => {
  expect(tiaoHou(stem, branch)).toBe(expected)
})
