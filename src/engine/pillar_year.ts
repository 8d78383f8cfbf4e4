/**
 * A year seen from its pillars: which day lies in which solar month, and which pillars can stand together. All times
 * are Beijing's clock; no birthplace takes part.
 */
import { BRANCHES, monthPillar, type Pillar, pillarAt, pillarIndex, stemOf } from '../calendar/ganzhi.ts'
import { solarMonth } from '../calendar/pillars.ts'
import { termMoment } from '../calendar/terms.ts'
import { gzDayLo, gzHours, gzIsLateZi, ppGZDayIdx, ppZiSect, QW_ZI_SECT } from './cycle.ts'
import { type FeasGrid, QW_GZ_FEAS } from './feasible.ts'

/** Seconds from UTC to Beijing's clock. */
const BEIJING = 28_800
const DAY = 86_400

/** The day of a pillar, or its part within one solar month. */
export interface PillarDay {
  /** The pillars of its month, in their northern form, and of the day. */
  mg: Pillar
  dg: Pillar
  /** Its date, in days since 1970-01-01. */
  date: number
  /** Its first and its last second, counted from the date's midnight. */
  lo: number
  hi: number
}

/** The days from 立春 to the next, in their order. A day on which the month changes comes twice. */
export function ppGZScanYear(year: number, sect = QW_ZI_SECT): PillarDay[] {
  const start = gzDayLo(sect)
  const days: PillarDay[] = []
  for (const { mg, from, to } of monthsOf(year)) {
    for (let date = dateAt(from, start); date <= dateAt(to - 1, start); date++) {
      const lo = Math.max(start, from - date * DAY)
      const hi = Math.min(start + DAY, to - date * DAY) - 1
      // a rest of less than a minute holds no time that could be entered
      if (lo <= start + DAY - 60) days.push({ mg, dg: pillarAt(ppGZDayIdx(date)), date, lo, hi })
    }
  }
  return days
}

/**
 * The time that stands for a double hour on a day, in seconds from the date's midnight: its middle, or the first whole
 * minute that the day has of it. Undefined when the day has no such hour.
 */
export function gzHourAt({ dg, lo, hi }: PillarDay, hour: string, sect = QW_ZI_SECT): number | undefined {
  const place = gzHours(stemOf(dg), sect).indexOf(hour as Pillar)
  if (place < 0) return undefined
  // the second 子 hour of a day that ends at midnight is half as long
  const late = gzIsLateZi(dg, hour, sect)
  const middle = late ? DAY - 3600 : place * 7200
  const from = Math.max(lo, late ? middle : middle - 3600)
  const to = Math.min(hi, middle + 3599)
  const time = from <= middle && middle <= to ? middle : Math.ceil(from / 60) * 60
  return time <= to ? time : undefined
}

/** What can stand together in a year. Months count from the 寅 month, days by their pillars' place in the cycle. */
export interface PillarYearData {
  g: FeasGrid
  /** The dates of each month, in days since 1970-01-01. */
  dt: readonly (readonly (number | undefined)[])[]
}

export function ppGZYearData(year: number, table = ppGZFeasT()): PillarYearData {
  const start = gzDayLo()
  const dt = monthsOf(year).map(({ from, to }) => {
    const dates: number[] = []
    for (let date = dateAt(from, start); date <= dateAt(to, start); date++) dates[ppGZDayIdx(date)] = date
    return dates
  })
  return { g: table?.grid(year) ?? scannedGrid(year), dt }
}

/** The table of feasible pillars, if it was made for the rule by which days change. */
function ppGZFeasT(): typeof QW_GZ_FEAS | null {
  return QW_GZ_FEAS.ok && QW_GZ_FEAS.sect === ppZiSect() ? QW_GZ_FEAS : null
}

function scannedGrid(year: number): FeasGrid {
  const months = monthsOf(year).map(({ mg }) => mg)
  const grid = months.map(() => new Array<number>(60).fill(0))
  for (const day of ppGZScanYear(year)) {
    const hours = gzHours(stemOf(day.dg)).slice(0, BRANCHES.length)
    hours.forEach((hour, branch) => {
      if (gzHourAt(day, hour) !== undefined) grid[months.indexOf(day.mg)]![pillarIndex(day.dg)]! |= 1 << branch
    })
  }
  return grid
}

/** The solar months of a pillar year: their pillars, and on Beijing's clock the seconds of their own and the next term. */
function monthsOf(year: number): { mg: Pillar; from: number; to: number }[] {
  let next = termMoment(year, 0)
  return BRANCHES.map(() => {
    const { index, start, end } = solarMonth(next)
    next = end
    return { mg: monthPillar(year, index), from: start / 1000 + BEIJING, to: end / 1000 + BEIJING }
  })
}

/** The date of the pillar day that a moment lies in. */
function dateAt(seconds: number, dayStart: number): number {
  return Math.floor((seconds - dayStart) / DAY)
}
