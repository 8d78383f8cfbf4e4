/*
 * Checks three-way merging with a known base: which changes qnMerge joins, and which make it
 * answer null. The helper brings all three versions into normal form first, as qnMerge needs, so a
 * case names only the parts it is about.
 */
import { expect, test } from 'vitest'
import { qnMerge } from './merge.ts'
import { qnNorm } from './record.ts'

type Notes = { ren?: object; jian?: object; events?: object[] }

/** What becomes of two changes of the same notes. */
function merge(base: Notes, mine: Notes, theirs: Notes) {
  return qnMerge(qnNorm(base), qnNorm(mine), qnNorm(theirs))
}

const job = (text: string) => ({ ren: { job: text } })
const event = (id: string, text = id) => ({ id, date: '2020', text })
/**
 * Ids are mark plus index, so equal marks give the same events and different marks never collide.
 */
const many = (count: number, mark: string) => Array.from({ length: count }, (_, i) => event(mark + i))

test('changes of different things are joined, and so are equal ones', () => {
  const done = merge(
    { ...job('a'), events: [event('e1'), event('e2')] },
    { ...job('b'), events: [event('e1')] },
    {
      ...job('a'),
      jian: { summary: 's' },
      events: [event('e1', 'new'), event('e2'), event('e3')],
    },
  )
  expect(done).toMatchObject({ ren: { job: 'b' }, jian: { summary: 's' } })
  // e2 was deleted here and left alone there
  expect(done?.events.map(({ id, text }) => id + text)).toEqual(['e1new', 'e3e3'])
  // Equal changes are accepted before the base is looked at, so they are no conflict.
  expect(merge(job('a'), job('b'), job('b'))?.ren.job).toBe('b')
})

test("the user's own fields are values of their own; a cleared one goes", () => {
  const x = (values: object) => ({ ren: { x: values } })
  // The cleared b comes out undefined and is left out; c, known only there, is taken over.
  expect(merge(x({ a: 'a', b: 'b' }), x({ a: 'a' }), x({ a: 'new', b: 'b', c: 3 }))?.ren.x).toEqual({ a: 'new', c: 3 })
})

// Both element lists are compared as one pair, hence that conflict. In the last case no event
// clashes: 150 + 30 + 30 = 210 breaks the limit of 200, though each side's 180 fits.
test.each<[string, Notes, Notes, Notes]>([
  ['a field', job('a'), job('b'), job('c')],
  ['a field that both have begun', {}, job('b'), job('c')],
  ['favourable here and unfavourable there', {}, { jian: { xi: ['木'] } }, { jian: { ji: ['火'] } }],
  ['lists, which count as a whole', {}, { jian: { patterns: ['a'] } }, { jian: { patterns: ['b'] } }],
  [
    'an event changed here and deleted there',
    { events: [event('e1')] },
    { events: [event('e1', 'new')] },
    { events: [] },
  ],
  [
    'more events together than fit',
    { events: many(150, 'e') },
    { events: [...many(150, 'e'), ...many(30, 'a')] },
    { events: [...many(150, 'e'), ...many(30, 'b')] },
  ],
])('conflict: %s', (_, base, mine, theirs) => {
  expect(merge(base, mine, theirs)).toBeNull()
})
