/*
 * Checks the Chinese explanation of a pillar: 甲子 in full, with its lines in order, and five more
 * pillars by the facts in which they differ. Between them they reach all five relations of stem
 * and branch.
 */
import { expect, test } from 'vitest'
import { jiaZiText } from './sixty.ts'

test('a pillar is explained line by line', () => {
  expect(jiaZiText('甲子', '金藏深海。').split('\n')).toEqual([
    '六十甲子 第 01 位 · 阳干配阳支',
    '天干甲属木，地支子属水',
    '─────',
    '气势：支生干（水生木），根气上滋，得地得扶',
    '支藏：癸',
    '自坐：沐浴（甲在子的十二长生位）',
    '旬空：戌亥（本旬空亡之支）',
    '纳音：「海中金」——金藏深海。',
  ])
})

test.each([
  ['乙丑', '第 02 位 · 阴干配阴支', '干克支（木克土），上制其下，是为「盖头」', '己、癸、辛（本气己）', '衰', '戌亥'],
  ['戊辰', '第 05 位', '干支比和（同属土）', '戊、乙、癸', '冠带', '戌亥'],
  ['丙子', '第 13 位', '支克干（水克火），下制其上，是为「截脚」', '癸', '胎', '申酉'],
  ['甲午', '第 31 位', '干生支（木生火）', '丁、己（本气丁）', '死', '辰巳'],
  ['癸亥', '第 60 位', '干支比和（同属水）', '壬、甲', '帝旺', '子丑'],
])('%s', (pillar, ...facts) => {
  const text = jiaZiText(pillar)
  for (const fact of facts) expect(text).toContain(fact)
  // Without a text for the nayin, the explanation ends at the closing bracket, with no dash after
  // it.
  expect(text).toMatch(/」$/)
})
