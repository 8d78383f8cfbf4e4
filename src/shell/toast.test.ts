// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { appToast, appToastLater } from './toast.ts'

test('news that nobody has asked for waits until a long text was read, and replaces a short one', () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<p id="app-toast"></p>'
  const shown = () => document.querySelector('#app-toast.show')?.textContent
  appToast('这个密码已失效', 4200)
  appToastLater('已恢复 3 条')
  expect(shown()).toBe('这个密码已失效')
  vi.advanceTimersByTime(4200)
  expect(shown()).toBe('已恢复 3 条')
  appToastLater('已恢复 4 条')
  expect(shown()).toBe('已恢复 4 条')
  vi.useRealTimers()
})
