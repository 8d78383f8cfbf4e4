/** The order that the user has chosen for the records: its button, its menu, and where it is kept. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog, appDialogClose } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { redraw } from '../shell/ports.ts'
import { B19_SORT, type SortOption, sortOption } from './order.ts'

const KEY = 'qw_rec_sort'

/** The order in force; it changes with the user. */
export let recSort = sortOption('')

/** Reads the order of the present user. */
export function reloadRecSort(): void {
  recSort = sortOption(local.read(qwNsKey(KEY)) ?? '')
}

/** Writes the order on its button. */
export function recSortSync(): void {
  setHtml(
    byId('rec-sort'),
    html`${icon('sort')}<span>${qnT('排序：', 'Sort: ')}${qnT(...recSort.label)}</span>${icon('down')}`,
  )
}

async function recSortMenu(): Promise<void> {
  const row = (option: SortOption) => {
    const on = option === recSort
    return html`<button class="row" data-tap="recSortPick" data-key="${option.key}" aria-pressed="${String(on)}">${icon(option.icon)}<span><b>${qnT(...option.label)}</b><small>${qnT(...option.about)}</small></span>${on && icon('check')}</button>`
  }
  const key = await appDialog({
    type: 'neutral',
    title: qnT('排序', 'Sort'),
    message: html`<div class="opt-list">${B19_SORT.map(row)}</div>`,
    buttons: [{ label: '取消', value: '' }],
    cancelValue: '',
  })
  if (!key || key === recSort.key) return
  recSort = sortOption(String(key))
  // an order that cannot be stored holds until the page is closed
  local.write(qwNsKey(KEY), recSort.key)
  redraw.renderRecords()
}

actions('tap', { recSortMenu, recSortPick: ({ dataset }) => appDialogClose(dataset.key) })
