// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { actions } from '../../base/actions.ts'
import { QC } from '../../cloud/client.ts'
import { qwInBucket } from '../../cloud/identity.ts'
import { appDialogClose } from '../../shell/dialog.ts'
import { moves } from '../../shell/ports.ts'
import { access } from '../ports.ts'
import { qwGateOK, qwModGo } from './gate.ts'
import { QW_MODULES, qwLayoutMods, qwModOff, qwModVisible } from './modules.ts'

/**
 * Names of what was opened, in order. The actions below are registered once for the whole file, so
 * the list is emptied before each test.
 */
let opened: string[] = []
const note = (name: string) => () => void opened.push(name)
actions('tap', { openPaiPan: note('form'), openRecords: note('records'), qwAiOpen: note('ai') })
access.provide({ openAccount: tab => opened.push(`account ${tab}`) })

const toast = () => document.getElementById('app-toast')!.textContent
/**
 * A timer fires after the promise callbacks that are already waiting, so what a tap has left to
 * them is done by then.
 */
const settled = () => new Promise(done => setTimeout(done))

/** Puts a layout of the service in force; without one the shipped layout holds. */
function layout(value?: object) {
  // This also removes the `qc_auth` that a test may have written.
  localStorage.clear()
  // With a base address, `records` waits for a sign-in; the test without a service empties it
  // again.
  QC.base = 'https://cloud.example'
  if (value) localStorage.setItem('qw_layout', JSON.stringify(value))
}

beforeEach(() => {
  layout()
  opened = []
  document.body.innerHTML =
    '<p id="app-toast"></p><div id="app-dialog"><div class="ad-card"><p id="ad-title"></p><p id="ad-msg"></p><p id="ad-btns"></p><i id="ad-corner"></i></div></div>'
})

/**
 * Both flags are needed: `library` is taken down by `off`, `hepan` by `on` being false.
 */
const OFF = { on: false, off: true }
// Each row gives a layout, the modules taken down in the order of QW_MODULES, and those shown in
// the order of the layout. In "hidden is not taken down", `library` is in neither list, for `on:
// false` merely hides it, while `hepan` is still shown, because `off` alone does not count for it.
test.each([
  [
    'no layout of the service',
    undefined,
    '',
    'live paipan quiz knowledge library huangli records daily read word hepan duibi',
  ],
  [
    'a layout without modules',
    { modules: [] },
    'hepan',
    'live paipan knowledge library huangli records daily read word duibi',
  ],
  [
    'all taken down',
    { modules: [...QW_MODULES.keys()].map(id => ({ id, ...OFF })) },
    'live quiz knowledge library huangli famous hepan duibi daily read word',
    '',
  ],
  [
    'hidden is not taken down',
    { modules: [{ id: 'library', on: false }, { id: 'hepan', off: true }, { id: 'ai' }] },
    '',
    'hepan live paipan knowledge huangli records daily read word duibi',
  ],
  [
    'nobody is in a share of 0 %',
    {
      modules: [
        { id: 'library', pct: 0 },
        { id: 'knowledge', pct: '' },
      ],
    },
    'hepan',
    'knowledge live paipan huangli records daily read word duibi',
  ],
  [
    'extra tiles',
    {
      modules: [{ id: 'x_b' }, { id: 'huangli', off: true }],
      entries: [
        { id: 'x_a', title: '历', act: 'url', url: 'https://example.com/?jq=lichun' },
        { id: 'x_b', title: '乙' },
      ],
    },
    'huangli hepan',
    'x_b live paipan knowledge library records daily read word duibi',
  ],
])('%s', (_, value, off, shown) => {
  layout(value)
  // Reading the layout also swaps the extra tiles in QW_MODULES, so the keys below belong to this
  // row and not to the one before.
  const entries = qwLayoutMods()
  expect([...QW_MODULES.keys()].filter(qwModOff).join(' ')).toBe(off)
  expect(
    entries
      .filter(qwModVisible)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(shown)
})

test('a user is always in the same share', () => {
  // The expected pair pins the edge: this user is outside a share of 97 % and inside one of 98 %.
  localStorage.setItem('qc_auth', JSON.stringify({ token: 't', user: { id: 'abcdefghij12345' } }))
  // FNV-1a of "u:abcdefghij12345·mod:ai", modulo 100
  expect([97, 98].map(pct => qwInBucket('mod:ai', pct))).toEqual([false, true])
})

test('a module opens, waits for a sign-in, or says why it does not', async () => {
  qwModGo('paipan')
  // `ai` asks for a login as well, but its `demo` lets guests in.
  qwModGo('ai')
  // Plain objects inherit a property of this name; as a module it must open nothing.
  qwModGo('constructor')
  expect(opened).toEqual(['form', 'ai'])

  qwModGo('records')
  expect([opened.length, document.getElementById('ad-title')!.textContent]).toEqual([2, '排盘记录 · 需要登录'])
  appDialogClose(true)
  await settled()
  expect(opened[2]).toBe('account records')

  layout({ modules: [{ id: 'hepan', on: false }] })
  qwModGo('hepan')
  expect([qwGateOK('hepan'), toast()]).toEqual([false, '该功能暂未开放'])

  // Emptied, so that the same text below can only come from the next tap.
  document.getElementById('app-toast')!.textContent = ''
  // `library` is not taken down, but nobody has registered `openLibrary` here. That is known only
  // once loading is over, hence the wait.
  qwModGo('library')
  await settled()
  expect(toast()).toBe('该功能暂未开放')
})

test('without a cloud service nobody has to sign in', () => {
  QC.base = ''
  qwModGo('records')
  expect(opened).toEqual(['records'])
})

test('an unsaved chart comes first', () => {
  let retry = () => {}
  moves.provide({
    // True holds the tap back and leaves `again` to repeat it.
    ppLeaveGuard: again => {
      retry = again
      return true
    },
  })
  qwModGo('paipan')
  expect(opened).toEqual([])
  moves.provide({ ppLeaveGuard: () => false })
  retry()
  expect(opened).toEqual(['form'])
})
