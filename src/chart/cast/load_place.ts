/** Brings the birthplace of a record back to the form. */
import { html, setHtml } from '../../base/html.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { ppCityOptions, REGIONS } from '../../engine/places.ts'
import { ppFormIn, select, setLoadBase, tick } from '../form/fields.ts'
import { chooseDistrict, ppFillDist, setPlacePre } from '../form/place_field.ts'
import { ppPlaceReqShow } from '../form/required.ts'
import { cityLabel, ppPlaceBackfill } from './place_rules.ts'

/** Chooses a record's birthplace on the form. `id`: the record's; until the place is changed its own tokens count. */
export function ppFormPlaceLoad(id: string, from: Pick<ChartInput, 'prov' | 'place' | 'dist' | 'dst'>): void {
  const [regions, cities, districts] = ['pp-prov', 'pp-place', 'pp-dist'].map(select)
  if (!regions || !cities || !districts) return
  setPlacePre(null)
  ppPlaceReqShow(false)
  dropAdded(regions)
  const { region, place, newRegion, newCity } = ppPlaceBackfill(from)
  if (newRegion) add(regions, region, region)
  regions.value = region
  setHtml(cities, newRegion ? html`` : ppCityOptions(region))
  if (newCity) add(cities, place, cityLabel(place))
  cities.value = place
  tick('pp-dst', !!from.dst)
  ppFillDist()
  const { dist = '' } = from
  if (!chooseDistrict(dist)) {
    add(districts, dist, dist.split('|')[0]!)
    districts.value = dist
  }
  setLoadBase({ id, place, dist: ppFormIn().dist, recPlace: from.place ?? '', recDist: dist })
}

/** Takes out the regions that other records have added. */
function dropAdded(regions: HTMLSelectElement): void {
  for (const option of Array.from(regions.options)) {
    if (!option.hasAttribute('data-tmp')) continue
    if (REGIONS.has(option.value)) option.removeAttribute('data-tmp')
    else option.remove()
  }
}

function add(list: HTMLSelectElement, value: string, label: string): void {
  const option = new Option(label, value)
  option.dataset.tmp = '1'
  list.add(option)
}
