/*
 * Feeds malformed, partial and reordered values to the normal form of notes and checks what is
 * left of them. The comparison key and the test for emptiness both build on that form, so they are
 * tried with its results. Dates are checked by themselves at the edges of their range.
 */
import { expect, test } from 'vitest'
import { qnDateOK, qnEmpty, qnKey, qnNorm } from './record.ts'

test('anything becomes notes in normal form', () => {
  for (const value of [null, 5, [], 'text', { ren: 3, jian: [], events: {} }]) {
    expect(qnEmpty(qnNorm(value))).toBe(true)
    expect(qnKey(value)).toBe(qnKey(undefined))
  }
  // 5.4 rounds to 5, but 5.6 rounds to 6, which is out of range and becomes 0. 火 is in `xi`
  // already, so `ji` loses it.
  const { ren, jian, events } = qnNorm({
    ren: { wealth: 5.4, traits: [' 热心 ', '', 5, '热心'], x: { a: 1, b: 'b', c: null, d: {} } },
    jian: { strength: 5.6, xi: ['木', '木', '火', 'A'], ji: ['火', '土', '土'] },
    events: [
      { date: '2024-02-30' },
      { date: '2024' },
      { date: '2024-02', id: 'e1', hit: 1 },
      { date: '2023', id: 'e1' },
    ],
  })
  expect(ren).toMatchObject({ wealth: 5, traits: ['热心', '热心'], x: { a: 1, b: 'b' } })
  expect(jian).toMatchObject({ strength: 0, xi: ['木', '火'], ji: ['土'] })
  expect(events.map(({ id, date, hit }) => [id, date, hit])).toEqual([
    ['e00', '2024', false],
    ['e1', '2024-02', true],
    // two with one id would be one in a merge
    ['e1_', '2023', false],
  ])
})

test('notes that differ only in the time of their edit have the same key', () => {
  expect(qnKey({ at: 5, ren: { job: '教师' } })).toBe(qnKey({ ren: { job: '教师' }, at: 9, v: 3, more: 1 }))
  expect(qnKey({ ren: { job: '教师' } })).not.toBe(qnKey({ ren: { job: '教师 ' } }))
})

test('what counts as content', () => {
  const empty = (ren: object) => qnEmpty(qnNorm({ ren }))
  // The number 0 is an unset level, while the text '0' and a lone blank are content.
  expect([empty({ x: { a: 0, b: '' } }), empty({ x: { a: '0' } }), empty({ job: ' ' })]).toEqual([true, false, false])
})

test('dates of events', () => {
  // 2000 was a leap year and 1900 was not.
  const good = ['2024', '2024-02', '2024-02-29', '2000-02-29', '1800', '2200-12-31']
  const bad = [
    '1799',
    '2201-01',
    '2024-1',
    '2024-00',
    '1900-02-29',
    '2024-02-30',
    '2024-13',
    '2024-01-00',
    '2024 ',
    2024,
  ]
  expect(good.filter(date => !qnDateOK(date))).toEqual([])
  expect(bad.filter(qnDateOK)).toEqual([])
})
