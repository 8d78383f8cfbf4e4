/*
 * Reads the day ranges back out of the rendered table and checks them against the computed moments
 * of all 24 terms in 101 years.
 */
import { expect, test } from 'vitest'
import { QW_JQ_NAMES, termMoment } from '../../calendar/terms.ts'
import { jieQiTableHtml } from './year.ts'

test('from 1950 to 2050 each solar term falls on one of its days', () => {
  const rows = String(jieQiTableHtml()).matchAll(/>([\u4e00-\u9fff]{2})<\/th><td class="num">(\d+)\/(\d+)–(\d+)</g)
  const days = Array.from(rows, ([, name, ...numbers]) => [name, ...numbers.map(Number)] as const)
  expect(days.map(([name]) => name)).toEqual(QW_JQ_NAMES)
  // Eight hours are added and UTC fields read, so the date is that of UTC+8 in whatever zone the
  // test runs.
  const outside = days.flatMap(([name, month = 0, first = 0, last = 0], term) =>
    Array.from({ length: 101 }, (_, i) => new Date(termMoment(1950 + i, term) + 8 * 3_600_000))
      .filter(date => date.getUTCMonth() + 1 !== month || date.getUTCDate() < first || date.getUTCDate() > last)
      .map(date => `${name} ${date.toISOString()}`),
  )
  expect(outside).toEqual([])
})
