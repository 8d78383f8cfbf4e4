import { expect, test } from 'vitest'
import { QUIZ_BANK } from './bank.ts'
import builtIn from './built_in.txt?raw'
import { ENGLISH_BANK } from './english.ts'
import { questions } from './rows.ts'

const rows = [...QUIZ_BANK.map(({ c, ...row }) => row), ...questions(builtIn)]

test('ten categories of fifty questions, and twenty more', () => {
  const sizes = new Map<string, number>()
  for (const { c } of QUIZ_BANK) sizes.set(c, (sizes.get(c) ?? 0) + 1)
  expect(Array.from(sizes.values())).toEqual(Array(10).fill(50))
  expect(rows).toHaveLength(520)
})

test('every question can be read at a glance, and no answer stands out or names its element', () => {
  const faults = rows.flatMap(({ q, o }) => {
    const lengths = o.map(answer => answer.length)
    const right =
      /^[^—]{4,20}——$/.test(q) &&
      new Set(o).size === 5 &&
      o.every(answer => answer.length > 1 && answer.length < 16 && !/[木火土金水—|]|^\s|\s$/.test(answer)) &&
      Math.max(...lengths) - Math.min(...lengths) < 6
    return right ? [] : [[q, ...o]]
  })
  expect(faults).toEqual([])
  expect(new Set(rows.map(({ q }) => q)).size).toBe(520)
})

test('English questions have the same form', () => {
  expect(ENGLISH_BANK).toHaveLength(100)
  const faults = ENGLISH_BANK.filter(
    ({ q, o }) =>
      !q.endsWith('…') ||
      new Set(o).size !== 5 ||
      o.some(answer => answer.length > 50 || /\b(wood|fire|earth|metal|water)/i.test(answer)),
  )
  expect(faults).toEqual([])
})
