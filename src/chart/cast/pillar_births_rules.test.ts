/*
 * Checks which birth is chosen before the user picks one, and how a birth is written in both
 * calendars.
 */
import { expect, test } from 'vitest'
import type { GZCandidate } from '../../engine/reverse.ts'
import { lunarText, ppGZDefIdx, solarText } from './pillar_births_rules.ts'

const birth = (y: number, more: Partial<GZCandidate> = {}): GZCandidate => {
  return { y, m: 4, d: 1, h: 8, mi: 5, gy: y, sel: false, ...more }
}

// In the third row 2024-04-01 equals the fixed today and still counts as past, so it beats 1924
// and 1864; 2044 is left out.
test.each<[what: string, births: GZCandidate[], key: string, chosen: number]>([
  ['the one that was chosen', [birth(1984, { sel: true }), birth(1924)], '1924-4-1-8-5-0', 1],
  ['one of the year asked for', [birth(1924), birth(1864, { sel: true })], 'gone', 1],
  ['the latest until today', [birth(1864), birth(2024), birth(1924), birth(2044)], '', 1],
  ['the earliest to come', [birth(2084), birth(2044)], '', 1],
  ['none', [], '', -1],
])('chosen from the start: %s', (_, births, key, chosen) => {
  // Months count from 0 in Date, so 3 is April.
  expect(ppGZDefIdx(births, key, new Date(2024, 3, 1))).toBe(chosen)
})

test('births in both calendars', () => {
  const leap = birth(2023)
  expect([solarText(leap), lunarText(leap)]).toEqual(['2023-04-01 08:05', '二〇二三年闰二月十一 08:05'])
  // The hour and minute are still set to 8:05, but `hu` keeps them out of both texts.
  const unknown = birth(2023, { hu: true })
  expect([solarText(unknown), lunarText(unknown)]).toEqual(['2023-04-01 时辰未知', '二〇二三年闰二月十一'])
})
