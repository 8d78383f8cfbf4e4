/** The birth data of a saved chart. Records of earlier versions and of other apps lack fields that a chart is cast from. */
import { ppTstIsGz } from './birth_chart.ts'
import type { ChartInput } from './chart_input.ts'

const BIRTH = [
  ...(['name', 'gender', 'cal', 'y', 'm', 'd', 'h', 'mi', 'leap', 'hu', 'prov', 'place', 'dist', 'dst'] as const),
  ...(['south', 'tzid', 'lng', 'np', 'src', 'gan', 'zhi', 'tstMode', 'tst', 'fav', 'rel', '_famous'] as const),
]

/** A copy of what a record's chart is cast from. A date without an hour is a birth whose hour is unknown. */
export function inputOf(record: ChartInput): ChartInput {
  const input: ChartInput = {}
  for (const key of BIRTH) {
    const value = record[key]
    if (value != null) Object.assign(input, { [key]: Array.isArray(value) ? [...value] : value })
  }
  input.gender = Number(input.gender) === 1 ? 1 : 0
  if (input.cal !== 'ganzhi' && input.y !== undefined) {
    if (input.h === undefined) input.hu = true
    input.mi ??= 0
    // found from three pillars, it may stand at another time than noon: on the day of a term the hour decides the month
    if (input.hu && (input.h === undefined || !ppTstIsGz(input))) Object.assign(input, { h: 12, mi: 0 })
  }
  // a place knows its zone and its hemisphere itself
  if (input.place) for (const key of ['south', 'np', 'tzid'] as const) delete input[key]
  return input
}

/** Whether a chart has a date and lacks its birthplace. One that was found from pillars needs none. */
export function ppRecNoPlace(input: ChartInput | null | undefined): boolean {
  return !!input && !input.place && input.cal !== 'ganzhi' && input.src !== 'ganzhi'
}

/** Whether the hour of birth is unknown, or the pillar that stands for it. */
export function ppRecNoHour({ cal, gan, hu, y, h }: ChartInput): boolean {
  return cal === 'ganzhi' ? !gan?.[3] : !!hu || (y !== undefined && h === undefined)
}
