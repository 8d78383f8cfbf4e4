/** Dialogs in which the user chooses a way to go on: rows with a picture, a title and what it is about. */
import './import.css'
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { appDialogClose, type DialogButton } from '../../shell/dialog.ts'
import { type IconName, icon } from '../../shell/icons.ts'

/** The pictures of the ways in and out. */
const OPT_IC = {
  csv: 'table',
  json: 'braces',
  mail: 'mail',
  imp: 'download',
  trash: 'restore',
  paste: 'paste',
  tplx: 'table',
  tpl: 'doc',
} satisfies Record<string, IconName>

export type OptKey = keyof typeof OPT_IC

/** A row that closes the dialog with its key. */
export function optRow(key: OptKey, title: string, about: string, primary = false): Markup {
  return html`<button class="row${primary && ' main'}" data-tap="optPick" data-key="${key}"><i class="way">${icon(OPT_IC[key])}</i><span><b>${title}</b><small>${about}</small></span>${icon('go', 'go')}</button>`
}

/** The only button of such a dialog. */
export const optCancelBtn = (): DialogButton[] => [{ label: '取消', value: '' }]

actions('tap', { optPick: ({ dataset }) => appDialogClose(dataset.key) })
