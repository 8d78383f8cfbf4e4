/*
 * Checks how a civil date becomes the day's context, which dates lie near a solar term, and which
 * number picks the day's texts. The dates are fixed and handed in, so the results do not hang on
 * the clock.
 */
import { expect, test } from 'vitest'
import { addDays } from '../../calendar/dates.ts'
import { celebSeedFor, dayCtx, jieqiWindow } from './day.ts'

test('a day is told in one line, with its pillar and the solar term that begins on it', () => {
  expect(dayCtx({ y: 2026, m: 12, d: 22 })).toMatchObject({
    date: '2026-12-22',
    gz: '庚午',
    wx: '金',
    nayin: '路旁土',
    dateLine: '2026年12月22日\u3000农历冬月十四\u3000周二',
    jieqiToday: '冬至',
  })
  expect(dayCtx({ y: 2026, m: 12, d: 23 })).toMatchObject({ gz: '辛未', jieqiToday: '', moon: 15 })
})

test('a term is near for three days before and after it, also around the new year', () => {
  const near = (m: number, d: number) =>
    Array.from({ length: 9 }, (_, i) => jieqiWindow(addDays({ y: 2026, m, d }, i))?.off)
  // 冬至 on 22 December, 小寒 on 5 January
  expect(near(12, 18)).toEqual([undefined, 3, 2, 1, 0, -1, -2, -3, undefined])
  expect(near(1, 1)).toEqual([undefined, 3, 2, 1, 0, -1, -2, -3, undefined])
  expect(jieqiWindow({ y: 2026, m: 12, d: 24 })).toMatchObject({
    name: '冬至',
    season: 3,
    hou: '蚯蚓结 · 麋角解 · 水泉动',
  })
})

test('the number of the day rises by one within a month', () => {
  expect(celebSeedFor({ y: 2026, m: 1, d: 1 })).toBe(2026001)
  expect(celebSeedFor({ y: 2026, m: 1, d: 2 }) - 1).toBe(2026001)
  // 62 * 32677 is 2025974, which leaves 27; a changed formula would move what is picked for a
  // date.
  expect(celebSeedFor({ y: 2026, m: 1, d: 1 }) % 62).toBe(27)
})
