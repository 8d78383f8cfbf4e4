/** From a wall clock at a birthplace to the instant of birth: the place, its zone, and whether summer time was in force. */
import { asText } from '../base/storage.ts'
import { type DateFace, faceMs } from '../calendar/dates.ts'
import type { CoreInput, OffsetMode } from './core_types.ts'
import { offsetOfWall, standardOffset, type WallStatus, wholeMinutes, zoneOf } from './zones.ts'

/** What the engine's input says about the birthplace. */
export interface Place {
  name: string
  /** Degrees east; null when unknown. */
  lng: number | null
  /** Hours from UTC; null when unknown. */
  tz: number | null
  south: boolean
  /** The zone of the place; empty when unknown. */
  iana: string
  /** A zone given beside the place. */
  tzid: string
}

/** Reads the birthplace. One with an impossible longitude or offset keeps its name and hemisphere only. */
export function placeOf(input: CoreInput): Place {
  const token = asText(input.place)
  const [name = '', lng = '', tz = '', south = '', iana = ''] = token.split('|')
  const place: Place = token
    ? { name, lng: leading(lng) ?? 120, tz: leading(tz) ?? 8, south: south === '1', iana: iana.trim(), tzid: '' }
    : { name, lng: given(input.lng), tz: given(input.tz), south: false, iana: '', tzid: '' }
  const district = token ? leading(asText(input.dist).split('|')[1] ?? '') : null
  const possible = fits(place.lng, -180, 180) && fits(district, -180, 180) && fits(place.tz, -12, 14)
  place.south = place.south || input.south === true
  if (!possible) return { ...place, lng: null, tz: null, iana: '' }
  return { ...place, lng: district ?? place.lng, tzid: asText(input.tzid).trim() }
}

const fits = (n: number | null, least: number, most: number) => n === null || (n >= least && n <= most)

/** The decimal number that a text begins with. */
function leading(value: string): number | null {
  const n = Number.parseFloat(value)
  return Number.isNaN(n) ? null : n
}

function given(value: unknown): number | null {
  const n = value === undefined || value === null || value === '' ? Number.NaN : Number(value)
  return Number.isFinite(n) ? n : null
}

/** The instant of birth. Offsets are in seconds. */
export interface BirthInstant {
  utcMs: number
  offset: number
  mode: OffsetMode
  /** The zone used; empty without one. */
  tzid: string
  status: WallStatus | ''
  /** The zone's offset without summer time; null without a zone. */
  standard: number | null
  /** How far summer time put the clock ahead. */
  saving: number
  /** The offset on which luck is counted. */
  luckStandard: number
  dst: boolean
  /** Summer time by the zone database; null without a zone. */
  autoDst: boolean | null
  manualDst: boolean
}

export function birthInstant(clock: DateFace, place: Place, input: CoreInput): BirthInstant {
  const wall = faceMs(clock)
  const ruling = offsetOf(wall, place, input)
  return { ...ruling, utcMs: wall - ruling.offset * 1000 }
}

function offsetOf(wall: number, place: Place, input: CoreInput): Omit<BirthInstant, 'utcMs'> {
  const flag = input.dst === true || input.dst === 1 || input.dst === '1' || input.dst === 'true'
  const entered = { dst: flag, saving: flag ? 3600 : 0 }
  const ofPlace = place.tz === null ? null : Math.round(place.tz * 3600)
  const own = zoneOf(place.iana)
  const zone = own ?? zoneOf(place.tzid)
  if (!zone) {
    const luckStandard = ofPlace ?? 28_800
    const none = { tzid: '', status: '', standard: null, autoDst: null, manualDst: false } as const
    return { mode: 'fixed', offset: luckStandard + entered.saving, luckStandard, ...entered, ...none }
  }

  const read = offsetOfWall(zone, wall, input.fold === 1)
  const exactStandard = standardOffset(zone, wall, read.offset)
  const standard = wholeMinutes(exactStandard)
  const luckStandard = ofPlace ?? standard
  const found = { tzid: own ? place.iana : place.tzid, status: read.status, luckStandard }

  // standard times are whole half minutes, a local mean time of the zone database is not
  if (place.lng !== null && read.offset % 30 !== 0) {
    const offset = wholeMinutes(Math.round(place.lng * 240))
    return { mode: 'lmt', offset, standard: offset, saving: 0, dst: false, autoDst: false, manualDst: false, ...found }
  }
  const autoDst = read.offset > exactStandard
  if (input.dst !== 'auto' && flag !== autoDst) {
    const offset = luckStandard + entered.saving
    return { mode: 'manual', offset, standard, ...entered, autoDst, manualDst: true, ...found }
  }
  const offset = wholeMinutes(read.offset)
  const saving = autoDst ? offset - standard : 0
  return { mode: 'auto', offset, standard, saving, dst: autoDst, autoDst, manualDst: false, ...found }
}
