// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { appDialogClose } from './dialog.ts'
import { onFormTouch, qwFormClean } from './form_baseline.ts'
import { onUnload } from './leave_app.ts'
import { qwExitDlg } from './leave_questions.ts'
import { unsaved } from './ports.ts'

/**
 * Counting calls to this mock is how the tests tell whether the app was left. `qwExitGo` reaches
 * it through `capPlugin('QwWidget')`.
 */
const moveToBack = vi.fn(async () => {})
Object.assign(window, { Capacitor: { Plugins: { QwWidget: { moveToBack } } } })

/**
 * The tests provide only the members they care about and rely on these for the rest, so
 * `beforeEach` has to put them back after a test has changed them.
 */
const nothing = {
  changedChart: () => null,
  changedPreview: () => null,
  ppSaveDirty: () => true,
  qwNoteDirty: () => false,
  qwNoteFlush: () => true,
}

beforeEach(() => {
  unsaved.provide(nothing)
  moveToBack.mockClear()
  qwFormClean()
  document.body.innerHTML = `
    <div id="app-dialog"><div class="ad-card"><b id="ad-corner"></b><b id="ad-title"></b><b id="ad-msg"></b><b id="ad-btns"></b></div></div>
    <section id="screen-paipan" class="active"><input id="name"><button id="sex" data-v="1"></button></section>`
})

const message = () => document.getElementById('ad-msg')!.textContent
/**
 * An event dispatched by a script has `isTrusted` false, so a plain object plays the part of a
 * real touch by the user.
 */
const touch = (id: string) => onFormTouch({ isTrusted: true, target: document.getElementById(id) } as unknown as Event)

async function leaveWith(answer: string): Promise<boolean> {
  // `qwExitDlg` runs without a pause up to its `appDialog` call, so it is started but not awaited
  // here. Awaiting it before the answer is given would wait for good.
  const asked = qwExitDlg()
  appDialogClose(answer)
  await asked
  return moveToBack.mock.calls.length > 0
}

test.each<[string, Partial<typeof unsaved>, string]>([
  ['a changed chart', { changedChart: () => '<i>沈', changedPreview: () => '林' }, '「<i>沈」的改动尚未保存。'],
  ['a preview', { changedPreview: () => '林' }, '「林」的修改还没保存。'],
  ['nothing', {}, '青梧道一直都在，随时欢迎回来。'],
])('leaving with %s on screen', async (_, state, asked) => {
  unsaved.provide(state)
  const first = qwExitDlg()
  // The first question is still unanswered, so this call has to return at once through `busy`. If
  // it opened a question of its own, the await would hang. The first row also has a preview, which
  // shows that the chart is asked about first, and its name contains `<i>`, which must come out as
  // text.
  await qwExitDlg()
  expect(message()).toBe(asked)
  appDialogClose('stay')
  await first
  expect(moveToBack).not.toHaveBeenCalled()
  // A second round gets through only because `finally` cleared `busy` after the first answer.
  expect(await leaveWith('go')).toBe(true)
})

test('a chart that cannot be saved keeps the app open', async () => {
  unsaved.provide({ changedChart: () => '沈', ppSaveDirty: async () => false })
  expect(await leaveWith('save')).toBe(false)
  unsaved.provide({ ppSaveDirty: async () => true })
  expect(await leaveWith('save')).toBe(true)
})

test('a form counts while it differs from how the user found it', async () => {
  const name = document.getElementById('name') as HTMLInputElement
  const asked = async () => {
    await leaveWith('stay')
    return message()!.includes('表单已填写')
  }
  // The value is set before the first touch, so it belongs to what the user found and does not
  // count as filled in. Going back to it later makes the form clean again.
  name.value = 'filled in by the app'
  touch('name')
  expect(await asked()).toBe(false)
  name.value = '沈'
  expect(await asked()).toBe(true)
  name.value = 'filled in by the app'
  expect(await asked()).toBe(false)
  // A choice made by button counts as well: the class `on` alone makes the form differ.
  document.getElementById('sex')!.className = 'on'
  expect(await asked()).toBe(true)
  qwFormClean()
  expect(await asked()).toBe(false)
})

// The last two columns are whether the browser is made to ask and how often the draft is kept.
// Notes that could be flushed need neither; a changed chart makes it ask but keeps no draft.
test.each<[string, Partial<typeof unsaved>, boolean, number]>([
  ['nothing unsaved', {}, false, 0],
  ['notes that can be saved', { qwNoteDirty: () => true }, false, 0],
  ['notes that cannot', { qwNoteDirty: () => true, qwNoteFlush: () => false }, true, 1],
  ['a changed chart', { changedChart: () => '沈' }, true, 0],
])('closing the page with %s', (_, state, asks, drafts) => {
  const qnDraftSave = vi.fn()
  unsaved.provide({ ...state, qnDraftSave })
  // Without `cancelable`, `preventDefault` would have no effect and `defaultPrevented` would stay
  // false in each row.
  const event = new Event('beforeunload', { cancelable: true })
  onUnload(event)
  expect([event.defaultPrevented, qnDraftSave.mock.calls.length]).toEqual([asks, drafts])
})
