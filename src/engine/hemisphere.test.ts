// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { jqTzSouth, jqTzSouthEff, qwDeviceSouth, qwHemiRaw, recIsSouth } from './hemisphere.ts'
import { jqZoneInfo, qwHemiCacheSet, termViews } from './term_zone.ts'

const DAY = 86_400_000
/**
 * The device's zone as the mock reports it. It is a variable so that a test can move the device.
 */
let zone = 'Asia/Jakarta'

beforeEach(() => {
  localStorage.clear()
  vi.spyOn(Intl, 'DateTimeFormat').mockImplementation(
    (() =>
      ({
        // Read at each call, so a later change of the variable takes effect without a new mock.
        resolvedOptions: () => ({ timeZone: zone }),
      }) as Intl.DateTimeFormat) as unknown as typeof Intl.DateTimeFormat,
  )
})

test('southern charts', () => {
  const cases: [Parameters<typeof recIsSouth>[0], boolean][] = [
    [{ south: true }, true],
    [{ place: '悉尼|151.2|10|1|Australia/Sydney' }, true],
    [{ place: '某地|10|1|0' }, false],
    [{}, false],
    [null, false],
  ]
  for (const [record, south] of cases) expect(recIsSouth(record)).toBe(south)
})

test('southern zones', () => {
  const south =
    'Asia/Jakarta Australia/Perth America/Buenos_Aires America/Argentina/Salta America/Bahia NZ Africa/Nairobi'
  const north =
    'Asia/Tokyo America/Bahia_Banderas Africa/Kampala Indian/Maldives Pacific/Honolulu Europe/London constructor'
  // Filtering for the wrong answers makes a failure print the zones concerned.
  expect(south.split(' ').filter(id => !jqTzSouth(id))).toEqual([])
  expect(north.split(' ').filter(jqTzSouth)).toEqual([])
})

test('the last position decides for the device in its own zone, for half a year', () => {
  const store = (record: object) => localStorage.setItem('qw_hemi_loc', JSON.stringify(record))
  // A northern position in a southern zone: false can only come from the record, true only from
  // the zone once the record is refused.
  const good = { south: false, tz: 'Asia/Jakarta', at: Date.now() - DAY, lng: 100.5 }
  const cases: [string, object, boolean][] = [
    ['north of the equator', good, false],
    ['another zone', { ...good, tz: 'Asia/Tokyo' }, true],
    ['too old', { ...good, at: Date.now() - 181 * DAY }, true],
    ['from the future', { ...good, at: Date.now() + 181 * DAY }, true],
    ['damaged', { ...good, south: 'no' }, true],
  ]
  for (const [name, record, south] of cases) {
    store(record)
    expect([qwDeviceSouth(), jqTzSouthEff('Asia/Jakarta')], name).toEqual([south, south])
  }
  store(good)
  // The record speaks for its own zone alone; Makassar is judged by the zone.
  expect(jqTzSouthEff('Asia/Makassar')).toBe(true)
  // A longitude beyond 180 is dropped by itself, while the rest of the record stays readable.
  store({ ...good, lng: 181 })
  expect(qwHemiRaw()?.lng).toBeNull()
})

test('a new position is stored and shown only when it changes something', () => {
  const calls: string[] = []
  const note = (name: string) => () => void calls.push(name)
  termViews.provide({ qwWidgetThemeSync: note('widgets'), qwJqApply: note('look'), renderHome: note('home') })
  // This adds to the functions provided above and does not replace them: later steps hear names
  // from both calls.
  termViews.provide({ renderHomeLive: note('live'), redrawTerms: note('terms') })
  // The steps depend on their order, as each is compared with what the one before stored. 106.816
  // and 106.822 both round to 106.82, so the second changes nothing. Latitude 0 counts as north
  // and flips the hemisphere. An unusable latitude is ignored.
  const steps: [lat: number, lng: number | undefined, expected: string][] = [
    [-6.2, 106.816, 'widgets'],
    [-6.3, 106.822, ''],
    [0, undefined, 'widgets look live'],
    [Number.NaN, 10, ''],
  ]
  for (const [lat, lng, expected] of steps) {
    // Empties the same array that the notes write to; a new array would not receive their names.
    calls.length = 0
    qwHemiCacheSet(lat, lng)
    expect(calls.join(' '), String(lat)).toBe(expected)
  }
  // The third step gave no longitude, so the earlier 106.82 is kept beside the new hemisphere.
  expect(qwHemiRaw()).toMatchObject({ south: false, tz: 'Asia/Jakarta', lng: 106.82 })

  // once the terms are shown in the device's zone they follow it
  expect(jqZoneInfo(false)).toEqual({ tz: 'Asia/Jakarta', south: false, label: '雅加达 · 印尼（本机）' })
  // Going back south now redraws home and terms, where the same flip before called the live part
  // of home.
  calls.length = 0
  qwHemiCacheSet(-6.2, 106.82)
  expect(calls.join(' ')).toBe('widgets look home terms')
  expect(jqZoneInfo(true)).toMatchObject({ south: true, label: 'Jakarta · Indonesia (device)' })
  // a traveller's phone has changed its zone meanwhile
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-540)
  // The faked offset of -540 minutes is UTC+9, which agrees with Tokyo. The stored record says
  // south but belongs to Jakarta, so it no longer counts.
  zone = 'Asia/Tokyo'
  expect(qwDeviceSouth()).toBe(false)
  expect(jqZoneInfo(false)).toEqual({ tz: 'Asia/Tokyo', south: false, label: '东京 · 日本（本机）' })
})
