import { expect, test } from 'vitest'
import { ENGLISH } from '../en/index.ts'
import { S2T_MAP, toTraditional } from './index.ts'
import { S2T_PHRASES } from './phrases.ts'

test.each([
  ['发现', '發現'],
  ['头发', '頭髮'],
  ['云', '雲'],
  ['人云亦云', '人云亦云'],
  ['拮据与据点', '拮据與據點'],
  ['斯里兰卡', '斯里蘭卡'],
  ['干净', '乾淨'],
  ['干活', '幹活'],
  ['干', '干'],
  ['饼干了', '餅乾了'],
  ['只能干支同看，天干一气', '只能干支同看，天干一氣'],
  ['五行生克，木克土', '五行生剋，木剋土'],
  ['子丑寅卯，吉凶，咸池', '子丑寅卯，吉凶，咸池'],
  ['马里、凯里、苏里南', '馬里、凱里、蘇里南'],
  ['长按主屏幕空白处', '長按主畫面空白處'],
  ['点「小组件」或「窗口小工具」', '點「小工具」或「視窗小工具」'],
  ['2024 QingWu', '2024 QingWu'],
])('%s becomes %s', (simplified, traditional) => {
  expect(toTraditional(simplified)).toBe(traditional)
})

test('converting converted text changes nothing', () => {
  expect([...S2T_MAP.values()].filter(form => S2T_MAP.has(form))).toEqual([])
  const texts = [...ENGLISH.keys(), ...S2T_PHRASES.flat()]
  expect(texts.filter(text => toTraditional(toTraditional(text)) !== toTraditional(text))).toEqual([])
})
