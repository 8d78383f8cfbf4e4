/** When the Moon is new, full or half, after Meeus, Astronomical Algorithms, chapter 49; good to a quarter of an hour. */
import { beijingDay, DAY_MS } from './dates.ts'

const DEGREE = Math.PI / 180
/** Days from one new moon to the next, and the one of January 2000 in days since 1970. */
const MONTH = 29.530588861
const EPOCH = 2451550.09766 - 2440587.5

/** The moment (ms since 1970 UTC) of a phase: whole numbers are new moons, .25 the first quarter, .5 full, .75 the last. */
export function moonPhase(k: number): number {
  const sun = (2.5534 + 29.1053567 * k) * DEGREE
  const moon = (201.5643 + 385.81693528 * k) * DEGREE
  const node = (160.7108 + 390.67050284 * k) * DEGREE
  const { sin, cos } = Math
  const half = Math.abs(k * 4) % 2 === 1
  const late = half
    ? -0.62801 * sin(moon) + 0.17172 * sin(sun) - 0.01183 * sin(moon + sun) + 0.00862 * sin(2 * moon)
    : -0.40674 * sin(moon) + 0.17271 * sin(sun) - 0.00516 * sin(moon + sun) + 0.01611 * sin(2 * moon)
  const later = half
    ? 0.00804 * sin(2 * node) + 0.00454 * sin(moon - sun) + 0.00204 * sin(2 * sun) - 0.0018 * sin(moon - 2 * node)
    : 0.01041 * sin(2 * node) + 0.00737 * sin(moon - sun) + 0.00209 * sin(2 * sun) - 0.00111 * sin(moon - 2 * node)
  const quarter = half ? 0.00306 - 0.00038 * cos(sun) + 0.00026 * cos(moon) : 0
  const side = Math.round(k * 4 - 4 * Math.floor(k)) === 3 ? -1 : 1
  return (EPOCH + MONTH * k + late + later + quarter * side) * DAY_MS
}

/** The phase on a day of Beijing (days since 1970): 0 new, 1 first quarter, 2 full, 3 last quarter; else undefined. */
export function phaseOn(day: number): number | undefined {
  const quarter = Math.round(((day + 0.17 - EPOCH) / MONTH) * 4)
  return beijingDay(moonPhase(quarter / 4)) === day ? ((quarter % 4) + 4) % 4 : undefined
}
