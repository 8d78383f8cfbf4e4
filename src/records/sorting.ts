/** The orders that the user has chosen, one for each kind of record: their button, their menu, and where they are kept. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import type { Kind, SortOption } from './kind.ts'
import { optList } from './option_list.ts'
import { recKind } from './other_lists.ts'
import { recCalls } from './ports.ts'

const keyOf = ({ key }: Kind) => qwNsKey(key ? `qw_rec_sort_${key}` : 'qw_rec_sort')

/** Those in force, by kind: also one that could not be stored holds until the page is closed. */
const orders = new Map<string, string>()

/** The order of a kind, for the present user. */
export function recSort(kind: Kind): SortOption {
  if (!orders.has(kind.key)) orders.set(kind.key, local.read(keyOf(kind)) ?? '')
  return kind.orders.find(({ key }) => key === orders.get(kind.key)) ?? kind.orders[0]!
}

/** Another user has orders of their own. */
export function forgetOrders(): void {
  orders.clear()
}

/** Writes the order on its button. */
export function recSortSync(): void {
  const { label, short } = recSort(recKind())
  byId('rec-sort')!.setAttribute('aria-label', qwL3(`排序：${label[0]}`, `Sort: ${short}`))
  setHtml(
    byId('rec-sort'),
    html`${icon('sort')}<span class="pre">${qnT('排序：', 'Sort: ')}</span>${qnT(label[0], short)}${icon('down', 'end')}`,
  )
}

async function recSortMenu(): Promise<void> {
  const kind = recKind()
  const now = recSort(kind)
  const key = await appDialog({
    type: 'neutral',
    title: qnT('排序', 'Sort'),
    message: optList(
      kind.orders.map(option => ({
        key: option.key,
        icon: icon(option.icon),
        title: qnT(...option.label),
        about: qnT(...option.about),
        on: option === now,
      })),
    ),
    buttons: [{ label: '取消', value: '' }],
    cancelValue: '',
  })
  if (!key || key === now.key) return
  orders.set(kind.key, String(key))
  local.write(keyOf(kind), String(key))
  recSortSync()
  recCalls.listAnew()
}

actions('tap', { recSortMenu })
