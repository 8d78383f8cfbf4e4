// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { QC } from '../cloud/client.ts'
import { fitting } from './card_fit.ts'
import { qwShellApply } from './changes.ts'
import { qwCopyText } from './copy.ts'
import { isOutsideLink } from './links.ts'

const setRotate = vi.fn(async () => {})
let clipboard: (() => Promise<unknown>) | undefined
Object.assign(window, {
  Capacitor: {
    // A getter, so that each read picks up the `clipboard` that the running case has set.
    get Plugins() {
      return { QwShell: { setRotate }, Clipboard: { write: clipboard } }
    },
  },
})

beforeEach(() => {
  document.body.innerHTML = '<p id="app-toast"></p>'
})

const works = async () => {}
const refuses = async () => {
  throw new Error('refused')
}
// The answer comes before the native write has settled: when the command fails and the write is
// refused, it is still true, and only the toast tells of the failure.
test.each([
  ['a', true, refuses, '已复制', true],
  ['a', false, refuses, '复制失败，请长按选中复制', true],
  ['a', false, works, '已复制', true],
  ['a', true, undefined, '已复制', true],
  ['a', false, undefined, '复制失败，请长按选中复制', false],
  ['', true, works, '复制失败，请长按选中复制', false],
])('copying %j (command %s)', async (text, command, native, toast, answer) => {
  clipboard = native
  Object.assign(document, { execCommand: () => command })
  // Leaves only the command and the native plugin to copy with; `configurable` lets the next case
  // define the property again.
  Object.defineProperty(navigator, 'clipboard', { value: undefined, configurable: true })
  expect(qwCopyText(text)).toBe(answer)
  // A timer fires after the promise callbacks that are already queued, so the outcome of the write
  // has reached the toast.
  await new Promise(done => setTimeout(done))
  expect(document.getElementById('app-toast')!.textContent).toBe(toast)
})

test.each([
  ['https://example.com/a?b=1#c', true],
  ['HTTPS://example.com', true],
  ['http://example.com', false],
  ['https://', false],
  ['https://:80', false],
  ['https://example.com/a b', false],
  ['https://example.com/"onclick', false],
  ["https://example.com/'", false],
  ['https://example.com\\@evil.com', false],
  ['javascript:alert(1)//https://example.com', false],
  [{ href: 'https://example.com' }, false],
])('%j may be offered: %s', (link, ok) => {
  expect(isOutsideLink(link)).toBe(ok)
})

// 520 / 600 = 0.8667 is cut to 0.866, which gives 519.6 px, where 0.867 would give 520.2. At zoom
// 0.72, 722 px of the card fill 519.8 px.
test.each([
  [1000, 520, { zoom: 0.72, max: 722 }],
  [600, 520, { zoom: 0.866, max: null }],
  [521, 520, { zoom: 1, max: null }],
])('a card of %i px in %i px', (height, space, fit) => {
  expect(fitting(height, space)).toEqual(fit)
})

test('the shell is told about the rotation when it changes', () => {
  const site = vi.spyOn(QC, 'siteCfg')
  // The second `true` changes nothing and makes no call; 'yes' is not `true` and counts as off.
  // Four rounds thus make three calls.
  for (const rotate of [true, true, 'yes', true]) {
    site.mockReturnValue({ shell: { rotate } } as never)
    qwShellApply()
  }
  expect(setRotate.mock.calls).toEqual([[{ on: true }], [{ on: false }], [{ on: true }]])
})
