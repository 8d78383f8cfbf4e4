/*
 * Compares the equation of time and delta T with known values, within a tolerance where rounding
 * matters.
 */
import { expect, test } from 'vitest'
import { deltaT, equationOfTime } from './solar_time.ts'

test('the equation of time', () => {
  const cases: [ms: number, minutes: number][] = [
    [Date.UTC(2024, 1, 11, 4), -14.197],
    [Date.UTC(2024, 10, 3, 4), 16.44],
    [Date.UTC(2024, 3, 15, 12), 0],
    [Date.UTC(2024, 5, 13, 0), 0],
  ]
  for (const [ms, minutes] of cases)
    expect(Math.abs(equationOfTime(ms) - minutes), new Date(ms).toISOString()).toBeLessThan(0.1)
})

test('delta T joins from fit to fit', () => {
  expect([1900, 1920, 2000].map(deltaT)).toEqual([-2.79, 21.2, 63.86])
  expect(deltaT(2024)).toBeCloseTo(73.87, 2)
  // Each year starts a new fit, and a millionth of a year earlier the one before still applies.
  // 1900 is left out because the parabola does not meet the first fit there.
  for (const year of [1920, 1941, 1961, 1986, 2005, 2050, 2150]) {
    expect(Math.abs(deltaT(year) - deltaT(year - 1e-6)), String(year)).toBeLessThan(0.1)
  }
})
