/*
 * Checks the luck schedules that `qwChartYun` gives for charts built by `qwChartCore`. One test
 * sends a table of inputs through both calls and flattens each result with `line`, so that a
 * mismatch shows as one short string. The other pins down the arithmetic of years and ages, and
 * which record comes back for which chart object.
 */
import { expect, test } from 'vitest'
import { qwChartCore } from './core.ts'
import type { CoreInput, LuckInfo } from './core_types.ts'
import { qwChartYun } from './luck.ts'

const BIRTH: CoreInput = { y: 2024, m: 2, d: 11, h: 12, mi: 0, tz: 8 }

/** Span, start and first three pillars. */
function line(luck: LuckInfo | null): string {
  if (!luck) return 'none'
  const span = [luck.startYear, luck.startMonth, luck.startDay].join('/')
  return `${span} ${luck.startYmd} ${luck.dayun
    .slice(0, 3)
    .map(pillar => pillar.gz)
    .join(' ')}`
}

test('luck runs from the neighbouring term on the standard clock of the birthplace', () => {
  const shanghai = { place: '上海|121.47|8|0|Asia/Shanghai' }
  // In the first row 2024-02-11 plus 7 years, 7 months and 20 days gives 2031-10-01. The southern
  // row keeps that span and changes only the pillars.
  const cases: [string, CoreInput, unknown, string][] = [
    ['a man of a yang year: forward to 惊蛰', BIRTH, 1, '7/7/20 2031-10-01 丁卯 戊辰 己巳'],
    ['a woman: back to 立春', BIRTH, '女', '2/3/10 2026-05-21 乙丑 甲子 癸亥'],
    ['a southern month', { ...BIRTH, south: true }, 1, '7/7/20 2031-10-01 丁酉 戊戌 己亥'],
    [
      'half past eleven is still the last slot of its day',
      { ...BIRTH, h: 23, mi: 30 },
      1,
      '7/6/0 2031-08-11 丁卯 戊辰 己巳',
    ],
    [
      'July 1988 by summer time',
      { y: 1988, m: 7, d: 1, h: 13, mi: 0, dst: true, ...shanghai },
      1,
      '1/11/0 1990-06-01 己未 庚申 辛酉',
    ],
    ['no such gender', BIRTH, 2, 'none'],
  ]
  for (const [name, input, gender, expected] of cases)
    expect(line(qwChartYun(qwChartCore(input), gender)), name).toBe(expected)
})

test('years and ages', () => {
  const chart = qwChartCore({ ...BIRTH, gender: 'male' })!
  const luck = chart.yun!
  expect(luck).toMatchObject({ firstYear: 2031, firstAge: 8, birthYear: 2024 })
  expect(luck.pre).toEqual({ startYear: 2024, startAge: 1, endYear: 2030, endAge: 7 })
  expect(luck.dayun).toHaveLength(24)
  // The second pillar begins ten years after 2031, at the nominal age 2041 - 2024 + 1 = 18.
  expect(luck.dayun[1]).toEqual({
    index: 2,
    gz: '戊辰',
    gzNorth: '戊辰',
    startYear: 2041,
    endYear: 2050,
    startAge: 18,
    endAge: 27,
  })
  expect(qwChartYun(chart, true)).toBe(luck)
  expect(chart.dayun).toBe(luck.dayun)
  // Schedules are kept by object identity, so a copy with equal fields has none.
  expect(qwChartYun({ ...chart }, 1)).toBeNull()
  expect(qwChartYun(null, 1)).toBeNull()
})
