// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { listen } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { appDialog, appDialogCancel, appDialogClose, type DialogOptions, dialogCloser, qwAdType } from './dialog.ts'
import shell from './shell.html?raw'

// The clicks below are answered by the tap actions that dialog.ts registers on import, so
// listening starts once, before the first test.
listen()
/**
 * The dot matches no line break, so the frame's two tags have to stand on one line of the shell's
 * markup to be cut out.
 */
const markup = shell.replace(/<iframe.*<\/iframe>/, '')
const $ = (selector: string) => document.querySelector<HTMLElement>(selector)!

beforeEach(() => {
  // The open dialog is state of the module and outlives the body. One that a test leaves
  // unanswered would otherwise be taken over by the next test's dialog, and the opener's focus
  // would not be noted anew.
  appDialogClose()
  document.body.innerHTML = `<button id="opener"></button>${markup}`
})

// A take-over value of undefined counts as missing, so the result falls back to the cancel value
// and then to false.
test.each<[DialogOptions, unknown]>([
  [{ takeoverValue: 'taken', cancelValue: 'no' }, 'taken'],
  [{ takeoverValue: undefined, cancelValue: 'no' }, 'no'],
  [{ cancelValue: 'no' }, 'no'],
  [{}, false],
])('a dialog %j that another one replaces settles with %j', async (options, value) => {
  const first = appDialog(options)
  const second = appDialog({ title: '二' })
  expect(await first).toBe(value)
  expect($('#app-dialog').className).toContain('show')
  $('#ad-btns button').click()
  expect(await second).toBe(true)
})

test('a late answer closes the dialog that it belongs to, and no other', async () => {
  const first = appDialog({})
  // Has to be taken while the first dialog is open, for it remembers that very dialog; once the
  // second is open, calling it does nothing.
  const close = dialogCloser()
  const second = appDialog({ title: '二' })
  close('late')
  expect([await first, $('#app-dialog').className]).toEqual([false, expect.stringContaining('show')])
  dialogCloser()('in time')
  expect(await second).toBe('in time')
})

test('only a tap beside the card cancels', async () => {
  const answer = appDialog({ message: html`<p id="inside"></p>`, cancelValue: 'left' })
  // The click bubbles up to the veil with the paragraph as its target. Without a pointer press
  // before it, the target alone decides.
  $('#inside').click()
  expect($('#app-dialog').className).toContain('show')
  $('#app-dialog').click()
  expect(await answer).toBe('left')
})

test('what was typed can be read after the answer, and the focus returns', async () => {
  $('#opener').focus()
  const answer = appDialog({ message: html`<input id="ad-input">`, buttons: [{ label: '好', value: 1 }] })
  expect(document.activeElement).toBe($('.ad-card'))
  ;($('#ad-input') as HTMLInputElement).value = '沈知白'
  // Closing only hides the dialog and leaves its message in the page, so the field keeps its text
  // until another dialog is painted.
  appDialogCancel()
  await answer
  expect(($('#ad-input') as HTMLInputElement).value).toBe('沈知白')
  expect(document.activeElement?.id).toBe('opener')
})

test('texts are escaped, and a head without a title has no picture', () => {
  void appDialog({ icon: 'warn', message: '<img id="bad">', buttons: [{ label: '<b>' }] })
  expect($('#bad')).toBeNull()
  expect($('#ad-msg').textContent).toBe('<img id="bad">')
  expect($('#ad-title').innerHTML).not.toContain('svg')
})

/**
 * A button without a value counts as false here and so equals the missing cancel value: that makes
 * it the way out. The 0 is falsy too, but the comparison is strict, so that button is none.
 */
const [out, drop, on] = [{ label: '取消' }, { label: '放弃', value: 0, danger: true }, { label: '保存', value: 1 }]
const save = { ...on, primary: true }
const ok = { label: '知道了', primary: true }
test.each<[what: string, DialogOptions, string]>([
  ['a row', { buttons: [save, on, out] }, '取消 保存 保存'],
  ['a stack', { buttons: [drop, out, save], stack: true }, '保存 放弃 取消'],
  ['a loss', { buttons: [drop, out] }, '取消 放弃'],
  ['a loss beside a filled way out', { buttons: [drop, ok] }, '知道了 放弃'],
  ['a loss without a way out', { buttons: [drop, save] }, '保存 放弃'],
  ['the same as a stack', { buttons: [save, drop], stack: true }, '放弃 保存'],
  ['a way out that is what most people want', { buttons: [ok, on] }, '保存 知道了'],
])('what is alike has one place in all dialogs: %s', async (_, options, order) => {
  const answer = appDialog(options)
  const shown = Array.from(document.querySelectorAll<HTMLElement>('#ad-btns button'))
  expect(shown.map(button => button.textContent).join(' ')).toBe(order)
  shown[0]!.click()
  // Pressing a way out without a value settles with undefined, as false stands in for it only
  // while the order is worked out.
  expect(await answer).toBe(options.buttons!.find(({ label }) => label === shown[0]!.textContent)!.value)
})

const three = [{ label: '一' }, { label: '二' }, { label: '三' }]
// Rows where two rules meet fix their order: a known type beats the title, a danger button beats
// "已删除", and that beats the "删除" within it.
test.each<[DialogOptions, string]>([
  [{ type: 'neutral', title: '删除记录' }, 'neutral'],
  [{ type: 'other' as 'info', title: '删除记录' }, 'danger'],
  [{ title: '已删除' }, 'ok'],
  [{ title: '已保存', buttons: [{ label: '删', danger: true }] }, 'danger'],
  [{ title: '请先登录' }, 'warn'],
  [{ title: '排序', buttons: three }, 'neutral'],
  [{ title: '改名', message: html`<input id="ad-input">` }, 'neutral'],
  [{ title: '关于' }, 'info'],
])('%j is of the kind %s', (options, type) => {
  expect(qwAdType(options)).toBe(type)
})
