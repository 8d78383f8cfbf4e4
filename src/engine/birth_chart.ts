/**
 * From the birth data of a form or a record to its chart and back: the time basis, the engine's input, the chart for
 * years that the engine lacks, and the shapes that screens show.
 */
import { port } from '../base/port.ts'
import { asText } from '../base/storage.ts'
import { ymd } from '../calendar/date_text.ts'
import type { DateFace } from '../calendar/dates.ts'
import { HIDDEN_STEMS, isBranch, nayin, type Stem } from '../calendar/ganzhi.ts'
import type { ChartInput, Gender, PlaceToken } from './chart_input.ts'
import { QWC_YEAR_MAX, QWC_YEAR_MIN, qwChartCore } from './core.ts'
import type { CoreChart, CoreInput, LuckInfo } from './core_types.ts'
import { xunKong } from './cycle.ts'
import { diShi, type ShiShen, shiShen } from './elements.ts'
import { type LegacyChart, type LegacyLuck, legacyChart, legacyLuck } from './legacy_chart.ts'
import { qwChartYun } from './luck.ts'

/** A chart of the engine, or the one that stands in for it outside the engine's years. */
export type AnyChart = CoreChart | LegacyChart

/** The famous person on show, as far as their birth goes. */
export interface FamousBirth {
  year: number
  month: number
  day: number
  /** Missing or negative when unknown. */
  hour?: number
  minute?: number
  /** Empty when unknown. */
  place: PlaceToken
}

export const chartSettings = port({
  /** The user's stored setting of a name. */
  read: (_key: 'qw_tst'): string | null => null,
  /** The famous person on show in the famous view. */
  famousBirth: (): FamousBirth | null => null,
  /** Whether the famous-people library casts by true solar time. */
  famousTstOn: (): boolean => false,
  /** The circulated chart of the famous person on show, when the library casts by clock time. */
  famousClockFor: (_input: ChartInput): TrueSolarResult | null => null,
})

/** Whether charts are cast by true solar time when nothing else decides. */
export function qwTstOn(): boolean {
  return chartSettings.read('qw_tst') !== '0'
}

type Given = ChartInput | null | undefined

/** Whether a chart was found from its four pillars. */
export function ppTstIsGz(input: Given): boolean {
  return input?.src === 'ganzhi' && Array.isArray(input.gan) && Array.isArray(input.zhi)
}

/** The time basis that a record is pinned to; empty when it follows the setting. */
export function ppTstPinOf(input: Given): 'clock' | 'solar' | '' {
  if (input?.tstMode === 'clock' || input?.tstMode === 'solar') return input.tstMode
  return ppTstIsGz(input) ? 'solar' : ''
}

/** The pin's first letter. */
export function ppTstPinKey(input: Given): 'c' | 's' | '' {
  return ppTstPinOf(input).charAt(0) as 'c' | 's' | ''
}

/** The time basis on which a chart is cast: its pin, its caller's choice, the setting. */
export function ppTstModeOf(input: Given): 'clock' | 'solar' {
  const pin = ppTstPinOf(input)
  if (pin) return pin
  if (typeof input?.tst === 'boolean') return input.tst ? 'solar' : 'clock'
  return input?._famous === true || qwTstOn() ? 'solar' : 'clock'
}

/** The engine's input for a chart. Fields from records are checked here, whatever their type says. */
export function ppCoreIn(input: ChartInput): CoreInput {
  const place = asText(input.place)
  const core: CoreInput = {
    cal: input.cal === 'lunar' ? 'lunar' : 'solar',
    y: Number(input.y),
    m: Number(input.m),
    d: Number(input.d),
    h: Number(input.h),
    mi: Number(input.mi) || 0,
    leap: !!input.leap,
    place,
    dist: place && asText(input.dist),
    dst: (input.dst as unknown) === 'auto' ? 'auto' : !!input.dst,
    south: input.south === true,
  }
  if (!place && asText(input.tzid)) core.tzid = asText(input.tzid)
  if (!place && isNumeric(input.lng)) core.lng = Number(input.lng)
  if (ppTstModeOf(input) === 'clock') core.tst = false
  return core
}

function isNumeric(value: unknown): boolean {
  return value !== undefined && value !== null && value !== '' && Number.isFinite(Number(value))
}

/** The chart of a birth, or null for a date that does not exist. */
export function ppCoreOf(input: ChartInput): AnyChart | null {
  const core = ppCoreIn(input)
  const chart = qwChartCore(core)
  const year = Number(core.y)
  if (chart || !Number.isInteger(year) || (year >= QWC_YEAR_MIN && year <= QWC_YEAR_MAX)) return chart
  if (!core.place) return legacyChart(core)
  // the place is left out, but not its hemisphere
  const { cal, y, m, d, h, mi, leap, dst } = core
  return legacyChart({ cal, y, m, d, h, mi, leap, dst, south: core.south || core.place.split('|')[3] === '1' })
}

/** One of the times of any chart: the clock, the face of the day and hour pillars, or Beijing's clock. */
export function ppCoreSolar(core: AnyChart, face: 'clock' | 'tst' | 'bj'): Readonly<DateFace> {
  return core.legacy ? core.solar : core[face]
}

/** A copy of a chart's northern pillars. */
export function ppPillarsAt(input: ChartInput): string[] | null {
  const core = ppCoreOf(input)
  return core && [...core.gzNorth]
}

/** From the clock to the face of the day and hour pillars, in whole seconds. */
export function ppCorrSecOf(core: AnyChart | null): number {
  if (!core) return 0
  return core.legacy ? core.corrMin * 60 : Math.floor(core.tstMs / 1000) - core.clockMs / 1000
}

/** What screens say about the birthplace and the time there. */
export interface PlaceSummary {
  /** With the district behind it; 未知地 without a place. */
  name: string
  city: string
  dist: string
  prov: string
  lng: number | null
  /** The place's own hours from UTC. */
  tz: number | null
  /** Minutes from UTC that the clock was read with. */
  off: number
  corr?: number
  corrSec?: number
  dst: boolean
  dstMin: number
  south: boolean
  /** The correction moves the birth across a sectional term. */
  cross: boolean
  tzid: string
  legacy: boolean
  mode: string
  /** Cast on clock time. */
  clk: boolean
  /** The clock's date as YYYY-MM-DD. */
  cday: string
  /** The city whose longitude stood in for the device's zone. */
  est?: string
  /** A famous person's circulated chart. */
  famClock?: boolean
}

export interface TrueSolarResult {
  /** The birthplace's clock, not Beijing's. */
  bj: Readonly<DateFace>
  /** The face of the day and hour pillars. */
  solar: Readonly<DateFace>
  /** From the one to the other in minutes, with their fraction. */
  corr: number
  corrSec: number
  core: AnyChart
  /** Null for a chart with neither place nor zone nor summer time. */
  place: PlaceSummary | null
}

/** The chart of an input with its times and its place; null for a date that does not exist. */
export function ppTstOf(input: ChartInput): TrueSolarResult | null {
  const circulated = chartSettings.famousClockFor(input)
  if (circulated) return circulated
  const core = ppCoreOf(ppFamTstPin(input) ? { ...input, tst: true } : input)
  if (!core) return null
  return {
    bj: ppCoreSolar(core, 'clock'),
    solar: ppCoreSolar(core, 'tst'),
    corr: core.corrMin,
    corrSec: ppCorrSecOf(core),
    core,
    place: asText(input.place) || core.dst || core.tzid ? summaryOf(input, core) : null,
  }
}

function summaryOf(input: ChartInput, core: AnyChart): PlaceSummary {
  const city = asText(input.place).split('|')[0]!
  const dist = city ? asText(input.dist).split('|')[0]! : ''
  const prov = asText(input.prov)
  const clk = core.tstMode === 'clock'
  const seconds = core.corrMin * 60
  return {
    name: (dist ? `${city}·${dist}` : city) || '未知地',
    city,
    dist,
    prov: prov.includes('未知') ? '' : prov,
    lng: core.lng,
    tz: core.tzStd,
    off: core.offMin,
    corr: core.corrMin,
    corrSec: ppCorrSecOf(core),
    dst: core.dst || (clk && core.dstMin > 0),
    dstMin: core.dstMin,
    south: core.south,
    cross: seconds > 0 ? core.jieNext.secUntil <= seconds : core.jiePrev.secSince < -seconds,
    tzid: core.tzid,
    legacy: !!core.legacy,
    mode: core.offMode ?? '',
    clk,
    cday: ymd(core.clock),
  }
}

/** Whether an input is the famous person on show while their library casts by true solar time, whatever the setting. */
function ppFamTstPin(input: ChartInput): boolean {
  const birth = chartSettings.famousBirth()
  if (!birth?.place || typeof input.tst === 'boolean' || !chartSettings.famousTstOn()) return false
  const hour = birth.hour !== undefined && birth.hour >= 0 ? birth.hour : 12
  return (
    input.place === birth.place &&
    Number(input.y) === birth.year &&
    Number(input.m) === birth.month &&
    Number(input.d) === birth.day &&
    Number(input.h) === hour &&
    (Number(input.mi) || 0) === (birth.minute ?? 0)
  )
}

/** The luck schedule of a chart; a gender other than male counts as female. */
export function ppYunOf(core: AnyChart | null | undefined, gender: unknown): LuckInfo | LegacyLuck | null {
  if (!core) return null
  const sex: Gender = gender === 1 || gender === true || gender === '1' ? 1 : 0
  return core.legacy ? legacyLuck(core, sex) : qwChartYun(core, sex)
}

/** What a pillar table shows under a pillar. */
export interface PillarColumn {
  /** The ten god of the stem. */
  main: ShiShen | ''
  hide: Stem[]
  /** The ten god of each hidden stem. */
  hideStar: (ShiShen | '')[]
  /** The growth stage of the day stem. */
  xingYun: string
  /** The void branches. */
  kong: string
  nayin: string
}

/** The column of a pillar seen from the day stem. Unknown characters give empty texts. */
export function gzPillarCol(dayStem: string, stem: string, branch: string): PillarColumn {
  const hide = isBranch(branch) ? [...HIDDEN_STEMS[branch]] : []
  return {
    main: shiShen(dayStem, stem),
    hide,
    hideStar: hide.map(hidden => shiShen(dayStem, hidden)),
    xingYun: diShi(dayStem, branch),
    kong: xunKong(stem, branch),
    nayin: nayin(stem + branch) || '—',
  }
}
