/**
 * Dates as people write them: Julian up to 1582-10-04, Gregorian from 1582-10-15 on; the ten days between
 * never were. Everything here is a wall clock's face without a time zone.
 */
import { mod } from './ganzhi.ts'

export interface Day {
  y: number
  m: number
  d: number
}

/** The date that the device's clock shows, now or at a moment. */
export function localDay(at = new Date()): Day {
  return { y: at.getFullYear(), m: at.getMonth() + 1, d: at.getDate() }
}

export const sameDay = (a: Day, b: Day) => a.d === b.d && a.m === b.m && a.y === b.y

/** What a wall clock shows. */
export interface DateFace extends Day {
  h: number
  mi: number
  s: number
}

export const DAY_MS = 86_400_000

/** How far Beijing's clock is ahead of UTC. */
export const BEIJING_MS = 8 * 3_600_000

/** The day number of Beijing's date at a moment. */
export function beijingDay(ms: number): number {
  return Math.floor((ms + BEIJING_MS) / DAY_MS)
}

/** Days from 1 March of the year 0 to 1970-01-01 in either calendar. */
const GREGORIAN_ERA = 719_468
const JULIAN_ERA = 719_470
/** 1582-10-15 as a day number. */
const FIRST_GREGORIAN = -141_427

const isGregorian = (y: number, m: number, d: number) => y > 1582 || (y === 1582 && (m > 10 || (m === 10 && d > 14)))
const isLeftOut = (y: number, m: number, d: number) => y === 1582 && m === 10 && d > 4 && d < 15

/** The last day of a month, 28 to 31. */
export function lastOfMonth(y: number, m: number): number {
  if (m !== 2) return m === 4 || m === 6 || m === 9 || m === 11 ? 30 : 31
  return y % 4 === 0 && (y < 1583 || y % 100 !== 0 || y % 400 === 0) ? 29 : 28
}

/** Whether the date exists, from the year 1 on. */
export function isDate(y: number, m: number, d: number): boolean {
  if (!Number.isInteger(y) || !Number.isInteger(m) || !Number.isInteger(d)) return false
  if (y < 1 || m < 1 || m > 12 || d < 1 || d > lastOfMonth(y, m)) return false
  return !isLeftOut(y, m, d)
}

/** Days since 1970-01-01 of a date that exists. */
export function dayNumber(y: number, m: number, d: number): number {
  const year = m < 3 ? y - 1 : y
  const days = 365 * year + Math.floor(year / 4) + Math.floor((153 * ((m + 9) % 12) + 2) / 5) + d - 1
  return isGregorian(y, m, d)
    ? days - Math.floor(year / 100) + Math.floor(year / 400) - GREGORIAN_ERA
    : days - JULIAN_ERA
}

/** The day of the week, 0 for Sunday. */
export function weekday({ y, m, d }: Day): number {
  return mod(dayNumber(y, m, d) + 4, 7)
}

/** The same as the character that follows 周 and 星期. */
export function weekdayName(day: Day): string {
  return '日一二三四五六'.charAt(weekday(day))
}

/** The date of a day number. */
export function dateOfDay(n: number): Day {
  let days = n + JULIAN_ERA
  if (n >= FIRST_GREGORIAN) {
    // the leap days that the Gregorian calendar has left out are put back, then both count alike
    const centuries = Math.floor((4 * (n + GREGORIAN_ERA) + 3) / 146_097)
    days = n + GREGORIAN_ERA + centuries - Math.floor(centuries / 4)
  }
  const year = Math.floor((4 * days + 3) / 1461)
  const ofYear = days - Math.floor((1461 * year) / 4)
  const month = Math.floor((5 * ofYear + 2) / 153)
  const m = month < 10 ? month + 3 : month - 9
  return { y: m < 3 ? year + 1 : year, m, d: ofYear - Math.floor((153 * month + 2) / 5) + 1 }
}

/** The face read as if it were UTC, in milliseconds since 1970. */
export function faceMs(face: DateFace): number {
  return dayNumber(face.y, face.m, face.d) * DAY_MS + ((face.h * 60 + face.mi) * 60 + face.s) * 1000
}

/** The face of such milliseconds, cut to the whole second. */
export function msFace(ms: number): DateFace {
  const day = Math.floor(ms / DAY_MS)
  const s = Math.floor((ms - day * DAY_MS) / 1000)
  const { y, m, d } = dateOfDay(day)
  return { y, m, d, h: Math.floor(s / 3600), mi: Math.floor(s / 60) % 60, s: s % 60 }
}

/** The date (and its time of day, when it has one) so many days later. */
export function addDays<T extends Day>(date: T, days: number): T {
  return { ...date, ...dateOfDay(dayNumber(date.y, date.m, date.d) + days) }
}

/** So many months later. A day that the month lacks becomes its last one: a month after 31 January is 28 February. */
export function addMonths<T extends Day>(date: T, months: number): T {
  const count = date.y * 12 + date.m - 1 + months
  const [y, m] = [Math.floor(count / 12), mod(count, 12) + 1]
  const d = Math.min(date.d, lastOfMonth(y, m))
  return { ...date, y, m, d: isLeftOut(y, m, d) ? 15 : d }
}

export function addYears<T extends Day>(date: T, years: number): T {
  return addMonths(date, years * 12)
}

const SIGNS = '摩羯 水瓶 双鱼 白羊 金牛 双子 巨蟹 狮子 处女 天秤 天蝎 射手'.split(' ')
/** The day of each month on which the next sign begins. */
const SIGN_FROM = [20, 19, 21, 20, 21, 22, 23, 23, 23, 24, 23, 22]

/** The western star sign of a day of the year, such as 白羊座. */
export function starSign(m: number, d: number): string {
  return `${SIGNS[d < SIGN_FROM[m - 1]! ? m - 1 : m % 12]}座`
}
