/*
 * Checks how a saved record is reduced to the input that a chart is cast from. Each case gives a
 * record and the expected input, and the shared assertion adds foreign fields first.
 */
import { expect, test } from 'vitest'
import type { ChartInput } from './chart_input.ts'
import { inputOf } from './record_input.ts'

const birth: ChartInput = { name: '沈知白', gender: 1, cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30 }
/**
 * The pillars belong to 8:30, so this time must survive although the hour counts as unknown.
 */
const found: ChartInput = { ...birth, src: 'ganzhi', gan: ['庚', '辛', '乙'], zhi: ['午', '巳', '酉'], hu: true }

test.each<[string, ChartInput, ChartInput]>([
  ['whole', birth, birth],
  ['without a minute', { ...birth, mi: undefined }, { ...birth, mi: 0 }],
  ['without an hour', { ...birth, h: undefined, mi: undefined }, { ...birth, hu: true, h: 12, mi: 0 }],
  ['an unknown hour is noon', { ...birth, hu: true }, { ...birth, hu: true, h: 12, mi: 0 }],
  ['found from three pillars: the time that has them', found, found],
  [
    'a place has its own zone',
    { ...birth, place: 'x|1|8|0|', tzid: 'Asia/Tokyo', south: true },
    { ...birth, place: 'x|1|8|0|' },
  ],
  [
    'pillars alone',
    { cal: 'ganzhi', gender: 0, gan: ['甲'], zhi: ['子'] },
    { cal: 'ganzhi', gender: 0, gan: ['甲'], zhi: ['子'] },
  ],
])('a record %s', (_, record, input) => {
  // `id`, `rev` and `notes` must be dropped; `toEqual` treats an undefined field like a missing
  // one.
  expect(inputOf({ ...record, id: 'c1', rev: 3, notes: {} } as ChartInput)).toEqual(input)
})
