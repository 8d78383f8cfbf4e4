/** Switches whose state is kept on the device. Each carries the key of its setting as `data-k`. */
import { all } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'

export interface Switch {
  /** Storage key of the setting. */
  readonly key: string
  readonly on: boolean
  /** Name for assistive technology. */
  readonly label: string
  /** The registered action of a tap. */
  readonly tap: string
}

export function switchButton({ key, on, label, tap }: Switch): Markup {
  return html`<button class="switch${on && ' on'}" data-k="${key}" data-tap="${tap}" role="switch" aria-checked="${String(on)}" aria-label="${label}"></button>`
}

/** Shows a setting's state on all of its switches. */
export function showSwitch(key: string, on: boolean): void {
  for (const button of all(`[data-k="${key}"]`)) {
    button.classList.toggle('on', on)
    button.setAttribute('aria-checked', String(on))
  }
}

/** Stores a setting. False, with a word to the user, when the device does not take it: then the old one still holds. */
export function keep(key: string, value: string): boolean {
  const stored = local.write(key, value)
  if (!stored) {
    appToast(qnT('设置没有保存成功，请稍后再试', "The setting couldn't be saved. Please try again later."))
  }
  return stored
}

/** Turns a switch and shows that; false when it could not be stored. */
export function turn(key: string, on: boolean): boolean {
  const stored = keep(key, on ? '1' : '0')
  if (stored) showSwitch(key, on)
  return stored
}
