/*
 * Checks the arithmetic of the wheels on plain numbers, strings and event objects, so no wheel is
 * drawn and no case depends on another. The hand's speed is measured in px per ms while a run
 * takes rows per ms, so each is tested in its own unit. Limits at both ends of a list are part of
 * nearly every group.
 */
import { expect, test } from 'vitest'
import { areYears, isNotch, pulled, rowOfNumber, runOn, speedOf, wheelLabel, yearInDecade } from './wheel_rules.ts'

const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => String(from + i))

// A run covers speed times 300 rows: from 3 at 0.05 it reaches 3 + 15 = 18, or 9 where the list
// ends there. Backwards it is 3 - 15 = -12, which stands only when `last` is undefined.
test.each([
  // the nearest row when nothing throws it
  [{ at: 3.4, speed: 0, last: 9 }, 3],
  [{ at: 3.6, speed: 0, last: 9 }, 4],
  [{ at: 3, speed: 0.05, last: 99 }, 18],
  [{ at: 3, speed: 0.05, last: 9 }, 9],
  [{ at: 3, speed: -0.05, last: 9 }, 0],
  // back from beyond its end
  [{ at: 9.8, speed: 0, last: 9 }, 9],
  [{ at: 3, speed: -0.05, last: undefined }, -12],
])('a wheel let go %o comes to %i', ({ at, speed, last }, goal) => {
  const run = runOn(at, speed, last)
  expect(run.goal).toBe(goal)
  // Holds at speed 0 too, where the computed time is 0 and is raised to 200.
  expect(run.ms).toBeGreaterThanOrEqual(200)
  expect(run.ms).toBeLessThanOrEqual(1500)
})

test('a wheel follows the hand less beyond its ends', () => {
  // A third of the overshoot remains: -3 gives -1, and 12 gives 9 + 3 / 3 = 10.
  expect([pulled(-3, 9), pulled(4.5, 9), pulled(12, 9), pulled(-3)]).toEqual([-1, 4.5, 10, -3])
})

test('only the last moments of a hand throw a wheel', () => {
  const moves = [0, 40, 80].map(at => ({ y: at * 2, at }))
  expect(speedOf(moves, 85)).toBe(2)
  expect(speedOf(moves, 300)).toBe(0)
  // A single move spans no time, so no speed can be divided out of it.
  expect(speedOf(moves.slice(0, 1), 10)).toBe(0)
})

test.each([
  ['上海（东经121.5°）', '上海'],
  ['全市（不细分）', '全市'],
  ['甲子 5/12', '甲子 5/12'],
])('%s is shown as %s', (text, label) => {
  expect(wheelLabel(text)).toBe(label)
})

// The last digit is added to the decade, then limited: 1940 + 7 = 1947, but 2020 + 7 = 2027 falls
// back to 2020.
test.each([
  [1940, 1987, 1600, 1947],
  [1940, 1987, 1950, 1950],
  [2020, 1987, 1600, 2020],
])('the %is button leads from %i to the year of the same ending, if there is one', (decade, year, first, result) => {
  expect(yearInDecade(decade, year, first, 2020)).toBe(result)
})

test('only long lists of years have decades', () => {
  expect(areYears(numbers(1600, 2099))).toBe(true)
  expect(areYears(numbers(0, 59))).toBe(false)
  expect(areYears(numbers(2010, 2020))).toBe(false)
  expect(areYears([])).toBe(false)
})

// An equal number wins over a prefix, so '08' finds '8'. The empty string would count as 0, hence
// the row where '0' must find nothing.
test.each([
  [numbers(0, 59), '08', '8'],
  [numbers(0, 59), '0', '0'],
  [numbers(1600, 2099), '19', '1900'],
  [numbers(1600, 2099), '1987', '1987'],
  [['', '甲子'], '0', undefined],
  [['-4', '4'], '4', '4'],
])('in %j the digits %s lead to %s', (values, typed, found) => {
  expect(values[rowOfNumber(values, typed)]).toBe(found)
})

test.each([
  ['a mouse in lines', { deltaMode: 1, deltaY: 3 }, true],
  ['a mouse', { deltaMode: 0, deltaY: 100, wheelDeltaY: -120 }, true],
  ['a trackpad', { deltaMode: 0, deltaY: 40, wheelDeltaY: -120 }, false],
  ['a slow trackpad', { deltaMode: 0, deltaY: 1, wheelDeltaY: -3 }, false],
  ['a browser that does not tell', { deltaMode: 0, deltaY: 12 }, false],
])('%s', (_, event, notch) => {
  expect(isNotch(event)).toBe(notch)
})
