/** What the user is told when saved charts cannot be read: an empty list alone would say that there are none. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qnT } from '../i18n/lang.ts'
import { COMBO_LISTS } from './combos.ts'
import { CHARTS, keyOf, readStored, TRASH, writeLists } from './list_store.ts'
import { distrustCopy } from './native_copy.ts'
import type { Kept } from './record.ts'
import { redrawRecords } from './redraw.ts'
import { ppChangeRecords, ppChartsDamaged } from './store.ts'

/** When something of the present user's damaged charts was put aside last, in ms; 0 when nothing was. */
function putAsideAt(): number {
  const start = `${keyOf(CHARTS)}~damaged-`
  const times = local.keys().map(key => (key.startsWith(start) ? Number(key.slice(start.length)) || 0 : 0))
  return Math.max(0, ...times)
}

/** Up to when the user has been told. */
const SEEN = 'qw_damage_seen'

/**
 * Stores what can still be read of damaged lists, and keeps the rest aside. Called once, at the start; what is missing then
 * comes back from the native copies.
 */
export function mendLists(): void {
  for (const list of [TRASH, ...COMBO_LISTS]) {
    const { records, damaged } = readStored<Kept>(list) ?? {}
    if (!damaged) continue
    distrustCopy(keyOf(list))
    writeLists({ key: keyOf(list), text: JSON.stringify(records), list })
  }
  if (!ppChartsDamaged()) return
  distrustCopy(keyOf(CHARTS))
  ppChangeRecords(records => records)
}

/** A note above the saved charts, or null when all is well. */
export function damageNote(saved: number): Markup | null {
  if (local.find(keyOf(CHARTS)) === undefined) {
    return note(
      qnT('现在读不到本机存储', 'Local storage cannot be read right now'),
      qnT(
        '记录暂时显示不出来。请关掉本页，重新打开再试。',
        'Your records cannot be shown. Close this page and open it again.',
      ),
    )
  }
  if (putAsideAt() <= Number(local.read(SEEN))) return null
  return note(
    saved
      ? qnT('有一部分记录损坏了', 'Some records are damaged')
      : qnT('保存的记录损坏了', 'The saved records are damaged'),
    saved
      ? qnT(
          '能读出来的都在这里。读不出来的部分仍留在本机，没有删除。',
          'All that can still be read is here. The unreadable part is kept on this device.',
        )
      : qnT(
          '没有一条能读出来，原来的数据仍留在本机。有备份文件的话，可以用「导入」恢复。',
          'None of them can be read; the data is kept on this device. If you have a backup file, import it to get your records back.',
        ),
    html`<button class="btn low" data-tap="damageSeen">知道了</button>`,
  )
}

const note = (title: string, text: string, more?: Markup) =>
  html`<div class="card damage" role="status"><b>${title}</b><p class="note">${text}</p>${more}</div>`

actions('tap', {
  damageSeen() {
    local.write(SEEN, String(putAsideAt()))
    redrawRecords()
  },
})
