/** Places of birth: regions, their cities and districts, and the tokens by which a chart keeps its place. */
import { html, type Markup } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import type { DistrictToken, PlaceToken } from './chart_input.ts'
import { REGIONS_TEXT } from './regions.data.ts'
import { otherNames, standardHours } from './zones.ts'

/**
 * A city. What is missing stands for UTC+8, north, Asia/Shanghai; only cities abroad have an English name, such as
 * "Tokyo, Japan". The longitude is empty in the one row that stands for no place.
 */
export type RegionEntry = readonly [
  name: string,
  lng: number | '',
  hours?: number,
  south?: 0 | 1,
  zone?: string,
  english?: string,
]
export type District = readonly [name: string, lng: number]

export const UNKNOWN_REGION = '未知地'
/** Stands in `REGIONS` only once the device's position is known. */
export const DEVICE_REGION = '当前位置'

/** The cities of each region, in the order of the form. Regions abroad have 海外 in their name. */
export const REGIONS: Map<string, readonly RegionEntry[]> = regions()

/** The districts by `region|city`, in the order of the regions' names. Empty until `loadDistricts` is done. */
export let DISTRICTS: ReadonlyMap<string, readonly District[]> = new Map()

export const loadDistricts = loadOnce(async () => {
  const { DISTRICTS_TEXT } = await import('./districts.data.ts')
  DISTRICTS = new Map(
    DISTRICTS_TEXT.trim()
      .split('\n')
      .map((line): [string, District[]] => {
        const [key, list] = line.split(':') as [string, string]
        return [key, list.match(/\D+[\d.]+/g)!.map(district)]
      }),
  )
})

function district(text: string): District {
  const at = text.search(/\d/)
  return [text.slice(0, at), Number(text.slice(at))]
}

function regions(): Map<string, RegionEntry[]> {
  const result = new Map<string, RegionEntry[]>()
  let rows: RegionEntry[] = []
  for (const line of REGIONS_TEXT.trim().split('\n')) {
    const [name, lng, hours, south, zone, english] = line.split('|') as [string, ...string[]]
    if (lng === undefined) result.set(name, (rows = []))
    else if (hours === undefined) rows.push([name, lng && Number(lng)])
    else if (!english) rows.push([name, Number(lng), Number(hours), south === '1' ? 1 : 0, zone])
    else rows.push([name, Number(lng), Number(hours), south === '1' ? 1 : 0, zone, english])
  }
  return result
}

/** The token of a city. */
export function ppCityVal([name, lng, hours = 8, south = 0, zone = 'Asia/Shanghai']: RegionEntry): PlaceToken {
  return [name, lng, hours, south, zone].join('|')
}

/** The token of a district. */
export function ppDistVal([name, lng]: District): DistrictToken {
  return `${name}|${lng}`
}

/** The options of the form's city select; nothing for an unknown region. */
export function ppCityOptions(region: string): Markup {
  return html`${(REGIONS.get(region) ?? []).map(row => {
    const [name, lng, hours = 8] = row
    if (lng === '') return html`<option value="" data-nowheel="1">${name}</option>`
    const degrees = `${lng < 0 ? '西经' : '东经'}${Math.abs(lng)}°`
    const clock = hours === 8 ? '' : ` · UTC${hours < 0 ? '' : '+'}${hours}`
    return html`<option value="${ppCityVal(row)}">${name}（${degrees}${clock}）</option>`
  })}`
}

/** The districts of a city; none while the table is not loaded. */
export function ppDistList(region: string, city: string): readonly District[] {
  return DISTRICTS.get(`${region}|${city}`) ?? []
}

/** The options of the form's district select, the whole city first; nothing for a city without districts. */
export function ppDistOptions(region: string, city: string): Markup {
  const list = ppDistList(region, city)
  return html`${list.length > 0 && html`<option value="">全市（不细分）</option>`}${list.map(
    row => html`<option value="${ppDistVal(row)}">${row[0]}</option>`,
  )}`
}

/** The region of a token's city: the one that has it, else the first with a city whose name holds it or is held by it. */
export function ppFindProvByCity(token: PlaceToken): string {
  const city = token.split('|')[0]!
  const regionWhere = (fits: (name: string) => boolean) =>
    Array.from(REGIONS.keys()).find(region => REGIONS.get(region)!.some(([name]) => fits(name)))
  return (
    (city && (regionWhere(name => name === city) ?? regionWhere(name => name.includes(city) || city.includes(name)))) ||
    UNKNOWN_REGION
  )
}

/** The city that stands for a time zone. */
export interface TzRepCity {
  tz: string
  prov: string
  city: string
  val: PlaceToken
  en: string
  /** The zone is named after this city. */
  hit: boolean
}

/** Every real city with its region, in the order of the table. */
function* cities(): Generator<[region: string, row: RegionEntry]> {
  for (const [region, rows] of REGIONS) {
    if (region === UNKNOWN_REGION || region === DEVICE_REGION) continue
    for (const row of rows) yield [region, row]
  }
}

function repCity(prov: string, row: RegionEntry, hit: boolean): TzRepCity {
  const [city, , , , tz = 'Asia/Shanghai', en = ''] = row
  return { tz, prov, city, val: ppCityVal(row), en, hit }
}

/** The representative cities by zone; empty until first asked for. */
const PP_TZ_REP = new Map<string, TzRepCity>()

/** The city after which each zone is named, else its first city. */
function ppTzRepTable(): ReadonlyMap<string, TzRepCity> {
  if (PP_TZ_REP.size) return PP_TZ_REP
  for (const [region, row] of cities()) {
    const [, , , , zone = 'Asia/Shanghai', english = ''] = row
    const hit = zone.split('/').pop()!.replace(/_/g, ' ').toLowerCase() === english.split(',')[0]!.trim().toLowerCase()
    const present = PP_TZ_REP.get(zone)
    if (!present || (hit && !present.hit)) PP_TZ_REP.set(zone, repCity(region, row, hit))
  }
  return PP_TZ_REP
}

/**
 * The city that stands for a zone, also when the device calls the zone by an older name. For a zone without a city of
 * the table, one on the same standard time, with the asked zone in its token. None for an unknown zone.
 */
export function ppTzRep0(zone: string): TzRepCity | undefined {
  const table = ppTzRepTable()
  for (const name of [zone, ...otherNames(zone)]) {
    const rep = table.get(name)
    if (rep) return rep
  }
  const hours = standardHours(zone)
  if (hours === undefined) return undefined
  if (zone === 'Asia/Urumqi' || zone === 'Asia/Kashgar') {
    const urumqi = REGIONS.get('新疆')!.find(([name]) => name === '乌鲁木齐')!
    return ppTzRepRewrite(repCity('新疆', urumqi, false), hours, zone)
  }
  const same = Array.from(table.values()).find(rep => Number(rep.val.split('|')[2]) === hours)
  return same && ppTzRepRewrite(same, hours, zone)
}

/** The same, but a city of the asked hemisphere, if the zone has one. */
export function ppTzRep(zone: string, south?: boolean): TzRepCity | undefined {
  const rep = ppTzRep0(zone)
  if (!rep || south === undefined || (rep.val.split('|')[3] === '1') === south) return rep
  for (const [region, row] of cities()) {
    const [, , , isSouth = 0, tz = 'Asia/Shanghai'] = row
    if (tz === rep.tz && (isSouth === 1) === south) return repCity(region, row, false)
  }
  return rep
}

/** A copy of a representative city whose token carries another zone and its offset. */
function ppTzRepRewrite(rep: TzRepCity, hours: number, zone: string): TzRepCity {
  const fields = rep.val.split('|')
  if (fields.length < 5) return rep
  fields[2] = String(Math.round(hours * 10_000) / 10_000)
  fields[4] = zone
  return { ...rep, tz: zone, val: fields.join('|'), hit: false }
}
