/*
 * Checks that qnJoin can join two changed copies without being handed what both began with. The
 * helper passes it only a test that compares the key of a guess with that of the real beginning.
 */
import { expect, test } from 'vitest'
import { qnJoin } from './join.ts'
import { qnKey } from './record.ts'

const event = (id: string) => ({ id, date: '2020', text: id })
const before = {
  at: 1,
  ren: { job: '教师', health: '好', traits: ['急'], x: { own: 2 } },
  events: [event('e1'), event('e2')],
  jian: { xi: ['木'] },
}
type Notes = { ren?: object; events?: object[]; jian?: object }

/** Two changes of the same notes, of which only the key is known. */
function join(mine: Notes, theirs: Notes, from: object | null = before) {
  // A part that a side leaves out stays as in `from`, so it counts as unchanged there; a given
  // part replaces the whole of it.
  const [here, there] = [mine, theirs].map((notes, i) => ({ ...from, ...notes, at: i + 2 }))
  return qnJoin(here, there, notes => qnKey(notes) === qnKey(from))
}

test('what was written on two devices in different places becomes one', () => {
  const done = join(
    { ren: { ...before.ren, job: '医生', x: { own: 2, more: '新' } }, events: [event('e1'), event('e2'), event('e3')] },
    { events: [event('e2'), event('e4')], jian: { xi: ['木'], summary: '稳' } },
  )
  expect(done).toMatchObject({
    ren: { job: '医生', health: '好', traits: ['急'], x: { own: 2, more: '新' } },
    jian: { xi: ['木'], summary: '稳' },
  })
  expect(done?.events.map(({ id }) => id).sort()).toEqual(['e2', 'e3', 'e4'])
  // With null as the beginning, both sides have only added, so both additions stay.
  expect(join({ ren: { job: '医生' } }, { events: [event('e1')] }, null)).toMatchObject({
    ren: { job: '医生' },
    events: [{ id: 'e1' }],
  })
  // a text that was taken away does not come back
  expect(join({ ren: { ...before.ren, job: '' } }, { events: [] })).toMatchObject({ ren: { job: '' }, events: [] })
})

test('what was written in the same place does not', () => {
  const job = (text: string) => ({ ren: { ...before.ren, job: text } })
  // Guesses take the job from one side or the other, so 教师 is never tried and no guess matches.
  expect(join(job('医生'), job('木匠'))).toBeNull()
})
