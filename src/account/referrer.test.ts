// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { qwRefClaimOpen } from './referrer.ts'

/**
 * Months count from 0: this is 23 December 2026, 12:00 UTC.
 */
const NOW = Date.UTC(2026, 11, 23, 12)
/**
 * created lies years back, so a row is open only if regAt is preferred to it. The last row empties
 * both.
 */
const user = (regAt: string, referredBy = '') => ({ regAt, created: '2020-01-01 00:00:00Z', referredBy })

test.each([
  ['6 days and 23 hours ago', user('2026-12-16 13:00:00.000Z'), true],
  ['7 days ago', user('2026-12-16 12:00:00.000Z'), false],
  ['in a few hours, by a wrong clock', user('2026-12-23 20:00:00.000Z'), true],
  ['far ahead', user('2026-12-25 20:00:00.000Z'), false],
  ['with a referrer', user('2026-12-23 08:00:00.000Z', 'u2'), false],
  ['at an unknown time', { ...user(''), created: '' }, false],
])('who signed up %s', (_, who, open) => {
  expect(qwRefClaimOpen(who, NOW)).toBe(open)
})
