/*
 * Checks the live pillars and their texts at fixed instants. The tests of pillars and moment texts
 * first set the device's zone through at, then compare charts, true solar time or wording. That
 * zone belongs to the whole process and outlives its test: the two tests of the term line set
 * none, and their expected local times rest on Asia/Shanghai, left by the test before them.
 */
import { expect, test } from 'vitest'
import { pillarIndex } from '../../calendar/ganzhi.ts'
import { clockPillars, qwLiveCore, qwLiveNextFlip } from './live_pillars.ts'
import { momentTexts, termLine } from './live_texts.ts'

const at = (zone: string, moment: string) => {
  process.env.TZ = zone
  return new Date(moment)
}
/**
 * Steps forward in the cycle of sixty, across its end too: from index 59 to 0 is (0 - 59 + 60) %
 * 60 = 1.
 */
const step = (from: string, to: string) => (pillarIndex(to) - pillarIndex(from) + 60) % 60

const flipAfter = (now: number) => qwLiveNextFlip(qwLiveCore(new Date(now))!, now)

test.each([
  ['Asia/Shanghai', '2026-06-21T13:36:08Z'],
  // a month and a year begin
  ['Asia/Shanghai', '2026-02-03T20:00:00Z'],
  ['Asia/Urumqi', '2026-12-23T03:11:27Z'],
  ['America/New_York', '2026-11-01T03:00:00Z'],
  ['Australia/Sydney', '2026-04-04T10:00:00Z'],
])('in %s from %s on every double hour begins at its second', (zone, moment) => {
  let now = at(zone, moment).getTime()
  let days = 0
  for (let i = 0; i < 13; i++) {
    // the Sun moves against the clock, by up to 3 s in two hours; the app asks again every minute
    const about = flipAfter(now) - 30_000
    // Asked again 30 s before the first estimate, so that little of the Sun's drift is left in the
    // answer.
    const next = flipAfter(about)
    expect(next - now).toBeGreaterThan(0)
    expect(next - now).toBeLessThan(2 * 3_600_000 + 60_000)
    const [before, after] = [next - 200, next + 200].map(ms => qwLiveCore(new Date(ms))!.pillars)
    expect(step(before![3], after![3]), new Date(next).toISOString()).toBe(1)
    // A day pillar that stepped back would add 59 here and fail the sum below.
    days += step(before![2], after![2])
    // Starts well inside the new double hour; a start just before the change could find the same
    // one again.
    now = next + 1500
  }
  // thirteen changes hold 23:00 once, or twice when they begin with it
  expect([1, 2]).toContain(days)
})

test('an hour that the clock shows twice is read as the device means it', () => {
  // Summer time ends at 06:00 UTC that day, so both moments show 01:30; read as the same hour they
  // would lie 0 minutes apart, not 60.
  const [first, second] = ['05:30', '06:30'].map(time => qwLiveCore(at('America/New_York', `2026-11-01T${time}:00Z`))!)
  expect(Math.round((second!.tstNow - first!.tstNow) / 60_000)).toBe(60)
})

test('the texts of a moment', () => {
  const now = at('Asia/Shanghai', '2026-06-21T13:36:08Z')
  const { pillars } = qwLiveCore(now)!
  expect(pillars.join(' ')).toBe('丙午 甲午 丙寅 己亥')
  expect(clockPillars(now)).toEqual(pillars)
  expect(momentTexts(now, pillars, false)).toMatchObject({
    dates: ['农历 二〇二六年五月初七 亥时', '公历 2026-06-21 21:36'],
    hour: '亥时',
    clock: '21:36:08',
  })
  // Only the branch of the fourth pillar is read, so the other three may be empty.
  const leap = at('Asia/Shanghai', '2025-07-27T04:00:00Z')
  expect(momentTexts(leap, ['', '', '', '甲午'], true).dates[0]).toBe('Lunar 2025, leap month 6, day 3')
})

test.each([
  ['2026-06-21T13:36:00Z', false, '夏至 初候　距小暑 16 天'],
  ['2026-06-27T13:36:00Z', false, '夏至 二候　距小暑 10 天'],
  ['2026-07-06T13:36:00Z', false, '夏至 三候　距小暑 1 天'],
  ['2026-06-27T13:36:00Z', true, '冬至 二候　距小寒 10 天'],
  // calendar days, also late in the evening
  ['2026-12-24T15:50:00Z', false, '冬至 初候　距小寒 12 天'],
  ['2027-01-04T16:10:00Z', false, '冬至 三候　今晚 22:10 小寒'],
  ['2026-07-06T17:36:00Z', false, '夏至 三候　今天 09:57 小暑'],
])('at %s, south %s: %s', (moment, south, line) => {
  // The last row lies over 15 days after the first, which is already in the same term: 15 / 5
  // gives 3, and the cap at 2 keeps it in the third pentad.
  expect(termLine(Date.parse(moment), south, false)).toBe(line)
})

test('the term in English', () => {
  expect(termLine(Date.parse('2026-06-27T13:36:00Z'), false, true)).toBe(
    'Summer Solstice · pentad 2 · 10 days to Minor Heat',
  )
  expect(termLine(Date.parse('2026-07-06T13:36:00Z'), false, true)).toContain('· 1 day to')
  expect(termLine(Date.parse('2027-01-05T13:36:00Z'), false, true)).toContain('· Minor Cold at 10:10 pm')
})
