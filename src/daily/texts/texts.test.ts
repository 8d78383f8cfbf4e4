import { expect, test } from 'vitest'
import { nayin, PILLARS } from '../../calendar/ganzhi.ts'
import { QN_WX } from '../../engine/elements.ts'
import { BDAY_STRONG, BDAY_WEAK, BDAY_WISH, CELEB } from './birthday_texts.ts'
import { QW_CHART_LINES } from './captions.ts'
import { LINES, lineEn, QUOTATIONS, quoteEn } from './english.ts'
import { QW_INVITE_LINES } from './invite_lines.ts'
import { GZBLESS, GZDAY, GZQUOTES } from './sign_texts.ts'

/** The texts that are shorter or longer than they may be, each with its length. */
const misfits = (texts: readonly string[], least: number, most: number) =>
  texts.map(text => ({ text, length: Array.from(text).length })).filter(({ length }) => length < least || length > most)

const count = (texts: readonly string[]) => {
  const times: Record<string, number> = {}
  for (const text of texts) times[text] = (times[text] ?? 0) + 1
  return times
}

test('a line for each of the sixty days', () => {
  const lines = Object.values(GZDAY)
  expect(Object.keys(GZDAY)).toEqual(PILLARS)
  expect(misfits(lines, 51, 70)).toEqual([])
  expect(PILLARS.filter(pillar => GZDAY[pillar]!.includes(nayin(pillar)))).toHaveLength(47)
  expect(lines.filter(line => line.includes('{') || !line.endsWith('。'))).toEqual([])
})

test('quotations of eight books', () => {
  expect(
    misfits(
      GZQUOTES.map(({ q }) => q),
      5,
      33,
    ),
  ).toEqual([])
  expect(
    misfits(
      GZQUOTES.map(({ v }) => v),
      17,
      48,
    ),
  ).toEqual([])
  expect(GZQUOTES.filter(({ q, p }) => !/[。？！]$/.test(q) || !/^《[^《》]+·[^《》]+》$/.test(p))).toEqual([])
  expect(new Set(GZQUOTES.map(({ q }) => q)).size).toBe(62)
  expect(new Set(GZQUOTES.map(({ p }) => p)).size).toBe(39)
  const books = { 论语: 12, 格言联璧: 10, 周易: 9, 道德经: 9, 礼记: 7, 荀子: 6, 孟子: 5, 诗经: 4 }
  expect(count(GZQUOTES.map(({ p }) => p.slice(1).split('·')[0]!))).toEqual(books)
})

const TEMPLATES = '木03 木07 木12 火02 火06 火12 土02 土06 土11 土16 金03 金08 金15 水03 水07 水14'
const ONCE = '厚德 敦厚 承托 积累 可靠 诚实 调和 踏实 守成 沉淀 宽和 谦实 无私 平稳 扎根 笃定 稳健 宽厚 安顿'
const OFTEN = { 生长: 19, 担当: 18, 从容: 16, 清醒: 16, 沉静: 16, 通达: 4, 包容: 3, 历练: 3, 柔韧: 2, 守信: 2, 果决: 2 }

test('blessings for each element', () => {
  const texts = GZBLESS.map(({ text }) => text)
  const ids = QN_WX.flatMap(wx => Array.from({ length: 24 }, (_, i) => `b${wx}${String(i + 1).padStart(2, '0')}`))
  expect(GZBLESS.map(({ id }) => id)).toEqual(ids)
  expect(misfits(texts, 44, 68)).toEqual([])
  expect(new Set(texts).size).toBe(120)
  const named = GZBLESS.filter(({ tpl }) => tpl)
  expect(named.map(({ id }) => id.slice(1)).join(' ')).toBe(TEMPLATES)
  expect(named.filter(({ text }) => !/^\{nick\}，[^{]+$/.test(text))).toEqual([])
  expect(texts.filter(text => PILLARS.some(pillar => text.includes(nayin(pillar))))).toHaveLength(26)
  expect(count(GZBLESS.map(({ mood }) => mood))).toEqual({ ...OFTEN, ...count(ONCE.split(' ')) })
})

test('all that the sign says has an English line of its own', () => {
  expect(Array.from(LINES.keys())).toEqual([...PILLARS, ...GZBLESS.map(({ id }) => id)])
  expect(Array.from(QUOTATIONS.keys())).toEqual(GZQUOTES.map(({ q }) => q))
  const texts = [...Array.from(LINES.values()), ...Array.from(QUOTATIONS.values())]
  expect(misfits(texts, 30, 200)).toEqual([])
  expect(new Set(texts).size).toBe(texts.length)
  // signs of a keyboard, of another language, of somebody who shouts
  expect(texts.filter(text => /['"!|{]|[^\x20-\x7e’“”]|[^.?”]$/.test(text))).toEqual([])
  expect([lineEn(GZDAY.甲子!, ''), lineEn(GZBLESS[1]!.text, ''), lineEn('?', '乙丑')]).toEqual(
    ['甲子', 'b木02', '乙丑'].map(key => LINES.get(key)),
  )
  expect(GZQUOTES.filter(quote => !quoteEn(quote).p)).toEqual([])
})

test('birthday texts for each element', () => {
  for (const wx of QN_WX) {
    expect(CELEB.self[wx]).toHaveLength(4)
    expect(misfits(CELEB.self[wx], 57, 76)).toEqual([])
    expect(CELEB.liunian[wx]).toHaveLength(4)
    expect(misfits(CELEB.liunian[wx], 43, 59)).toEqual([])
    expect(misfits([BDAY_STRONG[wx], BDAY_WEAK[wx]], 12, 20)).toEqual([])
  }
  expect(BDAY_WISH).toMatch(/。$/)
})

test('a caption for every balance of the elements', () => {
  const keys = QN_WX.flatMap(dom => [
    ...QN_WX.filter(weak => weak !== dom).flatMap(weak => [`${dom}${weak}false`, `${dom}${weak}true`]),
    `${dom}false`,
  ])
  expect(QW_CHART_LINES.map(({ dom, weak, missing }) => dom + weak + missing).sort()).toEqual(keys.sort())
  expect(
    misfits(
      QW_CHART_LINES.map(({ zh }) => zh),
      5,
      21,
    ),
  ).toEqual([])
  expect(
    misfits(
      QW_CHART_LINES.map(({ en }) => en),
      10,
      55,
    ),
  ).toEqual([])
  expect(new Set(QW_CHART_LINES.map(({ zh }) => zh)).size).toBe(45)
})

test('lines of invitation, those of a module at their places', () => {
  expect(
    misfits(
      QW_INVITE_LINES.map(({ zh }) => zh),
      11,
      19,
    ),
  ).toEqual([])
  expect(
    misfits(
      QW_INVITE_LINES.map(({ en }) => en),
      42,
      54,
    ),
  ).toEqual([])
  const places = QW_INVITE_LINES.flatMap(({ module }, i) => (module ? [`${i} ${module}`] : []))
  expect(places.join()).toBe('2 quiz,3 daily,7 huangli,13 daily,16 huangli,19 knowledge,25 huangli,31 huangli')
  expect(QW_INVITE_LINES).toHaveLength(32)
  expect(QW_INVITE_LINES.filter(({ zh }) => zh.includes('青梧道'))).toHaveLength(1)
})
