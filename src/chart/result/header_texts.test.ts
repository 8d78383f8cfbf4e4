import { expect, test } from 'vitest'
import { type PlaceSummary, ppTstOf } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import {
  bornHtml,
  lunarHtml,
  ppClkStr,
  ppNameTier,
  ppNpLab,
  ppQiSum,
  ppQiyunRowHtml,
  ppTstNoteHtml,
  ppTstRowHtml,
  signsText,
} from './header_texts.ts'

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

const summary = (input: ChartInput) => ppTstOf({ cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, ...input })!.place
const HANGZHOU = '杭州|120.15|8|0|Asia/Shanghai'

test.each<[string, ChartInput, string]>([
  ['at home', { place: HANGZHOU }, '真太阳时：T （东经120.15° · UTC+8 · 校正+4分15秒）'],
  ['in summer time', { place: HANGZHOU, dst: true }, '真太阳时：T （东经120.15° · UTC+9（夏令时） · 校正−55分45秒）'],
  ['in Nepal', { place: '加德满都|85.3|5.75|0|Asia/Kathmandu' }, '真太阳时：T （东经85.3° · UTC+5:45'],
  ['before the engine', { place: HANGZHOU, y: 1500 }, '真太阳时：T （超出内核年份范围 · UTC+8 · 校正+0秒）'],
  ['without a place', { tzid: 'Asia/Shanghai' }, '真太阳时：T （无经度（未知地） · UTC+8 · 校正+0秒）'],
  ['on clock time', { place: HANGZHOU, tstMode: 'clock' }, '钟表时间：T （未做真太阳时校正）'],
  ['nowhere', {}, ''],
])('the time row %s', (_, input, row) => {
  expect(text(ppTstRowHtml(summary(input), 'T', false))).toContain(row)
})

test('without the hour there is no correction', () => {
  expect(text(ppTstRowHtml(summary({ place: HANGZHOU }), '时辰未知', true))).toBe(
    '真太阳时：时辰未知 （东经120.15° · UTC+8）',
  )
})

test('a clock time repeats its date only when it is another day', () => {
  const on = (cday: string) => ppClkStr({ cday }, '1990-05-12 07:30:00')
  expect([on('1990-05-12'), on('1990-05-13')]).toEqual(['07:30', '1990-05-12 07:30'])
  expect(ppClkStr({ cday: '1990-05-12' }, '时辰未知')).toBe('时辰未知')
})

test('the pillars are explained where they do not follow the clock of China', () => {
  const note = (input: ChartInput) => text(ppTstNoteHtml(summary(input) as PlaceSummary)).slice(0, 8)
  expect(note({ place: HANGZHOU })).toBe('')
  expect(note({ place: HANGZHOU, dst: true })).toBe('统一按出生地真太')
  expect(note({ place: '东京|139.7|9|0|Asia/Tokyo' })).toBe('统一按出生地真太')
  expect(note({ place: HANGZHOU, tstMode: 'clock' })).toBe('按出生地钟表时间')
})
