// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { chartsReady } from './charts_ready.ts'

test('a phone whose store never answers holds nothing up for good', async () => {
  vi.useFakeTimers()
  Object.assign(window, { Capacitor: { Plugins: { Preferences: { get: () => new Promise(() => {}) } } } })
  let ready = false
  void chartsReady().then(() => {
    ready = true
  })
  await vi.advanceTimersByTimeAsync(3999)
  expect(ready).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(ready).toBe(true)
  vi.useRealTimers()
})
