/** What the result screen shows: read by luck levels, documents, comparison and posters, written by the renders alone. */
import type { DateFace } from '../../calendar/dates.ts'
import type { AnyChart, PlaceSummary } from '../../engine/birth_chart.ts'
import type { Gender } from '../../engine/chart_input.ts'
import type { LuckInfo } from '../../engine/core_types.ts'
import type { Wx } from '../../engine/elements.ts'
import type { LegacyLuck } from '../../engine/legacy_chart.ts'
import type { LuckWrapper } from '../../engine/pillar_wrappers.ts'
import type { ShenShaStar } from '../../engine/stars.ts'

export type ElementCounts = Readonly<Record<Wx, number>>

/** The years from birth to the first luck pillar. */
export interface PreLuckSpan {
  readonly startYear: number
  readonly endYear: number
  readonly startAge: 1
  readonly endAge: number
  /** The hour pillar, from which minor luck is counted; empty when the hour is unknown. */
  readonly hgz: string
  readonly forward: boolean
}

/** The chart on screen, written whole by each render. */
export interface ShownChartData {
  dayGan: string
  /** Empty for a chart without a date. */
  daYun: readonly LuckWrapper[]
  gans: readonly string[]
  /** The month's in the chart's hemisphere. */
  zhis: readonly string[]
  gender: Gender
  south: boolean
  northMonth: string
  /** The birth hour is unknown: the fourth pillar is that of noon and is never shown. */
  hu: boolean
  pre: PreLuckSpan | null
  gz4: readonly string[]
  ex: ShownExtra
}

/** Values of each pillar, four each, and of the whole chart. */
export interface ShownExtra {
  /** Known by its pillars alone: no date, no luck, no palaces. */
  gzMode: boolean
  mainStar: readonly string[]
  hide: readonly (readonly string[])[]
  hideStar: readonly (readonly string[])[]
  /** The growth stage of the day stem on each branch. */
  xingYun: readonly string[]
  /** The growth stage of each stem on its own branch. */
  ziZuo: readonly string[]
  kong: readonly string[]
  nayin: readonly string[]
  taiYuan: string
  mingGong: string
  shenGong: string
  ssArr: readonly (readonly ShenShaStar[])[]
  /** How often each element occurs among stems and branches. */
  cnt: ElementCounts
  /** The strongest and the weakest element. */
  dom: Wx
  weak: Wx
  yunR: LuckInfo | LegacyLuck | null
  /** The face that day and hour were read on, and the clock's. */
  solar: DateFace | null
  civ: DateFace | null
}

/** What the last result was drawn from, kept to draw it again. */
export type ResultRenderState =
  | {
      type: 'solar'
      solar: DateFace
      name: string
      gender: Gender
      bjSolar: DateFace
      place: PlaceSummary | null
      south: boolean
      core: AnyChart
      hu: boolean
    }
  | { type: 'gz'; gan: readonly string[]; zhi: readonly string[]; name: string; gender: Gender }

export let ppData: ShownChartData | null = null
export let ppLastRender: ResultRenderState | null = null

export function setShownData(data: ShownChartData, state: ResultRenderState): void {
  ppData = data
  ppLastRender = state
}
