/**
 * The lunar calendar from 1451 to the 11th month of 2400, as it was published and as it is computed for the years
 * to come. Outside that time there is no lunar date: numbers are 0 and texts are empty.
 */
import { type Day, dateOfDay, dayNumber } from './dates.ts'
import { BRANCHES, mod } from './ganzhi.ts'
import { LEAPS, LENGTHS } from './lunar.data.ts'

export interface LunarDate {
  year: number
  month: number
  leap: boolean
  day: number
}

const FIRST_YEAR = 1450
/** The table begins with the 11th month of 1450, on this day. */
const FIRST_DAY = -189_580
const MONTHS = 11_751
const MEAN_MONTH = 29.530589

interface Table {
  /** The first day of each month, and the day after the last one. */
  start: Int32Array
  /** For each year from 1450 on where its first month stands in `start`, and the year after the last one. */
  year: Int32Array
}

let unpacked: Table | undefined

function table(): Table {
  if (unpacked) return unpacked
  const start = new Int32Array(MONTHS + 1)
  start[0] = FIRST_DAY
  for (let i = 0; i < MONTHS; i++) {
    const bits = BASE64.indexOf(LENGTHS[Math.floor(i / 6)]!)
    start[i + 1] = start[i]! + 29 + ((bits >> (5 - (i % 6))) & 1)
  }
  const year = new Int32Array(LEAPS.length + 2)
  year[0] = -10
  for (let i = 0; i <= LEAPS.length; i++) year[i + 1] = year[i]! + (leapMonth(FIRST_YEAR + i) ? 13 : 12)
  unpacked = { start, year }
  return unpacked
}

const BASE64 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'

/** The lunar date of a date that exists. */
export function lunarOf(y: number, m: number, d: number): LunarDate {
  const { start, year } = table()
  const n = dayNumber(y, m, d)
  if (!(n >= start[0]! && n < start[MONTHS]!)) return { year: 0, month: 0, leap: false, day: 0 }
  let i = Math.min(Math.floor((n - FIRST_DAY) / MEAN_MONTH) + 1, MONTHS - 1)
  while (start[i]! > n) i--
  let at = Math.floor(i / 12.3683)
  while (at + 1 < year.length && year[at + 1]! <= i) at++
  while (year[at]! > i) at--
  const nth = i - year[at]! + 1
  const leap = leapMonth(FIRST_YEAR + at)
  const after = leap > 0 && nth > leap
  return {
    year: FIRST_YEAR + at,
    month: after ? nth - 1 : nth,
    leap: after && nth === leap + 1,
    day: n - start[i]! + 1,
  }
}

/** The date of a lunar date, or undefined when there is no such day. */
export function solarOf(lunar: LunarDate): Day | undefined {
  const i = indexOf(lunar.year, lunar.month, lunar.leap)
  if (i < 0 || !Number.isInteger(lunar.day) || lunar.day < 1 || lunar.day > lengthOf(i)) return undefined
  return dateOfDay(table().start[i]! + lunar.day - 1)
}

/** The number of the month that a lunar year has twice, or 0. */
export function leapMonth(year: number): number {
  return Number.parseInt(LEAPS[year - FIRST_YEAR - 1] ?? '0', 16)
}

/** 29 or 30, or 0 when there is no such month. */
export function monthDays(year: number, month: number, leap: boolean): number {
  const i = indexOf(year, month, leap)
  return i < 0 ? 0 : lengthOf(i)
}

function indexOf(year: number, month: number, leap: boolean): number {
  const twice = leapMonth(year)
  if (!Number.isInteger(month) || month < 1 || month > 12 || (leap && month !== twice)) return -1
  const first = table().year[year - FIRST_YEAR]
  if (first === undefined) return -1
  const i = first + month - 1 + (leap || (twice > 0 && month > twice) ? 1 : 0)
  return i < MONTHS ? i : -1
}

function lengthOf(i: number): number {
  const { start } = table()
  return start[i + 1]! - start[i]!
}

const MONTH_NAMES = '正二三四五六七八九十冬腊'
const DIGITS = '〇一二三四五六七八九'
const ANIMALS = '鼠牛虎兔龙蛇马羊猴鸡狗猪'

/** 正, 二 … 冬, 腊; with the leap sign 闰六. */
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
  return lunarYear > 0 ? ANIMALS.charAt(mod(lunarYear - 4, BRANCHES.length)) : ''
}
