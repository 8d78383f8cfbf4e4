/*
 * Checks how a birth input turns into a chart: which time basis it gets, how place and longitude
 * move the clock, and what pillars and luck periods follow. Inputs are mostly spread from one
 * shared birth and differ in a field or two, so an expectation shows the effect of those fields.
 * The settings are state of the module that outlives a test, which is why they are provided afresh
 * before each one.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  chartSettings,
  gzPillarCol,
  ppCoreIn,
  ppCoreOf,
  ppPillarsAt,
  ppTstModeOf,
  ppTstOf,
  ppTstPinKey,
  ppYunOf,
} from './birth_chart.ts'
import type { ChartInput } from './chart_input.ts'
import { ppDaYunObjs } from './pillar_wrappers.ts'

const BIRTH: ChartInput = { cal: 'solar', y: 2024, m: 3, d: 5, h: 10, mi: 18 }
const SHANGHAI = '上海|121.47|8|0|Asia/Shanghai'
const FOUND: ChartInput = { src: 'ganzhi', gan: ['甲'], zhi: ['子'] }

// All three readers are set because a later call may replace just one of them and keep the others.
beforeEach(() => chartSettings.provide({ read: () => null, famousBirth: () => null, famousTstOn: () => false }))

test('the time basis: pin, then the caller, then the setting', () => {
  // A missing setting acts like '1'. `tstMode` beats everything, `tst: false` beats `_famous`, and
  // an input found by its pillars stays solar even when the setting is '0'.
  const cases: [ChartInput, setting: string | null, string][] = [
    [{}, null, 'solar'],
    [{}, '0', 'clock'],
    [{}, '1', 'solar'],
    [{ tst: true }, '0', 'solar'],
    [{ tst: false }, '1', 'clock'],
    [{ _famous: true }, '0', 'solar'],
    [{ _famous: true, tst: false }, '1', 'clock'],
    [{ tstMode: 'solar' }, '0', 'solar'],
    [{ tstMode: 'clock', tst: true, _famous: true }, '1', 'clock'],
    [FOUND, '0', 'solar'],
    [{ ...FOUND, tstMode: 'clock' }, '1', 'clock'],
  ]
  for (const [input, setting, mode] of cases) {
    chartSettings.provide({ read: () => setting })
    expect(ppTstModeOf(input), JSON.stringify([input, setting])).toBe(mode)
    expect(ppCoreIn(input).tst).toBe(mode === 'clock' ? false : undefined)
  }
  expect([{}, FOUND, { tstMode: 'clock' } as const].map(ppTstPinKey)).toEqual(['', 's', 'c'])
})

test('a district needs a place; a zone and a longitude are for charts without one', () => {
  const beside = { dist: '嘉定区|121.27', tzid: 'Asia/Tokyo', lng: 139 }
  // Without a place the district is dropped, while the zone and the longitude stay.
  expect(ppCoreIn({ ...BIRTH, ...beside })).toMatchObject({ place: '', dist: '', tzid: 'Asia/Tokyo', lng: 139 })
  const placed = ppCoreIn({ ...BIRTH, ...beside, place: SHANGHAI })
  expect(placed).toMatchObject({ place: SHANGHAI, dist: beside.dist })
  expect([placed.tzid, placed.lng]).toEqual([undefined, undefined])
})

test('what is said about the place', () => {
  expect(ppTstOf(BIRTH)).toMatchObject({ place: null, corr: 0, corrSec: 0, solar: { h: 10, mi: 18 } })
  const input = { ...BIRTH, prov: '上海市', place: SHANGHAI, dist: '嘉定区|121.27' }
  // The district's 121.27 replaces the city's 121.47. That is about 5 minutes ahead of the 120°
  // meridian, and the equation of time takes off nearly 12 in early March, so 10:18 becomes 10:11.
  expect(ppTstOf(input)).toMatchObject({
    bj: { h: 10, mi: 18 },
    solar: { h: 10, mi: 11 },
    place: {
      name: '上海·嘉定区',
      city: '上海',
      dist: '嘉定区',
      prov: '上海市',
      lng: 121.27,
      off: 480,
      mode: 'auto',
      cday: '2024-03-05',
    },
  })
  // A province alone serves as the name but is not reported as `prov`. Summer time adds an hour to
  // the offset: 480 + 60 = 540.
  expect(ppTstOf({ ...BIRTH, dst: true, prov: '未知地' })?.place).toMatchObject({
    name: '未知地',
    prov: '',
    dst: true,
    off: 540,
  })
  expect(ppTstOf({ ...BIRTH, m: 2, d: 30 })).toBeNull()
})

test('a correction that crosses the term (惊蛰, 10:22:46)', () => {
  // The correction is about +5 minutes at 124.2 and −5.5 at 121.5. So 10:18 moves past the term to
  // about 10:23 and 10:26 falls back before it, while 10:16 and 10:30 stay on their side.
  const cases: [minute: number, lng: number, cross: boolean][] = [
    [18, 124.2, true],
    [16, 124.2, false],
    [26, 121.5, true],
    [30, 121.5, false],
  ]
  for (const [mi, lng, cross] of cases) {
    expect(ppTstOf({ ...BIRTH, mi, place: `某地|${lng}|8` })?.place?.cross, `${mi} ${lng}`).toBe(cross)
  }
})

test('years outside the engine are cast by the clock, without the place but with its hemisphere', () => {
  const early: ChartInput = { cal: 'solar', y: 1472, m: 10, d: 31, h: 12, mi: 0 }
  expect(ppPillarsAt(early)).toEqual(['壬辰', '辛亥', '癸亥', '戊午'])
  const result = ppTstOf({ ...early, place: '某地|18|1|1|Africa/Johannesburg', dst: true })!
  // South of the equator the month branch turns to its opposite, 亥 to 巳. The hour pillar stays, as
  // 11:00 still belongs to 午.
  expect(result.core.gz).toEqual(['壬辰', '辛巳', '癸亥', '戊午'])
  expect(result).toMatchObject({ solar: { h: 11 }, corr: -60, corrSec: -3600 })
  expect(result.place).toMatchObject({ legacy: true, lng: null, off: 540, south: true, cross: false, name: '某地' })
  expect(ppCoreOf({ ...early, cal: 'lunar', m: 9, d: 30 })?.clock).toMatchObject({ y: 1472, m: 10, d: 31 })
  // Each of these must give null, not roll over to a neighbouring day or year.
  for (const wrong of [{ d: 32 }, { m: 2, d: 30 }, { h: 24 }, { y: 2000, m: 2, d: 30 }, { y: 99_999 }, { y: 1500.5 }]) {
    expect(ppCoreOf({ ...early, ...wrong }), JSON.stringify(wrong)).toBeNull()
  }

  const luck = ppYunOf(ppCoreOf(early), 1)!
  expect(luck).toMatchObject({ legacy: true, forward: true, birthYear: 1472 })
  const pillars = ppDaYunObjs(luck)
  // The first luck pillar is the one after the month pillar 辛亥 in the cycle of sixty, as luck runs
  // forward here.
  expect([pillars.length, pillars[0]!.getGanZhi(), pillars[0]!.getLiuNian().length]).toEqual([24, '壬子', 10])
  expect(ppDaYunObjs(ppYunOf(null, 1))).toEqual([])
})

test('a famous person on show is cast by true solar time whatever the setting', () => {
  // The record has no hour: a chart at 12:00 matches it, one at 11:00 does not and falls back to
  // the setting.
  const birth = { year: 2024, month: 3, day: 5, place: SHANGHAI }
  const input: ChartInput = { ...BIRTH, h: 12, mi: 0, place: SHANGHAI }
  chartSettings.provide({ read: () => '0', famousTstOn: () => true, famousBirth: () => birth })
  expect(ppTstOf(input)?.core.tstMode).toBe('solar')
  expect(ppTstOf({ ...input, h: 11 })?.core.tstMode).toBe('clock')
  expect(ppTstOf({ ...input, tst: false })?.core.tstMode).toBe('clock')
  chartSettings.provide({ famousTstOn: () => false })
  expect(ppTstOf(input)?.core.tstMode).toBe('clock')
})

test('a pillar column bears unknown characters', () => {
  expect(gzPillarCol('甲', '丙', '寅')).toEqual({
    main: '食神',
    hide: ['甲', '丙', '戊'],
    hideStar: ['比肩', '食神', '偏财'],
    xingYun: '临官',
    kong: '戌亥',
    nayin: '炉中火',
  })
  expect(gzPillarCol('甲', '', '—')).toEqual({ main: '', hide: [], hideStar: [], xingYun: '', kong: '', nayin: '—' })
})
