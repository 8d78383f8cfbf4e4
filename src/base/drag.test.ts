/*
 * Checks `dragWay` close to its limits.
 */
import { expect, test } from 'vitest'
import { dragWay } from './drag.ts'

// 15 across is more than 1.4 times 10; 14 only equals it, so the page wins.
test.each([
  [9, -9, undefined],
  [-15, 10, 'sideways'],
  [14, 10, 'page'],
  [3, 12, 'page'],
])('a finger that moved %s across and %s down goes %s', (dx, dy, way) => {
  expect(dragWay(dx, dy)).toBe(way)
})
