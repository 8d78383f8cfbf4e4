import { expect, test } from 'vitest'
import { recRels } from './rel_tags.ts'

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
