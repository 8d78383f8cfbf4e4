/** The account as a register: what it is, its value, what can be done with it. */
import { html, type Markup } from '../base/html.ts'
import { type IconName, icon } from '../shell/icons.ts'

export interface Fact {
  id: string
  name: string
  picture: IconName
  value?: Markup | string | false
  /** Under the value. */
  state?: string | Markup
  /** What stands there while there is no value. */
  none?: string
  /** Each with its tap action, and what that is to be done with. */
  buttons?: readonly (readonly [label: string, tap: string, of?: string] | false)[]
  /** A line of its own, for what would leave a long value too little room. */
  below?: Markup | false
}

/** There are several buttons of one name: each is heard with its row's. */
export function fact({ id, name, picture, value, state, none = '', buttons = [], below }: Fact): Markup {
  const shown = html`<b${!value && html` class="none"`}>${value || none}${state && html`<small>${state}</small>`}</b>`
  const taps = buttons.map(
    (button, i) =>
      button &&
      html`<button id="${id}-${i}" aria-labelledby="${id}-n ${id}-${i}" data-tap="${button[1]}"${button[2] && html` data-of="${button[2]}"`}>${button[0]}</button>`,
  )
  return html`<div class="kv" id="${id}"><span id="${id}-n">${icon(picture)}${name}</span>${shown}${taps}${below && html`<small>${below}</small>`}</div>`
}
