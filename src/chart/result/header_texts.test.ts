import { expect, test } from 'vitest'
import type { PlaceSummary } from '../../engine/adapter.ts'
import { bornHtml, lunarHtml, ppNameTier, ppNpLab, ppQiSum, ppQiyunRowHtml, signsText } from './header_texts.ts'

const text = (markup: unknown) =>
  String(markup)
    .replace(/<[^>]*>/g, '')
    .replace(/\u00a0/g, ' ')

test.each([
  ['欧阳娜娜娜', 'l'],
  ['Wolfgang K', 'l'],
  ['欧阳娜娜司马', 'm'],
  ['欧阳娜娜司马相如诸', 's'],
])('the name %s is set in size %s', (name, size) => {
  expect(ppNameTier(name)).toBe(size)
})

test.each([
  [{ 木: 3, 火: 3, 土: 1, 金: 1, 水: 0 }, '木火偏旺 · 缺水'],
  [{ 木: 3, 火: 4, 土: 1, 金: 0, 水: 0 }, '火木偏旺 · 缺金水'],
  [{ 木: 2, 火: 2, 土: 2, 金: 1, 水: 1 }, '五行较均衡'],
])('%j reads %s', (counts, sum) => {
  expect(ppQiSum(counts)).toBe(sum)
})

const place = (more: Partial<PlaceSummary>) => ({ prov: '', name: '', city: '', dist: '', ...more }) as PlaceSummary
const np = { prov: '浙江', place: '杭州|120.15|8|0|Asia/Shanghai', dist: '西湖区|120.13' }

test.each([
  [place({ prov: '浙江', name: '杭州·西湖区', city: '杭州', dist: '西湖区' }), undefined, '浙江 · 杭州·西湖区'],
  [place({ prov: '上海', name: '上海', city: '上海' }), undefined, '上海'],
  [place({ prov: '上海', name: '上海', city: '上海', est: '上海' }), undefined, '上海 （按上海估算 · 手机时区）'],
  [null, np, '浙江 · 杭州·西湖区（备注）· 按东八区钟表时间'],
  [null, undefined, '未知地 · 按东八区钟表时间（UTC+8）'],
  // from a backup that somebody has edited
  [place({ name: '<img src=x>' }), undefined, '&lt;img src=x&gt;'],
])('the birthplace %j %j', (summary, noted, shown) => {
  expect(text(bornHtml(summary, noted))).toBe(shown)
})

test('an unknown region of a noted birthplace is left out', () => {
  expect(ppNpLab({ ...np, prov: '未知地', dist: '' })).toBe('杭州')
  expect(ppNpLab(undefined)).toBe('')
})

test('dates in the lunar calendar', () => {
  const clock = { y: 2023, m: 4, d: 1, h: 12, mi: 0, s: 0 }
  expect(text(lunarHtml(clock))).toBe('农历：闰二月十一 · 兔年 · 白羊座')
  expect(signsText(clock)).toBe('兔 / 白羊座')
})

test('the start of luck', () => {
  const luck = { startYear: 1, startMonth: 7, startDay: 20, startSolar: { y: 2001, m: 8 } } as never
  expect(text(ppQiyunRowHtml(luck, 24))).toBe('起运：出生后 1 年 7 个月 20 天起运（约 2001 年 8 月）')
  expect(text(ppQiyunRowHtml(luck, 0))).toBe('')
})
