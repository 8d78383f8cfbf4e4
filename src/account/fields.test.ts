// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { countDown } from './fields.ts'

afterEach(() => {
  vi.useRealTimers()
})

// The row gives how far the clock jumps, in minutes, and how many seconds then really pass. Put
// back by an hour, the clock alone would leave 3600 seconds to wait after that minute; the running
// time frees the button.
test.each([
  ['the phone has slept for ten minutes', 10, 1],
  ['the clock was put back by an hour', -60, 60],
])('a button that counts down is free in time, also when %s', (_, minutes, seconds) => {
  vi.useFakeTimers()
  document.body.innerHTML = '<button id="again"></button>'
  const button = document.querySelector('button')!
  countDown('again', 60, left => `${left}`, 'Resend')
  expect([button.disabled, button.textContent]).toEqual([true, '60'])
  vi.setSystemTime(Date.now() + minutes * 60_000)
  vi.advanceTimersByTime(seconds * 1000)
  expect([button.disabled, button.textContent]).toEqual([false, 'Resend'])
})
