/** How much room the calendar's table takes, and how long its answers do. */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { dateOfDay } from '../../src/calendar/dates.ts'
import { lunarOf } from '../../src/calendar/lunar.ts'
import { pillarsOf } from '../../src/calendar/pillars.ts'
import { termMoment } from '../../src/calendar/terms.ts'

export async function bench(): Promise<[name: string, value: number, unit: string][]> {
  // The path is relative, so this has to run from the root of the project.
  const table = gzipSync(readFileSync('src/calendar/tables.data.ts'), { level: 9 }).length / 1024
  // Stands before the other calls here, so that whatever a first call costs falls into this
  // number.
  const firstYear = time(() => termMoment(2026, 0))
  // Five hundred different years, so no answer is asked for twice; the sum is divided by 500
  // below.
  const year = time(() => {
    for (let y = 1500; y < 2000; y++) termMoment(y, 0)
  })
  // Made before the clock starts, so building the dates is not counted.
  const days = Array.from({ length: 100_000 }, (_, i) => ({ ...dateOfDay(i - 40_000), h: i % 24, mi: 0, s: 0 }))
  const lunar = time(() => {
    for (const { y, m, d } of days) lunarOf(y, m, d)
  })
  const pillars = time(() => {
    for (const day of days) pillarsOf(day, 'next')
  })
  // Times are in ms, hence the factor for rates: 100,000 days in 50 ms are 2,000,000 /s.
  return [
    ['calendar_table', table, 'KB'],
    ['terms_first_year', firstYear, 'ms'],
    ['terms_next_year', year / 500, 'ms'],
    ['lunar_dates', (days.length / lunar) * 1000, '/s'],
    ['pillars', (days.length / pillars) * 1000, '/s'],
  ]
}

function time(run: () => void): number {
  const start = performance.now()
  run()
  return performance.now() - start
}
