/*
 * Checks both year boundaries on either side: 16:00 UTC on 31 December is midnight in China and
 * moves only `solarYear`, while `year` and the pillar wait for 立春.
 */
import { expect, test } from 'vitest'
import { qwLiuNianYear } from './this_year.ts'

test("the year pillar changes at the moment of 立春, the calendar year at China's midnight", () => {
  const cases: [string, number, string, number][] = [
    ['2025-12-31T15:59:59Z', 2025, '乙巳', 2025],
    ['2025-12-31T16:00:00Z', 2025, '乙巳', 2026],
    // 立春 2026 is at 04:02:08 in Beijing
    ['2026-02-03T20:02:00Z', 2025, '乙巳', 2026],
    ['2026-02-03T20:03:00Z', 2026, '丙午', 2026],
  ]
  for (const [moment, year, gz, solarYear] of cases) {
    expect(qwLiuNianYear(Date.parse(moment)), moment).toEqual({ year, gan: gz[0], zhi: gz[1], gz, solarYear })
  }
})
