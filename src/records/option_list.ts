/** A dialog's list of options, of which one is chosen: a tap closes the dialog with its key. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { appDialogClose } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'

export interface ListOption {
  key: string
  icon: Markup
  title: string
  about: string
  on: boolean
}

export function optList(options: readonly ListOption[]): Markup {
  return html`<div class="opt-list">${options.map(
    ({ key, icon: picture, title, about, on }) =>
      html`<button class="row" data-tap="recOptPick" data-key="${key}" aria-pressed="${String(on)}">${picture}<span><b>${title}</b><small>${about}</small></span>${on && icon('check')}</button>`,
  )}</div>`
}

actions('tap', { recOptPick: ({ dataset }) => appDialogClose(dataset.key) })
