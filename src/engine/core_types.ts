/** What goes into the chart engine and what comes out of it. */
import type { DateFace } from '../calendar/dates.ts'
import type { Branch, Pillar } from '../calendar/ganzhi.ts'
import type { DistrictToken, Gender, PlaceToken } from './chart_input.ts'
import type { WallStatus } from './zones.ts'

/** What the engine reads. Numbers may come as decimal text, as selects and old records hold them. */
export interface CoreInput {
  /** `solar` when missing. */
  cal?: string
  y?: number | string
  m?: number | string
  d?: number | string
  h?: number | string
  mi?: number | string
  leap?: boolean
  place?: PlaceToken
  dist?: DistrictToken
  /** Degrees east, hours from UTC and IANA zone: only without a place. */
  lng?: number | string
  tz?: number | string
  tzid?: string
  /** The clock was on summer time; `auto` asks the zone database. */
  dst?: boolean | 0 | 1 | '0' | '1' | 'true' | 'auto'
  south?: boolean
  /** 1 takes the later reading of a time that the clock showed twice. */
  fold?: 0 | 1
  /** False reads day and hour off the clock instead of the Sun. */
  tst?: boolean
  /** With a gender the luck schedule is part of the chart. */
  gender?: unknown
}

/** Pillars of year, month, day and hour. */
export type Pillars = readonly [Pillar, Pillar, Pillar, Pillar]
type Face = Readonly<DateFace>

/**
 * How the offset was found. `auto`: by the zone database; `manual`: the entered summer-time flag overrode it; `lmt`: the
 * zone had no standard time yet, so local mean time of the longitude; `fixed`: no zone, the place's offset.
 */
export type OffsetMode = 'fixed' | 'lmt' | 'auto' | 'manual'

/** A chart of the engine. It is frozen and shared by all who ask for the same birth: copy before you change. */
export interface CoreChart {
  readonly legacy?: undefined
  readonly cal: 'solar' | 'lunar'
  /** The entered time; a lunar date is converted. */
  readonly clock: Face
  readonly clockMs: number
  readonly placeName: string
  /** Degrees east; the district's when it has one. */
  readonly lng: number | null
  readonly hasLng: boolean
  /** The place's own hours from UTC. */
  readonly tzStd: number | null
  /** The zone used; empty without one. */
  readonly tzid: string
  /** Minutes from UTC that the clock was read with. */
  readonly offMin: number
  readonly offMode: OffsetMode
  readonly tzStatus: WallStatus | ''
  readonly stdOffMin: number | null
  /** Minutes of summer time taken off. */
  readonly dstMin: number
  /** Minutes from UTC of the clock that luck is counted on. */
  readonly yunStdOffMin: number
  readonly dst: boolean
  readonly autoDst: boolean | null
  readonly manualDst: boolean
  readonly utcMs: number
  readonly utc: Face
  /** Beijing's clock. */
  readonly bj: Face
  /** Minutes from UTC to local mean time. */
  readonly lngCorrMin: number | null
  readonly lmt: Face | null
  readonly eotMin: number
  /** The face on which day and hour were read. */
  readonly tstMs: number
  readonly tst: Face
  readonly tstMode: 'solar' | 'clock'
  /** From the clock to that face, in minutes with their fraction. */
  readonly corrMin: number
  readonly dayShift: number
  /** The pillars with the month of the northern hemisphere. */
  readonly gzNorth: Pillars
  /** The pillars with the month of the chart's hemisphere. */
  readonly gz: Pillars
  readonly south: boolean
  readonly monthNorth: Pillar
  /** The branch of the hour. */
  readonly shichen: Branch
  readonly yangYear: boolean
  readonly sect: 1 | 2
  /** The sectional terms that began and end the birth month, in UTC seconds. */
  readonly jiePrev: { readonly name: string; readonly utcSec: number; readonly secSince: number }
  readonly jieNext: { readonly name: string; readonly utcSec: number; readonly secUntil: number }
  /** The conception pillar. */
  readonly taiYuan: Pillar
  readonly yun: LuckInfo | null
  readonly dayun: readonly LuckPillar[] | null
}

/** One ten-year pillar. Ages are nominal: the birth year is age 1. */
export interface LuckPillar {
  /** From 1 on. */
  readonly index: number
  /** Counted from the month pillar of the chart's hemisphere. */
  readonly gz: Pillar
  /** Counted from the northern month pillar. */
  readonly gzNorth: Pillar
  readonly startYear: number
  readonly endYear: number
  readonly startAge: number
  readonly endAge: number
}

export interface LuckInfo {
  readonly legacy?: undefined
  readonly gender: Gender
  readonly forward: boolean
  /** Minutes from UTC of the clock on which the span was counted. */
  readonly stdOffMin: number
  /** Time from birth to the start: years, then months (0-11), then days (0, 10 or 20). */
  readonly startYear: number
  readonly startMonth: number
  readonly startDay: number
  readonly startHour: 0
  readonly birthYear: number
  /** The start on the birthplace's clock. */
  readonly startSolar: DateFace
  /** The same as YYYY-MM-DD. */
  readonly startYmd: string
  readonly firstYear: number
  readonly firstAge: number
  /** The years before the first pillar. */
  readonly pre: { readonly startYear: number; readonly startAge: 1; readonly endYear: number; readonly endAge: number }
  readonly dayun: readonly LuckPillar[]
  /** The same start counted on Beijing's clock. */
  readonly bjBirthYear: number
  readonly bjStartYmd: string
  readonly bjFirstYear: number
}
