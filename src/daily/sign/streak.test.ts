// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { counted, dailyMark, qwSeals, qwStreak, type StreakRecord } from './streak.ts'

/**
 * Each case states what differs from a streak of 5 days that was last marked on 20 December 2026
 * with no leap day held.
 */
const after = (record: Partial<StreakRecord>, date: string, leap = true) => {
  const { n, fz } = counted({ last: '2026-12-20', n: 5, fz: 0, ...record }, date, leap)
  return [n, fz]
}

// Expected are the days in a row and the leap days held. A single missed day uses up a held leap
// day and the streak goes on; from 13 it reaches 14, a multiple of 7, and so earns a new one at
// once. A longer gap starts again at 1 but leaves the leap day held.
test.each([
  ['the first day', { last: '', n: 0 }, '2026-12-20', [1, 0]],
  ['the same day again', {}, '2026-12-20', [5, 0]],
  ['the next day', {}, '2026-12-21', [6, 0]],
  ['the seventh in a row earns a leap day', { n: 6 }, '2026-12-21', [7, 1]],
  ['but no second one', { n: 13, fz: 1 }, '2026-12-21', [14, 1]],
  ['a missed day, with a leap day held', { fz: 1 }, '2026-12-22', [6, 0]],
  ['a missed day, and a leap day earned at once', { n: 13, fz: 1 }, '2026-12-22', [14, 1]],
  ['a missed day without one', {}, '2026-12-22', [1, 0]],
  ['two missed days', { fz: 1 }, '2026-12-23', [1, 1]],
  ['the clock went back a day', {}, '2026-12-19', [5, 0]],
  ['the clock was once far ahead', { last: '2031-01-01', fz: 1 }, '2026-12-20', [1, 1]],
  ['a damaged last day', { last: 'x' }, '2026-12-20', [1, 0]],
])('%s', (_, before, date, expected) => {
  expect(after(before, date)).toEqual(expected)
})

test('while leap days are off, none is earned or used', () => {
  expect(after({ n: 6 }, '2026-12-21', false)).toEqual([7, 0])
  expect(after({ fz: 1 }, '2026-12-22', false)).toEqual([1, 1])
})

test('each seal keeps the day on which it was collected first', () => {
  localStorage.setItem('qw_seals', '{"gz":{"甲子":"2026-01-01"}}')
  dailyMark('2026-12-22', '庚午', '冬至')
  // Sixty days after the first mark the same pillar returns: the seal keeps its old date, while
  // the streak starts again.
  dailyMark('2027-02-20', '庚午', '')
  expect(qwSeals()).toEqual({ gz: { 甲子: '2026-01-01', 庚午: '2026-12-22' }, jq: { 冬至: '2026-12-22' } })
  expect(qwStreak()).toEqual({ last: '2027-02-20', n: 1, fz: 0 })
  // A stored value of the wrong shape reads as an empty streak.
  localStorage.setItem('qw_streak', '[]')
  expect(qwStreak()).toEqual({ last: '', n: 0, fz: 0 })
})
