/** The four pillars of the present moment, by the Sun over the device. */
import { DAY_MS } from '../../calendar/dates.ts'
import { mod, type Pillar } from '../../calendar/ganzhi.ts'
import { pillarsOf } from '../../calendar/pillars.ts'
import { qwChartCore } from '../../engine/core.ts'
import type { CoreChart, CoreInput, Pillars } from '../../engine/core_types.ts'
import { gzSouthMonth, ppZiSect } from '../../engine/cycle.ts'
import { jqDeviceTz, qwDeviceSouth, qwHemiCache } from '../../engine/hemisphere.ts'
import { ppTzRep } from '../../engine/places.ts'

const HOUR = 3_600_000

/** Degrees east of the city that stands for the device's time zone, or null. */
function qwTzRepLng(): number | null {
  const place = ppTzRep(jqDeviceTz(), qwDeviceSouth())?.val.split('|')[1]
  const degrees = place ? Math.round(Number(place) * 100) / 100 : Number.NaN
  return Math.abs(degrees) <= 180 ? degrees : null
}

/** The chart of a minute of the device's clock, or null. */
function qwLiveCoreAt(date: Date): CoreChart | null {
  const lng = qwHemiCache()?.lng ?? qwTzRepLng()
  const input: CoreInput = {
    cal: 'solar',
    y: date.getFullYear(),
    m: date.getMonth() + 1,
    d: date.getDate(),
    h: date.getHours(),
    mi: date.getMinutes(),
    tzid: jqDeviceTz(),
    south: qwDeviceSouth(),
    dst: 'auto',
    ...(lng !== null && { lng }),
  }
  const core = qwChartCore(input)
  // the clock shows the hour twice when summer time ends
  const second = core?.tzStatus === 'fold' && core.offMin !== -date.getTimezoneOffset()
  return second ? qwChartCore({ ...input, fold: 1 }) : core
}

export interface LiveResult {
  pillars: Pillars
  /** The true solar time with its seconds, read as if it were UTC. */
  tstNow: number
}

/** The pillars of a moment, or null. */
export function qwLiveCore(date: Date): LiveResult | null {
  const core = qwLiveCoreAt(date)
  if (!core) return null
  const tstNow = core.tstMs + date.getSeconds() * 1000 + date.getMilliseconds()
  const hour = Math.floor(core.tstMs / HOUR)
  if (Math.floor(tstNow / HOUR) === hour) return { pillars: core.gz, tstNow }
  // the engine counts in minutes: the seconds have crossed an hour, whose pillars a chart a little later has
  for (const minutes of [1, 2]) {
    const later = qwLiveCoreAt(new Date(date.getTime() + minutes * 60_000))
    if (later && Math.floor(later.tstMs / HOUR) > hour) {
      return { pillars: [core.gz[0], core.gz[1], later.gz[2], later.gz[3]], tstNow }
    }
  }
  return { pillars: core.gz, tstNow }
}

/** When the next double hour of true solar time begins, in the device's milliseconds. */
export function qwLiveNextFlip({ tstNow }: Pick<LiveResult, 'tstNow'>, now: number): number {
  const time = mod(tstNow, DAY_MS)
  const hour = Math.floor(time / HOUR)
  // double hours begin at 1, 3 … 23
  return now + (hour + (hour % 2 === 1 ? 2 : 1)) * HOUR - time
}

/** Without the engine: year and month by China's clock, day and hour by the device's. */
export function clockPillars(date: Date): Pillar[] {
  const face = (at: Date) => ({
    y: at.getUTCFullYear(),
    m: at.getUTCMonth() + 1,
    d: at.getUTCDate(),
    h: at.getUTCHours(),
    mi: at.getUTCMinutes(),
    s: at.getUTCSeconds(),
  })
  const zi = ppZiSect() === 1 ? 'next' : 'same'
  const { year, month } = pillarsOf(face(new Date(date.getTime() + 8 * HOUR)), zi)
  const { day, hour } = pillarsOf(face(new Date(date.getTime() - date.getTimezoneOffset() * 60_000)), zi)
  return [year, qwDeviceSouth() ? gzSouthMonth(month) : month, day, hour]
}
