/*
 * Checks the zone functions against two kinds of truth: the platform's own date formatter, and
 * fixed cases at clock changes. Wall times are passed either as face milliseconds, built with
 * `Date.UTC` as if the clock stood at UTC, or as separate date fields. Results come in seconds
 * from `offsetAt` and `offsetOfWall`, in minutes from `qwTzOffsetMin` and in hours from
 * `standardHours`, so expected numbers differ in unit from test to test.
 */
import { expect, test } from 'vitest'
import { offsetOfWall, qwAutoDst, qwTzOffsetMin, skippedTo, standardHours, wholeMinutes, zoneOf } from './zones.ts'

test('kept offsets are those of the platform, also around short summer times', () => {
  for (const [name, year] of [
    ['America/Recife', 2000],
    ['Africa/Tunis', 1943],
    ['Europe/London', 1945],
    ['Asia/Shanghai', 1940],
    ['Asia/Shanghai', 1900],
    ['Africa/Casablanca', 2024],
  ] as const) {
    const clock = new Intl.DateTimeFormat('en-CA', {
      timeZone: name,
      dateStyle: 'short',
      timeStyle: 'medium',
      hourCycle: 'h23',
    })
    const zone = zoneOf(name)!
    // Five hours do not divide a day, so the samples wander through the hours of the day while
    // several fall into each three-day span.
    for (let ms = Date.UTC(year, 0, 1); ms < Date.UTC(year + 1, 0, 1); ms += 5 * 3_600_000) {
      // The local face is parsed as though it were UTC, so its distance from `ms` is the offset: a
      // face of 01:00 at 00:00 UTC gives 3600 seconds.
      const shown = Date.parse(`${clock.format(ms).replace(', ', 'T')}Z`)
      if (zone.offsetAt(ms) !== (shown - ms) / 1000) expect.fail(`${name} at ${new Date(ms).toISOString()}`)
    }
  }
})

test('times that a clock skipped or showed twice', () => {
  const newYork = zoneOf('America/New_York')!
  // `Date.UTC` counts months from zero: 2 is March, 10 is November. At 02:30 in March neither
  // offset fits, as 07:30 UTC already has -14400 and 06:30 UTC still has -18000, hence the gap.
  const cases: [wall: number, later: boolean, offset: number, status: string][] = [
    [Date.UTC(2024, 2, 10, 1, 59), false, -18_000, 'ok'],
    [Date.UTC(2024, 2, 10, 2, 30), false, -18_000, 'gap'],
    [Date.UTC(2024, 2, 10, 3, 0), false, -14_400, 'ok'],
    [Date.UTC(2024, 10, 3, 1, 30), false, -14_400, 'fold'],
    [Date.UTC(2024, 10, 3, 1, 30), true, -18_000, 'fold'],
    [Date.UTC(2024, 10, 3, 2, 0), true, -18_000, 'ok'],
  ]
  for (const [wall, later, offset, status] of cases) {
    expect(offsetOfWall(newYork, wall, later), new Date(wall).toISOString()).toEqual({ offset, status })
  }
})

test('a time that the clocks skipped is what they showed instead', () => {
  const shown = (zone: string, y: number, m: number, d: number, h: number, mi: number) => {
    const face = skippedTo(zone, { y, m, d, h, mi, s: 0 })
    return face && [face.m, face.d, face.h, face.mi]
  }
  expect(shown('Asia/Shanghai', 1988, 4, 17, 2, 30)).toEqual([4, 17, 3, 30])
  expect(shown('Asia/Shanghai', 1988, 4, 17, 3, 0)).toBeNull()
  // The whole day was skipped: 09:00 read at -10 hours is 19:00 UTC, when the clock already stood
  // at +14.
  expect(shown('Pacific/Apia', 2011, 12, 30, 9, 0)).toEqual([12, 31, 9, 0])
  expect(shown('', 1988, 4, 17, 2, 30)).toBeNull()
})

test('offset and summer time of a wall time', () => {
  expect(qwTzOffsetMin('Asia/Kolkata', 2026, 1, 1, 12)).toBe(330)
  expect(qwTzOffsetMin('Asia/Calcutta', 2026, 1, 1, 12)).toBe(330)
  // Local mean time was 29143 seconds, or 485.7 minutes, which rounds to 486.
  expect(qwTzOffsetMin('Asia/Chungking', 1880, 1, 1)).toBe(486)
  expect(qwTzOffsetMin('Nowhere/Town', 2026, 1, 1)).toBeNull()
  expect(qwTzOffsetMin('Asia/Tokyo', Number.NaN, 1, 1)).toBeNull()
  expect(qwTzOffsetMin('Asia/Tokyo', 900_000, 1, 1)).toBeNull()
  expect(qwAutoDst('Asia/Shanghai', 1988, 7, 1, 12)).toBe(true)
  expect(qwAutoDst('Asia/Shanghai', 1988, 1, 1, 12)).toBe(false)
  expect(qwAutoDst('Australia/Sydney', 2024, 1, 1, 12)).toBe(true)
  expect(qwAutoDst('', 1988, 7, 1)).toBeNull()
})

test.each([
  ['首尔', 'Asia/Seoul', 1961, 10, false],
  ['首尔, before its clocks went back for good', 'Asia/Seoul', 1954, 2, false],
  ['平壤', 'Asia/Pyongyang', 2018, 6, false],
  ['加拉加斯', 'America/Caracas', 2016, 6, false],
  ['阿皮亚, over the date line in its summer time', 'Pacific/Apia', 2011, 12, true],
  ['伊斯坦布尔, in the summer that never ended', 'Europe/Istanbul', 2016, 5, true],
  ['伊斯坦布尔, after that', 'Europe/Istanbul', 2016, 12, false],
  ['纽约, in the war', 'America/New_York', 1942, 6, true],
])('a new standard time is no summer time: %s', (_, zone, y, m, summer) => {
  // The 31st lies past the day that Apia skipped.
  expect(qwAutoDst(zone, y, m, m === 12 ? 31 : 1, 12)).toBe(summer)
})

test('half a minute is rounded away from zero, and zero has no sign', () => {
  // `toEqual` tells -0 from 0, so -29 must give plain 0.
  expect([30, -30, 29, -29, 29_143, -2670].map(wholeMinutes)).toEqual([60, -60, 0, 0, 29_160, -2700])
})

test.each([
  ['America/New_York', -5],
  ['Australia/Sydney', 10],
  ['Asia/Kolkata', 5.5],
  ['Nowhere/City', undefined],
])('standard time of %s', (zone, hours) => {
  expect(standardHours(zone)).toBe(hours)
})
