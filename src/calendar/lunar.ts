/**
 * The lunar calendar from the 11th month of 1450 to the 11th of 2400, as it was published and as it is computed for
 * the years to come. Outside that time there is no lunar date: numbers are 0 and texts are empty.
 */
import { type Day, dateOfDay, dayNumber } from './dates.ts'
import { mod } from './ganzhi.ts'
import { FIRST_DAY, FIRST_LUNAR_YEAR, LAST_DAY, LEAPS, LONG, NEW_YEARS } from './tables.data.ts'

export interface LunarDate {
  year: number
  month: number
  leap: boolean
  day: number
}

interface Month {
  month: number
  leap: boolean
  /** Day number of its first day. */
  first: number
  days: number
}

const years = new Map<number, readonly Month[]>()

function monthsOf(year: number): readonly Month[] {
  const known = years.get(year)
  if (known) return known
  const months: Month[] = []
  const i = year - FIRST_LUNAR_YEAR
  const twice = leapMonth(year)
  let first = yearStart(year) + Number.parseInt(NEW_YEARS.charAt(i), 36)
  let long = Number.parseInt(LONG.slice(3 * i, 3 * i + 3), 32)
  for (let month = 1, leap = false; month <= 12; long >>= 1) {
    const days = 29 + (long & 1)
    // the first and the last year are not whole
    if (first >= FIRST_DAY && first <= LAST_DAY) months.push({ month, leap, first, days })
    first += days
    leap = month === twice && !leap
    if (!leap) month++
  }
  years.set(year, months)
  return months
}

/** A day shortly before each lunar new year, evenly from year to year. */
export function yearStart(year: number): number {
  return Math.floor((year - 1970) * 365.2425) + 18
}

/** The lunar date of a date that exists. */
export function lunarOf(y: number, m: number, d: number): LunarDate {
  const n = dayNumber(y, m, d)
  for (const year of [y, y - 1]) {
    for (const { month, leap, first, days } of monthsOf(year)) {
      if (n >= first && n < first + days) return { year, month, leap, day: n - first + 1 }
    }
  }
  return { year: 0, month: 0, leap: false, day: 0 }
}

/** The date of a lunar date, or undefined when there is no such day. */
export function solarOf({ year, month, leap, day }: LunarDate): Day | undefined {
  const found = monthOf(year, month, leap)
  if (!found || !Number.isInteger(day) || day < 1 || day > found.days) return undefined
  return dateOfDay(found.first + day - 1)
}

/** The number of the month that a lunar year has twice, or 0. */
export function leapMonth(year: number): number {
  return Number.parseInt(LEAPS.charAt(year - FIRST_LUNAR_YEAR) || '0', 16)
}

/** 29 or 30, or 0 when there is no such month. */
export function monthDays(year: number, month: number, leap: boolean): number {
  return monthOf(year, month, leap)?.days ?? 0
}

function monthOf(year: number, month: number, leap: boolean): Month | undefined {
  return monthsOf(year).find(one => one.month === month && one.leap === leap)
}

const MONTH_NAMES = '正二三四五六七八九十冬腊'
const DIGITS = '〇一二三四五六七八九'
const ANIMALS = '鼠牛虎兔龙蛇马羊猴鸡狗猪'

/** 正, 二 … 冬, 腊; the leap month as 闰六. */
export function monthName(month: number, leap = false): string {
  const name = MONTH_NAMES.charAt(month - 1)
  return name && leap ? `闰${name}` : name
}

/** 初一 … 初十, 十一 … 二十, 廿一 … 三十. */
export function dayName(day: number): string {
  if (!(day >= 1 && day <= 30)) return ''
  if (day % 10 === 0) return ['初十', '二十', '三十'][day / 10 - 1]!
  return '初十廿'.charAt(Math.floor(day / 10)) + DIGITS.charAt(day % 10)
}

/** 2026 as 二〇二六. */
export function yearInChinese(year: number): string {
  return year > 0 ? String(year).replace(/\d/g, digit => DIGITS.charAt(Number(digit))) : ''
}

/** The animal of a lunar year, such as 鼠. */
export function zodiac(lunarYear: number): string {
  return lunarYear > 0 ? ANIMALS.charAt(mod(lunarYear - 4, 12)) : ''
}
