/*
 * Checks what a pillar or a calendar year is told to do to a birth chart. The table compares short
 * facts in their order of weight; the full list of meetings keeps the order of the natal pillars
 * instead. The later tests share one life, born in 1954 with two luck pillars, and vary it by
 * copies, so none changes what another reads.
 */
import { expect, test } from 'vitest'
import type { LuckStep } from './luck_steps.ts'
import { type Fact, factsOf, luckAt, meetings, yearFacts } from './year_facts.ts'

const told = (facts: readonly Fact[]) => facts.map(({ t, at }) => t + (at === undefined ? '' : '年月日时'.charAt(at)))

test.each([
  ['a pillar that comes back does not punish itself too', '甲辰', '丙子 丙子 甲辰 丙子', 'fuyin日'],
  ['stem and branch struck together are one fact', '庚午', '甲子', 'fanyin年'],
  ['stem and branch combine: told once', '甲子', '丙辰 己丑 己未 丙辰', 'he日 he月 hai日'],
  ['the day before month, year and hour', '丙子', '甲午 甲午 甲午 甲午', 'chong日 chong月 chong年 chong时'],
  ['half and hidden combinations are no facts', '丙申', '戊子 戊辰 戊卯', ''],
  ['an unknown hour meets nothing', '丙子', '戊寅 戊寅 戊寅 ', ''],
])('%s', (_, pillar, natal, facts) => {
  // Splitting keeps the empty text after a trailing space, which is how the table gives an unknown
  // hour.
  expect(told(factsOf(pillar, natal.split(' '))).join(' ')).toBe(facts)
})

test('in full, half and hidden combinations are told, with the characters that meet', () => {
  const met = meetings('辛亥', ['己巳', '戊辰', '己酉', '丙寅']).map(({ t, chars, at }) => `${chars}${t}${at}`)
  expect(met).toEqual(['亥巳chong0', '辛丙he3', '亥寅liuhe3', '亥寅po3'])
  expect(meetings('庚申', ['甲子']).map(({ t }) => t)).toEqual(['chong', 'banhe'])
})

/**
 * Ages 8 and 18 from 1961 and 1971, in step with the birth year: 1961 - 1954 + 1 = 8.
 */
const luck = ['辛亥', '壬子'].map((g, i): LuckStep => ({ g, a: 8 + i * 10, y: 1961 + i * 10 }))
const life = { gz: ['癸亥', '甲子', '乙丑', ''], luck, born: 1954 }

test('a life has years before birth, before luck, in it and beyond it', () => {
  const at = (year: number) => luckAt(life, year)
  expect([1953, 1954, 1960, 1961, 1970, 1971, 1980, 1981].map(at)).toEqual(
    ['unborn', 'pre', 'pre', 0, 0, 1, 1, 'beyond'], // biome-ignore format: a row of years
  )
  expect(luckAt({ ...life, luck: luck.map(step => ({ ...step, y: null })) }, 1971)).toBe('nob')
  expect(luckAt({ ...life, born: null }, 1971)).toBe('nob')
})

test('year and luck alike, then the own branch, come before everything else', () => {
  const { gz, age, ofYear, ofLuck } = yearFacts({ ...life, luck: [{ g: '辛亥', a: 18, y: 1970 }] }, 1971)
  expect([gz, age]).toEqual(['辛亥', 18])
  expect(told(ofYear).slice(0, 2)).toEqual(['bingling', 'benming'])
  // The luck pillar shares 亥 with the birth year too, but `benming` is told of the year alone.
  expect(told(ofLuck)).not.toContain('benming')
})
