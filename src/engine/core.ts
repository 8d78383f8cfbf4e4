/**
 * The chart of a birth: four pillars, the times they were read on, and the solar terms around it.
 *
 * Two clocks stand behind the four pillars. Year and month change everywhere at the same instant, the exact second of
 * a solar term; day and hour follow the Sun over the birthplace.
 */
import { type DateFace, faceMs, isDate, msFace } from '../calendar/dates.ts'
import { branchOf, mod, monthPillar, yearPillar } from '../calendar/ganzhi.ts'
import { solarOf } from '../calendar/lunar.ts'
import { dayAndHour, solarMonth } from '../calendar/pillars.ts'
import { QW_JQ_NAMES } from '../calendar/terms.ts'
import { birthInstant, placeOf } from './birth_instant.ts'
import { cacheChart, cachedChart, clearCharts } from './chart_cache.ts'
import type { CoreChart, CoreInput } from './core_types.ts'
import { conceptionPillar, gzSouthMonth, QW_ZI_SECT } from './cycle.ts'
import { enrolChart, genderOf, qwChartYun } from './luck.ts'
import { solarTime } from './solar_time.ts'
import { clearZones } from './zones.ts'

/** The years that the engine casts. */
export const QWC_YEAR_MIN = 1583
export const QWC_YEAR_MAX = 2200

/**
 * The chart of a birth, the same record for the same input. Null when there is none; `qwChartCore.lastError` then says
 * why, and is empty after a success.
 */
export function qwChartCore(input: CoreInput | null | undefined): CoreChart | null {
  qwChartCore.lastError = ''
  try {
    if (typeof input !== 'object' || input === null) throw new Error('bad input: not an object')
    const known = cachedChart(input)
    if (known) return known
    const chart = cast(input)
    cacheChart(input, chart)
    return chart
  } catch (error) {
    qwChartCore.lastError = (error instanceof Error && error.message) || 'error'
    return null
  }
}
qwChartCore.lastError = ''

/** Forgets all charts and time zones. */
export function qwChartCoreClear(): void {
  clearCharts()
  clearZones()
}

function cast(input: CoreInput): CoreChart {
  const cal = input.cal || 'solar'
  if (cal !== 'solar' && cal !== 'lunar') throw new Error(`unsupported cal: ${cal}`)
  const clock = Object.freeze(readClock(input, cal === 'lunar'))
  const clockMs = faceMs(clock)
  const place = placeOf(input)
  const birth = birthInstant(clock, place, input)
  const onClock = input.tst === false
  const solar = solarTime(clockMs, clock.y, birth, place, onClock)

  const tst = frozenFace(solar.tstMs)
  const { day, hour } = dayAndHour(tst, QW_ZI_SECT === 1 ? 'next' : 'same')
  const month = solarMonth(birth.utcMs)
  const year = yearPillar(month.year)
  const monthNorth = monthPillar(month.year, month.index)
  const monthHere = place.south ? gzSouthMonth(monthNorth) : monthNorth
  const [start, now, end] = [month.start / 1000, birth.utcMs / 1000, month.end / 1000] as const

  const chart: CoreChart = {
    cal,
    clock,
    clockMs,
    placeName: place.name,
    lng: place.lng,
    hasLng: place.lng !== null,
    tzStd: place.tz,
    tzid: birth.tzid,
    offMin: birth.offset / 60,
    offMode: birth.mode,
    tzStatus: birth.status,
    stdOffMin: birth.standard === null ? null : birth.standard / 60,
    dstMin: solar.saving / 60,
    yunStdOffMin: birth.luckStandard / 60,
    dst: birth.dst,
    autoDst: birth.autoDst,
    manualDst: birth.manualDst,
    utcMs: birth.utcMs,
    utc: frozenFace(birth.utcMs),
    bj: frozenFace(birth.utcMs + 28_800_000),
    lngCorrMin: place.lng === null ? null : place.lng * 4,
    lmt: solar.lmtMs === null ? null : frozenFace(solar.lmtMs),
    eotMin: solar.eotMin,
    tstMs: solar.tstMs,
    tst,
    tstMode: onClock ? 'clock' : 'solar',
    corrMin: (solar.tstMs - clockMs) / 60_000,
    dayShift: solar.dayShift,
    gzNorth: Object.freeze([year, monthNorth, day, hour] as const),
    gz: Object.freeze([year, monthHere, day, hour] as const),
    south: place.south,
    monthNorth,
    shichen: branchOf(hour),
    yangYear: mod(month.year, 2) === 0,
    sect: QW_ZI_SECT,
    jiePrev: Object.freeze({ name: jieName(month.index), utcSec: start, secSince: now - start }),
    jieNext: Object.freeze({ name: jieName(month.index + 1), utcSec: end, secUntil: end - now }),
    taiYuan: conceptionPillar(monthHere),
    yun: null,
    dayun: null,
  }
  enrolChart(chart)
  const yun = qwChartYun(chart, genderOf(input.gender))
  return Object.freeze(Object.assign(chart, { yun, dayun: yun?.dayun ?? null }))
}

const frozenFace = (ms: number): Readonly<DateFace> => Object.freeze(msFace(ms))

/** The sectional term that begins a solar month, 0 being the 寅 month. */
const jieName = (month: number) => QW_JQ_NAMES[(2 * month) % 24]!

/** The entered time as a Gregorian date, checked. */
function readClock(input: CoreInput, lunar: boolean): DateFace {
  const all = [input.y, input.m, input.d, input.h, input.mi].map(wholeNumber)
  const [y = 0, m = 0, d = 0, h = 0, mi = 0] = all
  if (!all.every(Number.isFinite)) throw new Error('bad date input: y/m/d/h/mi must all be finite numbers')
  if (!all.every(Number.isInteger)) throw new Error('bad date input: y/m/d/h/mi must be integers')
  if (m < 1 || m > 12 || d < 1 || d > 31 || h < 0 || h > 23 || mi < 0 || mi > 59) {
    throw new Error('bad date input: out of range')
  }
  checkYear(y)
  if (!lunar) {
    if (!isDate(y, m, d)) throw new Error(`bad date input: no such day ${y}-${m}-${d}`)
    return { y, m, d, h, mi, s: 0 }
  }
  const leap = isLeap(input.leap)
  const date = solarOf({ year: y, month: m, leap, day: d })
  if (!date) throw new Error(`bad date input: no such lunar day ${y}-${leap ? 'leap ' : ''}${m}-${d}`)
  checkYear(date.y)
  return { ...date, h, mi, s: 0 }
}

function checkYear(y: number): void {
  if (y < QWC_YEAR_MIN || y > QWC_YEAR_MAX) {
    throw new Error(`bad date input: year must be within ${QWC_YEAR_MIN}-${QWC_YEAR_MAX}`)
  }
}

/** A number as it is, a short decimal text as its number, NaN for anything else. */
function wholeNumber(value: unknown): number {
  if (typeof value === 'number') return value
  const digits = typeof value === 'string' ? value.trim() : ''
  return digits.length <= 12 && /^-?\d+$/.test(digits) ? Number(digits) : Number.NaN
}

const isLeap = (value: unknown) => value === true || value === 1 || value === '1'
