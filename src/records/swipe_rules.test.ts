import { expect, test } from 'vitest'
import { swipeOffset, swipeSide } from './swipe_rules.ts'

test.each([
  // the finger, the row with it, and what stays open; 62 px of actions on the left, 186 on the right
  [20, 20, undefined],
  [30, 30, 'left'],
  [102, 72, 'left'],
  [-60, -60, undefined],
  [-70, -70, 'right'],
  [-226, -196, 'right'],
])('a row follows %s px by %s and stays open at the %s', (finger, offset, side) => {
  expect(swipeOffset(finger, 62, 186)).toBe(offset)
  expect(swipeSide(offset, 62, 186)).toBe(side)
})
