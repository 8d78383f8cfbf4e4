// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { qwStartUp, startUp } from './start_up.ts'

test('a step that fails and a native store that never answers hold nothing up for good', async () => {
  vi.useFakeTimers()
  const ran: string[] = []
  startUp.provide({
    qwTstNsCheck: () => {
      throw new Error('first step')
    },
    ppHydrateFromNative: () => new Promise(() => {}),
    ppEnsureUniqueNames: () => ran.push('names'),
    qcSyncIfStale: () => ran.push('sync'),
    solarTermLink: () => ran.push('last step'),
  })
  qwStartUp()
  expect(ran).toEqual(['last step'])
  await vi.advanceTimersByTimeAsync(3999)
  expect(ran).toEqual(['last step'])
  await vi.advanceTimersByTimeAsync(500)
  expect(ran).toEqual(['last step', 'names', 'sync'])
  vi.useRealTimers()
})
