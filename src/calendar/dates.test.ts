/*
 * Tests the calendar arithmetic, above all where the Julian calendar gives way to the Gregorian in
 * October 1582. Day numbers are walked one by one in both directions and tied to two outside
 * counts, the astronomers' and the platform's own Date.
 */
import { expect, test } from 'vitest'
import { addDays, addMonths, addYears, dateOfDay, dayNumber, faceMs, isDate, msFace, starSign } from './dates.ts'

test('dates that exist', () => {
  const cases: [number, number, number, boolean][] = [
    [2024, 2, 29, true],
    [2023, 2, 29, false],
    [1900, 2, 29, false],
    [1500, 2, 29, true],
    [2024, 4, 31, false],
    [2024, 12, 31, true],
    [1582, 10, 4, true],
    [1582, 10, 5, false],
    [1582, 10, 14, false],
    [1582, 10, 15, true],
    [2024, 13, 1, false],
    [2024, 0, 1, false],
    [2024, 1, 0, false],
    [2024, 1, 1.5, false],
    [Number.NaN, 1, 1, false],
    [0, 1, 1, false],
  ]
  for (const [y, m, d, exists] of cases) expect([y, m, d, isDate(y, m, d)]).toEqual([y, m, d, exists])
})

test('every day from the year 1 on has a number, one after the other', () => {
  const faults: unknown[] = []
  let n = dayNumber(1, 1, 1)
  for (let y = 1; y <= 2500; y++) {
    for (let m = 1; m <= 12; m++) {
      for (let d = 1; d <= 31; d++) {
        // n moves on only for dates that exist, so 1582-10-04 and 1582-10-15 must have
        // neighbouring numbers.
        if (!isDate(y, m, d)) continue
        const back = dateOfDay(n)
        if (dayNumber(y, m, d) !== n || back.y !== y || back.m !== m || back.d !== d) faults.push([y, m, d])
        n++
      }
    }
  }
  expect(faults).toEqual([])
  // the Julian day numbers of astronomers begin 2,440,588 days before 1970
  expect(dayNumber(1, 1, 1) + 2_440_588).toBe(1_721_424)
  // After the loop n is one past 2500-12-31, which makes it the number of 2501-01-01.
  expect(n).toBe(Date.UTC(2501, 0, 1) / 86_400_000)
})

test('a face and its milliseconds', () => {
  const face = { y: 1969, m: 12, d: 31, h: 23, mi: 59, s: 58 }
  expect(faceMs(face)).toBe(-2000)
  expect(msFace(-2000)).toEqual(face)
  // Rounding goes down, not towards zero: half a millisecond short of 23:59:59 still shows second
  // 58.
  expect(msFace(-1999.5)).toEqual(face)
  expect(msFace(faceMs({ ...face, y: 1452 }))).toEqual({ ...face, y: 1452 })
})

test('adding to a date', () => {
  const jan31 = { y: 2024, m: 1, d: 31, h: 23 }
  expect(addMonths(jan31, 1)).toEqual({ y: 2024, m: 2, d: 29, h: 23 })
  // Months are counted from year 0: 2024 × 12 + 0 − 2 = 24,286, which is year 2023, month 11, and
  // day 31 is cut to 30.
  expect(addMonths(jan31, -2)).toEqual({ y: 2023, m: 11, d: 30, h: 23 })
  expect(addMonths(jan31, 12)).toEqual({ y: 2025, m: 1, d: 31, h: 23 })
  expect(addYears({ y: 2024, m: 2, d: 29 }, 1)).toEqual({ y: 2025, m: 2, d: 28 })
  expect(addDays(jan31, 1)).toEqual({ y: 2024, m: 2, d: 1, h: 23 })
  expect(addDays({ y: 1582, m: 10, d: 4 }, 1)).toEqual({ y: 1582, m: 10, d: 15 })
  // 9 October 1582 was left out, so the result moves to the first day after the gap.
  expect(addMonths({ y: 1582, m: 9, d: 9 }, 1)).toEqual({ y: 1582, m: 10, d: 15 })
})

test('star signs', () => {
  const cases: [number, number, string][] = [
    [1, 1, '摩羯座'],
    [1, 20, '水瓶座'],
    [3, 20, '双鱼座'],
    [3, 21, '白羊座'],
    [12, 21, '射手座'],
    [12, 31, '摩羯座'],
  ]
  for (const [m, d, sign] of cases) expect(starSign(m, d)).toBe(sign)
})
