/** The four pillars of a moment on Beijing's clock, and the luck that starts from it. */
import {
  addDays,
  addMonths,
  addYears,
  BEIJING_MS,
  beijingDay,
  DAY_MS,
  type DateFace,
  dayNumber,
  faceMs,
} from './dates.ts'
import { mod, monthPillar, type Pillar, pillarAt, yearPillar } from './ganzhi.ts'
import { termMoment } from './terms.ts'

export interface FourPillars {
  year: Pillar
  month: Pillar
  day: Pillar
  hour: Pillar
}

/** A solar month: it begins with a sectional term (立春, 惊蛰 …) and lasts until the next one. */
export interface SolarMonth {
  /** The pillar year, which begins at 立春. */
  year: number
  /** 0 for the 寅 month that 立春 begins, 11 for the 丑 month. */
  index: number
  /** The moment that began it, in ms since 1970 UTC. */
  start: number
  /** The moment that begins the next one. */
  end: number
}

/** At which instant of its day a term changes year and month: at its exact second, or when the day begins. */
export type Change = 'moment' | 'day'

/** The solar month of a moment (ms since 1970 UTC); a moment at a term's very second belongs to the new month. */
export function solarMonth(ms: number, change: Change = 'moment'): SolarMonth {
  // a whole day changes when its last second has passed the term
  const at = change === 'day' ? (beijingDay(ms) + 1) * DAY_MS - BEIJING_MS - 1 : ms
  let year = new Date(ms + BEIJING_MS).getUTCFullYear()
  if (at < termMoment(year, 0)) year--
  // month 12 is the first of the next year
  const begin = (month: number) => termMoment(year, 2 * month)
  let index = 0
  while (index < 11 && at >= begin(index + 1)) index++
  return { year, index, start: begin(index), end: begin(index + 1) }
}

/** The pillar of a calendar day. */
export function dayPillar(y: number, m: number, d: number): Pillar {
  return pillarAt(dayNumber(y, m, d) + 17)
}

/**
 * The pillars of day and hour on a clock's face. From 23:00 on the hour belongs to the next day; `zi` says whether the
 * day pillar does so too ('next') or waits for midnight ('same').
 */
export function dayAndHour(face: DateFace, zi: 'next' | 'same'): Pick<FourPillars, 'day' | 'hour'> {
  const day = dayNumber(face.y, face.m, face.d) + 17
  const next = face.h === 23 ? day + 1 : day
  return {
    day: pillarAt(zi === 'next' ? next : day),
    // 甲 and 己 days begin with 甲子
    hour: pillarAt(next * 12 + (Math.floor((face.h + 1) / 2) % 12)),
  }
}

/** The four pillars of a moment on Beijing's clock; for `zi` see `dayAndHour`. */
export function pillarsOf(face: DateFace, zi: 'next' | 'same', change: Change = 'moment'): FourPillars {
  const { year, index } = solarMonth(faceMs(face) - BEIJING_MS, change)
  return { year: yearPillar(year), month: monthPillar(year, index), ...dayAndHour(face, zi) }
}

/** Time from birth to the first luck pillar. */
export interface LuckSpan {
  years: number
  months: number
  days: number
}

/**
 * The luck span between two wall-clock moments (face ms), birth and term in their order. Three days make a year, one
 * day four months, one double-hour ten days; the evening from 21:00 to midnight is a single slot of its day.
 */
export function luckSpan(from: number, to: number): LuckSpan {
  let slots = slotOf(to) - slotOf(from)
  let whole = Math.floor(to / DAY_MS) - Math.floor(from / DAY_MS)
  if (slots < 0) {
    slots += 12
    whole--
  }
  const months = whole * 4 + Math.floor(slots / 3)
  return { years: Math.floor(months / 12), months: months % 12, days: (slots % 3) * 10 }
}

function slotOf(ms: number): number {
  const hour = Math.floor(mod(ms, DAY_MS) / 3_600_000)
  return hour === 23 ? 11 : Math.floor((hour + 1) / 2)
}

export interface LuckStart extends LuckSpan {
  /** Whether the luck pillars follow the month pillar forward. */
  forward: boolean
  /** The clock at which the first luck pillar starts. */
  start: DateFace
}

/** When the luck pillars of a birth on Beijing's clock start; gender is 1 for male, 0 for female. */
export function luckStart(face: DateFace, gender: 0 | 1): LuckStart {
  const birth = faceMs(face)
  const month = solarMonth(birth - BEIJING_MS)
  const forward = (mod(month.year, 2) === 0) === (gender === 1)
  const span = forward ? luckSpan(birth, month.end + BEIJING_MS) : luckSpan(month.start + BEIJING_MS, birth)
  return { forward, ...span, start: addDays(addMonths(addYears(face, span.years), span.months), span.days) }
}
