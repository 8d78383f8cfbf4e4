/*
 * Casts births through `qwChartCore` and compares pillars, times and offsets with worked results.
 * The tests go from one full chart to the moments where pillars change, then to the offset of the
 * birthplace's clock, rejected input and the cache. The cache and `lastError` outlive a call, so
 * the cache test starts by clearing and each reason is read right after its call.
 */
import { expect, test } from 'vitest'
import { qwChartCore, qwChartCoreClear } from './core.ts'
import type { CoreInput } from './core_types.ts'

const BIRTH: CoreInput = { cal: 'solar', y: 2024, m: 2, d: 11, h: 12, mi: 0, place: '某地|120|8|0|Asia/Shanghai' }
const pillars = (input: CoreInput) => qwChartCore(input)?.gz.join(' ')

test('a chart by true solar time', () => {
  // At 120° east and UTC+8 local mean time equals the clock, so the 14 min 12 s down to 11:45:48
  // are the equation of time alone.
  expect(qwChartCore(BIRTH)).toMatchObject({
    gz: ['甲辰', '丙寅', '乙巳', '壬午'],
    taiYuan: '丁巳',
    shichen: '午',
    utc: { h: 4, mi: 0 },
    lmt: { h: 12, mi: 0, s: 0 },
    tst: { h: 11, mi: 45, s: 48 },
    tstMode: 'solar',
    dayShift: 0,
    dstMin: 0,
    jiePrev: { name: '立春' },
    jieNext: { name: '惊蛰' },
    yun: null,
  })
  // South turns only the month, 寅 to 申; conception is counted from the turned month, so 丙申 gives
  // 丁亥.
  expect(qwChartCore({ ...BIRTH, south: true })).toMatchObject({
    gz: ['甲辰', '丙申', '乙巳', '壬午'],
    gzNorth: ['甲辰', '丙寅', '乙巳', '壬午'],
    taiYuan: '丁亥',
  })
})

test('year and month change at the instant of the term, day and hour with the Sun over the place', () => {
  // Without place, zone or longitude the clock is read at UTC+8 and no Sun correction enters.
  const at = (y: number, m: number, d: number, h: number, mi: number) => ({ cal: 'solar', y, m, d, h, mi })
  // Clock seconds are 0, so 16:27 is eight seconds short of the term. 3:28 in New York is the same
  // instant as 16:28 at UTC+8: year and month agree, the hour does not. In Urumqi 87.6 × 4 is
  // 350.4 minutes against the clock's 480, which takes 0:30 back into the day before.
  const cases: [string, CoreInput, string][] = [
    ['before the spring of 2024, which began at 16:27:08', at(2024, 2, 4, 16, 27), '癸卯 乙丑 戊戌 庚申'],
    ['after it', at(2024, 2, 4, 16, 28), '甲辰 丙寅 戊戌 庚申'],
    ['after it, on a clock in New York', { ...at(2024, 2, 4, 3, 28), tzid: 'America/New_York' }, '甲辰 丙寅 戊戌 甲寅'],
    ['January before 小寒', at(2024, 1, 3, 12, 0), '癸卯 甲子 丙寅 甲午'],
    ['the last minute of a day', at(2024, 2, 11, 22, 59), '甲辰 丙寅 乙巳 丁亥'],
    ['23:00 belongs to the next day', at(2024, 2, 11, 23, 0), '甲辰 丙寅 丙午 戊子'],
    ['after midnight', at(2024, 2, 11, 0, 30), '甲辰 丙寅 乙巳 丙子'],
    ['the Sun in Urumqi is two hours behind', { ...at(2024, 2, 11, 0, 30), lng: 87.6 }, '甲辰 丙寅 甲辰 乙亥'],
    ['the same by the clock', { ...at(2024, 2, 11, 0, 30), lng: 87.6, tst: false }, '甲辰 丙寅 乙巳 丙子'],
    [
      'first of the leap month, 25 July 2025',
      { ...at(2025, 6, 1, 12, 0), cal: 'lunar', leap: true },
      '乙巳 癸未 乙未 壬午',
    ],
    ['the first year', at(1583, 1, 1, 12, 0), '壬午 壬子 壬辰 丙午'],
    ['the last year', at(2200, 12, 31, 12, 0), '庚子 戊子 辛卯 甲午'],
  ]
  for (const [name, input, expected] of cases) expect(pillars(input), name).toBe(expected)
})

test('how the clock at the birthplace was set', () => {
  const place = (token: string, y: number, m: number, d: number, h: number, rest: CoreInput = {}): CoreInput => ({
    y,
    m,
    d,
    h,
    mi: 30,
    place: token,
    ...rest,
  })
  const newYork = '纽约|-74|-5|0|America/New_York'
  const shanghai = '上海|121.47|8|0|Asia/Shanghai'
  const london = '伦敦|-0.1|0|0|Europe/London'
  // The skipped 2:30 is read with the offset before the jump, giving 7:30 UTC; the doubled 1:30
  // counts as its first showing unless `fold` is 1. Shanghai's zone offset in 1880 is no whole
  // half minute, so longitude rules: 121.47 × 240 is 29153 seconds, 486 minutes, while luck keeps
  // the place's 480. Longitude 200 or offset 15 is out of range and drops longitude, offset and
  // zone, leaving 480 minutes.
  const cases: [string, CoreInput, object][] = [
    [
      'summer time, entered',
      place(newYork, 2024, 7, 1, 12, { dst: true }),
      { offMode: 'auto', offMin: -240, dstMin: 60 },
    ],
    ['summer time, not entered', place(newYork, 2024, 7, 1, 12), { offMode: 'manual', offMin: -300, dstMin: 0 }],
    [
      'summer time in winter',
      place(newYork, 2024, 1, 1, 12, { dst: true }),
      { offMode: 'manual', offMin: -240, dstMin: 60 },
    ],
    [
      'the zone knows',
      place(newYork, 2024, 7, 1, 12, { dst: 'auto' }),
      { offMode: 'auto', dst: true, manualDst: false },
    ],
    ['skipped', place(newYork, 2024, 3, 10, 2, { dst: 'auto' }), { tzStatus: 'gap', utc: { h: 7, mi: 30 } }],
    ['shown twice', place(newYork, 2024, 11, 3, 1, { dst: 'auto' }), { tzStatus: 'fold', utc: { h: 5, mi: 30 } }],
    ['the second time', place(newYork, 2024, 11, 3, 1, { dst: 'auto', fold: 1 }), { utc: { h: 6, mi: 30 } }],
    ['before standard time', place(shanghai, 1880, 1, 1, 12), { offMode: 'lmt', offMin: 486, yunStdOffMin: 480 }],
    [
      'the same without longitude',
      { y: 1880, m: 1, d: 1, h: 12, mi: 0, tzid: 'Asia/Shanghai' },
      { offMode: 'auto', offMin: 486 },
    ],
    ['double summer time', place(london, 1943, 7, 1, 12, { dst: true }), { offMin: 120, dstMin: 60 }],
    [
      'clock basis takes both hours off',
      place(london, 1943, 7, 1, 12, { dst: true, tst: false }),
      { dstMin: 120, tst: { h: 10, mi: 30 } },
    ],
    [
      'clock basis',
      place(newYork, 2024, 7, 1, 12, { dst: true, tst: false }),
      { corrMin: -60, dstMin: 60, tstMode: 'clock' },
    ],
    [
      'no longitude',
      { y: 1990, m: 1, d: 1, h: 12, mi: 0, dst: true },
      { offMin: 540, tst: { h: 11 }, lmt: null, tstMode: 'solar' },
    ],
    ['an empty token', place('某地||', 1990, 1, 1, 12), { lng: 120, tzStd: 8, offMode: 'fixed' }],
    ['a district', place(shanghai, 1990, 1, 1, 12, { dist: '嘉定区|121.27' }), { lng: 121.27 }],
    [
      'no such longitude',
      place('某地|200|9|1|Asia/Tokyo', 1990, 1, 1, 12),
      { lng: null, tzid: '', offMin: 480, south: true },
    ],
    ['no such offset', place('某地|100|15|0', 1990, 1, 1, 12), { lng: null, tzStd: null, offMin: 480 }],
    ['a clock a day behind the Sun', place('某地|175|-11', 1990, 1, 1, 12), { dayShift: -1 }],
    ['a clock a day ahead of the Sun', place('某地|-170|13', 1990, 1, 1, 12), { dayShift: 1 }],
  ]
  for (const [name, input, expected] of cases) expect(qwChartCore(input), name).toMatchObject(expected)
})

test('wrong input gets a reason and no chart', () => {
  // `5.0` and `+5` are not plain digits and become NaN. The lunar date in 2200 passes the first
  // year check but falls in Gregorian 2201, which the second check rejects.
  const cases: [unknown, string][] = [
    [null, 'bad input: not an object'],
    [{ ...BIRTH, cal: 'ganzhi' }, 'unsupported cal: ganzhi'],
    [{ ...BIRTH, h: undefined }, 'bad date input: y/m/d/h/mi must all be finite numbers'],
    [{ ...BIRTH, m: '5.0' }, 'bad date input: y/m/d/h/mi must all be finite numbers'],
    [{ ...BIRTH, m: '+5' }, 'bad date input: y/m/d/h/mi must all be finite numbers'],
    [{ ...BIRTH, d: 1.5 }, 'bad date input: y/m/d/h/mi must be integers'],
    [{ ...BIRTH, h: 24 }, 'bad date input: out of range'],
    [{ ...BIRTH, y: 1582 }, 'bad date input: year must be within 1583-2200'],
    [{ ...BIRTH, y: 2026, d: 29 }, 'bad date input: no such day 2026-2-29'],
    [{ ...BIRTH, cal: 'lunar', leap: true }, 'bad date input: no such lunar day 2024-leap 2-11'],
    [{ ...BIRTH, cal: 'lunar', y: 2200, m: 12, d: 20 }, 'bad date input: year must be within 1583-2200'],
  ]
  for (const [input, reason] of cases) {
    expect(qwChartCore(input as CoreInput)).toBeNull()
    // Every call first empties `lastError`, so the reason must be read before the next one.
    expect(qwChartCore.lastError).toBe(reason)
  }
  expect(pillars({ ...BIRTH, m: ' 02' })).toBe('甲辰 丙寅 乙巳 壬午')
  expect(qwChartCore.lastError).toBe('')
})

test('the same input gives the same frozen record until 2000 others came', () => {
  // Earlier tests left charts in the ring; the counts below hold only from an empty one.
  qwChartCoreClear()
  const first = qwChartCore(BIRTH)!
  expect(qwChartCore({ ...BIRTH })).toBe(first)
  // Fields are compared strictly, so the text 2024 and the number are two inputs and take two
  // entries.
  expect(qwChartCore({ ...BIRTH, y: '2024' })).not.toBe(first)
  expect(qwChartCore({ ...BIRTH, gender: 1 })).not.toBe(first)
  expect([first, first.gz, first.tst, first.jieNext].every(Object.isFrozen)).toBe(true)
  // Three charts are in by now, so 1997 more fill the 2000 places. `lng` keeps these inputs
  // distinct for the cache, though the longitude cast is the place's own.
  for (let i = 0; i < 1997; i++) qwChartCore({ ...BIRTH, y: 1990, h: i % 24, mi: i % 60, lng: i })
  expect(qwChartCore(BIRTH)).toBe(first)
  // One more chart drops the oldest entry; the hit just before did not renew its age.
  qwChartCore({ ...BIRTH, y: 1991 })
  const again = qwChartCore(BIRTH)
  expect(again).not.toBe(first)
  expect(again).toEqual(first)
})
