/*
 * Checks how events are sorted and how a date is placed in a life: the order of dates given in
 * one, two or three parts, the year pillar on both sides of 立春, and the luck pillar and age that
 * follow from a year.
 */
import { expect, test } from 'vitest'
import type { LuckWrapper } from '../engine/pillar_wrappers.ts'
import { qnAge, qnDaYun, qnEvSort, qnGzYear } from './events.ts'
import type { NoteEvent } from './record.ts'

const event = (date: string): NoteEvent => ({ id: date, date, cat: 'other', text: '', hit: false })

test('events run from the latest back, a date before those that it begins', () => {
  const events = ['2020', '2019-12-31', '2020-05', '2021', '2020-05-03', '2020-11'].map(event)
  const sorted = qnEvSort(events).map(({ date }) => date)
  expect(sorted).toEqual(['2021', '2020-11', '2020-05-03', '2020-05', '2020', '2019-12-31'])
})

test.each([
  ['2020', '庚子', 2020],
  ['2020-01-10', '己亥', 2019],
  // 立春 was at 17:03 on the 4th
  ['2020-02-03', '己亥', 2019],
  ['2020-02-04', '庚子', 2020],
  ['2020-01', '己亥', 2019],
  ['2020-02', '庚子', 2020],
  ['1800-01', '己未', 1799],
  ['2200-12-31', '庚子', 2200],
])('%s lies in a year %s', (date, gz, y) => {
  expect(qnGzYear(date)).toEqual({ gz, y })
})

// The two pillars cover 1998 to 2007 and 2008 to 2017, so 1997 and 2018 give an empty text. The
// year of birth counts as age 1: 2020 - 1990 + 1 is 31.
test('luck goes by the pillar year, age by the calendar', () => {
  const luck = (year: number, gz: string) => ({ getStartYear: () => year, getGanZhi: () => gz }) as LuckWrapper
  const life = { daYun: [luck(1998, '甲子'), luck(2008, '乙丑')], birthY: 1990 }
  expect([1997, 1998, 2007, 2008, 2018].map(year => qnDaYun(life, year))).toEqual(['', '甲子', '甲子', '乙丑', ''])
  expect([1989, 1990, 2020].map(year => qnAge(life, year))).toEqual([0, 1, 31])
  expect(qnAge({ daYun: [], birthY: 0 }, 2020)).toBe(0)
})
