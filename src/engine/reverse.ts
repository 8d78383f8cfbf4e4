/** From pillars back to the births that they can belong to: clock times in Beijing from 1801 to 2099. */
import { type DateFace, msFace } from '../calendar/dates.ts'
import { ppPillarsAt } from './birth_chart.ts'
import { gzYears, ppGZRange } from './cycle.ts'
import { gzHourAt, type PillarDay, ppGZScanYear } from './pillar_year.ts'
import { UNKNOWN_REGION } from './places.ts'

/** A time that carries the pillars. */
export interface GZCandidate extends Pick<DateFace, 'y' | 'm' | 'd' | 'h' | 'mi'> {
  /** The year that the year pillar stands for; it begins at 立春. */
  gy: number
  /** That year is the one asked for. */
  sel: boolean
  /** The hour is unknown, and the time is any that has the other pillars. */
  hu?: true
}

/** The births with these pillars of year, month (in its northern form), day and hour; those of `chosen` come first. */
export function gzReverse(pillars: readonly string[], chosen: number): GZCandidate[] {
  return search(pillars, chosen, day => {
    const second = gzHourAt(day, pillars[3] ?? '')
    return second === undefined ? undefined : confirmed(timeOf(day, second), pillars)
  })
}

/** The same for an unknown hour: one time for each day, noon where it has the pillars. */
export function gzReverseDays(pillars: readonly string[], chosen: number): GZCandidate[] {
  const noon = 43_200
  return search(pillars, chosen, day => {
    const { lo, hi } = day
    return { ...timeOf(day, lo <= noon && noon <= hi ? noon : Math.floor((lo + hi) / 2)), hu: true }
  })
}

/** What tells a candidate from others; empty for none. */
export function ppGZCandKey(candidate: GZCandidate | undefined): string {
  if (!candidate) return ''
  const { y, m, d, h, mi, hu } = candidate
  return [y, m, d, h, mi, hu ? 1 : 0].join('-')
}

type Time = Omit<GZCandidate, 'gy' | 'sel'>

function search(
  [year = '', month, day]: readonly string[],
  chosen: number,
  timeOn: (day: PillarDay) => Time | undefined,
): GZCandidate[] {
  const found: GZCandidate[] = []
  for (const gy of gzYears(year)) {
    for (const one of ppGZScanYear(gy)) {
      const time = one.mg === month && one.dg === day ? timeOn(one) : undefined
      if (time && time.y <= ppGZRange.to) found.push({ ...time, gy, sel: gy === chosen })
    }
  }
  return [...found.filter(({ sel }) => sel), ...found.filter(({ sel }) => !sel)]
}

function timeOf({ date }: PillarDay, second: number): Time {
  const { y, m, d, h, mi } = msFace((date * 86_400 + second) * 1000)
  return { y, m, d, h, mi }
}

/** The time, if the chart that is cast for it has the pillars. */
function confirmed(time: Time, pillars: readonly string[]): Time | undefined {
  const cast = ppPillarsAt({ cal: 'solar', ...time, prov: UNKNOWN_REGION, place: '' })
  return cast?.join() === pillars.join() ? time : undefined
}
