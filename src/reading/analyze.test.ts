/*
 * Runs short charts, written as strings of pillars, through `analyze` and compares parts of the
 * record with fixed values. A builder supplies the rest of the input, so a case shows only the
 * characters that matter. The later tests call the functions for climate, branches and luck
 * directly, because they need no whole chart.
 */
import { expect, test } from 'vitest'
import { analyze } from './analyze.ts'
import type { ReadingInput } from './input.ts'
import { scanZhiRels } from './relations.ts'
import { locateDaYun, tiaohou } from './years.ts'

/**
 * Splits "甲子 丙寅 …" into stems and branches; three pillars instead of four mean an unknown hour.
 * The year and its pillar are fixed, so no result depends on today's date, and `dayGan` stays
 * empty to make `analyze` take the third stem.
 */
function reading(pillars: string, more: Partial<ReadingInput> = {}): ReadingInput {
  const all = pillars.split(' ')
  return {
    name: '',
    gender: 1,
    birthYear: 1984,
    year: 2026,
    lnGan: '丙',
    lnZhi: '午',
    hu: all.length < 4,
    gans: all.map(([gan]) => gan!),
    zhis: all.map(([, zhi]) => zhi!),
    dayGan: '',
    daYun: [],
    showAnhe: false,
    famousMatch: null,
    ...more,
  }
}

test('a chart is weighed, counted and searched for relations', () => {
  const read = analyze(reading('甲子 丙寅 甲午 乙亥'))
  expect(read.strength).toEqual({
    score: 6,
    level: '偏强',
    abbr: '强',
    strong: true,
    factors: ['生于寅月,月令同我(旺),得令'],
    favorGroup: ['食伤', '财', '官杀'],
    favorWx: ['火', '土', '金'],
  })
  // Counts and weights both add up to 8, one for each character. Earth is missing although it
  // weighs 0.4: it is only hidden in branches, and `missing` goes by the count.
  expect(read.dist).toMatchObject({
    count: { 木: 4, 火: 2, 土: 0, 金: 0, 水: 2 },
    weight: { 木: 3.9, 火: 2, 土: 0.4, 金: 0, 水: 1.7 },
    order: ['木', '火', '水', '土', '金'],
    missing: ['土', '金'],
  })
  // The same weights seen from the day stem 甲, which does not count itself: wood falls from 3.9 to
  // 2.9.
  expect(read.tally.group).toEqual({ 比劫: 2.9, 食伤: 2, 财: 0.4, 官杀: 0, 印: 1.7 })
  expect(read.tally.dominant).toEqual(['比劫'])
  expect(read.roots.map(({ zhi, label, type }) => label + zhi + type)).toEqual(['月寅本气同干', '时亥本气同干'])
  expect(read.transparent.filter(({ benqi }) => benqi).map(({ ganLabel }) => ganLabel)).toEqual(['年', '日'])
  const { liuhe, chong, anhe, sanhe } = read.zhiRels
  expect([liuhe, chong, anhe].map(list => list.map(({ a, b }) => a + b))).toEqual([['寅亥'], ['子午'], ['午亥']])
  expect(sanhe).toEqual([{ members: ['寅', '午'], full: false, ju: '火局' }])
})

test('without the hour the fourth pillar is empty and counts nowhere', () => {
  const { pillars, meta, dist } = analyze(reading('甲子 丙寅 甲午'))
  expect(pillars[3]).toMatchObject({ gan: '—', zhi: '—', missing: true, zhiCang: [] })
  expect([meta.baziStr, dist.total]).toEqual(['甲子 丙寅 甲午', 6])
})

// The level is not read off the rounded score: 3.5 appears once as 偏强 and once, from just below
// the limit, as 中和偏强.
test.each([
  ['甲子 乙丑 丙寅 丁卯', 2.9, '中和偏强'],
  // exactly at a limit, which sums of decimals miss by the last bit
  ['甲子 丙寅 乙巳 己未', 3.5, '偏强'],
  ['甲子 己巳 丙申 己酉', 1, '中和偏强'],
  ['甲子 丙寅 庚子 己酉', -1, '中和'],
  ['甲子 乙丑 癸巳 甲辰', -3, '中和偏弱'],
  // the last hundredths below each limit
  ['甲子 己巳 戊寅 戊午', 3.5, '中和偏强'],
  ['甲子 丙寅 壬申 壬寅', 1, '中和'],
  ['甲子 丙寅 壬午 戊申', -1, '中和偏弱'],
  ['甲子 戊辰 壬午 戊申', -3, '偏弱'],
])('the strength of %s is %d', (pillars, score, level) => {
  expect(analyze(reading(pillars)).strength).toMatchObject({ score, level })
})

// The three rows cover all twelve branches.
test.each([
  ['亥子丑戌寅', '偏寒', '火'],
  ['巳午未辰申', '偏燥', '水'],
  ['卯酉', '平和', ''],
])('the months %s are %s', (months, qi, need) => {
  for (const month of months) expect([month, tiaohou(month)]).toEqual([month, expect.objectContaining({ qi, need })])
})

test('punishments, harmonies and assemblies follow from the branches that are there', () => {
  const scan = (zhis: string) => scanZhiRels(zhis.split(''), ['年', '月', '日', '时'])
  // Every pairing counts: two 子 against two 午 make 2 × 2 clashes.
  expect(scan('子子午午').chong).toHaveLength(4)
  expect(scan('子子午午').xing).toEqual([{ members: ['午', '午'], type: '自刑' }])
  expect(scan('申辰').sanhe).toEqual([{ members: ['申', '辰'], full: false, ju: '水局' }])
  const spring = scan('寅卯辰')
  expect(spring.sanhui).toEqual([{ members: ['寅', '卯', '辰'], fang: '木' }])
  // 卯辰 is the one harm; each branch belongs to a different triad, so none reaches two members.
  expect([spring.hai.length, spring.sanhe.length]).toEqual([1, 0])
})

test('the luck pillar of a year', () => {
  const list = [1995, 2005, 2015].map((startYear, i) => ({
    gz: '甲子',
    gan: '甲',
    zhi: '子',
    ss: '' as const,
    startYear,
    startAge: 6 + 10 * i,
  }))
  const at = (year: number) => locateDaYun(list, year, 1990)
  expect([at(1995), at(2014), at(2030)]).toEqual([list[0], list[1], list[2]])
  // Before the first pillar starts, the answer is that pillar with a mark, not null.
  expect(at(1990)).toEqual({ pre: true, first: list[0] })
  const byAge = list.map(({ startYear, ...luck }) => luck)
  // the birth year counts as one: 2005 is the sixteenth
  expect(locateDaYun(byAge, 2005, 1990)).toBe(byAge[1])
  expect(locateDaYun([], 2026, 1990)).toBeNull()
})
