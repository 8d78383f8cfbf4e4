/*
 * Pins the text from which a chart's key is hashed. Each case turns birth data into a snapshot and
 * compares its key with the hash of a readable text, so a changed field or order shows up as a
 * different key.
 */
import { expect, test } from 'vitest'
import { qwFnv64 } from '../base/hash.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { qwChartKey, qwRqSnap } from './chart_key.ts'

const BORN: ChartInput = { name: '张三', gender: 1, cal: 'solar', y: 1990, m: 5, d: 17, h: 8, mi: 30 }
const keyOf = (more: ChartInput = {}, famous?: string) => qwChartKey(qwRqSnap({ ...BORN, ...more }, famous))

test('64-bit hashes', () => {
  expect([qwFnv64(), qwFnv64('abc')]).toEqual(['cbf29ce484222325', 'e71fa2190541574b'])
  // a chart's key text, by another implementation
  expect(qwFnv64('b|张三|1|solar|1990|5|17|8|30|0||||0|0')).toBe('13e2099867ecc67a')
  // Surrogates count one by one as "?": the emoji is two UTF-16 units, the lone one a third.
  expect(qwFnv64('😀\uD800')).toBe(qwFnv64('???'))
})

const PLACE = '北京|116.4|8|0|Asia/Shanghai'

// The time basis leaves the key unchanged. A place displaces both zone and hemisphere, and a
// famous person's id replaces everything else.
test.each<[string, ChartInput, string | undefined, string]>([
  ['a date', {}, undefined, 'b|张三|1|solar|1990|5|17|8|30|0||||0|0'],
  ['a pinned time basis', { tstMode: 'clock' }, undefined, 'b|张三|1|solar|1990|5|17|8|30|0||||0|0'],
  ['a zone without a place', { tzid: 'Asia/Tokyo' }, undefined, 'b|张三|1|solar|1990|5|17|8|30|0||||0|0|Asia/Tokyo'],
  [
    'a record of an earlier version: no hour, a hemisphere beside its place',
    { h: undefined, mi: undefined, prov: '北京', place: PLACE, south: true, tzid: 'Asia/Tokyo' },
    undefined,
    `b|张三|1|solar|1990|5|17|12|0|0|北京|${PLACE}||0|0|hu`,
  ],
  [
    'pillars',
    { cal: 'ganzhi', y: undefined, gan: ['甲', '乙', '丙', '丁'], zhi: ['子', '丑', '寅', '卯'], hu: true },
    undefined,
    'g|张三|1|甲乙丙丁|子丑寅卯||||0',
  ],
  ['a famous person', {}, 'f12', 'f|f12'],
])('the key of %s', (_, chart, famous, text) => {
  expect(keyOf(chart, famous)).toBe(qwFnv64(text))
})

// Width, case and extra spaces do not count.
test('names that differ only in how they are typed give the same key', () => {
  expect(keyOf({ name: ' ＬＩ　 na' })).toBe(keyOf({ name: 'li Na' }))
})
