/**
 * Which month, day and hour pillars can stand together in a year: a packed table made from the solar terms, so that
 * the pillar pickers need not scan a year at every change.
 *
 * Months count from the 寅 month, days and hour pillars by their place in the sixty-cycle. The double-hour in which a
 * term falls belongs to the month before it and to the month after it.
 */
import { qwHash } from '../base/hash.ts'
import { mod } from '../calendar/ganzhi.ts'
import { CELLS, FIRST, LAST, SUM } from './feasible.data.ts'

export interface FeasCell {
  /** The day on which the month begins, and the branch number of the hour. */
  d0: number
  h0: number
  /** Days of the month, the first and the last one included. */
  n: number
  /** The branch number of the hour in which the month ends. */
  h1: number
}

/** For each month and each of the sixty days a mask of twelve hours: bit 0 for 子. */
export type FeasGrid = readonly (readonly number[])[]

export interface FeasPick {
  /** The months, days and hour pillars that fit, each list leaving its own choice out of account. */
  m: number[]
  d: number[]
  t: number[]
  /** How many days and hours fit the whole choice. */
  days: number
  hours: number
}

export interface FeasData {
  v: number
  /** The day-change rule that the table was made with. */
  sect: number
  y0: number
  y1: number
  n: number
  sum: string
  d: string
}

const ALL_HOURS = 0xfff
const KEPT_GRIDS = 40

/** The table with its accessors. Damaged data answers nothing. */
export function feasTable(data: FeasData) {
  const { y0, y1, n, sum, d } = data
  const ok = d.length === n * 4 && n === (y1 - y0 + 1) * 12 && qwHash(d).toString(16).padStart(8, '0') === sum
  const grids = new Map<number, FeasGrid>()

  function cell(year: number, month: number): FeasCell | null {
    if (!ok || !(year >= y0 && year <= y1 && month >= 0 && month <= 11)) return null
    const at = ((year - y0) * 12 + month) * 4
    let value = Number.parseInt(d.slice(at, at + 4), 36)
    const take = (base: number) => {
      const digit = value % base
      value = (value - digit) / base
      return digit
    }
    const [h1, days, h0] = [take(12), take(34), take(12)]
    return days ? { d0: value, h0, n: days, h1 } : null
  }

  /** The grid of a year; null when the table is damaged or lacks the year. */
  function grid(year: number): FeasGrid | null {
    if (!ok || !(year >= y0 && year <= y1)) return null
    let made = grids.get(year)
    if (!made) {
      made = Array.from({ length: 12 }, (_, month) => monthMasks(cell(year, month)))
      if (grids.size >= KEPT_GRIDS) grids.delete(grids.keys().next().value!)
      grids.set(year, made)
    }
    return made
  }

  return Object.freeze({ ...data, ok, cell, grid, i60, hourOf, pick, fits, mask })
}

function monthMasks(cell: FeasCell | null): number[] {
  const masks = new Array<number>(60).fill(0)
  if (!cell) return masks
  const last = (cell.d0 + cell.n - 1) % 60
  for (let i = 0; i < cell.n; i++) masks[(cell.d0 + i) % 60] = ALL_HOURS
  masks[cell.d0]! &= ALL_HOURS << cell.h0
  masks[last]! &= (1 << (cell.h1 + 1)) - 1
  return masks
}

/** The place in the cycle of a stem number and a branch number. */
function i60(stem: number, branch: number): number {
  return mod(6 * stem - 5 * branch, 60)
}

/** The hour pillar of a branch on a day. */
function hourOf(day: number, branch: number): number {
  return (day * 12 + branch) % 60
}

/** What fits a choice of month, day and hour pillar, -1 standing for any. */
function pick(grid: FeasGrid | null, month: number, day: number, hour: number): FeasPick {
  const months = new Set<number>()
  const days = new Set<number>()
  const hours = new Set<number>()
  let [dayCount, hourCount] = [0, 0]
  grid?.forEach((masks, m) => {
    masks.forEach((open, d) => {
      const fitting = hour < 0 ? open : hourOf(d, hour % 12) === hour ? open & (1 << (hour % 12)) : 0
      const monthFits = month < 0 || month === m
      const dayFits = day < 0 || day === d
      if (fitting && dayFits) months.add(m)
      if (fitting && monthFits) days.add(d)
      if (!monthFits || !dayFits) return
      for (let branch = 0; branch < 12; branch++) {
        if (open & (1 << branch)) hours.add(hourOf(d, branch))
        if (fitting & (1 << branch)) hourCount++
      }
      if (fitting) dayCount++
    })
  })
  const sorted = (set: Set<number>) => [...set].sort((a, b) => a - b)
  return { m: sorted(months), d: sorted(days), t: sorted(hours), days: dayCount, hours: hourCount }
}

/** Whether any day fits a choice. */
function fits(grid: FeasGrid | null, month: number, day: number, hour: number): boolean {
  return pick(grid, month, day, hour).days > 0
}

/** The hours of a day in a month, 0 when there are none. */
function mask(grid: FeasGrid | null, month: number, day: number): number {
  return grid?.[month]?.[day] ?? 0
}

/** The table of the years 1801 to 2099. */
export const QW_GZ_FEAS = feasTable({
  v: 1,
  sect: 1,
  y0: FIRST,
  y1: LAST,
  n: (LAST - FIRST + 1) * 12,
  sum: SUM,
  d: CELLS,
})
