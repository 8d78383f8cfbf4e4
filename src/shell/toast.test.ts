// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { appToast, appToastLater } from './toast.ts'

test('news that nobody has asked for wait until what is there was read, one after another, and only what still holds', () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<p id="app-toast"></p>'
  const shown = () => document.querySelector('#app-toast.show')?.textContent
  appToast('这个密码已失效', 4200)
  // Its condition is asked only when the wait is over, and then drops it.
  appToastLater('已开启', 7000, () => false)
  appToastLater('已恢复 3 条')
  appToastLater('已恢复 4 条')
  expect(shown()).toBe('这个密码已失效')
  vi.advanceTimersByTime(4200)
  expect(shown()).toBe('已恢复 3 条')
  // The text before needs 1500 + 4 × 120 + 3 × 45 = 2115 ms, so after 3000 ms the next one has
  // taken its place.
  vi.advanceTimersByTime(3000)
  expect(shown()).toBe('已恢复 4 条')
  vi.useRealTimers()
})

test('a text stays as long as it takes to read it', () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<p id="app-toast"></p>'
  const isShown = () => document.querySelector('#app-toast.show') !== null
  // 27 wide characters take 1500 + 27 × 120 = 4740 ms, which outlasts the default of 1900.
  appToast('这个手机号已绑定其他账号，请用手机号登录后在账号页处理')
  vi.advanceTimersByTime(4500)
  expect(isShown()).toBe(true)
  vi.advanceTimersByTime(1500)
  expect(isShown()).toBe(false)
  vi.useRealTimers()
})
