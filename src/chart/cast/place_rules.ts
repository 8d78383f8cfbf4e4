/** Where the form finds the birthplace of a record. Records keep tokens of older place tables and of other devices. */
import type { ChartInput, PlaceToken } from '../../engine/chart_input.ts'
import { DEVICE_REGION, ppCityVal, ppFindProvByCity, REGIONS } from '../../engine/places.ts'

export interface OfferedPlace {
  region: string
  place: PlaceToken
  /** The table lacks the region, or the city: the form must add it. */
  newRegion: boolean
  newCity: boolean
}

/** The region and the city that the form chooses for a record. */
export function ppPlaceBackfill({ prov = '', place = '' }: Pick<ChartInput, 'prov' | 'place'>): OfferedPlace {
  const known = REGIONS.has(prov)
  const found = ppFindProvByCity(place)
  const region = known ? prov : found
  const offered = (in_: string, city: PlaceToken) => ({ region: in_, place: city, newRegion: false, newCity: false })
  if (!place || has(region, place)) return offered(region, place)
  if (place.split('|')[0] !== DEVICE_REGION) {
    const near = like(region, place)
    if (near) return offered(region, near)
    if (has(found, place)) return offered(found, place)
    const far = like(found, place)
    if (far) return offered(found, far)
  }
  return { region: known ? region : prov || region, place, newRegion: !known && prov !== '', newCity: true }
}

function has(region: string, place: PlaceToken): boolean {
  return !!REGIONS.get(region)?.some(row => ppCityVal(row) === place)
}

/** A city of the region whose name holds the asked one or is held by it, in the same hemisphere and with the same hours. */
function like(region: string, place: PlaceToken): PlaceToken | undefined {
  const [name = '', , hours, south] = place.split('|')
  return REGIONS.get(region)
    ?.filter(row => row[1] !== '')
    .map(ppCityVal)
    .find(city => {
      const [other = '', , otherHours, otherSouth] = city.split('|')
      const named = name !== '' && (other.includes(name) || name.includes(other))
      return named && (south === '1') === (otherSouth === '1') && Number(hours) === Number(otherHours)
    })
}

/** How the form calls a city that its table lacks, such as 京都（东经135.8° · UTC+9）. */
export function cityLabel(place: PlaceToken): string {
  const [name = '', lng = '', hours = ''] = place.split('|')
  const degrees = Number(lng)
  if (lng === '' || !Number.isFinite(degrees)) return name
  const offset = Number(hours)
  const clock =
    hours === '' || !Number.isFinite(offset) || offset === 8 ? '' : ` · UTC${offset < 0 ? '' : '+'}${offset}`
  return `${name}（${degrees < 0 ? '西经' : '东经'}${Math.abs(degrees)}°${clock}）`
}
