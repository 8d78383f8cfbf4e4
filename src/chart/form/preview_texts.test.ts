/*
 * Checks the texts made from a FormPreview: the time with its details, the row below the wheels,
 * the day master and the double hour warning. Inputs go through ppTstOf first, so the expected
 * values depend on the engine's solar correction as well as on the wording.
 */
import { expect, test } from 'vitest'
import { ppTstOf } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { dayMaster, type FormPreview, hourWarning, timeTexts, wheelRow } from './preview_texts.ts'

const HANGZHOU = '杭州|120.2|8|0|Asia/Shanghai'
const URUMQI = '乌鲁木齐|87.6|8|0|Asia/Shanghai'
const text = (markup: unknown) => String(markup).replace(/<[^>]+>/g, '')

/**
 * As in the form, an empty place gives null pillars even though a time is still worked out.
 */
function preview(input: ChartInput, hu = false): FormPreview {
  const t = ppTstOf(input)!
  return { t: { ...t, place: t.place! }, hu, g: input.place ? t.core.gz : null }
}

const noon: ChartInput = { cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, place: HANGZHOU }
const summer: ChartInput = { ...noon, y: 1988, m: 7, dst: true }

// At 120.2° longitude adds 48 seconds to UTC+8 time and the equation of time takes about three
// minutes, hence 11:57. At 87.6° longitude alone takes some 130 minutes, which carries 0:20 back
// into the last day of 1999.
test.each([
  [
    noon,
    false,
    /^真太阳时 11:57:\d\d · 东经 120.2° · 校正 −2分\d+秒$/,
    /^真太阳时 2000-01-01 11:57:\d\d · 东经 120.2° · UTC\+8$/,
  ],
  [noon, true, /^真太阳时 时辰未知 · 东经 120.2°$/, /^真太阳时 2000-01-01 时辰未知 · /],
  // the Sun is still in the year before
  [{ ...noon, h: 0, mi: 20, place: URUMQI }, false, /^真太阳时 12-31 22:0\d:\d\d · /, /^真太阳时 1999-12-31 22:0/],
  [
    { ...summer, tst: false },
    false,
    /^钟表时间 11:00 · 已扣夏令时 · 未做真太阳时校正$/,
    /^钟表时间 1988-07-01 11:00 · UTC\+9（夏令时）$/,
  ],
  [{ ...summer, tst: false }, true, /^钟表时间 时辰未知 · 未做真太阳时校正$/, /时辰未知/],
  [{ ...summer, place: '' }, false, /^真太阳时 11:00:00 · 校正 −60分$/, /· 无经度 · UTC\+9（夏令时）$/],
] as const)('the time of %j (hour unknown: %s)', (input, hu, line, detail) => {
  const texts = timeTexts(preview(input, hu))
  expect(text(texts.line)).toMatch(line)
  expect(text(texts.detail)).toMatch(detail)
})

test('the pillars below the wheels', () => {
  expect(text(wheelRow(preview(noon), '—'))).toBe('四柱己卯丙子戊午戊午午时')
  expect(text(wheelRow(preview(noon, true), '—'))).toBe('四柱己卯丙子戊午时柱 未知')
  expect(text(wheelRow(preview({ ...summer, place: '' }), '选好出生地后显示四柱'))).toBe('四柱选好出生地后显示四柱')
})

test.each([
  ['甲子', '甲木'],
  ['—', undefined],
  ['子甲', undefined],
  ['甲子 5/3', undefined],
])('the day master of %s', (pillar, name) => {
  expect(dayMaster(pillar)?.name).toBe(name)
})

const CHENGDU = '成都|104.1|8|0|Asia/Shanghai'
// At 104.1° the Sun is about 64 minutes behind UTC+8, so 8:00 falls before 7:00, from 辰 into 卯,
// and midnight falls into 亥 of the day before, whose day pillar differs.
test.each([
  ['at noon in Hangzhou both agree', noon, null, /戊午午时$/],
  ['eight in Chengdu', { ...noon, h: 8, place: CHENGDU }, '钟表上是辰时，按太阳是卯时', /卯时钟表是辰时$/],
  ['midnight there', { ...noon, h: 0, place: CHENGDU }, '钟表上是子时，按太阳是亥时，日柱也不同', /亥时钟表是子时$/],
  ['summer time', { ...summer, h: 9, tst: false }, '钟表上是巳时，扣除夏令时后是辰时', /辰时钟表是巳时$/],
] as const)('a double hour that the clock does not show is said: %s', (_, input, warning, row) => {
  const form = preview(input)
  const said = hourWarning(form)
  expect(said && text(said)).toBe(warning)
  expect(text(wheelRow(form, '—'))).toMatch(row)
})
