/** What can be done with a saved chart from its row, and the buttons for it. */

import { ppToggleFav } from '../archive/change.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { ppDelRecord } from '../archive/trash_sheet.ts'
import { html, type Markup } from '../base/html.ts'
import { chartCalls } from '../chart/ports.ts'
import { qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'

interface RowAct {
  icon: IconName
  label(record: ChartRecord): string
  run(id: string): unknown
}

export const ROW_ACTS = {
  open: { icon: 'open', label: () => qnT('打开', 'Open'), run: id => chartCalls.ppLoadRecord(id) },
  edit: { icon: 'pen', label: () => qnT('修改', 'Edit'), run: id => chartCalls.ppLoadRecord(id, true) },
  fav: {
    icon: 'star',
    label: ({ fav }) => (fav ? qnT('取消星标', 'Unstar') : qnT('星标', 'Star')),
    run: ppToggleFav,
  },
  del: {
    icon: 'trash',
    label: () => qnT('删除', 'Delete'),
    run: ppDelRecord,
  },
} satisfies Record<string, RowAct>

export type ActName = keyof typeof ROW_ACTS

/** Uncovered by a finger that moves to the right, and to the left. */
export const LEFT_ACTS: readonly ActName[] = ['fav']
export const RIGHT_ACTS: readonly ActName[] = ['edit', 'del']
export const BAR_ACTS: readonly ActName[] = ['fav', 'edit', 'del']
export const MENU_ACTS: readonly ActName[] = ['open', 'edit', 'fav', 'del']

/** Buttons for a saved chart. Those of a bar show their labels as tooltips only. */
export function actButtons(id: string, acts: readonly ActName[], place: 'pane' | 'bar' | 'menu'): Markup {
  const record = ppSeeRecords().find(other => other.id === id)
  return html`${
    record &&
    acts.map(name => {
      const act: RowAct = ROW_ACTS[name]
      const label = act.label(record)
      const attributes = {
        pane: html``,
        bar: html` aria-label="${label}" title="${label}"`,
        menu: html` class="row" role="menuitem" tabindex="-1"`,
      }[place]
      return html`<button data-tap="recSwAct" data-act="${name}" data-id="${id}"${attributes}>${icon(act.icon)}${place !== 'bar' && html`<span>${label}</span>`}</button>`
    })
  }`
}
