/*
 * Checks the sentence about the birthplace's clock and the joined place name. For the note, each
 * input runs through ppTstOf, clockOffset and dstNote in turn, while detected comes from the table
 * and is not looked up.
 */
import { expect, test } from 'vitest'
import { ppTstOf } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { clockOffset, dstNote, placeText } from './place_texts.ts'

const SHANGHAI = '上海|121.5|8|0|Asia/Shanghai'
const at = (y: number, m: number, place = SHANGHAI): ChartInput => ({ cal: 'solar', y, m, d: 15, h: 12, mi: 0, place })

test.each([
  ['summer time', { ...at(1988, 7), dst: true }, true, '※ 出生地当时实行夏令时（UTC+9），已自动校正 （点此取消）'],
  ['turned off', at(1988, 7), true, '※ 检测到夏令时但已被你取消校正，按表针时间直接排盘 （点此恢复）'],
  [
    'turned on by hand',
    { ...at(2000, 7), dst: true },
    false,
    '※ 出生地当时实行夏令时（UTC+9），已自动校正 （点此取消）',
  ],
  ['as usual', at(2000, 7), false, undefined],
  ['another standard time', at(1975, 3, '新加坡|103.85|8|0|Asia/Singapore'), false, '※ 当时当地使用 UTC+7:30。'],
  ['before standard time', at(1850, 3), false, '※ 当时当地用地方平时，已按出生地经度换算。'],
  // nobody put a clock forward then, also when a record says so
  ['before standard time, ticked', { ...at(1850, 3), dst: true }, true, '※ 当时当地用地方平时，已按出生地经度换算。'],
])('the note on the clock: %s', (_, input, detected, text) => {
  // The true marks the birthplace as chosen; otherwise special stays false and the 1975 row, where
  // UTC+7:30 is 450 minutes, would get no note.
  const note = dstNote(detected, !!input.dst, clockOffset(ppTstOf(input)!.place!, true))
  // A null note turns into undefined here, as the usual case expects.
  expect(note?.toString().replace(/<[^>]+>/g, '')).toBe(text)
})

// A region that equals the city or contains 未知 is dropped.
test.each([
  ['浙江', '杭州|120.2|8|0|Asia/Shanghai', '西湖区|120.13', '浙江 · 杭州 · 西湖区'],
  ['北京', '北京|116.4|8|0|Asia/Shanghai', '', '北京'],
  ['未知地', '张家村|110|8|0|', '', '张家村'],
])('%s, %s, %s is shown as %s', (region, place, dist, text) => {
  expect(placeText(region, place, dist)).toBe(text)
})
