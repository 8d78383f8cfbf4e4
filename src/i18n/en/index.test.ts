/*
 * Checks the English tables and the lookup that runs on them. The first tests go through the
 * tables themselves: whether each area is registered, whether two areas contradict each other, and
 * whether a key has blanks that would keep it from being found. The festivals come from the
 * calendar code, so a name added there without English fails here. The last table sends whole
 * texts through `toEnglish`, which answers from the tables or by rule.
 */
import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { lunarFestival, solarFestival } from '../../calendar/almanac/festivals.ts'
import { addDays } from '../../calendar/dates.ts'
import { lunarOf } from '../../calendar/lunar.ts'
import { AREAS, ENGLISH, toEnglish } from './index.ts'

test('every area is taken in', () => {
  // Leaves out the index, the rules and the tests, which are not areas.
  const files = readdirSync(import.meta.dirname).filter(name => !/^(index|rules)\.|\.test\./.test(name))
  expect(Object.keys(AREAS).sort()).toEqual(files.map(name => name.replace('.ts', '')).sort())
})

test('a Chinese text has one English text', () => {
  const twice: string[] = []
  for (const [name, area] of Object.entries(AREAS)) {
    for (const table of Object.values(area)) {
      for (const [zh, en] of Object.entries(table)) {
        // The map keeps the value that was set last, so the earlier of two differing texts is the
        // one reported.
        if (ENGLISH.get(zh) !== en) twice.push(`${zh}: "${en}" in ${name}.ts, elsewhere "${ENGLISH.get(zh)}"`)
      }
    }
  }
  expect(twice).toEqual([])
})

test('every festival of a year has its English', () => {
  const year = Array.from({ length: 365 }, (_, i) => addDays({ y: 2026, m: 1, d: 1 }, i))
  const names = year.flatMap(day => [solarFestival(day), lunarFestival(lunarOf(day.y, day.m, day.d))])
  expect(names.filter(name => name && !toEnglish(name))).toEqual([])
  // Without this, calendar functions that found no festival at all would pass the line above.
  expect(names).toContain('除夕')
})

test('texts are looked up without outer blanks', () => {
  expect([...ENGLISH.keys()].filter(zh => zh !== zh.trim())).toEqual([])
})

// 春分 ends like 5分 but is a name and not a count of minutes, so no rule may take it.
test.each([
  ['重新发送（42 秒）', 'Resend (42s)'],
  ['共 12 条', '12 records'],
  ['12 条', '12'],
  ['已选 3 条', '3 selected'],
  ['壬子 23点', '壬子 11pm'],
  ['2024 31岁', '2024 · age 31'],
  ['2024-03-05 · 龙年', '2024-03-05 · Dragon'],
  ['2024-03-05 · 某年', '2024-03-05 · 某'],
  ['· 马年 · 双鱼座', '· Horse · Pisces'],
  ['日 · 属龙 · 周二 · 第10周', ' · Dragon · Tue · week 10'],
  ['（东经116.4° · UTC+8（夏令时） · 校正-5分8秒）', '(E 116.4° · UTC+8 (DST) · offset −5m08s)'],
  ['（西经73.9° · 地方平时）', '(W 73.9° · local mean time)'],
  ['（东经120° · UTC+8 · 校正+30秒）', '(E 120° · UTC+8 · offset +30s)'],
  ['（无经度（未知地） · UTC+8）', '(no longitude, place unknown · UTC+8)'],
  ['（超出内核年份范围 · UTC−5:30）', '(outside engine range · UTC−5:30)'],
  ['（UTC+9），已自动校正', ' (UTC+9) was in effect — corrected automatically'],
  ['5分', '5'],
  ['春分', undefined],
  ['甲子时 ·', '甲子 hour ·'],
  ['登录失败：时辰未知', 'Sign-in failed: Hour unknown'],
  ['登录失败：X', 'Sign-in failed: X'],
  ['今天见了老同学', undefined],
])('%s becomes %s', (zh, en) => {
  expect(toEnglish(zh)).toBe(en)
})
