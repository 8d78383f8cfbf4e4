/*
 * Checks the form's date rules as pure functions, without a page: conversion between the
 * calendars, the messages for impossible dates and skipped times, and the texts for date and leap
 * month.
 */
import { expect, test } from 'vitest'
import { dateText, leapNote, noSuchDay, ppCalConvert, skippedText } from './date_rules.ts'

const date = (y: number, m: number, d: number, leap = false) => ({ y, m, d, leap })

// The leap flag alone tells apart days with the same numbers: in 2023 lunar 2/11 is 2 March, and
// leap 2/11 is 1 April. Lunar 2099-12-1 exists but falls in January 2100, past the form's last
// year, hence null.
test.each([
  ['solar', date(1990, 5, 12), date(1990, 4, 18)],
  ['solar', date(2023, 4, 1), date(2023, 2, 11, true)],
  ['lunar', date(2023, 2, 11, true), date(2023, 4, 1)],
  ['lunar', date(2023, 2, 11), date(2023, 3, 2)],
  ['lunar', date(2099, 12, 1), null],
  // no such day, or none in a year that the form has
  ['solar', date(2025, 2, 30), null],
  ['lunar', date(2024, 1, 30), null],
  ['lunar', date(2024, 5, 1, true), null],
  ['solar', date(1600, 1, 1), null],
] as const)('from %s %j', (cal, from, to) => {
  expect(ppCalConvert(cal, from)).toEqual(to)
})

test.each([
  ['solar', date(2000, 2, 29), ''],
  ['solar', date(1900, 2, 29), '1900年2月只有28天，请重选日期'],
  ['solar', date(2025, 4, 31), '2025年4月只有30天，请重选日期'],
  ['lunar', date(2024, 1, 30), '农历2024年正月只有29天，请重选日期'],
  ['lunar', date(2023, 2, 30, true), '农历2023年闰二月只有29天，请重选日期'],
  ['lunar', date(2024, 5, 1, true), '农历2024年没有闰五月，请重选日期'],
] as const)('%s %j: "%s"', (cal, on, text) => {
  expect(noSuchDay(cal, on)).toBe(text)
})

test('how a time is read that the clocks skipped', () => {
  // Minutes stay at 30, so an hour of 2 asks for 02:30.
  const text = (zone: string, y: number, m: number, d: number, h: number) =>
    skippedText(zone, { y, m, d, h, mi: 30, s: 0 })
  // The reading stays on the same day, so only its time is named; Samoa's moves to another day and
  // must carry the date.
  expect(text('Asia/Shanghai', 1988, 4, 17, 2)).toContain('没有 02:30 这一刻，已按 03:30 计算')
  // Samoa went from 29 to 31 December
  expect(text('Pacific/Apia', 2011, 12, 30, 12)).toContain('已按 2011-12-31 12:30 计算')
  // 03:30 was shown by the clocks, so there is nothing to say.
  expect(text('Asia/Shanghai', 1988, 4, 17, 3)).toBe('')
})

test('dates as the form shows them', () => {
  const time = { h: 8, mi: 30 }
  expect(dateText('solar', date(1990, 5, 12), time)).toBe('1990年 5月12日 · 08时 30分')
  expect(dateText('lunar', date(1990, 11, 21), time)).toBe('1990年 冬月廿一 · 08时 30分')
  expect(dateText('solar', date(1990, 5, 12), null)).toBe('1990年 5月12日 · 时辰未知')
})

test.each([
  [2023, 2, '※ 农历 2023 年有<b>闰二月</b>：生于闰二月请勾选「闰月」，生于正常二月则不勾。'],
  [2023, 3, '※ 农历 2023 年闰二月；当前所选月份不涉及闰月，无需勾选。'],
  [2024, 2, '※ 农历 2024 年没有闰月，无需勾选。'],
])('the leap month of %d in month %d', (year, month, note) => {
  expect(String(leapNote(year, month))).toBe(note)
})
