/** What somebody has written in a dialog or a sheet is not thrown away by a tap beside it, Escape or a step back. */
import { all } from '../base/dom.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from './toast.ts'

/** Searches and passwords are no loss. */
const NO_TEXT = ['search', 'password', 'checkbox', 'radio']

/** What was written, as one text; empty while everything is as it was when the fields came. */
function writtenIn(el: ParentNode): string {
  const changed = all<HTMLInputElement>('textarea, input', el).filter(
    // what is kept is there again when the dialog is opened next
    ({ value, defaultValue, type, dataset }) =>
      value !== defaultValue && !NO_TEXT.includes(type) && dataset.kept === undefined,
  )
  const texts = changed.map(({ value }) => value.trim())
  return texts.some(Boolean) ? texts.join('\n') : ''
}

/** When the user was told last. The field knows of what. */
let toldAt = 0
/** The second tap of a double tap is no second decision. */
const DOUBLE = 600

/** Whether what is in `el` stays open because something was written there. Who closes it once more means it. */
export function staysForText(el: ParentNode | null): boolean {
  const text = el && writtenIn(el)
  if (!text) return false
  const field = el.querySelector<HTMLElement>('textarea, input')!.dataset
  const now = performance.now()
  if (field.told !== text) {
    field.told = text
    toldAt = now
    appToast(qnT('写的还没保存，再关一次就不留了', 'Not saved yet. Close once more to discard it.'), 3200)
  } else if (now - toldAt > DOUBLE) {
    field.told = ''
    return false
  }
  return true
}
