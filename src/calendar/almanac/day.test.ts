/*
 * Tests the day almanac in three ways: the whole table of rows against a stored hash, single dates
 * against values written out, and long runs of days against rules that must hold throughout. The
 * three-year run gathers its faults before asserting, so one failure lists all the offending
 * dates.
 */
import { expect, test } from 'vitest'
import { qwHash } from '../../base/hash.ts'
import { beijingDay, dateOfDay, dayNumber } from '../dates.ts'
import { lunarOf } from '../lunar.ts'
import { moonPhase } from '../moon.ts'
import { almanacDay, cnYear, isGoodFor, isoWeek, termOn } from './day.ts'
import { lunarFestival, solarFestival } from './festivals.ts'
import { almanacRow } from './rows.ts'

test('all 720 rows are those of the reference table', () => {
  // The quotient picks the solar month and the remainder the day pillar: i = 61 is month 1, pillar
  // 1. Object.values follows the key order of almanacRow's result (good, bad, yi, ji), so
  // reordering those keys changes the hash even when no name has changed.
  const rows = Array.from({ length: 720 }, (_, i) => Object.values(almanacRow(Math.floor(i / 60), i % 60)))
  expect(qwHash(rows.map(row => row.map(names => names.join(' ')).join('\t')).join('\n'))).toBe(3_924_475_035)
})

test('a day with everything that is printed about it', () => {
  // Day number 20,625 plus 17 leaves 2 modulo 60, hence 丙寅; six places back is 56, the clashing
  // 庚申. Fields not listed here, such as dayAnimal, are not compared.
  expect(almanacDay(2026, 6, 21)).toMatchObject({
    lunar: { month: 5, day: 7 },
    year: '丙午',
    month: '甲午',
    day: '丙寅',
    yearAnimal: '马',
    nayin: '炉中火',
    yi: '袭爵 入学 解除 求医 裁衣 筑堤 修造 动土 上梁 修仓 经络 酝酿 纳财 安磨 栽种 牧养 纳畜 破土 安葬 启攒'.split(
      ' ',
    ),
    ji: '祭祀 移徙 入宅 归家 畋猎 捕鱼'.split(' '),
    clash: { pillar: '庚申', animal: '猴', side: '北' },
    god: { name: '白虎', road: '黑道', luck: '凶' },
    officer: '成',
    fetus: '厨灶炉 外正南',
    pengzu: ['丙不修灶', '寅不祭祀'],
    mansion: { name: '星日马', luck: '凶' },
    joy: '西南',
    fortune: '东',
    wealth: '西南',
    terms: [
      { name: '夏至', m: 6, d: 21 },
      { name: '小暑', m: 7, d: 7 },
    ],
  })
  const { hours } = almanacDay(2026, 6, 21)
  // Day pillar 2 gives 2 × 12 = 24, 戊子, for the first hour. On a 寅 day the god's turn equals the
  // hour's index, so hours 0, 1, 4, 5, 7 and 10 are lucky.
  expect(hours.map(({ pillar, luck }) => pillar + luck).join(' ')).toBe(
    '戊子吉 己丑吉 庚寅凶 辛卯凶 壬辰吉 癸巳吉 甲午凶 乙未吉 丙申凶 丁酉凶 戊戌吉 己亥凶',
  )
})

test('year and month change with the whole day of their term', () => {
  // 立春 of 2026 comes at 04:02 and 立秋 at 19:42
  const pillars = (m: number, d: number) => {
    const { year, month, yearAnimal } = almanacDay(2026, m, d)
    return `${year} ${month} ${yearAnimal}`
  }
  expect([pillars(2, 3), pillars(2, 4), pillars(8, 6), pillars(8, 7)]).toEqual([
    '乙巳 己丑 蛇',
    '丙午 庚寅 马',
    '丙午 乙未 马',
    '丙午 丙申 马',
  ])
})

test('what hangs on the date changes the table', () => {
  const rules: [string, string, 'yi' | 'ji', boolean, string][] = [
    // the eve of a season forbids all but small work
    ['2026-02-03', '扫舍', 'yi', true, '四绝'],
    ['2026-02-03', '嫁娶', 'ji', true, '四绝'],
    // earth rules from 20 October to the eve of winter
    ['2026-10-19', '修路', 'ji', false, '土王用事'],
    ['2026-10-20', '修路', 'ji', true, '土王用事'],
    ['2026-11-07', '修路', 'ji', false, '立冬'],
    // the seventh day from 立春 on
    ['2026-02-10', '出行', 'ji', true, '气往亡'],
    // full moon on lunar day 17
    ['2026-08-28', '求医', 'ji', true, '望'],
    ['2026-09-25', '理发', 'ji', true, '十五'],
  ]
  // Keeps the rules that the almanac contradicts, so a failure prints the whole row with its
  // reason in the last column.
  const found = rules.filter(([date, activity, list, holds]) => {
    const [y, m, d] = date.split('-').map(Number) as [number, number, number]
    return almanacDay(y, m, d)[list].includes(activity) !== holds
  })
  expect(found).toEqual([])
})

test('no day is good for what it forbids, and every activity that can be looked for occurs', () => {
  const seen = new Set<string>()
  const faults: string[] = []
  for (let n = dayNumber(2020, 1, 1); n < dayNumber(2023, 1, 1); n++) {
    const { y, m, d } = dateOfDay(n)
    const { yi, ji } = almanacDay(y, m, d)
    if (yi.some(name => ji.includes(name)) || (!yi.length && !ji.length)) faults.push(`${y}-${m}-${d}`)
    for (const name of yi) seen.add(name)
    // isGoodFor turns a name down early when neither the row nor ADDED has it; a date rule that
    // adds a name missing from ADDED would make the two answers differ.
    for (const name of ['嫁娶', '畋猎'])
      if (isGoodFor(name, y, m, d) !== yi.includes(name)) faults.push(`${y}-${m}-${d} ${name}`)
  }
  expect(faults).toEqual([])
  const asked = '嫁娶 纳采 开市 交易 动土 修造 入宅 移徙 安床 出行 祭祀 祈福 安葬 栽种'.split(' ')
  expect(asked.filter(name => !seen.has(name))).toEqual([])
})

test('lunar months begin with the new moon', () => {
  let wrong = 0
  for (let k = 300; k < 900; k++) {
    const { y, m, d } = dateOfDay(beijingDay(moonPhase(k)))
    if (lunarOf(y, m, d).day !== 1) wrong++
  }
  // a new moon within minutes of midnight may fall on the other side
  expect(wrong).toBeLessThan(4)
})

test('festivals, terms, weeks and years in words', () => {
  const festival = (y: number, m: number, d: number) => lunarFestival(lunarOf(y, m, d)) ?? solarFestival({ y, m, d })
  expect(festival(2026, 2, 16)).toBe('除夕')
  expect(festival(2026, 6, 19)).toBe('端午节')
  expect(festival(2025, 7, 25)).toBeUndefined()
  expect([festival(2026, 5, 10), festival(2026, 6, 21), festival(1900, 10, 1)]).toEqual(['母亲节', '父亲节', undefined])
  expect([termOn(2026, 6, 21)?.name, termOn(2026, 6, 22)]).toEqual(['夏至', undefined])
  // The week's Thursday decides: for 2024-12-30 it is 2025-01-02, so week 1; for 2021-01-03 it is
  // 2020-12-31, so week 53.
  expect([isoWeek(2024, 12, 30), isoWeek(2021, 1, 3), isoWeek(2026, 6, 21)]).toEqual([1, 53, 25])
  // Runs of 零 shrink to one and a final one is dropped: 4008 goes from 四千零零八 to 四千零八, and 2000
  // ends as 二千.
  expect([2024, 1905, 2000, 10, 4710, 4008].map(cnYear)).toEqual([
    '二千零二十四',
    '一千九百零五',
    '二千',
    '一十',
    '四千七百一十',
    '四千零八',
  ])
})
