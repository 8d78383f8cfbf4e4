/*
 * Checks how a choice in one row of the luck levels fills the rows below it. Small charts are cast
 * by the real engine, opened at a luck pillar for a given present, and then changed card by card.
 * The outcome is compared with written-out pillars or with days found independently through the
 * calendar. Most cases pass a fixed time to `presentOf`, so that they don't depend on the day of
 * the run.
 */
import { expect, test } from 'vitest'
import { addDays, type Day } from '../../../calendar/dates.ts'
import { pillarsOf } from '../../../calendar/pillars.ts'
import { ppTstOf, ppYunOf } from '../../../engine/birth_chart.ts'
import type { ChartInput } from '../../../engine/chart_input.ts'
import { ppDaYunObjs } from '../../../engine/pillar_wrappers.ts'
import { type Chosen, cardOf, chooseCard, chooseLuck, LEVELS, presentOf } from './level_rules.ts'
import { ppPreYunOf } from './pre_luck.ts'

/**
 * Casts a chart for noon on 20 May unless `more` says otherwise, and returns just the fields that
 * `chooseLuck` reads. An unknown hour is passed on as an empty hour pillar.
 */
function chart(y: number, more: Partial<ChartInput> = {}, hourKnown = true) {
  const { core } = ppTstOf({ cal: 'solar', y, m: 5, d: 20, h: 12, mi: 0, gender: 0, ...more })!
  const luck = ppYunOf(core, 0)
  const daYun = ppDaYunObjs(luck)
  return { daYun, south: core.south, pre: ppPreYunOf(luck, daYun, hourKnown ? core.gz[3] : '') }
}

/** The pillars that are chosen, with the year, the day and the start of the ten minutes. */
function path(chosen: Chosen | null): string {
  if (!chosen) return ''
  const [year, day, ten] = [cardOf(chosen, 'ln'), cardOf(chosen, 'lr'), cardOf(chosen, 'lf')]
  // The year card gives its pillar through a method and the other cards through `gz`, so the first
  // level is taken apart from the rest.
  const pillars = [year.getGanZhi(), ...LEVELS.slice(1).map(level => (cardOf(chosen, level) as { gz: string }).gz)]
  return `${year.getYear()} ${day.y}/${day.m}/${day.d} ${ten.h}:${ten.mi} ${pillars.join(' ')}`
}

/** The days of a month as the calendar has them, found one by one. */
function scanned(year: string, month: string, from: number): Day[] {
  // A pillar year starts some weeks after 1 January and its twelfth month ends in the next
  // calendar year, so 365 days would cut that month short.
  return Array.from({ length: 400 }, (_, i) => addDays({ y: from, m: 1, d: 1 }, i)).filter(day => {
    // Year and month are made to change with whole days, as the rows list them; noon keeps clear
    // of the edges of the day.
    const pillars = pillarsOf({ ...day, h: 12, mi: 0, s: 0 }, 'next', 'day')
    return pillars.year === year && pillars.month === month
  })
}

test.each([
  ['a chart of the last year that can be cast, in its last luck pillar', 2099, 23],
  ['a chart of today', 1990, 3],
  ['a chart from before the calendar was reformed', 1500, 8],
])('%s opens down to the days', (_, born, luck) => {
  const own = chart(born)
  const now = presentOf()
  const top = chooseLuck(own, luck, now)!
  expect(top.ln.list).toHaveLength(10)
  for (const at of [0, 2, 9]) {
    const year = chooseCard(top, 'ln', at, own, now)!
    // Both methods are called without their card below, so they must not rely on `this`.
    const { getYear, getGanZhi } = cardOf(year, 'ln')
    for (let month = 0; month < 12; month++) {
      const { lr, ly } = chooseCard(year, 'ly', month, own, now)!
      expect(lr.list.map(({ y, m, d }) => ({ y, m, d }))).toEqual(scanned(getGanZhi(), ly.list[month]!.gz, getYear()))
      const [first] = lr.list
      expect(first!.gz).toBe(pillarsOf({ ...first!, h: 12, mi: 0, s: 0 }, 'next').day)
    }
  }
})

// Times without a zone are read as local time, which is also what `presentOf` uses. For 00:59 the
// shifted hour is 1, giving double hour 0 and minute 60 + 59 = 119, thus span 11. Counted from
// 23:00, that span begins at 0:50.
test.each([
  ['2026-12-23T03:14', '2026 2026/12/23 3:10 丙午 庚子 辛未 庚寅 丁丑'],
  // the pillar year ends with the day before 立春, which falls on 4 February at 04:02
  ['2026-02-03T12:00', '2025 2026/2/3 12:0 乙巳 己丑 戊申 戊午 戊午'],
  ['2026-02-04T03:00', '2026 2026/2/4 3:0 丙午 庚寅 己酉 丙寅 戊子'],
  ['2027-01-01T00:59', '2026 2027/1/1 0:50 丙午 庚子 庚辰 丙子 己亥'],
  // a late 子 hour stands at the head of its own day
  ['2026-12-23T23:30', '2026 2026/12/23 23:30 丙午 庚子 辛未 戊子 乙卯'],
])('the rows open on the present: %s', (now, expected) => {
  expect(path(chooseLuck(chart(1990), 3, presentOf(new Date(now))))).toBe(expected)
})

test('any other year, month and day opens on its beginning, at the present ten minutes of the double hour', () => {
  // At 04:25 the double hour that began at 3:00 is 85 minutes old, which is span 8. In the first
  // double hour of another day, span 8 begins 80 minutes after 23:00, hence the 0:20 below.
  const now = presentOf(new Date('2026-12-23T04:25'))
  const own = chart(1990)
  const top = chooseLuck(own, 3, now)!
  const next = chooseCard(top, 'ln', top.ln.at + 1, own, now)!
  expect(path(next)).toBe('2027 2027/2/4 0:20 丁未 壬寅 甲寅 甲子 壬申')
  expect(path(chooseCard(top, 'ly', 0, own, now))).toBe('2026 2026/2/4 0:20 丙午 庚寅 己酉 甲子 壬申')
  expect(path(chooseCard(top, 'lr', 0, own, now))).toBe('2026 2026/12/7 0:20 丙午 庚子 乙卯 丙子 丙申')
  // what stands above stays
  expect(chooseCard(top, 'ls', 5, own, now)).toMatchObject({ ln: top.ln, ly: top.ly, lr: top.lr, ls: { at: 5 } })
  // Both places lie one past the end: luck pillar 23 is still accepted above, and a luck pillar
  // lists ten years, 0 to 9.
  expect([chooseLuck(own, 24, now), chooseCard(top, 'ln', 10, own, now)]).toEqual([null, null])
})

test('a southern chart lists the same days under its own month pillars', () => {
  const now = presentOf(new Date('2026-12-23T03:14'))
  // `south` comes after the spread so that it replaces the chart's own value; all else is equal in
  // the two charts.
  const [north, south] = [false, true].map(value => chooseLuck({ ...chart(1990), south: value }, 3, now)!)
  expect([north!.ly.list[0]!.gz, south!.ly.list[0]!.gz]).toEqual(['庚寅', '庚申'])
  expect(south!.lr).toEqual(north!.lr)
})

test('the years before the first luck pillar have minor luck, counted from the hour of birth', () => {
  const now = presentOf(new Date('2026-12-23T03:14'))
  const born = { m: 5, d: 20, h: 12 }
  const minor = (own: ReturnType<typeof chart>) =>
    chooseLuck(own, 'x', now)?.ln.list.map(year => [year.getYear(), year.getAge(), year.xy])
  // The pillars run backwards through the cycle here and forwards for 2025, though both charts
  // have the same gender and hour of birth.
  expect(minor(chart(2024, born))).toEqual([
    [2024, 1, '己巳'],
    [2025, 2, '戊辰'],
    [2026, 3, '丁卯'],
    [2027, 4, '丙寅'],
    [2028, 5, '乙丑'],
  ])
  expect(minor(chart(2025, born))?.slice(0, 2)).toEqual([
    [2025, 1, '辛未'],
    [2026, 2, '壬申'],
  ])
  // Without the hour the years are still listed, but their minor luck is empty.
  expect(minor(chart(2024, born, false))?.[0]).toEqual([2024, 1, ''])
  // luck that starts in the year of birth leaves no years before it
  expect(minor(chart(2024, { m: 5, d: 5, h: 20 }))).toBeUndefined()
})
