/** From what the form holds to the birth data of the chart that is cast. The rules apply in the order of `castInput`. */
import { ppInstantName, ppNameTidy, ppNoName } from '../../archive/names.ts'
import { ppSameChart, ppSrcMirror } from '../../archive/same_chart.ts'
import { ppTstIsGz, ppTstPinOf } from '../../engine/adapter.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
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

/** Where the device is: it decides about the place of an instant chart. */
export interface CastDevice {
  /** Its time zone and its hemisphere. */
  zone: string
  south: boolean
  /** Whether the birthplace on the form stands for the device, and not for something else. */
  placeStands: boolean
}

/** Charts that the new one may take something from. */
export interface CastSources {
  /** The saved record that is being opened. */
  opened?: ChartInput | null
  /** The saved record that the form edits. */
  edited?: ChartInput | null
  /** The chart that the form was filled from or last cast to. */
  held?: ChartInput | null
  device?: CastDevice | null
}

/** The birth data of the chart. Its name is the one that was typed. */
export function castInput(form: CastForm, { opened, edited, held, device }: CastSources = {}): ChartInput {
  const { hu, south, ...entered } = form
  const input: ChartInput = { ...entered, name: ppNameTidy(form.name) }
  if (hu) Object.assign(input, { hu, h: 12, mi: 0 })
  if (south && !input.place) input.south = true
  if (opened) complete(input, opened)
  else if (edited) takeOrigin(input, edited)
  if (input.place) for (const key of ['south', 'np', 'tzid'] as const) delete input[key]
  if (held && !opened && !edited && !device) keepPin(input, held)
  if (device) atDevice(input, device)
  return input
}

/** What the form cannot hold comes back from the record that it was filled from. */
function complete(input: ChartInput, record: ChartInput): void {
  for (const key of ['src', 'gan', 'zhi', 'south', 'tzid', 'lng', 'np', 'tstMode'] as const) {
    const value = record[key]
    if (value == null || input[key] != null) continue
    Object.assign(input, { [key]: Array.isArray(value) ? [...value] : value })
  }
  // found from three pillars, it may stand at another time than noon: on the day of a term the hour decides the month
  if (record.hu && ppTstIsGz(record)) Object.assign(input, { h: record.h, mi: record.mi })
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

function atDevice(input: ChartInput, { zone, south, placeStands }: CastDevice): void {
  if (!placeStands) Object.assign(input, { prov: UNKNOWN_REGION, place: '' })
  input.dist = ''
  const { place = '', y = 0, m = 0, d = 0, h = 0, mi = 0 } = input
  const placeZone = place ? (place.split('|')[4] ?? '') : zone
  input.dst = placeZone !== '' && !!qwAutoDst(placeZone, y, m, d, h, mi)
  delete input.south
  if (place) return
  input.tzid = zone
  if (south) input.south = true
}

/** The name of a chart. `nextCase` gives the automatic one. */
export function castName(
  input: ChartInput,
  { opened, device, famous }: CastSources & { famous: boolean },
  nextCase: () => string,
): string {
  if (input.name) return input.name
  if (famous) return ppNoName()
  if (opened && !ppNameTidy(opened.name)) return ''
  return device ? ppInstantName(input) : nextCase()
}
