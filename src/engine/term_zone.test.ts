/*
 * Pins zone labels, offsets and clock texts at fixed instants, so the device's own clock does not
 * matter.
 */
import { expect, test } from 'vitest'
import { jqFmt, jqTzLabel, jqTzOffset } from './term_zone.ts'

test('zone labels', () => {
  const cases: [string, boolean, string][] = [
    ['Asia/Tokyo', false, '东京 · 日本'],
    ['Asia/Tokyo', true, 'Tokyo · Japan'],
    ['Asia/Saigon', true, 'Ho Chi Minh · Asia'],
    ['America/Port_of_Spain', true, 'Port of Spain · America'],
    ['UTC', true, 'UTC'],
  ]
  for (const [zone, english, label] of cases) expect(jqTzLabel(zone, english)).toBe(label)
  // In January London stands at +0; a summer instant would give +1.
  const winter = Date.UTC(2024, 0, 1)
  expect(['Asia/Kolkata', 'America/Sao_Paulo', 'Europe/London', 'x'].map(zone => jqTzOffset(zone, winter))).toEqual([
    'UTC+5:30',
    'UTC−3',
    'UTC+0',
    '',
  ])
})

test('moments on the clocks of a zone; Beijing without its summer times', () => {
  const ms = Date.UTC(1988, 6, 6, 21, 32, 54)
  // 21:32:54 UTC plus a fixed eight hours is 05:32:54 the next day; with summer time it would read
  // 06:32:54.
  expect(jqFmt(ms, 'Asia/Shanghai')).toEqual({ date: '1988-07-07', md: '7月7日', time: '05:32:54' })
  expect(jqFmt(ms, 'America/New_York')).toEqual({ date: '1988-07-06', md: '7月6日', time: '17:32:54' })
})
