// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { appDialogClose } from '../shell/dialog.ts'
import { ppNameGate } from './name_dialog.ts'
import { ppSetRecords } from './store.ts'

const field = () => document.getElementById('ad-input') as HTMLInputElement

/** Types a name into the dialog and confirms. */
async function type(name: string) {
  field().value = name
  appDialogClose(true)
  // The gate reads the field only after the dialog has closed, and then goes round its loop. This
  // short wait lets it do both before the test looks at the next question.
  await Promise.resolve()
}

beforeEach(() => {
  document.body.innerHTML =
    '<div id="app-dialog"><div class="ad-card"><i id="ad-corner"></i><div id="ad-msg"></div></div></div>'
  ppSetRecords([
    { id: 'a', name: '张三' },
    { id: 'b', name: '<i>李四' },
  ])
})

test('a free name passes without a question, also the own one', async () => {
  expect(await ppNameGate(' 王 五 ', null)).toBe('王 五')
  expect(await ppNameGate('张三', 'a')).toBe('张三')
  expect(await ppNameGate(' ', null)).toBe('案主 #1')
})

test('asks until the name is free, and offers one that is', async () => {
  const name = ppNameGate('张三', null)
  // Readable without an await, as the gate runs straight through to the open dialog before it
  // first gives way.
  expect(field().value).toBe('张三 2')
  await type('<i>李四')
  expect(document.getElementById('ad-msg')!.textContent).toBe('已有同名记录「<i>李四」，请换一个名字')
  // An emptied field falls back to the suggestion, here `<i>李四 2`, which is free and so passes the
  // next round unasked.
  await type('')
  expect(await name).toBe('<i>李四 2')
})

test('cancelling gives no name', async () => {
  const name = ppNameGate('张三', null)
  appDialogClose(false)
  expect(await name).toBeNull()
})
