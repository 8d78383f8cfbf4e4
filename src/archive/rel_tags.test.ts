import { expect, test } from 'vitest'
import { recRels, relTags } from './rel_tags.ts'

test.each([
  [{ rel: '朋友', rels: ['家人', '朋友'] }, ['朋友']],
  [{ rel: '家人', rels: ['家人', '朋友', '', '家人'] }, ['家人', '朋友']],
  [{ rel: '家人', rels: ['家人'] }, ['家人']],
  [{ rel: '', rels: ['', '朋友'] }, ['朋友']],
  [{ rels: ['家人', '朋友'] }, []],
  [null, []],
])('the tags of %j', (record, tags) => {
  expect(recRels(record)).toEqual(tags)
})

test('tags from outside are cut, and dropped where they could break markup', () => {
  const list = [
    { v: ' 师长 ', en: 'Teacher', ic: 'book' },
    { v: '一二三四五六七八九', ic: 'Book1' },
    { v: '<b>', en: 'x' },
    { v: '客户', en: 'Client "A"' },
    { v: 3 },
    null,
  ]
  expect(relTags(list)).toEqual([
    { v: '师长', en: 'Teacher', ic: 'book' },
    { v: '一二三四五六七八', en: '' },
  ])
  expect(relTags(Array(20).fill({ v: '友' }))).toHaveLength(12)
  expect(relTags({ 0: { v: '友' } })).toEqual([])
})
