/** The birth data of one chart, as the form gives it and a saved record carries it. */

/** `name|degrees east|hours from UTC|1 when southern|IANA zone`; the empty text for no place. */
export type PlaceToken = string
/** `name|degrees east` of a district; the empty text for none. */
export type DistrictToken = string

export type Gender = 0 | 1

export interface NotedPlace {
  prov: string
  place: PlaceToken
  dist: DistrictToken
}

export interface ChartInput {
  name?: string
  /** 1 male, 0 female. */
  gender?: Gender
  /** `ganzhi`: four pillars without a date. */
  cal?: 'solar' | 'lunar' | 'ganzhi'
  y?: number
  /** The lunar month's number when `cal` is `lunar`. */
  m?: number
  d?: number
  h?: number
  mi?: number
  /** The month is the leap month. */
  leap?: boolean
  /** Region of the place table; 未知地 for an unknown place, 当前位置 for the device's. */
  prov?: string
  place?: PlaceToken
  dist?: DistrictToken
  /** The time was read off a clock on daylight saving. */
  dst?: boolean
  fav?: boolean
  rel?: string
  /** The hour is unknown; stored as 12:00. */
  hu?: true
  /** Cast for the southern hemisphere without a place. */
  south?: true
  /** IANA zone, only without a place. */
  tzid?: string
  /** Degrees east, only without a place. */
  lng?: number
  /** A birthplace kept as a remark only. */
  np?: NotedPlace
  /** `now`: an instant chart; `ganzhi`: found from its pillars. */
  src?: 'now' | 'ganzhi'
  gan?: string[]
  zhi?: string[]
  /** Pins this chart to clock or true solar time, whatever the setting says. */
  tstMode?: 'clock' | 'solar'
  /** A caller's own choice: true solar time or clock time. */
  tst?: boolean
  /** Built for a famous person. */
  _famous?: boolean
}
