import { expect, test } from 'vitest'
import type { Wx } from '../engine/elements.ts'
import { ORDER } from '../engine/profiles.ts'
import { QUIZ_BANK } from './bank/bank.ts'
import { buildQuizSet, QUESTIONS } from './draw.ts'
import { resultOf } from './result_rules.ts'

const rowOf = new Map(QUIZ_BANK.map(row => [row.q, row]))

test('two questions of each category; an answer speaks for the element that it was written for, wherever it lands', () => {
  const [set, other] = [buildQuizSet(QUIZ_BANK), buildQuizSet(QUIZ_BANK)]
  const categories = set.map(({ q }) => rowOf.get(q)!.c)
  expect([set.length, new Set(set.map(({ q }) => q)).size, new Set(categories).size]).toEqual([20, 20, 10])
  for (const { q, opts } of set) for (const { t, e } of opts) expect(rowOf.get(q)!.o[ORDER.indexOf(e)]).toBe(t)
  expect(set.map(({ q }) => q)).not.toEqual(other.map(({ q }) => q))
  expect(set.some(({ opts }) => opts[0]!.e !== '木')).toBe(true)
  expect(buildQuizSet(QUIZ_BANK.filter(({ c }) => ['日常', '工作'].includes(c)))).toHaveLength(4)
  expect(buildQuizSet([])).toEqual(QUESTIONS)
})

test.each([
  // between equal elements the first in their order wins, above and below
  [[5, 5, 4, 3, 3], '木', '金', '木火土金水'],
  [[4, 4, 4, 4, 4], '木', '木', '木火土金水'],
  [[0, 0, 0, 0, 20], '水', '木', '水木火土金'],
  [[1, 7, 2, 4, 6], '火', '木', '火水金土木'],
])('%j: strongest %s, weakest %s', (counts, dom, weak, order) => {
  const answers = counts.flatMap((n, i): Wx[] => Array(n).fill(ORDER[i]))
  const result = resultOf(answers)
  expect([result.dom, result.weak, result.order.join('')]).toEqual([dom, weak, order])
  expect(ORDER.map(wx => result.c[wx])).toEqual(counts)
})
