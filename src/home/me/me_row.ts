/** One row of the Me page, as data and as markup. */
import { html, type Markup } from '../../base/html.ts'
import { type IconName, icon } from '../../shell/icons.ts'
import { type Switch, switchButton } from './me_switch.ts'

export interface MeRow {
  readonly id?: string
  readonly icon: IconName
  readonly title: string | Markup
  /** A line under the title. */
  readonly note?: string | Markup | false
  /** What stands at the row's end. */
  readonly value?: string | Markup
  /** The registered action of a tap. A row whose action nobody has registered is left out. */
  readonly tap?: string
  /** The legal page that a tap opens. */
  readonly doc?: string
  readonly toggle?: Switch
  /** The id of a control that lives on the page and moves into this row. */
  readonly holds?: string
  /** False leaves the row out. */
  readonly when?: boolean
}

export function qwMeRow(row: MeRow): Markup {
  const { title, note, value, toggle } = row
  const id = row.id && html` id="${row.id}"`
  if (row.holds) return html`<div class="row set"${id}><div>${icon(row.icon)}${title}</div></div>`
  const words = html`${icon(row.icon)}<span>${title}${note && html`<small>${note}</small>`}</span>`
  if (toggle) return html`<div class="row"${id}>${words}${switchButton(toggle)}</div>`
  const doc = row.doc && html` data-doc="${row.doc}"`
  return html`<button class="row"${id} data-tap="${row.tap}"${doc}>${words}${value && html`<em>${value}</em>`}${icon('go', 'go')}</button>`
}
