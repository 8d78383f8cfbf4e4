/** Which days and double-hours each solar month of a year holds, packed for `src/engine/feasible.data.ts`. */
import { mod } from '../src/calendar/ganzhi.ts'
import { termMoment } from '../src/calendar/terms.ts'

/** Four characters for every month of the years, the 寅 month first. */
export function feasibleCells(first: number, last: number): string {
  let cells = ''
  for (let year = first; year <= last; year++) {
    const marks = Array.from({ length: 13 }, (_, month) => markOf(termMoment(year, 2 * month)))
    for (let month = 0; month < 12; month++) {
      const [from, to] = [marks[month]!, marks[month + 1]!]
      const days = to.day - from.day + 1
      const value = ((mod(from.day, 60) * 12 + from.hour) * 34 + days) * 12 + to.hour
      cells += value.toString(36).padStart(4, '0')
    }
  }
  return cells
}

/** The pillar day of a moment, which begins at 23:00 in Beijing, and the branch number of its hour. */
function markOf(ms: number): { day: number; hour: number } {
  const hours = Math.floor(ms / 3_600_000) + 8 + 1
  return { day: Math.floor(hours / 24) + 17, hour: Math.floor(mod(hours, 24) / 2) }
}
