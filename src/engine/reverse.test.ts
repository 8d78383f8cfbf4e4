/*
 * Checks the way from pillars back to birth times by going both ways: a birth is cast into
 * pillars, the search runs on them, and what it finds is cast again and compared. The later tests
 * pin down the steps that the search relies on: how a year is cut into stretches of day and month,
 * which second stands for an hour inside such a stretch, and which days and hours the pickers
 * offer. Times of day are seconds from Beijing's midnight, negative for the evening before.
 */
import { expect, test } from 'vitest'
import { dayNumber, faceMs, msFace } from '../calendar/dates.ts'
import type { Pillar } from '../calendar/ganzhi.ts'
import { termMoment } from '../calendar/terms.ts'
import { ppPillarsAt } from './birth_chart.ts'
import { gzHourAt, ppGZScanYear, ppGZYearData } from './pillar_year.ts'
import { type GZCandidate, gzReverse, gzReverseDays, ppGZCandKey } from './reverse.ts'

const BEIJING = 28_800_000
const msOf = (time: Omit<GZCandidate, 'gy' | 'sel'>) => faceMs({ ...time, s: 0 })
const pillarsAt = ({ y, m, d, h, mi }: Omit<GZCandidate, 'gy' | 'sel'>) => ppPillarsAt({ y, m, d, h, mi })!

/** Births without order through three centuries, each third one a few minutes from a solar term. */
function birth(i: number): Omit<GZCandidate, 'gy' | 'sel'> {
  // The births depend on i alone, so a failure comes back on every run.
  const at = (i * 48_271) % 2_147_483_647
  const year = 1802 + (at % 297)
  // Days stop at 28, so that the date exists in every month.
  if (i % 3) return { y: year, m: 1 + (at % 12), d: 1 + (i % 28), h: i % 24, mi: at % 60 }
  // Here i is a multiple of 3, so i / 3 is whole and runs through all 24 terms in turn; the offset
  // below is -3 to 3 minutes.
  const term = termMoment(year, (i / 3) % 24) + BEIJING
  return msFace(term + ((i % 7) - 3) * 60_000)
}

test('every birth is found again from its pillars, and nothing with other pillars', () => {
  for (let i = 0; i < 1500; i++) {
    const born = birth(i)
    const pillars = pillarsAt(born)
    const found = gzReverse(pillars, born.y)
    // A double hour lasts two hours, so a time found in the same one is less than 7,200,000 ms
    // from the birth. Repeats of the pillars in other cycles lie far outside that and are only
    // checked for their pillars.
    const near = found.filter(time => Math.abs(msOf(time) - msOf(born)) < 7_200_000)
    const wrong = found.filter(time => pillarsAt(time).join() !== pillars.join())
    if (near.length !== 1 || wrong.length) expect.fail(`${JSON.stringify(born)} ${pillars}: ${JSON.stringify(found)}`)

    const days = gzReverseDays(pillars, born.y)
    const day = days.filter(time => Math.abs(msOf(time) - msOf(born)) < 86_400_000)
    // The hour is unknown here, so only the first three pillars have to agree.
    const other = days.filter(time => pillarsAt(time).slice(0, 3).join() !== pillars.slice(0, 3).join())
    if (day.length !== 1 || other.length) expect.fail(`${JSON.stringify(born)} ${pillars}: ${JSON.stringify(days)}`)
  }
})

test('both halves of the 子 hour are one birth time, at midnight', () => {
  const late = pillarsAt({ y: 1990, m: 5, d: 12, h: 23, mi: 40 })
  expect(pillarsAt({ y: 1990, m: 5, d: 13, h: 0, mi: 40 })).toEqual(late)
  // The hour runs from 23:00 to 1:00 and its middle is midnight, so the time found is 0:00 on the
  // 13th, although the birth was cast for the 12th.
  const [first, ...others] = gzReverse(late, 1990)
  expect(first).toEqual({ y: 1990, m: 5, d: 13, h: 0, mi: 0, gy: 1990, sel: true })
  expect(others.every(({ sel, gy }) => !sel && gy !== 1990)).toBe(true)
})

test('pillars that never meet have no birth time', () => {
  // This chart does exist. The first three cases below each change one pillar of it, so an empty
  // result comes from that pillar.
  expect(gzReverse(['甲子', '丙寅', '丙申', '戊子'], 1984)).not.toEqual([])
  const cases = [
    ['甲子', '戊寅', '丙申', '戊子'], // the month of another year
    ['甲子', '丙寅', '丙申', '丙子'], // the hour of another day
    ['甲子', '丙寅', '', '戊子'],
    ['', '', '', ''],
  ]
  for (const pillars of cases) expect([pillars, gzReverse(pillars, 1984)]).toEqual([pillars, []])
})

test('a day on which the month changes is two', () => {
  // 惊蛰 2024 at 10:22:46
  const [before, after] = ppGZScanYear(2024).filter(({ date }) => date === dayNumber(2024, 3, 5))
  // Seconds from Beijing's midnight to the term: 10:22:46 gives 37,366. The old month ends one
  // second earlier, so the two stretches neither overlap nor leave a gap.
  const change = Math.floor((termMoment(2024, 2) + BEIJING) / 1000) % 86_400
  expect(before).toMatchObject({ mg: '丙寅', lo: -3600, hi: change - 1 })
  expect(after).toMatchObject({ mg: '丁卯', dg: before!.dg, lo: change, hi: 82_799 })
  // the day's noon belongs to the new month: for the old one it is an hour before the term
  expect(gzReverseDays(['甲辰', '丙寅', before!.dg], 2024)[0]).toMatchObject({ y: 2024, m: 3, d: 5, h: 4, hu: true })
})

// lo and hi are the first and last second that the month has of the day. 丁卯 runs from 18,000 to
// 25,199 with its middle at 21,600, which is taken if it lies within them; otherwise the first
// full minute is. From 25,190 on the next full minute would be 25,200, already outside the hour,
// so there is no time.
test.each<[what: string, day: string, hour: string, sect: 1 | 2, lo: number, hi: number, time: number | undefined]>([
  ['the middle', '甲子', '丁卯', 1, -3600, 82_799, 6 * 3600],
  ['the first minute of what a new month has of it', '甲子', '丁卯', 1, 23_401, 82_799, 23_460],
  ['the middle of what an old month has of it', '甲子', '丁卯', 1, -3600, 21_600, 6 * 3600],
  ['the first minute when the middle is gone', '甲子', '丁卯', 1, -3600, 21_599, 5 * 3600],
  ['less than a minute', '甲子', '丁卯', 1, 25_190, 82_799, undefined],
  ['the evening before', '甲子', '甲子', 1, -3600, -1, -3600],
  ['the hour of another day', '甲子', '己卯', 1, -3600, 82_799, undefined],
  ['a day from midnight on', '甲子', '甲子', 2, 0, 86_399, 0],
  ['its second 子 hour', '甲子', '丙子', 2, 0, 86_399, 23 * 3600],
])('the time for an hour: %s', (_, dg, hour, sect, lo, hi, time) => {
  expect(gzHourAt({ dg: dg as Pillar, mg: '丙寅', date: 0, lo, hi }, hour, sect)).toBe(time)
})

test('the pickers offer what can be found, with the dates', () => {
  for (let year = 1801; year <= 2099; year += 7) {
    // The two calls should give the same masks of hours for each month and day; XOR leaves a bit
    // wherever they differ, in either direction.
    const [table, scan] = [ppGZYearData(year), ppGZYearData(year, null)]
    const more = table.g.flatMap((masks, m) => masks.map((mask, d) => mask ^ scan.g[m]![d]!)).filter(Boolean)
    // only an hour of which a month has less than a minute may be missing
    if (more.length > 2) expect.fail(`${year}: ${more}`)
  }
  // dt is read by month and by the day's place in the cycle of sixty, 5 for 己巳 and 35 for 己亥,
  // thirty days later. The values count days from 1970.
  const { dt } = ppGZYearData(1801)
  // 己巳, the day of 立春, and 己亥, which two months share
  expect([dt[0]![5], dt[0]![35], dt[1]![35]]).toEqual([-61_692, -61_662, -61_662])
})

// gy and sel are not part of the key; the last digit tells a time with unknown hour from the same
// time with a known one.
test('a candidate is known by its time', () => {
  const time = { y: 1990, m: 5, d: 13, h: 0, mi: 0, gy: 1990, sel: true }
  expect([ppGZCandKey(time), ppGZCandKey({ ...time, hu: true }), ppGZCandKey(undefined)]).toEqual([
    '1990-5-13-0-0-0',
    '1990-5-13-0-0-1',
    '',
  ])
})
