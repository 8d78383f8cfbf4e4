/** From what the form holds to the birth data of the chart that is cast. */
import { ppSameChart, ppSrcMirror } from '../../archive/same_chart.ts'
import { ppNameTidy } from '../../base/text.ts'
import { ppTstIsGz, ppTstPinOf } from '../../engine/birth_chart.ts'
import type { ChartInput, PlaceToken } from '../../engine/chart_input.ts'
import { UNKNOWN_REGION } from '../../engine/places.ts'
import { qwAutoDst } from '../../engine/zones.ts'

type Entered = 'gender' | 'y' | 'm' | 'd' | 'h' | 'mi' | 'leap' | 'prov' | 'place' | 'dist' | 'dst' | 'fav' | 'rel'

/** What the form holds. */
export interface CastForm extends Required<Pick<ChartInput, Entered>> {
  name: string
  cal: 'solar' | 'lunar'
  /** The hour is unknown. */
  hu: boolean
  /** The hemisphere chosen for a chart without a birthplace. */
  south: boolean
}

/** Charts that the new one may take something from. */
export interface CastSources {
  /** The saved record that the form edits. */
  edited?: ChartInput | null
  /** The chart that the form was filled from or last cast to. */
  held?: ChartInput | null
}

/** The birth data of the chart. Its name is the one that was typed. */
export function castInput(form: CastForm, { edited, held }: CastSources = {}): ChartInput {
  const { hu, south, ...entered } = form
  const input: ChartInput = { ...entered, name: ppNameTidy(form.name) }
  if (hu) Object.assign(input, { hu, h: 12, mi: 0 })
  if (south && !input.place) input.south = true
  if (edited) takeOrigin(input, edited)
  if (input.place) delete input.np
  if (held && !edited) keepPin(input, held)
  return input
}

/** An edited record keeps where it came from while it is the same chart, and in any case its own time basis. */
function takeOrigin(input: ChartInput, record: ChartInput): void {
  const pin = ppTstPinOf(record) || undefined
  if (record.src && ppSameChart(record, { ...input, gender: record.gender, tstMode: pin })) ppSrcMirror(record, input)
  else if (pin && !ppTstIsGz(record)) input.tstMode = pin
}

/** A chart that is cast again unchanged keeps its own time basis. */
function keepPin(input: ChartInput, held: ChartInput): void {
  const pin = ppTstIsGz(held) ? '' : ppTstPinOf(held)
  if (pin && ppSameChart(held, { ...input, tstMode: pin })) input.tstMode = pin
}

/** Where the device is: a place, or only a time zone with its hemisphere. */
export interface DevicePlace {
  prov?: string
  place?: PlaceToken
  zone: string
  south: boolean
}

/** A chart of the present moment moved to where the device is. All else about it stays. */
export function atDevice<T extends ChartInput>(chart: T, { prov, place, zone, south }: DevicePlace): T {
  const { south: _, tzid: __, lng: ___, ...kept } = chart
  const { y = 0, m = 0, d = 0, h = 0, mi = 0 } = chart
  const dst = !!qwAutoDst(place?.split('|')[4] || zone, y, m, d, h, mi)
  const where = place
    ? { prov, place, dist: '', dst }
    : { prov: UNKNOWN_REGION, place: '', dist: '', dst, tzid: zone, ...(south && { south }) }
  return { ...kept, ...where } as unknown as T
}
