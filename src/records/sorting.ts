/** The order that the user has chosen for the records: its button, its menu, and where it is kept. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { optList } from './option_list.ts'
import { B19_SORT, sortOption } from './order.ts'
import { recCalls } from './ports.ts'

const KEY = 'qw_rec_sort'

/** The order in force; it changes with the user. */
export let recSort = sortOption('')

/** Reads the order of the present user. */
export function reloadRecSort(): void {
  recSort = sortOption(local.read(qwNsKey(KEY)) ?? '')
}

/** Writes the order on its button. */
export function recSortSync(): void {
  const [zh, en] = recSort.label
  byId('rec-sort')!.setAttribute('aria-label', qwL3(`排序：${zh}`, `Sort: ${en}`))
  setHtml(
    byId('rec-sort'),
    html`${icon('sort')}<span class="pre">${qnT('排序：', 'Sort: ')}</span>${qnT(zh, recSort.short)}${icon('down', 'end')}`,
  )
}

async function recSortMenu(): Promise<void> {
  const key = await appDialog({
    type: 'neutral',
    title: qnT('排序', 'Sort'),
    message: optList(
      B19_SORT.map(option => ({
        key: option.key,
        icon: icon(option.icon),
        title: qnT(...option.label),
        about: qnT(...option.about),
        on: option === recSort,
      })),
    ),
    buttons: [{ label: '取消', value: '' }],
    cancelValue: '',
  })
  if (!key || key === recSort.key) return
  recSort = sortOption(String(key))
  // an order that cannot be stored holds until the page is closed
  local.write(qwNsKey(KEY), recSort.key)
  recSortSync()
  recCalls.listAnew()
}

actions('tap', { recSortMenu })
