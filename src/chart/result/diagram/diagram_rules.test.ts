import { expect, test } from 'vitest'
import { flowOf, flowsOf, relativeOf } from './diagram_rules.ts'

test.each([
  ['甲', '乙', '甲助乙'],
  ['甲', '丙', '甲生丙'],
  ['丙', '甲', '甲生丙'],
  ['甲', '戊', '甲克戊'],
  ['戊', '甲', '甲克戊'],
  ['庚', '子', '庚生子'],
  ['子', '午', '子克午'],
])('between %s and %s: %s', (a, b, expected) => {
  const { from, verb, to } = flowOf(a, b)
  expect(from + verb + to).toBe(expected)
})

test('an unknown hour takes no part', () => {
  const { stems, branches, pillars } = flowsOf(['己', '丙', '戊'], ['卯', '子', '午'])
  expect([stems.length, branches.length, pillars.length]).toEqual([2, 2, 3])
})

test('relatives depend on the gender of the chart', () => {
  expect([relativeOf('正财', 1), relativeOf('正财', 0), relativeOf('元女', 0)]).toEqual(['妻子', '父辈', '自己'])
})
