// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { addDays } from '../../calendar/dates.ts'
import { GZDAY } from '../texts/sign_texts.ts'
import { qwPickBless, qwWeatherBucket } from './blessing.ts'
import { dayCtx } from './day.ts'
import { filled } from './kept_blessing.ts'

/**
 * The UTC date, because qwWeatherBucket reckons the age of a reading in UTC days; a reading
 * stamped with it has age 0.
 */
const today = new Date().toISOString().slice(0, 10)

// The 120 days hold each pillar twice, sixty days apart. Its place stays the same while the cycle
// number rises by one, so the parity in qwPickBless gives the pillar its own line on exactly one
// of the two days.
test('in the course of time every day has its own line, and every element its blessings', () => {
  const days = Array.from({ length: 120 }, (_, i) => dayCtx(addDays({ y: 2026, m: 1, d: 1 }, i)))
  const own = days.filter(day => qwPickBless(day) === GZDAY[day.gz])
  expect(new Set(own.map(({ gz }) => gz)).size).toBe(60)
  expect(own).toHaveLength(60)
  expect(new Set(days.map(qwPickBless)).size).toBeGreaterThan(95)
})

test('no blessing is back within four months, whatever the weather, and all have their turn', () => {
  const last = new Map<string, number>()
  let soonest = 999
  for (let i = 0; i < 1000; i++) {
    const day = dayCtx(addDays({ y: 2026, m: 1, d: 1 }, i))
    // The stamp is the real date, not the simulated one, since the bucket goes by the clock. With
    // '{}' the two of a pair alternate by round; later the changing weather may choose between
    // them.
    localStorage.setItem('qw_wx_cache', i < 500 ? '{}' : JSON.stringify({ d: today, code: i % 99, t: i % 40 }))
    const text = qwPickBless(day)
    if (text === GZDAY[day.gz]) continue
    if (last.has(text)) soonest = Math.min(soonest, i - last.get(text)!)
    last.set(text, i)
  }
  expect(soonest).toBeGreaterThan(110)
  expect(last.size).toBe(120)
})

// In String.replace the text $& would stand for the match; filled splits and maps instead, so it
// survives.
test('a name is put in as it was typed', () => {
  expect(filled('{nick}，{nick}好，今天{nayin}', '$&', { nayin: '海中金' }).join('')).toBe('$&，$&好，今天海中金')
  expect(filled('{nick}，早', '', { nayin: '' }).join('')).toBe('你，早')
})

test.each([
  [{ d: '2026-12-23', code: 73, t: 1 }, '雪'],
  [{ d: '2026-12-21', code: 61, t: 35 }, '雨'],
  [{ d: '2026-12-20', code: 61 }, ''],
  [{ d: '2026-12-24', code: 61 }, ''],
  [{ d: '2026-12-23', code: 0, t: 31 }, '热'],
  [{ d: '2026-12-23', code: 3, t: -2 }, '冷'],
  // a missing temperature is not 0
  [{ d: '2026-12-23', code: 1, t: null }, '晴'],
  [{}, ''],
])('the weather %o in a word', (reading, word) => {
  localStorage.setItem('qw_wx_cache', JSON.stringify(reading))
  // Noon on 23 December: the reading of the 21st is two days old and still counts, that of the
  // 20th is too old, and that of the 24th lies ahead.
  expect(qwWeatherBucket(Date.UTC(2026, 11, 23, 12))).toBe(word)
})
