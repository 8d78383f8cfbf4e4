/*
 * Pins the sixty-cycle rules to worked pillars: months and hours by stem, the southern month,
 * years of a pillar, void branches, the order of the pickers, palaces and a year with its months.
 * Expected values are written out, except where one function is checked against another, as the
 * month stems are. The picker test changes shared state through its port, so its check of the
 * default order has to come before that.
 */
import { expect, test } from 'vitest'
import {
  gzHours,
  gzIsLateZi,
  gzMonths,
  gzPickOrder,
  gzSouthMonth,
  gzYearDefault,
  gzYears,
  pickers,
  ppFiveHu,
  ppGZDayIdx,
  xunKong,
} from './cycle.ts'
import { gzPalace } from './palaces.ts'
import { ppLiuNianObj } from './pillar_wrappers.ts'

test('months and hours that a stem allows', () => {
  expect(gzMonths('甲').join('')).toBe('丙寅丁卯戊辰己巳庚午辛未壬申癸酉甲戌乙亥丙子丁丑')
  expect(gzMonths('癸')[0]).toBe('甲寅')
  expect(gzMonths('甲', true)[0]).toBe('丙申')
  expect(gzHours('甲').join('')).toBe('甲子乙丑丙寅丁卯戊辰己巳庚午辛未壬申癸酉甲戌乙亥')
  // With the midnight rule the list has 13 entries. The last is 12 places after 甲子, so it has the
  // same branch but the stem 丙, and only that stem tells the late 子 hour from the early one.
  expect(gzHours('甲', 2)[12]).toBe('丙子')
  expect([gzIsLateZi('甲午', '丙子', 2), gzIsLateZi('甲午', '甲子', 2), gzIsLateZi('甲午', '丙子', 1)]).toEqual([
    true,
    false,
    false,
  ])
  // Derives each month's stem a second way, from stem number and branch. Stems 4 and 9 are five
  // apart and so share their months.
  for (const stem of [0, 4, 9]) {
    const months = gzMonths('甲乙丙丁戊己庚辛壬癸'[stem] as '甲')
    expect(months.map(month => ppFiveHu(stem, month[1] as '子') + month[1])).toEqual(months)
  }
})

test('the southern month keeps its stem', () => {
  expect(['丙寅', '丙申', '丙', 'x寅', ''].map(gzSouthMonth)).toEqual(['丙申', '丙寅', '丙', 'x寅', ''])
})

test('years of a pillar', () => {
  expect(gzYears('甲子')).toEqual([1804, 1864, 1924, 1984, 2044])
  // Both ends of the range count: 辛酉 falls on 1801 itself, 庚申 just misses it and starts at 1860,
  // 己未 ends on 2099. 甲丑 mixes a yang stem with a yin branch, which the cycle never does, so it has
  // no years.
  expect([gzYears('辛酉')[0], gzYears('庚申')[0], gzYears('己未').pop(), gzYears('甲丑').length]).toEqual([
    1801, 1860, 2099, 0,
  ])
  expect([gzYearDefault(gzYears('甲子'), 2026), gzYearDefault([2044], 2026), gzYearDefault([])]).toEqual([
    1984,
    2044,
    undefined,
  ])
})

test('void branches', () => {
  expect([xunKong('甲', '子'), xunKong('甲', '戌'), xunKong('癸', '亥'), xunKong('', '子')]).toEqual([
    '戌亥',
    '申酉',
    '子丑',
    '',
  ])
  // Day -61692 is 1801-02-04. The sum -61675 is negative, and mod brings it to 5 instead of a
  // negative remainder.
  expect([ppGZDayIdx(0), ppGZDayIdx(-61_692)]).toEqual([17, 5])
})

test('pickers list by stem unless the site asks for the order of time', () => {
  const months = gzMonths('甲')
  expect(gzPickOrder('m', months).slice(0, 4)).toEqual(['甲戌', '乙亥', '丙子', '丙寅'])
  pickers.provide({ order: column => (column === 'month' ? 'time' : undefined) })
  expect(gzPickOrder('m', months)).toEqual(months)
  // The order given above answers only for months, so days still sort by stem. The items are
  // objects, hence the function that names their pillar.
  expect(gzPickOrder('d', [{ gz: '乙丑' }, { gz: '甲子' }], day => day.gz)[0]).toEqual({ gz: '甲子' })
})

test('palaces', () => {
  const cases: [string, string, string, boolean, string][] = [
    ['甲', '寅', '卯', false, '丙子'],
    ['甲', '寅', '子', false, '丁卯'],
    ['甲', '丑', '丑', false, '丁卯'],
    ['甲', '寅', '子', true, '丁卯'],
    ['甲', '丑', '亥', true, '丁丑'],
    ['甲', '寅', '', false, ''],
  ]
  for (const [stem, month, hour, body, palace] of cases) expect(gzPalace(stem, month, hour, body)).toBe(palace)
})

test('a year with its months', () => {
  const year = ppLiuNianObj(2024, 1, 0)
  const months = year.getLiuYue().map(month => `${month.getMonthInChinese()}${month.getGanZhi()}`)
  expect([year.getGanZhi(), months[0], months[11]]).toEqual(['甲辰', '正丙寅', '腊丁丑'])
})
