/*
 * Checks the solar terms from their moments to the texts on screen. The first tests take the
 * yearly table and the search for the terms around an instant, then the reading for the southern
 * hemisphere; the last two cover the labels and clocks of time zones.
 */
import { expect, test } from 'vitest'
import { jqCurTerm, jqDisp, jqNextTerm, jqYearTerms, QW_JQ_DEG } from './solar_terms.ts'
import { jqFmt, jqTzLabel, jqTzOffset } from './term_zone.ts'

test('the terms of a year', () => {
  const terms = jqYearTerms(2024)
  const line = (i: number) => `${terms[i]!.name} ${terms[i]!.bj.slice(0, 16)} ${terms[i]!.gz} ${QW_JQ_DEG[i]}`
  // The list goes by term number, not by time: 小寒 and 大寒 of January 2024 stand at 22 and 23 and
  // carry 乙丑, a month of the pillar year before.
  expect([0, 1, 21, 22, 23].map(line)).toEqual([
    '立春 2024-02-04 16:27 丙寅 315',
    '雨水 2024-02-19 12:13 丙寅 330',
    '冬至 2024-12-21 17:20 丙子 270',
    '小寒 2024-01-06 04:49 乙丑 285',
    '大寒 2024-01-20 22:07 乙丑 300',
  ])
  expect(terms).toHaveLength(24)
  expect(terms.every(term => term.y === 2024 && term.jie === (term.i % 2 === 0))).toBe(true)
})

test('the current and the next term, also around New Year', () => {
  // The last two instants are one second apart: a term is in force from its own moment on, and the
  // next term must lie strictly later.
  const cases: [string, string][] = [
    ['2024-01-01T12:00:00Z', '冬至 2023 小寒 2024'],
    ['2024-12-30T12:00:00Z', '冬至 2024 小寒 2025'],
    ['2024-02-04T08:27:08Z', '立春 2024 雨水 2024'],
    ['2024-02-04T08:27:07Z', '大寒 2024 立春 2024'],
  ]
  for (const [now, expected] of cases) {
    const [term, next] = [jqCurTerm(Date.parse(now)), jqNextTerm(Date.parse(now))]
    expect(`${term.name} ${term.y} ${next.name} ${next.y}`, now).toBe(expected)
  }
})

test('the south reads the opposite term', () => {
  expect(jqDisp({ i: 0 }, false)).toMatchObject({ idx: 0, name: '立春', season: '春', other: '立秋' })
  expect(jqDisp({ i: 0 }, true)).toMatchObject({
    idx: 12,
    en: 'Start of Autumn',
    season: '秋',
    otherEn: 'Start of Spring',
  })
})

test('zone labels', () => {
  const cases: [string, boolean, string][] = [
    ['Asia/Tokyo', false, '东京 · 日本'],
    ['Asia/Tokyo', true, 'Tokyo · Japan'],
    ['Asia/Saigon', true, 'Ho Chi Minh · Asia'],
    ['America/Port_of_Spain', true, 'Port of Spain · America'],
    ['UTC', true, 'UTC'],
  ]
  for (const [zone, english, label] of cases) expect(jqTzLabel(zone, english)).toBe(label)
  // In January London is at UTC+0; a summer date would give an hour more.
  const winter = Date.UTC(2024, 0, 1)
  expect(['Asia/Kolkata', 'America/Sao_Paulo', 'Europe/London', 'x'].map(zone => jqTzOffset(zone, winter))).toEqual([
    'UTC+5:30',
    'UTC−3',
    'UTC+0',
    '',
  ])
})

test('moments on the clocks of a zone; Beijing without its summer times', () => {
  // 21:32 UTC is 05:32 in Beijing at eight hours ahead; the summer time of 1988 would make it
  // 06:32. New York keeps its own, four hours behind UTC.
  const ms = Date.UTC(1988, 6, 6, 21, 32, 54)
  expect(jqFmt(ms, 'Asia/Shanghai')).toEqual({ date: '1988-07-07', md: '7月7日', time: '05:32:54' })
  expect(jqFmt(ms, 'America/New_York')).toEqual({ date: '1988-07-06', md: '7月6日', time: '17:32:54' })
})
