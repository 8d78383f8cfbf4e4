/*
 * Checks the rules for entering pillars against real calendar data, mostly the year 2024. The
 * cases centre on the day on which one month gives way to the next, since both months list it but
 * each has only part of its hours. The last table looks for a year from the pillars alone, with or
 * without a hint.
 */
import { expect, test } from 'vitest'
import { pillarIndex } from '../../calendar/ganzhi.ts'
import { gzMonths } from '../../engine/cycle.ts'
import { ppGZYearData } from '../../engine/pillar_year.ts'
import { fitted, offered, ppGZCount, yearFor } from './pillar_rules.ts'

const at = (pillar: string) => pillarIndex(pillar)
/** 甲辰: 立春 on 4 February, 惊蛰 on 5 March at 10:22. */
const year = ppGZYearData(2024)
/** The day of 惊蛰 2024, which two months share. */
const SHARED = at('戊辰')

// 甲子 and 壬子 are places 0 and 48, both 0 modulo 12, so the hour keeps its branch and takes the stem
// that the day allows.
test.each<[what: string, choice: [number, number, number], left: [number, number, number], cleared: string]>([
  ['nothing chosen', [-1, -1, -1], [-1, -1, -1], ''],
  ['a day and an hour of the month', [0, SHARED, at('壬子')], [0, SHARED, at('壬子')], ''],
  ['a day that the month lacks', [1, at('甲子'), -1], [1, -1, -1], 'd'],
  ['an hour that takes the stem of its day', [0, SHARED, at('甲子')], [0, SHARED, at('壬子')], ''],
  ['an hour that the day has in the next month only', [0, SHARED, at('戊午')], [0, SHARED, -1], 't'],
  ['the same with any month', [-1, SHARED, at('戊午')], [-1, SHARED, at('戊午')], ''],
])('what is left of a choice: %s', (_, [m, d, t], left, cleared) => {
  const choice = fitted(year.g, { m, d, t })
  expect([[choice.m, choice.d, choice.t], choice.cleared.join()]).toEqual([left, cleared])
})

test('a day that two months share counts once', () => {
  const count = (m: number, d: number, t = -1) => ppGZCount(year, { m, d, t })
  expect(count(0, SHARED)).toEqual({ days: 1, hours: 6 })
  // 6 and 7 make 13, not 12: the double hour from 9 to 11 holds 10:22 and so counts in both
  // months.
  expect(count(1, SHARED)).toEqual({ days: 1, hours: 7 })
  // 戊辰 comes six times in the year, always as a whole day
  expect(count(-1, SHARED)).toEqual({ days: 6, hours: 72 })
  // The 子 hour of a 戊 day is 壬子, so 甲子 matches no day.
  expect(count(-1, SHARED, at('甲子'))).toEqual({ days: 0, hours: 0 })
})

test('days are offered with their dates once the month is known', () => {
  const months = gzMonths('甲')
  const { m, d, t } = offered(year, { m: 0, d: SHARED, t: -1 }, months)
  // 4 February to 5 March 2024 is 31 days, with the shared day at the end.
  expect([m.length, d.length, t.length]).toEqual([12, 31, 6])
  expect(d).toContainEqual({ gz: '戊辰', label: '戊辰 3/5' })
  expect(offered(year, { m: -1, d: -1, t: -1 }, months).d[0]).toEqual({ gz: '甲子', label: '甲子' })
})

// With a hint of 0 no year is preferred. A month that the year's stem never has rules out every
// year, so the first candidate is taken: 1930 for a hint of 1931.
test.each<[pillars: string, hint: number, south: boolean, year: number]>([
  ['庚午 辛巳 乙酉 庚辰', 1930, false, 1930],
  // January belongs to the year before
  ['己巳 丁丑 乙酉 庚辰', 1990, false, 1989],
  ['庚午 辛巳 乙酉 庚辰', 0, false, 1990],
  ['庚午 辛亥 乙酉 庚辰', 0, true, 1990],
  // the hour of another day, and a month of another year
  ['庚午 辛巳 乙酉 甲子', 0, false, 1990],
  ['庚午 甲子 乙酉 庚辰', 1931, false, 1930],
])('%s is looked for from %i on', (pillars, hint, south, found) => {
  expect(yearFor(pillars.split(' '), hint, south)).toBe(found)
})
