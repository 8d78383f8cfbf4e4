/** Dialogs in which something of the account is changed. They close once that is saved. */
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { received } from '../cloud/ports.ts'
import { asApiError } from '../cloud/request.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { OFFLINE } from './refusals.ts'

interface Edit {
  title: string
  /** The fields; the one that is written in first has the id `ad-input`. */
  fields: Markup
  /** The button that saves. */
  label?: string
  /** The button that leaves it. */
  leave?: string
  /** Saves and says so. False keeps the dialog open, with what was typed. */
  save: () => Promise<boolean>
}

/** Asks for a change; settles with true when it was saved. */
export async function edit({ title, fields, label = '保存', leave = '取消', save }: Edit): Promise<boolean> {
  const from = document.activeElement?.getAttribute('data-tap')
  const answer = appDialog({
    type: 'neutral',
    title,
    message: html`<form class="ac-edit">${fields}<input type="submit" class="ac-hp" tabindex="-1" aria-hidden="true"></form>`,
    cancelValue: false,
    buttons: [
      { label: leave, value: false },
      { label, value: true, primary: true, act: save },
    ],
  })
  // Enter in a field saves, as the button does
  document.querySelector('.ac-edit')?.addEventListener('submit', event => {
    event.preventDefault()
    document.querySelector<HTMLElement>('#ad-btns .primary')?.click()
  })
  byId('ad-input')?.focus()
  const done = (await answer) === true
  // the button that has led here may have been drawn anew
  if (done && from)
    document.querySelector<HTMLElement>(`#acct-body [data-tap="${from}"]`)?.focus({ preventScroll: true })
  return done
}

/** Something was taken by the service: shows it wherever it stands. */
export function saved(text: string | Markup): true {
  received.account()
  appToast(text)
  return true
}

/** Says why nothing was saved. */
export function notSaved(
  error: unknown,
  messages: Partial<Record<number, string>> = {},
  other = '保存失败，请稍后再试',
): false {
  const { offline, status = 0 } = asApiError(error)
  appToast(offline ? OFFLINE : (messages[status] ?? other), 2600)
  return false
}
