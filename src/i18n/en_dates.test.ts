/*
 * Checks that numeric dates and 24-hour times are written out in English, while file names,
 * impossible months and longer numbers stay untouched.
 */
import { expect, test } from 'vitest'
import { timeEn, withDatesEn } from './en_dates.ts'

test.each([
  ['Saved 2026-12-24', 'Saved Dec 24, 2026'],
  ['1992-07-14 19:20', 'Jul 14, 1992, 7:20 pm'],
  ['1992-07-14 00:05:09 · Emma', 'Jul 14, 1992, 12:05:09 am · Emma'],
  ['2026-01-02 – 2026-02-03', 'Jan 2, 2026 – Feb 3, 2026'],
  // names of files, numbers, and what is no date
  ['charts-2026-12-24.csv', 'charts-2026-12-24.csv'],
  ['2026-13-01', '2026-13-01'],
  ['555-2026-12-24', '555-2026-12-24'],
])('English pages write out %s', (figures, words) => {
  expect(withDatesEn(figures)).toBe(words)
})

test('noon and midnight', () => {
  // Hours 0 and 12 both print as 12, so only am and pm tell them apart.
  expect([0, 11, 12, 23].map(h => timeEn({ h, mi: 0 }))).toEqual(['12:00 am', '11:00 am', '12:00 pm', '11:00 pm'])
})
