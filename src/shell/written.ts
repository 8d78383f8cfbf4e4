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

/** What the user was told about last, and when. */
let told = { text: '', at: 0 }
/** The second tap of a double tap is no second decision. */
const DOUBLE = 600

/** Whether what is in `el` stays open because something was written there. Who closes it once more means it. */
export function staysForText(el: ParentNode | null): boolean {
  const text = el ? writtenIn(el) : ''
  if (!text) return false
  const now = Date.now()
  if (told.text === text && now - told.at > DOUBLE) {
    told.text = ''
    return false
  }
  if (told.text !== text) {
    told = { text, at: now }
    appToast(qnT('写的还没保存，再关一次就不留了', 'Not saved yet. Close once more to discard it.'), 3200)
  }
  return true
}
