/*
 * Casts sample births with the engine's ppTstOf and checks the wording that the time row and the
 * pillar note make of the resulting place summary. The expected corrections therefore depend on
 * the engine's solar time as well as on the formatting. Clock times are checked apart, with dates
 * given by hand.
 */
import { expect, test } from 'vitest'
import { type PlaceSummary, ppTstOf } from '../../engine/adapter.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { ppClkStr, ppTstNoteHtml, ppTstRowHtml } from './time_rows.ts'

const text = (markup: unknown) => String(markup).replace(/<[^>]*>/g, '')
/**
 * The input is spread last, so a case can override the default birth, as the year 1500 does.
 */
const summary = (input: ChartInput) => ppTstOf({ cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, ...input })!.place
const HANGZHOU = '杭州|120.15|8|0|Asia/Shanghai'

// Summer time takes a full hour off the same correction: 4 min 15 s less 60 min is −55 min 45 s.
test.each<[string, ChartInput, string]>([
  ['at home', { place: HANGZHOU }, '真太阳时：T （东经120.15° · UTC+8 · 校正+4分15秒）'],
  ['in summer time', { place: HANGZHOU, dst: true }, '真太阳时：T （东经120.15° · UTC+9（夏令时） · 校正−55分45秒）'],
  ['in Nepal', { place: '加德满都|85.3|5.75|0|Asia/Kathmandu' }, '真太阳时：T （东经85.3° · UTC+5:45'],
  ['before the engine', { place: HANGZHOU, y: 1500 }, '真太阳时：T （超出内核年份范围 · UTC+8 · 校正+0秒）'],
  ['without a place', { tzid: 'Asia/Shanghai' }, '真太阳时：T （无经度（未知地） · UTC+8 · 校正+0秒）'],
  ['on clock time', { place: HANGZHOU, tstMode: 'clock' }, '钟表时间：T （未做真太阳时校正）'],
  ['nowhere', {}, ''],
])('the time row %s', (_, input, row) => {
  expect(text(ppTstRowHtml(summary(input), 'T', false))).toContain(row)
})

test('without the hour there is no correction', () => {
  expect(text(ppTstRowHtml(summary({ place: HANGZHOU }), '时辰未知', true))).toBe(
    '真太阳时：时辰未知 （东经120.15° · UTC+8）',
  )
})

// The seconds are dropped in both forms, and a text that does not begin with a date and time comes
// back as it is.
test('a clock time repeats its date only when it is another day', () => {
  const on = (cday: string) => ppClkStr({ cday }, '1990-05-12 07:30:00')
  expect([on('1990-05-12'), on('1990-05-13')]).toEqual(['07:30', '1990-05-12 07:30'])
  expect(ppClkStr({ cday: '1990-05-12' }, '时辰未知')).toBe('时辰未知')
})

test('the pillars are explained where they do not follow the clock of China', () => {
  // Eight characters are enough to tell the two notes apart.
  const note = (input: ChartInput) => text(ppTstNoteHtml(summary(input) as PlaceSummary)).slice(0, 8)
  expect(note({ place: HANGZHOU })).toBe('')
  expect(note({ place: HANGZHOU, dst: true })).toBe('统一按出生地真太')
  expect(note({ place: '东京|139.7|9|0|Asia/Tokyo' })).toBe('统一按出生地真太')
  // Clock time is looked at before the offset, so even a place at UTC+8 gets its note.
  expect(note({ place: HANGZHOU, tstMode: 'clock' })).toBe('按出生地钟表时间')
})
