/*
 * Holds the glossary's tables against the lists that must agree with them: the marked terms, the
 * star rules, the nayin names and a month of almanac days.
 */
import { expect, test } from 'vitest'
import { almanacDay } from '../calendar/almanac/day.ts'
import { RULES } from '../engine/star_rules.data.ts'
import { nayin } from '../i18n/en/terms.ts'
import { KB, SS_KB } from './glossary.ts'
import { TERMS } from './keys.ts'

test('every term that pages mark is explained in two languages, and the other way round', () => {
  // Arrays are compared in order too, so `TERMS` has to follow the order in which `KB` is filled.
  expect(Array.from(TERMS)).toEqual(Array.from(KB.keys()))
  const bare = Array.from(KB).filter(([, { c, d, en }]) => !(c && d.length > 10 && en.c && en.d.length > 10))
  expect(bare).toEqual([])
})

test('whatever a chart can name stands in the glossary', () => {
  expect(Array.from(SS_KB.keys())).toEqual(RULES.map(rule => rule.name))
  for (const { name } of RULES) expect(KB.has(name) && SS_KB.get(name)!.d, name).toBeTruthy()
  for (const name of Object.keys(nayin)) expect(KB.get(name)?.c, name).toBe('纳音')
  const day = (i: number) => almanacDay(2026, 1, 1 + i)
  // Thirty-one days in a row are enough for all twelve officers and twenty-eight mansions to come
  // up.
  for (const { god, officer, mansion } of Array.from({ length: 31 }, (_, i) => day(i))) {
    for (const name of [god.name, `${officer}日`, `${mansion.name.charAt(0)}宿`]) expect(KB.has(name), name).toBe(true)
  }
  expect(SS_KB.get('文昌贵人')!.d).toBe(KB.get('文昌')!.d)
})
