/** What the result screen shows: read by luck levels, documents, comparison and posters, written by the renders alone. */
import type { DateFace } from '../../calendar/dates.ts'
import type { AnyChart, PlaceSummary } from '../../engine/adapter.ts'
import type { Gender } from '../../engine/chart_input.ts'
import type { LegacyLuck } from '../../engine/legacy_chart.ts'
import type { LuckInfo } from '../../engine/luck.ts'
import type { LuckWrapper, YearWrapper } from '../../engine/pillar_wrappers.ts'
import type { ShenShaStar } from '../../engine/stars.ts'

/** The years before the first luck pillar, as one pillar of their own. */
export interface PreLuck {
  readonly startYear: number
  readonly endYear: number
  readonly startAge: number
  readonly endAge: number
  readonly years: readonly YearWrapper[]
}

/** The chart on screen, written whole by each render. */
export interface ShownChartData {
  dayGan: string
  daYun: readonly LuckWrapper[]
  gans: readonly string[]
  /** The month's in the chart's hemisphere. */
  zhis: readonly string[]
  gender: Gender
  south: boolean
  northMonth: string
  /** The birth hour is unknown. */
  hu: boolean
  pre: PreLuck | null
  gz4: readonly string[]
  ex: ShownExtra
}

/** Values of each pillar, four each, and of the whole chart. */
export interface ShownExtra {
  mainStar: readonly string[]
  hide: readonly (readonly string[])[]
  hideStar: readonly (readonly string[])[]
  xingYun: readonly string[]
  ziZuo: readonly string[]
  kong: readonly string[]
  nayin: readonly string[]
  taiYuan: string
  mingGong: string
  shenGong: string
  ssArr: readonly (readonly ShenShaStar[])[]
  cnt: Readonly<Record<string, number>>
  /** The strongest and the weakest element. */
  dom: string
  weak: string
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
