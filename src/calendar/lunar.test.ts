/*
 * Tests the lunar calendar in both directions. solarOf and monthDays are held to a hash of the
 * whole table, lunarOf is led back through solarOf over six centuries, and known dates fix the
 * names. The last tests cover input that has no lunar date, where the answers are undefined, 0 or
 * empty text.
 */
import { expect, test } from 'vitest'
import { qwHash } from '../base/hash.ts'
import { dateOfDay, dayNumber } from './dates.ts'
import { dayName, leapMonth, lunarOf, monthDays, monthName, solarOf, yearInChinese, zodiac } from './lunar.ts'

test('all 11,751 months are those of the reference table', () => {
  const months: string[] = []
  for (let year = 1450; year <= 2400; year++) {
    for (let month = 1; month <= 12; month++) {
      for (const leap of [false, true]) {
        const first = solarOf({ year, month, leap, day: 1 })
        // The loop asks for a leap form of each month and for the whole of 1450 and 2400; solarOf
        // answers undefined for those that do not exist.
        if (!first) continue
        const start = dayNumber(first.y, first.m, first.d)
        months.push([year, month, leap ? 1 : 0, start, monthDays(year, month, leap)].join('/'))
      }
    }
  }
  expect(months.length).toBe(11_751)
  expect(qwHash(months)).toBe(3_248_021_049)
})

test('every day from 1583 to 2200 has a lunar date that leads back to it', () => {
  const faults: unknown[] = []
  let [days, before] = [0, 0]
  for (let n = dayNumber(1583, 1, 1); n <= dayNumber(2200, 12, 31); n++) {
    const { y, m, d } = dateOfDay(n)
    const lunar = lunarOf(y, m, d)
    const back = solarOf(lunar)
    // When back is undefined the first comparison is already true, so back.m and back.d are not
    // read.
    if (back?.y !== y || back.m !== m || back.d !== d) faults.push([y, m, d])
    // Within a month the day must rise by one, and only day 1 may break the run. The very first
    // date has no day before it to compare with.
    if (days && lunar.day !== 1 && lunar.day !== before + 1) faults.push([y, m, d])
    before = lunar.day
    days++
  }
  expect(faults).toEqual([])
  expect(days).toBe(225_720)
})

test('days of history and new years', () => {
  // The lunar year can lag behind the civil one: 1556-01-23 lies before the new year, so lunarOf
  // finds it among the months of 1555.
  const cases: [date: [number, number, number], lunar: string][] = [
    [[1452, 4, 15], '1452 三月廿六'],
    [[1472, 10, 31], '1472 九月三十'],
    [[1528, 11, 12], '1528 闰十月初一'],
    [[1556, 1, 23], '1555 腊月十二'],
    [[1644, 4, 25], '1644 三月十九'],
    [[1911, 10, 10], '1911 八月十九'],
    [[1900, 1, 31], '1900 正月初一'],
    [[1984, 2, 2], '1984 正月初一'],
    [[2024, 2, 10], '2024 正月初一'],
    [[2033, 12, 22], '2033 闰冬月初一'],
    [[2034, 2, 19], '2034 正月初一'],
  ]
  for (const [date, name] of cases) {
    const { year, month, leap, day } = lunarOf(...date)
    expect(`${year} ${monthName(month, leap)}月${dayName(day)}`).toBe(name)
  }
  expect([2023, 2024, 2033, 2262].map(leapMonth)).toEqual([2, 0, 11, 1])
})

test('what does not exist', () => {
  const date = { year: 2024, month: 1, leap: false, day: 1 }
  expect(solarOf(date)).toEqual({ y: 2024, m: 2, d: 10 })
  // Each entry spoils one or two fields of a valid date. The first month of 2024 has 29 days and
  // the year has no leap month; month 10 of 1450 and month 12 of 2400 lie just outside the covered
  // span.
  for (const wrong of [
    { day: 30 },
    { day: 0 },
    { day: 1.5 },
    { leap: true },
    { month: 0 },
    { month: 13 },
    { month: Number.NaN },
    { year: 2400, month: 12 },
    { year: 1450, month: 10 },
    { year: 9999 },
    { year: Number.NaN },
  ]) {
    expect([wrong, solarOf({ ...date, ...wrong })]).toEqual([wrong, undefined])
  }
  expect(monthDays(2024, 2, true)).toBe(0)
  expect(leapMonth(3000)).toBe(0)
  const outside = lunarOf(3000, 1, 1)
  expect(outside).toEqual({ year: 0, month: 0, leap: false, day: 0 })
  const names = [
    monthName(outside.month, true),
    dayName(outside.day),
    yearInChinese(outside.year),
    zodiac(outside.year),
  ]
  expect(names).toEqual(['', '', '', ''])
})

test('names', () => {
  // The arrow keeps map's index away from monthName's second parameter, where 1 would count as
  // leap and turn 二 into 闰二.
  expect([1, 2, 10, 11, 12].map(month => monthName(month))).toEqual(['正', '二', '十', '冬', '腊'])
  const days = [1, 10, 11, 19, 20, 21, 29, 30]
  expect(days.map(dayName)).toEqual(['初一', '初十', '十一', '十九', '二十', '廿一', '廿九', '三十'])
  expect(yearInChinese(2026)).toBe('二〇二六')
  expect([1900, 2024, 2026].map(zodiac)).toEqual(['鼠', '龙', '马'])
})
