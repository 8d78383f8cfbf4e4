// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { jqYearTerms } from '../../calendar/terms.ts'
import { setTermZone } from '../../engine/term_zone.ts'
import { appToast } from '../../shell/toast.ts'
import { jqAlarmFire, jqAlarmInit, jqTodayNote } from './alarm.ts'

/** 小暑, 2026-07-07 09:56:57 in Beijing. */
const term = jqYearTerms(2026)[10]!
const HOUR = 3_600_000

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setTermZone({ tz: 'Asia/Shanghai', auto: false, south: false, ownHemi: false })
  document.body.innerHTML =
    '<div id="app-dialog"><div class="ad-card" tabindex="-1"></div><button id="ad-corner"></button><b id="ad-title"></b><p id="ad-msg"></p><div id="ad-btns"></div></div><p id="app-toast"></p>'
})

const title = () => (document.querySelector('#app-dialog.show') ? document.getElementById('ad-title')!.textContent : '')

test('a term is announced at its moment, once', async () => {
  vi.setSystemTime(term.ms - 35 * HOUR)
  jqAlarmInit()
  jqAlarmInit()
  await vi.advanceTimersByTimeAsync(35 * HOUR + 250)
  expect(title()).toBe('')
  await vi.advanceTimersByTimeAsync(100)
  await vi.dynamicImportSettled()
  expect(title()).toBe('此刻交节 · 小暑')
  expect(document.getElementById('ad-msg')!.textContent).toContain('09:56:57')

  document.getElementById('app-dialog')!.classList.remove('show')
  jqAlarmFire(term)
  await vi.dynamicImportSettled()
  expect(title()).toBe('')
})

test('it waits behind whatever lies over the page, and not at all when it is off or far away', async () => {
  vi.setSystemTime(term.ms - 37 * HOUR)
  jqAlarmInit()
  expect(vi.getTimerCount()).toBe(0)
  const dialog = document.getElementById('app-dialog')!
  dialog.classList.add('show')
  jqAlarmFire(term)
  dialog.classList.remove('show')
  localStorage.setItem('qw_jq_alarm', '0')
  await vi.advanceTimersByTimeAsync(31_000)
  expect(title()).toBe('')

  localStorage.clear()
  vi.setSystemTime(term.ms)
  const splash = document.documentElement.classList
  splash.add('qw-splash-on')
  jqAlarmFire(term)
  await vi.dynamicImportSettled()
  expect(title()).toBe('')
  splash.remove('qw-splash-on')
  await vi.advanceTimersByTimeAsync(31_000)
  await vi.dynamicImportSettled()
  expect(title()).toBe('此刻交节 · 小暑')
})

test('who was away at that moment is not told that it is now', async () => {
  vi.setSystemTime(term.ms - HOUR)
  jqAlarmInit()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  await vi.advanceTimersByTimeAsync(HOUR + 1000)
  hidden.mockRestore()
  await vi.dynamicImportSettled()
  expect(title()).toBe('')
  // a device that slept goes on with its timers before it says that somebody is back
  vi.setSystemTime(term.ms + 10 * HOUR)
  jqAlarmFire(term)
  await vi.dynamicImportSettled()
  expect(title()).toBe('')
})

test('a computer that slept through the moment, with the page in sight, tells it once it is awake', async () => {
  vi.setSystemTime(term.ms - 5 * HOUR)
  jqAlarmInit()
  await vi.advanceTimersByTimeAsync(HOUR)
  // its clock goes on, its timers do not
  vi.setSystemTime(term.ms + 2 * HOUR)
  await vi.advanceTimersByTimeAsync(64_000)
  const toast = document.getElementById('app-toast')!
  expect([title(), toast.textContent]).toEqual(['', '今日 09:56:57 已交 小暑'])
  toast.className = toast.textContent = ''
  await vi.advanceTimersByTimeAsync(10 * HOUR)
  expect([title(), toast.textContent]).toEqual(['', ''])
})

test('for three days a term that has begun is told with its true date', () => {
  const toast = document.getElementById('app-toast')!
  const note = (hours: number) => {
    toast.className = toast.textContent = ''
    jqTodayNote(term.ms + hours * HOUR)
    return toast.textContent
  }
  expect([note(2), note(50), note(73), note(-1)]).toEqual([
    '今日 09:56:57 已交 小暑',
    '7月7日 09:56:57 已交 小暑',
    '',
    '',
  ])
  // what else is being said stays
  vi.setSystemTime(term.ms + HOUR)
  appToast('登录已过期')
  jqTodayNote()
  expect(toast.textContent).toBe('登录已过期')
  vi.advanceTimersByTime(3000)
  expect(toast.textContent).toBe('今日 09:56:57 已交 小暑')
})
