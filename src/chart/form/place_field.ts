/** The birthplace on the form: region, city and district in hidden selects, and the text that shows them. */
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { asRecord, asText, local } from '../../base/storage.ts'
import type { DistrictToken, PlaceToken } from '../../engine/chart_input.ts'
import { jqDeviceTz, qwDeviceSouth } from '../../engine/hemisphere.ts'
import {
  DEVICE_REGION,
  DISTRICTS,
  loadDistricts,
  ppCityVal,
  ppDistOptions,
  ppTzRep,
  REGIONS,
  type TzRepCity,
  UNKNOWN_REGION,
} from '../../engine/places.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { loadPinyin } from '../../i18n/pinyin.ts'
import { changed, wsDefer } from '../wheel/wheel.ts'
import { ppFormHasPlace, ppFormHemiSync, ppFormIn, select } from './fields.ts'
import { type PlacePrefill, placeText, prefillText } from './place_texts.ts'
import { ppTstSync } from './preview.ts'
import { ppPlaceReqShow } from './required.ts'

/** The birthplace that the form last filled in by itself. */
export let ppPlacePre: PlacePrefill | null = null

export function setPlacePre(prefill: PlacePrefill | null): void {
  ppPlacePre = prefill
}

/** Whether the form still holds the birthplace that it filled in by itself. */
export function ppPlacePreOn(): boolean {
  const { place, dist } = ppFormIn()
  return !!ppPlacePre && place !== '' && place === ppPlacePre.val && dist === ppPlacePre.dist
}

/** Says where a birthplace came from that nobody has chosen. */
function ppPlacePreSync(): void {
  const note = byId('pp-place-pre')
  if (!note) return
  note.hidden = !ppPlacePreOn()
  note.textContent = ppPlacePre && !note.hidden ? prefillText(ppPlacePre) : ''
}

/** Writes the birthplace as text, with all that hangs on it. */
export function ppSyncPlaceTxt(): void {
  if (wsDefer('ppPlace', ppSyncPlaceTxt)) return
  const chosen = ppFormHasPlace()
  ppFormHemiSync()
  ppPlacePreSync()
  if (chosen) ppPlaceReqShow(false)
  byId('pp-place-field')?.classList.toggle('blank', !chosen)
  const text = byId('pp-place-txt')
  if (text) {
    const { place, dist } = ppFormIn()
    text.textContent = chosen
      ? placeText(select('pp-prov')?.value ?? '', place, dist)
      : qnT('请选择出生地', 'Choose a birthplace')
    text.classList.toggle('ph', !chosen)
  }
  ppTstSync()
}

// ---- The selects behind it ----

/** Offers all regions. The device's position comes second, once it is known. */
export function fillRegions(): void {
  const names = Array.from(REGIONS.keys()).filter(name => name !== DEVICE_REGION)
  if (REGIONS.has(DEVICE_REGION)) names.splice(1, 0, DEVICE_REGION)
  setHtml(
    select('pp-prov'),
    html`${names.map(name =>
      name === UNKNOWN_REGION
        ? html`<option value="${name}" data-nowheel="1">${name}</option>`
        : html`<option value="${name}">${name}</option>`,
    )}`,
  )
}

/** Offers the districts of the chosen city. */
export function ppFillDist(): void {
  const options = ppDistOptions(select('pp-prov')?.value ?? '', ppFormIn().place.split('|')[0]!)
  setHtml(select('pp-dist'), options.toString() ? options : html`<option value="">—</option>`)
}

/** Chooses a district of the chosen city; false when there is none of that token. */
export function chooseDistrict(token: DistrictToken): boolean {
  const districts = select('pp-dist')
  if (!districts) return false
  // while the table is on its way the token itself stands for the district
  if (token && !DISTRICTS.size) addPlace(districts, token)
  if (!Array.from(districts.options).some(option => option.value === token)) return false
  districts.value = token
  return true
}

/** Adds a place that a list lacks. */
export function addPlace(list: HTMLSelectElement, token: string, name = token.split('|')[0]!): void {
  const option = new Option(name, token)
  option.dataset.tmp = '1'
  list.add(option)
}

/** Gets the districts, and on an English page the names of all places; the form is usable before. */
export async function loadPlaces(): Promise<void> {
  await Promise.all([loadDistricts(), qnEn() && loadPinyin()])
  const districts = select('pp-dist')
  const chosen = districts?.value
  ppFillDist()
  if (districts && chosen && !chooseDistrict(chosen)) {
    addPlace(districts, chosen)
    districts.value = chosen
  }
  ppSyncPlaceTxt()
}

/** Takes out the regions that records have added. */
export function dropAdded(regions: HTMLSelectElement): void {
  for (const option of Array.from(regions.options)) {
    if (!option.hasAttribute('data-tmp')) continue
    if (REGIONS.has(option.value)) option.removeAttribute('data-tmp')
    else option.remove()
  }
}

/** Chooses the unknown place. */
export function ppPlaceToUnknown(): void {
  const regions = select('pp-prov')
  if (!regions) return
  dropAdded(regions)
  regions.value = UNKNOWN_REGION
  changed(regions)
}

/** Moves the birthplace into the panel of the pillars, where it is only a note, and back. */
export function ppPlaceDock(on: boolean): void {
  const field = byId('pp-place-field')
  const panel = byId('pp-gz-field')
  if (!field || !panel) return
  ppFormHemiSync()
  field.classList.toggle('pp-pl-note', on)
  const result = byId('gz-result')
  if (on) (result?.parentElement ?? panel).insertBefore(field, result)
  else byId('pp-card-place')?.prepend(field)
}

// ---- What a new form begins with: the place used last, the device's position, or a city of its time zone ----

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

function ppLastPlaceGet(): LastPlace | null {
  const { prov, place, dist } = asRecord(local.readJson(PP_LAST_PLACE))
  if (!asText(prov) || !(asText(place) || prov === DEVICE_REGION)) return null
  return { prov: asText(prov), place: asText(place), dist: asText(dist) }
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
function ppPlaceApply(region: string, city: PlaceToken, district: DistrictToken): boolean {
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
