/*
 * Draws one month's grid as markup and checks the text meant for screen readers and the count of
 * favourable days.
 */
import { expect, test } from 'vitest'
import { hlCalHTML } from './grid.ts'

test('a day is read with its month and weekday, and says what it is good for', () => {
  const day = { y: 2026, m: 12, d: 24 }
  // 1 December 2026 is a Tuesday, so two cells come before it and the grid starts on Sunday, 29
  // November; 2 + 31 days fill five weeks.
  const { html, hits } = hlCalHTML(2026, 12, { selected: day, today: day, ji: '嫁娶' })
  expect(hits).toBeGreaterThan(0)
  // Each hit carries the hidden words once, so their number must equal the count returned beside
  // the markup.
  expect(String(html).match(/宜嫁娶/g)).toHaveLength(hits)
  // the 29th stands there twice
  expect(String(html)).toContain('11月29日 星期日')
  expect(String(html)).toContain('12月29日 星期二')
})
