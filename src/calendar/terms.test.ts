import { expect, test } from 'vitest'
import { qwHash } from '../base/hash.ts'
import { msFace } from './dates.ts'
import { TERMS, termsOfYear } from './terms.ts'

const years = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i)

test('all 22,800 moments are those of the reference table', () => {
  const seconds = years(1451, 2400).flatMap(year => termsOfYear(year).map(ms => ms / 1000))
  expect(seconds.length).toBe(22_800)
  expect(qwHash(seconds)).toBe(2_671_853_002)
})

test('minutes that were published, on the clock of Beijing', () => {
  const cases: [number, string, string][] = [
    [2000, '冬至', '12-21 21:37'],
    [2009, '立夏', '5-5 16:51'],
    [2020, '春分', '3-20 11:50'],
    [2020, '立夏', '5-5 08:51'],
    [2021, '立夏', '5-5 14:47'],
    [2022, '立夏', '5-5 20:26'],
    [2024, '立春', '2-4 16:27'],
    [2026, '立春', '2-4 04:02'],
  ]
  for (const [year, name, moment] of cases) {
    const { m, d, h, mi } = msFace(termsOfYear(year)[TERMS.indexOf(name)]! + 8 * 3_600_000 + 30_000)
    const two = (n: number) => String(n).padStart(2, '0')
    expect(`${year} ${name} ${m}-${d} ${two(h)}:${two(mi)}`).toBe(`${year} ${name} ${moment}`)
  }
})

test('before and after the table the terms go on evenly', () => {
  const moments = years(1, 3000).flatMap(termsOfYear)
  const gaps = moments.slice(1).map((ms, i) => (ms - moments[i]!) / 86_400_000)
  expect(Math.min(...gaps)).toBeGreaterThan(14.6)
  expect(Math.max(...gaps)).toBeLessThan(15.9)
  // the spring equinox of the year 1000: Julian day 2086381.49 of uniform time, clocks half an hour behind
  expect(msFace(termsOfYear(1000)[5]!)).toMatchObject({ y: 1000, m: 3, d: 14, h: 23 })
})
