/*
 * Checks the building blocks of documents by exact results: numbers in Chinese, widths and fitting
 * of names, colours of characters, tables and the seal. The expected widths are those of the
 * estimate by kind of character, which is used where a canvas measures nothing.
 */
import { expect, test } from 'vitest'
import { sealText } from './cover.ts'
import { qwdCnNum, qwdGz, qwdTb } from './kit.ts'
import { qwdFit, qwdMeasure } from './measure.ts'

test.each([
  [0, '零'],
  [-3, '零'],
  ['x', '零'],
  [3.7, '三'],
  [10, '十'],
  [11, '十一'],
  [20, '二十'],
  [99, '九十九'],
])('%s in Chinese is %s', (n, text) => {
  expect(qwdCnNum(n)).toBe(text)
})

test('a text takes the largest size that fits, and is cut when none does', () => {
  expect(qwdMeasure('五行说', 20)).toBeCloseTo(62.4)
  // The parts 0.72 + 0.72 + 0.3 + 0.6 make 2.34; times size 10 and the spare 1.04 that is 24.336.
  expect(qwdMeasure('AB c', 10)).toBeCloseTo(24.336)
  expect(qwdFit(' 欧阳  若兰 ', 200, 30, 15)).toEqual({ t: '欧阳 若兰', px: 30 })
  expect(qwdFit('欧阳若兰', 90, 30, 15)).toEqual({ t: '欧阳若兰', px: 21 })
  // At 15 px a Chinese character takes 15.6 and the ellipsis 9.36, so three fit into 60 with 56.16
  // and four do not.
  expect(qwdFit('欧阳若兰欧阳若兰', 60, 30, 15)).toEqual({ t: '欧阳若…', px: 15 })
  expect(qwdFit('', 10, 30, 15)).toEqual({ t: '', px: 30 })
})

test('characters have the colours of their elements', () => {
  const colours = Array.from(String(qwdGz('甲子x')).matchAll(/#\w+/g), ([colour]) => colour)
  expect(colours).toEqual(['#2E8B57', '#2D6E9E', '#2B2A28'])
})

test('a table escapes plain texts and knows the heads of its rows', () => {
  const table = String(qwdTb(null, [['<a>', 'b']], 'rh k', ['72px', '']))
  expect(table).toContain('<th scope="row">&lt;a&gt;</th><td>b</td>')
  expect(table).toContain('<col style="width:72px"><col>')
  expect(table).not.toContain('<thead>')
})

test.each([
  ['青梧道', [['青', '梧', '道']], 15],
  [
    '青梧时间',
    [
      ['青', '梧'],
      ['时', '间'],
    ],
    19,
  ],
  ['Green Way', [['GREEN', 'WAY']], 10.5],
  ['', [['青', '梧', '道']], 15],
])('the seal of %j', (name, columns, px) => {
  expect(sealText(name)).toEqual([columns, px])
})
