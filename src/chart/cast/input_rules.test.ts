import { expect, test } from 'vitest'
import type { ChartInput } from '../../engine/chart_input.ts'
import { type CastForm, type CastSources, castInput, castName } from './input_rules.ts'

const BEIJING = '北京|116.4|8|0|Asia/Shanghai'
const NEW_YORK = '纽约|-74|-5|0|America/New_York'

const form: CastForm = {
  ...{ name: ' 沈  知白 ', gender: 1, cal: 'solar', y: 1990, m: 7, d: 12, h: 8, mi: 30, leap: false },
  ...{ prov: '北京', place: BEIJING, dist: '', dst: true, fav: false, rel: '', hu: false, south: false },
}
const nowhere = { prov: '未知地', place: '', dst: false }
/** The chart of `form` without a birthplace, as it is stored. */
const plain: ChartInput = { ...form, ...nowhere, name: '沈知白', hu: undefined, south: undefined }
const found: ChartInput = { ...plain, src: 'ganzhi', gan: ['庚', '癸'], zhi: ['午', '未'] }
const device = { zone: 'America/New_York', south: false, placeStands: true }

const cases: [what: string, form: Partial<CastForm>, sources: CastSources, chart: Partial<ChartInput>][] = [
  ['as entered, with a tidy name', {}, {}, { name: '沈 知白', place: BEIJING, dst: true }],
  ['an unknown hour is noon', { hu: true }, {}, { hu: true, h: 12, mi: 0 }],
  ['southern without a place', { ...nowhere, south: true }, {}, { south: true }],
  ['a place knows its hemisphere itself', { south: true }, {}, { south: undefined }],

  [
    'opened: what the form cannot hold',
    nowhere,
    { opened: { ...found, tzid: 'Asia/Tokyo' } },
    { src: 'ganzhi', gan: found.gan, tzid: 'Asia/Tokyo' },
  ],
  [
    'opened, found from three pillars: keeps the time that has them',
    { ...nowhere, hu: true },
    { opened: { ...found, hu: true, h: 4, mi: 41 } },
    { hu: true, h: 4, mi: 41 },
  ],
  [
    'opened with a place: no stand-ins for it',
    {},
    { opened: { tzid: 'Asia/Tokyo', south: true } },
    { tzid: undefined, south: undefined },
  ],

  ['edited, same chart: keeps its source', nowhere, { edited: found }, { src: 'ganzhi', gan: found.gan }],
  ['edited, other gender: still the same source', { ...nowhere, gender: 0 }, { edited: found }, { src: 'ganzhi' }],
  [
    'edited, other minute: no source',
    { ...nowhere, mi: 31 },
    { edited: found },
    { src: undefined, gan: undefined, tstMode: undefined },
  ],
  [
    'edited, other minute: keeps its own time basis',
    { mi: 31 },
    { edited: { ...plain, tstMode: 'clock' } },
    { tstMode: 'clock' },
  ],

  ['cast again: keeps the time basis', nowhere, { held: { ...plain, tstMode: 'clock' } }, { tstMode: 'clock' }],
  [
    'cast again, changed: does not',
    { ...nowhere, mi: 31 },
    { held: { ...plain, tstMode: 'clock' } },
    { tstMode: undefined },
  ],
  [
    'cast again, found from pillars: does not',
    nowhere,
    { held: { ...found, tstMode: 'clock' } },
    { tstMode: undefined },
  ],

  [
    'instant: the zone decides on summer time',
    { place: NEW_YORK, dst: false },
    { device },
    { place: NEW_YORK, dst: true, tzid: undefined },
  ],
  [
    'instant: a place that means something else goes',
    { dist: '朝阳区|116.5' },
    { device: { zone: 'Australia/Sydney', south: true, placeStands: false } },
    { prov: '未知地', place: '', dist: '', dst: false, tzid: 'Australia/Sydney', south: true },
  ],
]

test.each(cases)('%s', (_, entered, sources, chart) => {
  const input = castInput({ ...form, ...entered }, sources)
  for (const key of Object.keys(chart) as (keyof ChartInput)[]) expect([key, input[key]]).toEqual([key, chart[key]])
})

test('who has no name gets one', () => {
  const nameOf = (input: ChartInput, sources: CastSources & { famous?: boolean }) =>
    castName(input, { famous: false, ...sources }, () => '案主 #4')
  const unnamed = { ...plain, name: '' }
  expect(nameOf(plain, { device })).toBe('沈知白')
  expect(nameOf(unnamed, {})).toBe('案主 #4')
  expect(nameOf(unnamed, { opened: { name: ' ' } })).toBe('')
  expect(nameOf(unnamed, { device })).toBe('即时盘 07-12 08:30')
  expect(nameOf(unnamed, { famous: true })).toBe('案主')
})
