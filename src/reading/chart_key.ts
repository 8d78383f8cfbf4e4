/**
 * Which chart a reading belongs to. App and service work the key out from the same values, and it is kept with readings:
 * whatever changes here, readings that exist are no longer found.
 */
import { qwFnv64 } from '../base/hash.ts'
import { ppNameKey } from '../base/text.ts'
import type { ChartInput, Gender } from '../engine/chart_input.ts'
import { recIsSouth } from '../engine/hemisphere.ts'
import { inputOf } from '../engine/record_input.ts'

const COPIED = [
  ...(['name', 'cal', 'y', 'm', 'd', 'h', 'mi', 'leap', 'prov', 'place', 'dist', 'dst', 'src', 'lng'] as const),
]

/** What a chart is recognised by. A field that says nothing is missing. */
export interface ReportSnapshot extends Partial<Record<(typeof COPIED)[number], unknown>> {
  gender: Gender
  south: boolean
  tzid?: string
  gan?: string[]
  zhi?: string[]
  famousId?: string
  hu?: true
  tstMode?: 'clock' | 'solar'
}

/** Of birth data or of a saved record: both give the same for the same chart. */
export function qwRqSnap(chart: ChartInput, famousId = ''): ReportSnapshot {
  const input = inputOf(chart)
  const given = input as Readonly<Record<string, unknown>>
  const snapshot: ReportSnapshot = { gender: input.gender ?? 0, south: recIsSouth(input) }
  for (const key of COPIED) if (given[key] != null && given[key] !== '') snapshot[key] = given[key]
  if (!snapshot.place && input.tzid) snapshot.tzid = String(input.tzid)
  if (input.gan) snapshot.gan = input.gan.slice(0, 4)
  if (input.zhi) snapshot.zhi = input.zhi.slice(0, 4)
  if (famousId) snapshot.famousId = famousId
  if (input.hu) snapshot.hu = true
  if (input.tstMode === 'clock' || input.tstMode === 'solar') snapshot.tstMode = input.tstMode
  return snapshot
}

export function qwChartKey(chart: ReportSnapshot): string {
  return qwFnv64(keyText(chart))
}

function keyText(chart: ReportSnapshot): string {
  const { famousId, gender, cal = 'solar', y, m, d, h, mi = 0, leap, prov, place, dist, dst, south, tzid, hu } = chart
  if (famousId) return joined(['f', famousId])
  const flag = (value: unknown) => (value ? 1 : 0)
  const who = [ppNameKey(chart.name), gender]
  const where = [prov, place, dist]
  const zone = !place && tzid ? [tzid] : []
  if (cal === 'ganzhi') {
    const pillars = [chart.gan, chart.zhi].map(signs => (signs ?? []).join(''))
    return joined(['g', ...who, ...pillars, ...where, flag(south), ...zone])
  }
  const when = [cal, y, m, d, h, mi, flag(leap)]
  return joined(['b', ...who, ...when, ...where, flag(dst), flag(south), ...zone, ...(hu ? ['hu'] : [])])
}

const joined = (values: readonly unknown[]) => values.map(value => value ?? '').join('|')
