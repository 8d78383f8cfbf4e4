/** The birthplace that a new form begins with: the one used last, the device's position, or a city of its time zone. */
import { asRecord, local } from '../../base/storage.ts'
import type { DistrictToken, PlaceToken } from '../../engine/chart_input.ts'
import { jqDeviceTz, qwDeviceSouth } from '../../engine/hemisphere.ts'
import { DEVICE_REGION, ppCityVal, ppTzRep, REGIONS, type TzRepCity, UNKNOWN_REGION } from '../../engine/places.ts'
import { changed } from '../wheel/wheel.ts'
import { ppFormIn, select } from './fields.ts'
import {
  chooseDistrict,
  ppPlacePre,
  ppPlacePreOn,
  ppPlaceToUnknown,
  ppSyncPlaceTxt,
  setPlacePre,
} from './place_field.ts'

const PP_LAST_PLACE = 'qw_last_place'

/** A region, and a city of it unless it is the device's position. */
export interface LastPlace {
  prov: string
  place?: PlaceToken
  dist?: DistrictToken
}

/** Fills in the birthplace of a new chart. */
export function ppPlaceDefault(): void {
  setPlacePre(null)
  const last = ppLastPlaceGet()
  const { prov = '', place = '', dist = '' } = last ?? {}
  if (last && prov !== DEVICE_REGION && ppPlaceApply(prov, place, dist)) {
    setPlacePre({ src: 'last', val: place, dist: ppFormIn().dist })
  } else if (!ppSmartLocDefault() && !ppPlaceByTz()) {
    ppPlaceToUnknown()
  }
  ppSyncPlaceTxt()
}

export function ppLastPlaceGet(): LastPlace | null {
  const { prov, place, dist } = asRecord(local.readJson(PP_LAST_PLACE))
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  if (!text(prov) || !(text(place) || prov === DEVICE_REGION)) return null
  return { prov: text(prov), place: text(place), dist: text(dist) }
}

/** Remembers the form's birthplace for the next chart. One that only a record knows is passed over. */
export function ppLastPlaceSet(): void {
  const { place, dist } = ppFormIn()
  const prov = select('pp-prov')?.value ?? ''
  if (!place || select('pp-place')?.selectedOptions[0]?.hasAttribute('data-tmp')) return
  if (prov === DEVICE_REGION) local.writeJson(PP_LAST_PLACE, { prov })
  else local.writeJson(PP_LAST_PLACE, REGIONS.has(prov) ? { prov, place, dist } : null)
}

/** Chooses a birthplace on the form. False, and nothing changed, when the place table lacks it. */
export function ppPlaceApply(region: string, city: PlaceToken, district: DistrictToken): boolean {
  const [regions, cities, districts] = ['pp-prov', 'pp-place', 'pp-dist'].map(select)
  if (!regions || !cities || !REGIONS.get(region)?.some(row => row[1] !== '' && ppCityVal(row) === city)) return false
  regions.value = region
  changed(regions)
  cities.value = city
  changed(cities)
  if (district && chooseDistrict(district) && districts) changed(districts)
  return true
}

/** Chooses the city that stands for the device's zone; undefined when there is none. */
export function ppPlaceByTz(): TzRepCity | undefined {
  const tz = jqDeviceTz()
  const city = ppTzRep(tz, qwDeviceSouth())
  if (!city || !ppPlaceApply(city.prov, city.val, '')) return undefined
  setPlacePre({ src: 'tz', val: city.val, dist: '', tz })
  return city
}

/** Chooses the device's position when it is known and nobody has chosen a place; whether it did. */
export function ppSmartLocDefault(): boolean {
  const regions = select('pp-prov')
  const open = regions?.value === UNKNOWN_REGION || (ppPlacePreOn() && ppPlacePre?.src === 'tz')
  if (!regions || !open || !REGIONS.has(DEVICE_REGION)) return false
  regions.value = DEVICE_REGION
  changed(regions)
  setPlacePre({ src: 'loc', val: ppFormIn().place, dist: '' })
  ppSyncPlaceTxt()
  return true
}
