/*
 * Checks how a record's birthplace token is matched to the form's place table, and how a city
 * outside that table is labelled. The rows cover exact and looser matches as well as places that
 * the form must add.
 */
import { expect, test } from 'vitest'
import { cityLabel, ppPlaceBackfill } from './place_rules.ts'

/**
 * Split at the bars, a token gives name, longitude, hours from UTC, 1 for the southern hemisphere,
 * and zone.
 */
const HANGZHOU = '杭州|120.2|8|0|Asia/Shanghai'
const KYOTO = '京都府某町|135.8|9|0|Asia/Tokyo'

test.each([
  ['as the table has it', '浙江', HANGZHOU, { region: '浙江', place: HANGZHOU }],
  ['no place', '未知地', '', { region: '未知地', place: '' }],
  ['a longer name of the same city', '浙江', '杭州市|120.15|8|0|Asia/Shanghai', { region: '浙江', place: HANGZHOU }],
  ['in another region than the record says', '江苏', HANGZHOU, { region: '浙江', place: HANGZHOU }],
  ['a region of an older table', '浙省', HANGZHOU, { region: '浙江', place: HANGZHOU }],
  ['neither region nor city', '关西', KYOTO, { region: '关西', place: KYOTO, newRegion: true, newCity: true }],
  [
    'the position of another device',
    '当前位置',
    '当前位置|12.5|1|0|Europe/Rome',
    { region: '当前位置', newRegion: true, newCity: true },
  ],
  [
    'the same name on other clocks',
    '浙江',
    '杭州|120.2|9|0|Asia/Tokyo',
    { region: '浙江', newRegion: false, newCity: true },
  ],
])('a record’s birthplace on the form: %s', (_, prov, place, offered) => {
  // Keys that a row leaves out go unchecked, so rows without the two flags prove only region and
  // place.
  expect(ppPlaceBackfill({ prov, place })).toMatchObject(offered)
})

test('a city that the table lacks is named with its place on the globe', () => {
  expect(cityLabel('罗马|-12.5|1|0|Europe/Rome')).toBe('罗马（西经12.5° · UTC+1）')
  expect(cityLabel(HANGZHOU)).toBe('杭州（东经120.2°）')
  expect(cityLabel('某地||')).toBe('某地')
})
