// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { ChartInput } from '../../engine/chart_input.ts'
import { leafOf } from '../drawing/leaf.ts'
import { qwChartLine } from './caption.ts'
import { ppChartData } from './chart_data.ts'
import { fileName, shortName } from './names.ts'

/**
 * Checks the data behind the pictures without drawing any: what is taken from a birth or from bare
 * pillars, which caption fits, how names are cut and how a leaf is shaped. The cases vary this one
 * birth by spreading it.
 */
const BIRTH: ChartInput = { name: 'A', gender: 1, cal: 'solar', y: 1990, m: 12, d: 24, h: 8, mi: 30 }

test('a chart without an hour counts six characters and shows no fourth pillar', () => {
  const sum = (input: ChartInput) => Object.values(ppChartData(input).cnt).reduce((all, n) => all + n)
  expect([sum(BIRTH), sum({ ...BIRTH, hu: true })]).toEqual([8, 6])
  expect(ppChartData({ ...BIRTH, hu: true }).pillars[3]).toEqual({ gan: '—', zhi: '—', star: '—', hide: [] })
  expect(ppChartData(BIRTH)).toMatchObject({ sx: '马', xz: '摩羯', dayGan: '癸', gender: 1 })
  // The text '0' is truthy and would pass for male if it were not turned into a number.
  expect(ppChartData({ ...BIRTH, gender: '0' as never }).gender).toBe(0)
})

test('pillars alone have an animal and no star sign', () => {
  const pillars: ChartInput = { cal: 'ganzhi', gan: ['庚', '辛', '丙', '壬'], zhi: ['午', '巳', '子', '辰'] }
  expect(ppChartData(pillars)).toMatchObject({ sx: '马', xz: '' })
  // Month 13 cannot be cast, and the error must reach the caller.
  expect(() => ppChartData({ ...BIRTH, m: 13 })).toThrow()
})

// Wood and earth tie at 3 in the first two rows, so the day master decides. In the last, 2 - 1 is
// within one, which counts as balanced and names no weak element.
test.each([
  ['甲', [3, 1, 3, 1, 0], '木', '水', true],
  ['戊', [3, 1, 3, 1, 0], '土', '水', true],
  ['癸', [1, 2, 1, 1, 3], '水', '木', false],
  ['丙', [2, 2, 1, 1, 2], '火', '', false],
] as const)('%s with %o is 「%s」 short of 「%s」', (dayGan, [木, 火, 土, 金, 水], dom, weak, missing) => {
  expect(qwChartLine({ dayGan, cnt: { 木, 火, 土, 金, 水 } })).toMatchObject({ dom, weak, missing })
})

test('names are cut between characters, and lose what files may not have', () => {
  expect(shortName('𠮷野家👨‍👩‍👧的小朋友叫王大锤子').startsWith('𠮷野家👨‍👩‍👧')).toBe(true)
  expect(shortName('𠮷'.repeat(14))).toBe('𠮷'.repeat(12))
  // Latin signs take half a place: 24 fit, which ends at the J, and the broken word is dropped.
  expect(shortName('Alexandrina Wilhelmina Johnson')).toBe('Alexandrina Wilhelmina')
  expect(fileName('a/b?c|𠮷')).toBe('abc𠮷')
})

test('a leaf reaches as far as its elements are strong', () => {
  const { reach, lobes } = leafOf({ 木: 0, 火: 1, 土: 1, 金: 1, 水: 3 })
  expect(reach.right).toBeGreaterThan(1.5 * reach.left)
  // Wood counts 0 here and still has its lobe.
  expect(lobes.map(({ wx }) => wx).join('')).toBe('木火土金水')
  expect(lobes.map(({ vein }) => vein).join('')).not.toMatch(/NaN|undefined/)
})
