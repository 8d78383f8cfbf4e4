/*
 * Checks how a filled form becomes birth data and how a chart is moved to the device's position.
 * Each table row lays a few changes over one shared form, passes it to castInput with an edited or
 * held chart where needed, and compares only the fields that the row names. The second test feeds
 * the result of one atDevice call into the next, so that leftovers of the first move would show.
 */
import { expect, test } from 'vitest'
import type { ChartInput } from '../../engine/chart_input.ts'
import { atDevice, type CastForm, type CastSources, castInput } from './input_rules.ts'

/**
 * The parts are split at "|"; atDevice takes the fifth, here Asia/Shanghai, as the time zone.
 */
const BEIJING = '北京|116.4|8|0|Asia/Shanghai'
const NEW_YORK = '纽约|-74|-5|0|America/New_York'

const form: CastForm = {
  name: ' 沈  知白 ',
  gender: 1,
  cal: 'solar',
  y: 1990,
  m: 7,
  d: 12,
  h: 8,
  mi: 30,
  leap: false,
  prov: '北京',
  place: BEIJING,
  dist: '',
  dst: true,
  fav: false,
  rel: '',
  hu: false,
  south: false,
}
/**
 * Laid over the form it gives the same birth data as `plain`, so a row with `nowhere` alone counts
 * as an unchanged chart.
 */
const nowhere = { prov: '未知地', place: '', dst: false }
/** The chart of `form` without a birthplace, as it is stored. */
const plain: ChartInput = { ...form, ...nowhere, name: '沈知白', hu: undefined, south: undefined }
const found: ChartInput = { ...plain, src: 'ganzhi', gan: ['庚', '癸'], zhi: ['午', '未'] }

/**
 * An undefined value in the last column demands that castInput leaves that field out or unset.
 */
const cases: [what: string, form: Partial<CastForm>, sources: CastSources, chart: Partial<ChartInput>][] = [
  ['as entered, with a tidy name', {}, {}, { name: '沈 知白', place: BEIJING, dst: true }],
  ['an unknown hour is noon', { hu: true }, {}, { hu: true, h: 12, mi: 0 }],
  ['southern without a place', { ...nowhere, south: true }, {}, { south: true }],
  ['a place knows its hemisphere itself', { south: true }, {}, { south: undefined }],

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
]

test.each(cases)('%s', (_, entered, sources, chart) => {
  const input = castInput({ ...form, ...entered }, sources)
  // The key stands on both sides so that a failure names the field.
  for (const key of Object.keys(chart) as (keyof ChartInput)[]) expect([key, input[key]]).toEqual([key, chart[key]])
})

test('a chart of the moment moves to where the device is, and stays itself', () => {
  const now: ChartInput = { ...plain, src: 'now', tstMode: 'clock', fav: true, dist: '朝阳区|116.5' }
  const sydney = atDevice(now, { zone: 'Australia/Sydney', south: true })
  expect(sydney).toMatchObject({ prov: '未知地', place: '', dist: '', tzid: 'Australia/Sydney', south: true })
  // 12 July is winter in Sydney, so dst is false there; in New York the same date gives true.
  expect(sydney).toMatchObject({ dst: false, tstMode: 'clock', fav: true })
  const newYork = atDevice(sydney, { prov: '美国', place: NEW_YORK, zone: 'America/New_York', south: false })
  expect(newYork).toMatchObject({ place: NEW_YORK, dst: true, tstMode: 'clock' })
  // The move to a real place has to drop the zone and hemisphere that the Sydney step wrote.
  expect([newYork.tzid, newYork.south]).toEqual([undefined, undefined])
})
