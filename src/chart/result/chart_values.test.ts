import { expect, test } from 'vitest'
import { ppTstOf } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { countElements, datedChart, extremes, pillarsChart } from './chart_values.ts'
import { luckOf } from './detail.ts'
import { natalColumns } from './pillar_table.ts'

const chart = (input: ChartInput) => datedChart(ppTstOf({ cal: 'solar', ...input })!, input.gender ?? 0, !!input.hu)
const HANGZHOU = '杭州|120.15|8|0|Asia/Shanghai'

test.each([
  ['甲丙戊庚子寅辰午', { 木: 2, 火: 2, 土: 2, 金: 1, 水: 1 }, { dom: '木', weak: '水' }],
  ['己丙戊戊卯子午午', { 木: 1, 火: 3, 土: 3, 金: 0, 水: 1 }, { dom: '火', weak: '金' }],
  ['癸乙戊卯丑戌', { 木: 2, 火: 0, 土: 3, 金: 0, 水: 1 }, { dom: '土', weak: '金' }],
])('of equal elements the earlier is the stronger: %s', (chars, counts, found) => {
  expect(countElements(chars.split(''))).toEqual(counts)
  expect(extremes(counts)).toEqual(found)
})

test('a chart shows its pillars with what belongs to them', () => {
  const data = chart({ y: 2000, m: 1, d: 1, h: 12, mi: 0, place: HANGZHOU })
  expect(natalColumns(data)[1]).toMatchObject({
    gz: '丙子',
    date: ['01'],
    main: '偏印',
    hide: ['癸'],
    hideStar: ['正财'],
    xingYun: '胎',
    ziZuo: '胎',
    kong: '申酉',
    nayin: '涧下水',
  })
  expect(natalColumns(data).map(({ date }) => date[0])).toEqual(['2000', '01', '01', '11:57'])
  expect(data.ex).toMatchObject({ taiYuan: '丁卯', mingGong: '乙亥', shenGong: '辛未', dom: '火' })
})

test('without the hour nothing of the fourth pillar is shown or counted', () => {
  const data = chart({ y: 2000, m: 1, d: 1, h: 12, mi: 0, hu: true, place: HANGZHOU })
  const [, , , hour] = natalColumns(data)
  expect(hour).toMatchObject({ gz: '', date: [''], main: '', hide: [], kong: '', nayin: '', stars: [] })
  expect(Object.values(data.ex.cnt).reduce((a, b) => a + b)).toBe(6)
  expect([data.ex.mingGong, data.ex.shenGong]).toEqual(['时辰未知', '时辰未知'])
  expect(data.pre?.hgz).toBe('')
})

test('a southern chart shows its own month and knows the northern one', () => {
  const data = chart({ y: 2000, m: 1, d: 1, h: 12, mi: 0, place: '悉尼|151.2|10|1|Australia/Sydney' })
  expect([data.gz4[1], data.zhis[1], data.northMonth]).toEqual(['丙午', '午', '丙子'])
})

test('the luck pillar of a year', () => {
  const data = chart({ y: 2000, m: 1, d: 1, h: 12, mi: 0, place: HANGZHOU })
  const first = data.daYun[0]!.getStartYear()
  expect([first - 1, first, first + 19, first + 239, first + 240].map(year => luckOf(data, year))).toEqual([
    'x',
    0,
    1,
    23,
    0,
  ])
  expect(luckOf({ pre: null, daYun: [] }, 2026)).toBe(0)
})

test('a chart of pillars alone has neither luck nor palaces', () => {
  const data = pillarsChart(['甲', '丙', '戊', '庚'], ['子', '寅', '辰', '午'], 1)
  expect(data).toMatchObject({
    dayGan: '戊',
    daYun: [],
    gz4: ['甲子', '丙寅', '戊辰', '庚午'],
    ex: { gzMode: true, dom: '木' },
  })
  expect(natalColumns(data).map(({ main, date }) => main + date)).toEqual(['七杀', '偏印', '元男', '食神'])
})
