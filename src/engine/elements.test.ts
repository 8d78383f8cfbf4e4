/*
 * Checks the element tables through their lookups: ten gods, growth stages, colours and pairs.
 * Names such as constructor and toString are among the inputs because a bare lookup in an object
 * would find inherited members for them.
 */
import { expect, test } from 'vitest'
import { BRANCHES, STEMS } from '../calendar/ganzhi.ts'
import { CHONG6, diShi, findPair, HE6, hasPair, shiShen, wxColor } from './elements.ts'

test('ten gods', () => {
  expect(STEMS.map(stem => shiShen('甲', stem)).join(' ')).toBe('比肩 劫财 食神 伤官 偏财 正财 七杀 正官 偏印 正印')
  expect(STEMS.map(stem => shiShen('丁', stem)).join(' ')).toBe('正印 偏印 劫财 比肩 伤官 食神 正财 偏财 正官 七杀')
  for (const [day, other] of [
    ['甲', ''],
    ['子', '甲'],
    ['constructor', '甲'],
  ])
    expect(shiShen(day!, other!)).toBe('')
})

test('growth stages run forward for yang stems and back for yin stems', () => {
  // 甲 is born in 亥, so 子 is one step forward: 沐浴. 癸 is born in 卯 and goes back, so 子 is three
  // steps on: 临官.
  expect(BRANCHES.map(branch => diShi('甲', branch)).join(' ')).toBe('沐浴 冠带 临官 帝旺 衰 病 死 墓 绝 胎 养 长生')
  expect(BRANCHES.map(branch => diShi('癸', branch)).join(' ')).toBe('临官 冠带 沐浴 长生 养 胎 绝 墓 死 病 衰 帝旺')
  expect([diShi('乙', '寅'), diShi('辛', '子'), diShi('丁', ''), diShi('', '子')]).toEqual(['帝旺', '长生', '', ''])
})

test('any text has a colour', () => {
  expect(['丙', '午', 'x', '', 'toString'].map(wxColor)).toEqual([
    'var(--wx-huo)',
    'var(--wx-huo)',
    'var(--ink)',
    'var(--ink)',
    'var(--ink)',
  ])
})

test('a pair is found in either order', () => {
  // The row comes back in the table's own order, not in the order asked.
  expect(findPair(HE6, '未', '午')).toEqual(['午', '未', ''])
  expect(findPair(HE6, '丑', '子')?.[2]).toBe('土')
  expect([hasPair(CHONG6, '午', '子'), hasPair(CHONG6, '子', '子'), hasPair(CHONG6, '子', '丑')]).toEqual([
    true,
    false,
    false,
  ])
})
