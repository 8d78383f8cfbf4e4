/*
 * Shows that `runSteps` survives both a throw and a rejected promise.
 */
import { expect, test } from 'vitest'
import { faults, runSteps } from './guard.ts'

test('a step that fails is noted and stops no other', async () => {
  const ran: unknown[] = []
  faults.provide({ note: (where, error) => ran.push(where, error) })
  runSteps([
    ['throws', () => Promise.reject('later')],
    ['fails', () => JSON.parse('{')],
    ['last', () => ran.push('last')],
  ])
  // 'throws' ran first but is missing here: a rejection is noted only after the present code has
  // ended.
  expect(ran).toEqual(['fails', expect.any(SyntaxError), 'last'])
  await Promise.resolve()
  expect(ran.slice(3)).toEqual(['throws', 'later'])
})
