/*
 * Feeds relationsOf whole charts, one character per stem or branch, and compares its three lists
 * joined by spaces, so the order of the texts counts as much as their presence. A pair is told
 * under every relation it has: 寅申 in the fifth row both clashes and punishes.
 */
import { expect, test } from 'vitest'
import { relationInEnglish, relationsOf } from './relations.ts'

const cases: [stems: string, branches: string, zhi: string, gan: string, zhu: string][] = [
  ['甲甲甲甲', '子午卯酉', '子午相冲 子卯相刑 子酉相破 卯午相破 卯酉相冲', '', '甲酉截脚'],
  // a full triad swallows its halves; 子 twice is no self-punishment
  ['甲己庚乙', '申子辰子', '申子辰三合水局', '甲己合化土 甲庚相冲 乙庚合化金', '甲申截脚 己子盖头'],
  ['丙丙丙丙', '子申丑午', '子申半合水 子丑六合化土 子午相冲 丑午相害', '', '丙子截脚 丙申盖头'],
  ['戊戊戊戊', '未午巳午', '巳午未会火局 午未六合 午午自刑', '', ''],
  [
    '庚庚庚庚',
    '寅巳申亥',
    '寅巳相刑 寅巳相害 寅申相冲 寅申相刑 寅亥六合化木 寅亥相破 巳申六合化水 巳申相刑 巳申相破 巳亥相冲 申亥相害',
    '',
    '庚寅盖头 庚巳截脚',
  ],
  // without an hour
  ['甲庚乙', '戌午戌', '午戌半合火', '甲庚相冲 乙庚合化金', '甲戌盖头 庚午截脚 乙戌盖头'],
]

test.each(cases)('%s over %s', (stems, branches, zhi, gan, zhu) => {
  const found = relationsOf(Array.from(stems), Array.from(branches))
  expect([found.zhi, found.gan, found.zhu].map(texts => texts.join(' '))).toEqual([zhi, gan, zhu])
})

test('English names', () => {
  const texts = [
    '寅卯辰会木局',
    '申子辰三合水局',
    '子丑六合化土',
    '午未六合',
    '甲己合化土',
    '午午自刑',
    '甲戌盖头',
    '无',
  ]
  // 午未六合 names no element, so no brackets follow; 无 does not match the pattern and comes back
  // unchanged.
  expect(texts.map(relationInEnglish)).toEqual([
    '寅卯辰 directional frame (Wood)',
    '申子辰 trine (Water)',
    '子丑 six harmonies (Earth)',
    '午未 six harmonies',
    '甲己 stem combination (Earth)',
    '午午 self-punishment',
    '甲戌 covered head',
    '无',
  ])
})
