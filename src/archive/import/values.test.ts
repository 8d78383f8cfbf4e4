import { describe, expect, test } from 'vitest'
import { datesIn, plainText } from './dates.ts'
import { parsePillars, southWriting } from './pillars.ts'
import { buildRec, relSplit } from './record.ts'
import type { FieldSet, ImportDeps } from './shapes.ts'
import { cleanCell } from './texts.ts'
import { parseTime } from './times.ts'

// `amb` marks a date whose day and month may be swapped: 11/03/1988 can be read both ways,
// 23/11/1988 has no month 23, and 11/11/1988 comes out the same either way. Nine digits in a row
// hold no date, though eight of them would.
test.each([
  ['1988年冬月初三', 'lunar 1988-11-3'],
  ['1988年闰四月十五', 'lunar 1988-4-15 leap'],
  ['农历 1990-05-06 闰', 'lunar 1990-5-6 leap'],
  ['一九八八年十二月廿五', 'lunar 1988-12-25'],
  ['1988年腊月三十', 'lunar 1988-12-30'],
  ['1988年11月3日', 'solar 1988-11-3'],
  ['農曆1988年11月3日', 'lunar 1988-11-3'],
  ['公历一九八八年五月六日', 'solar 1988-5-6'],
  ['１９８８／１１／２３　14:20', 'solar 1988-11-23'],
  ['19881123', 'solar 1988-11-23'],
  ['119881123', undefined],
  ['11/03/1988', 'solar 1988-11-3 amb'],
  ['23/11/1988', 'solar 1988-11-23'],
  ['11/11/1988', 'solar 1988-11-11'],
  ['Nov 23rd, 1988', 'solar 1988-11-23'],
  ['23 November 1988', 'solar 1988-11-23'],
  ['23-Nov-1988', 'solar 1988-11-23'],
  ['Nov-23-1988', 'solar 1988-11-23'],
  ['民國77/11/23', 'solar 1988-11-23'],
  ['1. Nov 23', undefined],
  ['08:30', undefined],
])('date %s', (text, expected) => {
  // Just the first date and its first reading are compared. Without a date `words` stays
  // undefined, which is what the rows with `undefined` expect.
  const [date] = datesIn(plainText(text)).dates
  const day = date?.days[0]
  const words = day && [
    `${day.lunar ? 'lunar' : 'solar'} ${day.y}-${day.m}-${day.d}`,
    ...(day.leap ? ['leap'] : []),
    ...(date.doubt === 'order' ? ['amb'] : []),
  ]
  expect(words?.join(' ')).toBe(expected)
})

// A range that spans a whole double hour gets its branch, so 7-9 is 7:00 辰, while 8-9 keeps only
// its start. PM behind a range counts for its start too: 7:30-8:30 PM is 19:30. 11-1 am begins on
// the evening before, at 23:00.
test.each([
  ['14:20', '14:20'],
  ['8:05 pm', '20:05'],
  ['PM 8:05', '20:05'],
  ['12am', '0:00'],
  ['12:30 a.m.', '0:30'],
  ['下午3点半', '15:30'],
  ['下午三点二十', '15:20'],
  ['上午8时05分', '8:05'],
  ['凌晨12:10', '0:10'],
  ['中午1点', '13:00'],
  ['中午12点', '12:00'],
  ['晚8点', '20:00'],
  ['8点三刻', '8:45'],
  // at night small hours come after midnight, and twelve is midnight
  ['晚上8点', '20:00'],
  ['晚上5点', '17:00'],
  ['晚上1点', '1:00'],
  ['夜里2点', '2:00'],
  ['夜里5点', '5:00'],
  ['夜里11点半', '23:30'],
  ['晚上12点', '23:00 子'],
  ['半夜12点半', '23:00 子'],
  ['7-9', '7:00 辰'],
  ['辰时（7-9点）', '7:00 辰'],
  ['23:00-00:59', '23:00 子'],
  ['晚上7点到9点', '19:00 戌'],
  ['上午8-9点', '8:00'],
  ['00:00-00:59', '0:00 子'],
  ['9:00 PM - 11:00 PM', '21:00 亥'],
  ['7:30-8:30 PM', '19:30'],
  ['11-1 am', '23:00 子'],
  ['1 to 3 am', '1:00 丑'],
  ['辰 (7-9)', '7:00 辰'],
  // the blanks that phones write before PM
  ['8:05\u202fPM', '20:05'],
  ['8:05\u00a0PM', '20:05'],
  ['11:10p', '23:10'],
  ['23:10:00+08:00', '23:10'],
  ['8:05 6斤2两', '8:05'],
  ['8:05（不确定）', '8:05'],
  // names hold these letters too
  ['William Adam 12:30 Birmingham', '12:30'],
  ['James 下午3点', '15:00'],
  ['辰时', '7:00 辰'],
  ['早子时', '0:00 子'],
  ['凌晨子时', '0:00 子'],
  ['子时（凌晨）', '0:00 子'],
  ['凌晨一两点', '1:00'],
  ['子时', '23:00 子'],
  ['Chen hour', '7:00 辰'],
  ['9', '9:00'],
  ['8h', '8:00'],
  ['14 H', '14:00'],
  ['3h pm', '15:00'],
  ['下午2h30', '14:30'],
  ['?', 'unknown'],
  ['不详', 'unknown'],
  ['25:00', 'bad'],
  ['8:75', 'bad'],
  ['杭州', undefined],
])('time %s', (text, expected) => {
  // A reading without `h` is named by its first key, such as `unknown` or `bad`, so the order of
  // keys matters there. With an hour, only hour, minute and branch are compared, not `unsure` or
  // `also`.
  const time = parseTime(text)
  const words =
    time && 'h' in time
      ? `${time.h}:${String(time.mi).padStart(2, '0')}${time.zhi ? ` ${time.zhi}` : ''}`
      : time && Object.keys(time)[0]
  expect(words).toBe(expected)
})

// `okx` also accepts the southern month, which `ok` does not: 丙申 in a 甲 year passes only the wider
// check. An hour that doesn't fit its day (丙子 on a 甲 day) or a pair outside the cycle of sixty
// (甲丑) fails both.
test.each([
  ['甲子 丙寅 甲子 甲子', { ok: true, okx: true }],
  ['甲子年丙寅月甲子日甲子时', { ok: true, okx: true }],
  ['甲子 丙申 甲子 甲子', { ok: false, okx: true }],
  ['甲子 丙寅 甲子 丙子', { ok: false, okx: false }],
  ['甲丑 丙寅 甲子 甲子', { ok: false, okx: false }],
])('pillars %s', (text, expected) => {
  expect(parsePillars(text)).toMatchObject(expected)
})

const TAGS = [
  { v: '家人', en: 'Family' },
  { v: '朋友', en: 'Friend' },
]
const SYDNEY = { prov: '海外·大洋洲', place: '悉尼|151.2|10|1|Australia/Sydney', dist: '' }
const deps: ImportDeps = { relList: () => TAGS, findPlace: text => (text === '悉尼' ? SYDNEY : null) }
/**
 * The gender is preset so that a missing one raises no question; `fields` may replace it, as
 * `more` may replace services. An empty string of codes means that nothing was asked.
 */
const codes = (fields: FieldSet, more: ImportDeps = {}, own = false) => {
  const { rec, issues, lv } = buildRec({ gender: '女', ...fields }, { ...deps, ...more }, { now: 7, own })
  return { rec, lv, codes: issues.map(({ code }) => code).join(' '), v: issues[0]?.v }
}

describe('pillars without a date, of a birth in the south', () => {
  // the northern month of a 甲 year whose branch is 寅 is 丙寅; in the south it is 丙申, and was once written 壬申
  test.each([
    ['甲子 丙寅 甲子 甲子', false, 'south_month', '丙申'],
    ['甲子 丙申 甲子 甲子', false, 'south_kept', '丙申'],
    ['甲子 壬申 甲子 甲子', false, 'south_month', '壬寅'],
    ['甲子 丙申 甲子 甲子', true, '', '丙申'],
    ['甲子 壬申 甲子 甲子', true, 'south_old', '丙申'],
    ['甲子 丙寅 甲子 甲子', true, 'south_review', '丙寅'],
  ])('%s (own sheet: %s)', (pillars, own, issue, month) => {
    // Index 1 is the month pillar. On a foreign sheet the branch moves to the opposite one and the
    // stem stays, 丙寅 to 丙申. On an own sheet 壬申 keeps its branch and takes the stem of 丙寅, giving
    // 丙申.
    const { rec, codes: found } = codes({ pillars, place: '悉尼', cal: own ? '干支' : '' }, {}, own)
    expect([found, rec!.gan![1]! + rec!.zhi![1]!, rec!.place]).toEqual([issue, month, SYDNEY.place])
  })

  test('a month that fits neither way of writing has none', () => {
    expect(southWriting({ gan: ['甲', '丙'], zhi: ['子', '寅'] })).toBe('')
    expect(southWriting({ gan: ['甲'], zhi: ['子'] })).toBe('')
  })
})

// With no time told, the hour pillar isn't held against the date: 甲子 beside 庚午 leaves just
// `time_default`, for the other three agree.
test.each<[string, FieldSet, string, Partial<ImportDeps>?]>([
  ['an example', { name: '示例·张三' }, 'example'],
  ['nothing to go by', { name: '林' }, 'no_date'],
  ['pillars that cannot be', { pillars: '甲子 丙寅 甲子 丙子' }, 'pillars_bad'],
  ['too early', { date: '1799-1-1', time: '8:00' }, 'year_range'],
  ['a short year', { y: '88', m: '1', d: '2', h: '8' }, ''],
  ['30 February', { date: '1988-2-30', time: '8:00' }, 'date_bad'],
  ['a solar leap month', { sdate: '1988-2-3', leap: '闰', time: '8:00' }, 'leap_ignored'],
  ['no such lunar day', { ldate: '1988-2-30', time: '8:00' }, 'lunar_bad', { lunarOk: () => false }],
  ['a bad minute', { date: '1988-2-3', h: '8', mi: '70' }, 'time_bad'],
  ['no time', { date: '1988-2-3' }, 'time_default'],
  ['an unknown hour', { date: '1988-2-3 8:00', unk: '是' }, 'time_unknown'],
  ['an unknown place', { date: '1988-2-3 8:00', prov: '江苏', city: '姑苏' }, 'place_unknown'],
  ['no place worth asking', { date: '1988-2-3 8:00', place: '未知地（按北京时间）' }, ''],
  [
    'other pillars than those of the date',
    { date: '1988-2-3 8:00', pillars: '甲子 丙寅 甲子 甲子' },
    'pillars_mis',
    { pillarsAt: () => ['甲子', '丙寅', '甲子', '乙丑'] },
  ],
  [
    'the same three pillars and no time',
    { date: '1988-2-3', pillars: '甲子 丙寅 甲子 甲子' },
    'time_default',
    { pillarsAt: () => ['甲子', '丙寅', '甲子', '庚午'] },
  ],
  ['another leap month', { date: '1988-2-3 8:00', lleap: '是' }, 'leap_mis', { leapAt: () => false }],
])('%s', (_what, fields, expected, more) => {
  // The whole string is compared, so an extra question fails the test as much as a missing one.
  expect(codes(fields, more).codes).toBe(expected)
})

test('a row becomes a record with all that it says', () => {
  const { rec, lv } = codes({
    name: "'=Lin",
    date: '1988年冬月初三',
    time: '14:20',
    place: '悉尼',
    rel: '家人; Friend, 邻居',
    fav: '★',
    notes: '字'.repeat(2500),
  })
  expect(lv).toBe('ok')
  // `at` is the `now` given by `codes`. Friend is found by its English name and stored as 朋友, 邻居
  // is no known tag and drops out, and the notes are cut from 2500 characters to 2000.
  expect(rec).toEqual({
    ...{
      name: 'Lin',
      gender: 0,
      cal: 'lunar',
      y: 1988,
      m: 11,
      d: 3,
      h: 14,
      mi: 20,
      leap: false,
      dst: false,
      ...SYDNEY,
    },
    ...{ fav: true, rel: '家人', rels: ['家人', '朋友'] },
    notes: { v: 1, at: 7, ren: {}, events: [], jian: { summary: '字'.repeat(2000) } },
  })
})

test('services that fail count as no answer', () => {
  const fail = () => {
    throw new Error('no')
  }
  const broken = { findPlace: fail, relList: fail, t2s: fail, lunarOk: fail, pillarsAt: fail, leapAt: fail }
  const row = { date: '1988-2-3 8:00', place: '悉尼', rel: '家人', pillars: '甲子 丙寅 甲子 甲子', lleap: '是' }
  expect(codes(row, broken)).toMatchObject({ codes: 'place_unknown', v: '悉尼', rec: { rel: '' } })
  // A `lunarOk` that throws counts as a refusal, whereas leaving it out, as the row above with
  // 冬月初三 does, lets the lunar day pass.
  expect(codes({ ldate: '1988-2-3 8:00' }, broken).codes).toBe('lunar_bad')
})

test('cells lose the marks that keep them from being formulas, and tags their brackets', () => {
  // The apostrophe goes only together with the formula sign behind it, so 'Lin keeps its own.
  expect(["'=Lin", '=+Lin', "'Lin", '-'].map(cleanCell)).toEqual(['Lin', 'Lin', "'Lin", ''])
  expect(relSplit('["家人", 「朋友」, 家人]', TAGS)).toEqual(['家人', '朋友'])
})
