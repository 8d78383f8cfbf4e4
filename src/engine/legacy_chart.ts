/**
 * Charts of years that the engine does not cover: clock time as Beijing's, without place or Sun. They stand in for a
 * `CoreChart`, so every reader must bear the fields that they lack.
 */
import { type DateFace, faceMs, isDate, msFace } from '../calendar/dates.ts'
import { solarOf } from '../calendar/lunar.ts'
import { luckStart, pillarsOf } from '../calendar/pillars.ts'
import type { Gender } from './chart_input.ts'
import type { CoreInput, LuckPillar, Pillars } from './core_types.ts'
import { conceptionPillar, gzSouthMonth, ppZiSect } from './cycle.ts'
import { luckPillars } from './luck.ts'

export interface LegacyChart {
  readonly legacy: true
  /** The moment of the chart, summer time taken off; `clock` and `tst` are the same. */
  readonly solar: Readonly<DateFace>
  readonly clock: Readonly<DateFace>
  readonly tst: Readonly<DateFace>
  readonly gz: Pillars
  readonly gzNorth: Pillars
  readonly south: boolean
  readonly hasLng: false
  readonly lng: null
  readonly tzStd: null
  readonly tzid: ''
  readonly offMin: 480 | 540
  readonly dst: boolean
  readonly dstMin: 0 | 60
  readonly corrMin: 0 | -60
  readonly taiYuan: string
  /** No term is ever near. */
  readonly jiePrev: { readonly secSince: number }
  readonly jieNext: { readonly secUntil: number }
  readonly tstMode?: undefined
  readonly offMode?: undefined
  readonly tstMs?: undefined
  readonly clockMs?: undefined
}

export interface LegacyLuck {
  readonly legacy: true
  readonly forward: boolean
  /** Time from birth to the first luck pillar. */
  readonly startYear: number
  readonly startMonth: number
  readonly startDay: number
  readonly birthYear: number
  readonly dayun: readonly LuckPillar[]
  readonly startSolar?: undefined
  readonly pre?: undefined
  readonly firstYear?: undefined
}

/** Beyond it the calendar has no terms to trust. */
const LAST_YEAR = 3000

const FAR = { secSince: 1e9, secUntil: 1e9 }

/** The chart of an input without place, zone or longitude; null for any other and for a date that does not exist. */
export function legacyChart(input: CoreInput): LegacyChart | null {
  if (input.place || input.tzid || input.lng !== undefined) return null
  const entered = momentOf(input)
  if (!entered) return null
  const dst = input.dst === true
  const moment = Object.freeze(dst ? msFace(faceMs(entered) - 3_600_000) : entered)
  const { year, month, day, hour } = pillarsOf(moment, ppZiSect() === 2 ? 'same' : 'next')
  const south = input.south === true
  const monthHere = south ? gzSouthMonth(month) : month
  return Object.freeze({
    legacy: true,
    solar: moment,
    clock: moment,
    tst: moment,
    gz: Object.freeze([year, monthHere, day, hour] as const),
    gzNorth: Object.freeze([year, month, day, hour] as const),
    south,
    hasLng: false,
    lng: null,
    tzStd: null,
    tzid: '',
    offMin: dst ? 540 : 480,
    dst,
    dstMin: dst ? 60 : 0,
    corrMin: dst ? -60 : 0,
    taiYuan: conceptionPillar(monthHere),
    jiePrev: FAR,
    jieNext: FAR,
  })
}

function momentOf(input: CoreInput): DateFace | null {
  const [y = 0, m = 0, d = 0, h = 0, mi = 0] = [input.y, input.m, input.d, input.h, input.mi].map(Number)
  if (!(h >= 0 && h < 24 && mi >= 0 && mi < 60) || h % 1 || mi % 1) return null
  const date = input.cal === 'lunar' ? solarOf({ year: y, month: m, leap: input.leap === true, day: d }) : { y, m, d }
  return date && isDate(date.y, date.m, date.d) && date.y <= LAST_YEAR ? { ...date, h, mi, s: 0 } : null
}

/** The luck schedule of such a chart. */
export function legacyLuck(chart: LegacyChart, gender: Gender): LegacyLuck {
  const { forward, years, months, days, start } = luckStart(chart.solar, gender)
  const birthYear = chart.clock.y
  return {
    legacy: true,
    forward,
    startYear: years,
    startMonth: months,
    startDay: days,
    birthYear,
    dayun: luckPillars(chart.gz[1], chart.gzNorth[1], forward, start.y, birthYear),
  }
}
