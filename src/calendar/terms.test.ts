import { expect, test } from 'vitest'
import { qwHash } from '../base/hash.ts'
import { BEIJING_MS, DAY_MS, msFace } from './dates.ts'
import { jqCurTerm, jqDisp, jqNextTerm, jqYearTerms, QW_JQ_DEG, QW_JQ_NAMES, termMoment } from './terms.ts'

/** All terms of some years in the order of time. */
function moments(first: number, last: number): number[] {
  return Array.from({ length: 24 * (last - first + 1) }, (_, i) => termMoment(first, i - 2))
}

test('all 22,800 moments are those of the reference table', () => {
  const seconds = moments(1451, 2400).map(ms => ms / 1000)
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
    const { m, d, h, mi } = msFace(termMoment(year, QW_JQ_NAMES.indexOf(name)) + BEIJING_MS + 30_000)
    const two = (n: number) => String(n).padStart(2, '0')
    expect(`${year} ${name} ${m}-${d} ${two(h)}:${two(mi)}`).toBe(`${year} ${name} ${moment}`)
  }
})

test('before and after the table the terms go on evenly', () => {
  const all = moments(1, 3000)
  const gaps = all.slice(1).map((ms, i) => (ms - all[i]!) / DAY_MS)
  expect(Math.min(...gaps)).toBeGreaterThan(14.6)
  expect(Math.max(...gaps)).toBeLessThan(15.9)
  // the spring equinox of the year 1000: Julian day 2086381.49 of uniform time, clocks half an hour behind
  expect(msFace(termMoment(1000, 3))).toMatchObject({ y: 1000, m: 3, d: 14, h: 23 })
})

test('the terms of a year', () => {
  const terms = jqYearTerms(2024)
  const line = (i: number) => `${terms[i]!.name} ${terms[i]!.bj.slice(0, 16)} ${terms[i]!.gz} ${QW_JQ_DEG[i]}`
  expect([0, 1, 21, 22, 23].map(line)).toEqual([
    '立春 2024-02-04 16:27 丙寅 315',
    '雨水 2024-02-19 12:13 丙寅 330',
    '冬至 2024-12-21 17:20 丙子 270',
    '小寒 2024-01-06 04:49 乙丑 285',
    '大寒 2024-01-20 22:07 乙丑 300',
  ])
  expect(terms).toHaveLength(24)
  expect(terms.every(term => term.y === 2024 && term.jie === (term.i % 2 === 0))).toBe(true)
})

test('the current and the next term, also around New Year', () => {
  const cases: [string, string][] = [
    ['2024-01-01T12:00:00Z', '冬至 2023 小寒 2024'],
    ['2024-12-30T12:00:00Z', '冬至 2024 小寒 2025'],
    ['2024-02-04T08:27:08Z', '立春 2024 雨水 2024'],
    ['2024-02-04T08:27:07Z', '大寒 2024 立春 2024'],
  ]
  for (const [now, expected] of cases) {
    const [term, next] = [jqCurTerm(Date.parse(now)), jqNextTerm(Date.parse(now))]
    expect(`${term.name} ${term.y} ${next.name} ${next.y}`, now).toBe(expected)
  }
})

test('the south reads the opposite term', () => {
  expect(jqDisp({ i: 0 }, false)).toMatchObject({ idx: 0, name: '立春', season: '春', other: '立秋' })
  expect(jqDisp({ i: 0 }, true)).toMatchObject({
    idx: 12,
    en: 'Start of Autumn',
    season: '秋',
    otherEn: 'Start of Spring',
  })
})
