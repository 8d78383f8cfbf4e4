import { expect, test } from 'vitest'
import type { ChartInput } from '../engine/chart_input.ts'
import { ppDiffers, ppSameChart, ppSameInput, ppSrcMirror } from './same_chart.ts'

const birth: ChartInput = {
  cal: 'solar',
  y: 1990,
  m: 3,
  d: 7,
  h: 9,
  mi: 5,
  gender: 1,
  place: '杭州|120.2|8|0|Asia/Shanghai',
}
const found: ChartInput = { src: 'ganzhi', gan: ['庚', '己', '甲', '己'], zhi: ['午', '卯', '子', '巳'] }
const np = { prov: '浙江', place: '杭州|120.2|8|0|Asia/Shanghai', dist: '' }

test.each<[string, ChartInput, boolean]>([
  ['name, region and marks', { name: '李四', prov: '浙江', fav: true, rel: '朋友' }, true],
  ['text for a number', { h: '9' as unknown as number }, true],
  ['false for a missing flag', { dst: false, leap: false }, true],
  ['another hour', { h: 10 }, false],
  ['a missing calendar', { cal: undefined }, false],
  ['a noted birthplace', { np }, false],
  ['a pinned time basis', { tstMode: 'solar' }, false],
])('the same birth data with %s', (_, change, same) => {
  expect(ppSameInput(birth, { ...birth, ...change })).toBe(same)
})

test.each<[string, ChartInput, boolean]>([
  ['found from its pillars', found, true],
  ['pinned to the basis that holds anyway', { tstMode: 'solar' }, true],
  ['found from its pillars but pinned to the clock', { ...found, tstMode: 'clock' }, false],
  ['on another day', { d: 8 }, false],
])('the same chart %s', (_, change, same) => {
  expect(ppSameChart(birth, { ...birth, ...change })).toBe(same)
})

test('without a date the pillars decide', () => {
  const pillars: ChartInput = { ...found, cal: 'ganzhi', src: undefined }
  expect(ppSameChart(pillars, { ...pillars })).toBe(true)
  expect(ppSameChart(pillars, { ...pillars, gan: ['庚', '己', '甲', '庚'] })).toBe(false)
  expect(ppSameChart(pillars, { ...birth, ...found })).toBe(false)
  expect(ppSameChart(null, pillars)).toBe(false)
})

test('an input takes over where its record came from', () => {
  const input: ChartInput = { ...birth, tstMode: 'clock', np }
  ppSrcMirror(found, input)
  expect(input).toEqual({ ...birth, ...found })
  expect(input.gan).not.toBe(found.gan)
})

test('star, tag and name count as changes, blanks in a name do not', () => {
  const record = { ...birth, name: '张 三' }
  expect(ppDiffers(record, { ...record, name: ' 张  三', fav: false, rel: '' })).toBe(false)
  for (const change of [{ name: '张三' }, { fav: true }, { rel: '朋友' }, { d: 8 }]) {
    expect(ppDiffers(record, { ...record, ...change })).toBe(true)
  }
})
