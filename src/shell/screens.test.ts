// @vitest-environment happy-dom
// @vitest-environment-options {"url":"http://localhost/?app=1"}
import { beforeEach, expect, test } from 'vitest'
import { navStack, setNavStack } from './back_stack.ts'
import { modules, moves, qwTrack, unsaved } from './ports.ts'
import { activeScreen, goBack, qwOnShowAdd, show } from './screens.ts'
import { qwTabCur, setTabCur } from './tabs.ts'
import { qwTab } from './travel.ts'

const IDS = ['cover', 'records', 'me', 'paipan', 'paipan-result', 'account', 'report', 'huangli']
const scrolled = (top: number) => window.scrollTo(0, top)

let blocked: string[] = []
let off: string[] = []
let guardTakes = false
let retry = () => {}
moves.provide({
  ppLeaveGuard: again => {
    retry = again
    return guardTakes
  },
  qwScreenBlocked: id => blocked.includes(id),
  qwScreenOffMod: id => (off.includes(id) ? 'huangli' : ''),
})
modules.provide({ openMe: () => show('screen-me'), qwModGo: id => id === 'records' && show('screen-records') })

const steps = () => navStack.map(({ id }) => id)
const toast = () => document.getElementById('app-toast')!.textContent

beforeEach(() => {
  document.body.innerHTML = `${IDS.map(id => `<section class="screen" id="screen-${id}"></section>`).join('')}<p id="app-toast"></p>`
  document.getElementById('screen-cover')!.classList.add('active')
  blocked = []
  off = []
  guardTakes = false
  setNavStack([])
  setTabCur('home')
})

test('the way back leads through the screens, then to the root of the tab', () => {
  for (const id of ['screen-records', 'screen-paipan-result', 'screen-paipan-result', 'screen-report']) show(id)
  expect([steps(), qwTabCur]).toEqual([['screen-cover', 'screen-records', 'screen-paipan-result'], 'records'])
  const way = [1, 2, 3, 4].map(() => {
    goBack()
    return activeScreen()
  })
  expect(way).toEqual(['screen-paipan-result', 'screen-records', 'screen-cover', 'screen-cover'])
  setTabCur('records')
  goBack()
  expect(activeScreen()).toBe('screen-records')
})

test('the way back leads to where a screen was scrolled, every other way to its top', () => {
  show('screen-records')
  scrolled(2200)
  show('screen-paipan-result')
  expect(window.pageYOffset).toBe(0)
  scrolled(900)
  show('screen-report')
  const way = [1, 2].map(() => {
    goBack()
    return window.pageYOffset
  })
  expect(way).toEqual([900, 2200])

  show('screen-paipan-result')
  qwTab('me')
  qwTab('records')
  expect([activeScreen(), window.pageYOffset]).toEqual(['screen-records', 0])
})

test('the 41st step pushes out the oldest', () => {
  show('screen-records')
  for (let i = 0; i < 20; i++) {
    show('screen-paipan')
    show('screen-report')
  }
  expect([steps().length, steps()[0], steps()[39]]).toEqual([40, 'screen-records', 'screen-paipan'])
})

test('a screen that the page does not have is passed over', () => {
  show('screen-nowhere')
  expect([activeScreen(), steps()]).toEqual(['screen-cover', []])
})

test('a failing hook and a failing neighbour hold nothing up', () => {
  const heard: string[] = []
  qwOnShowAdd(() => {
    throw new Error('broken')
  })
  qwOnShowAdd(id => heard.push(id))
  unsaved.provide({
    qwNoteSheetClose: () => {
      throw new Error('broken')
    },
  })
  show('screen-paipan')
  expect([activeScreen(), heard, steps()]).toEqual(['screen-paipan', ['screen-paipan'], ['screen-cover']])
})

test('the guard keeps the user and moves on by itself; every request is counted', () => {
  const counted: string[] = []
  qwTrack.provide({ page: id => counted.push(id) })
  guardTakes = true
  show('screen-me')
  expect(activeScreen()).toBe('screen-cover')
  guardTakes = false
  retry()
  expect([activeScreen(), counted]).toEqual(['screen-me', ['screen-me', 'screen-me']])
})

test.each([
  ['a switched-off screen', ['screen-report'], ['screen-report'], 'records', 'screen-records', '该功能暂未开放'],
  ['a screen for signed-in users', ['screen-report'], [], 'records', 'screen-records', '请先登录'],
  ['one whose root is blocked too', ['screen-huangli'], ['screen-huangli'], 'home', 'screen-cover', '该功能暂未开放'],
] as const)('%s gives way', (_, closed, switchedOff, tab, shown, word) => {
  blocked = [...closed]
  off = [...switchedOff]
  setTabCur(tab)
  show('screen-paipan')
  setTabCur(tab)
  show(closed[0])
  expect([activeScreen(), toast(), steps()]).toEqual([shown, word, ['screen-cover']])
})

test('a tab keeps no step, and a tab whose gate refuses stays closed', () => {
  show('screen-paipan')
  qwTab('me')
  expect([activeScreen(), qwTabCur, steps()]).toEqual(['screen-me', 'me', ['screen-cover']])
  qwTab('almanac')
  expect([activeScreen(), qwTabCur]).toEqual(['screen-me', 'me'])
  qwTab('home')
  expect([activeScreen(), qwTabCur, steps()]).toEqual(['screen-cover', 'home', []])
})
