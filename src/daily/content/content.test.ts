/*
 * Pins down how raw tables and outside data become items, and how Chinese titles and authors
 * become English. The first case feeds `seedsFrom` a small table and then looks at the real
 * `SEEDS`. The name cases read the shipped tables, so a bad row there fails here.
 */
import { expect, test } from 'vitest'
import { AUTHORS, authorEn, BOOKS, hasCJK, POEMS, sourceEn } from './english_sources.ts'
import { itemOf } from './items.ts'
import { briefOf, SEEDS, seedsFrom } from './seeds.ts'

test('what says the same is taken once, and neither bad spirits nor gloomy words greet anybody', () => {
  const line = { v: '', p: '' }
  const { read, word } = seedsFrom(
    [
      [
        '《尚书·洪范》',
        [
          { ...line, q: '木曰曲直。' },
          { ...line, q: '木曰 曲直' },
          { ...line, q: '一极备，凶；一极无，凶。' },
        ],
      ],
    ],
    [
      ['月破', { c: '黄历·凶神', d: '破' }],
      ['空', { c: '基础', d: '' }],
      ['死', { c: '十二长生', d: '静' }],
      ['甲', { c: '黄历·吉神', d: '好；很好' }],
      ['又名甲', { c: '黄历·吉神', d: '好；很好' }],
    ],
  )
  // The first two lines differ only in a space and a full stop, so the first spelling stands for
  // both.
  expect(read.map(({ text, source, era, tags }) => [text, source, era, tags])).toEqual([
    ['木曰曲直。', '尚书', '先秦', ['五行']],
  ])
  expect(word.map(({ term, category, brief }) => [term, category, brief])).toEqual([['甲', '黄历', '好']])
  expect([briefOf('一'.repeat(40)), briefOf('一'.repeat(41))]).toEqual(['一'.repeat(40), `${'一'.repeat(39)}…`])
  expect(SEEDS.read.length).toBeGreaterThan(100)
})

test.each([
  ['《周易·乾卦》', '', 'I Ching · Hexagram 1 Qian (The Creative)'],
  ['周易 · 谦卦', '', 'I Ching · Hexagram 15 Qian (Modesty)'],
  ['《论语·学而》', '孔子', 'The Analects'],
  ['论语；孟子', '', 'The Analects; Mencius'],
  ['静夜思', '李白', 'Quiet Night Thoughts · Li Bai'],
  ['没有这本书', '李白', ''],
])('%s by %s is "%s"', (source, author, english) => {
  // 学而 has no name of its own, so only "The Analects" remains; an author is added for poems alone.
  expect(sourceEn(source, author)).toBe(english)
})

test('authors, also those to whom a work is only ascribed', () => {
  expect(['相传孔子', '曾子（相传）', '戴圣（辑）', '李白（注）', '某人'].map(authorEn)).toEqual([
    'attrib. Confucius',
    'attrib. Zengzi',
    'Dai Sheng (comp.)',
    'Li Bai',
    '',
  ])
  const rows = [...BOOKS, ...POEMS, ...AUTHORS]
  expect(rows.filter(([, english]) => !english || hasCJK(english))).toEqual([])
  // `titleEn` asks `BOOKS` first, so a poem under the same title would get the book's name.
  expect([...POEMS.keys()].filter(title => BOOKS.has(title))).toEqual([])
})

test('what comes from outside is taken as far as it can be used', () => {
  // A number as gloss, a null tag and the unknown `x` are dropped without losing the item.
  expect(itemOf('read', { id: 'r-1', text: '上善若水', gloss: 7, tags: ['自然', null], x: 1 })).toEqual({
    id: 'r-1',
    text: '上善若水',
    tags: ['自然'],
  })
  expect([itemOf('word', { id: 'w-1', text: '水' }), itemOf('read', null)]).toEqual([null, null])
})
