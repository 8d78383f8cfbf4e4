/**
 * Several tabs write the same lists. Each reads a list right before it writes, but what it reads can be a moment old: then
 * the later write lacks what the earlier one has changed. Every tab hears of the others' writes, and puts back what is
 * missing.
 */
import { guard } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { carryOver } from './carry_over.ts'
import { COMBO_LISTS } from './combos.ts'
import { belongsIn, CHARTS, keyOf, type RecordList, recordsOf, TRASH, writeLists } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import { recentWrites } from './recent_writes.ts'
import type { Kept } from './record.ts'
import { redrawRecords } from './redraw.ts'

const LISTS: readonly RecordList<Kept>[] = [CHARTS, TRASH, ...COMBO_LISTS]

/** Follows what other tabs write. Called once. */
export function watchOtherTabs(): void {
  let timer = 0
  window.addEventListener('storage', ({ key, newValue, storageArea }) => {
    const list = LISTS.find(({ name }) => key !== null && (key === name || key.startsWith(`${name}@`)))
    if (!list || storageArea !== window.localStorage) return
    guard('other tabs', () => joinWrites(list, key!, newValue ?? '[]'))
    if (key !== keyOf(list)) return
    clearTimeout(timer)
    timer = window.setTimeout(redrawRecords, 100)
  })
}

/** Makes sure that the list holds both what this tab has just changed and what another one has: either may have been lost. */
function joinWrites(list: RecordList<Kept>, key: string, theirs: string): void {
  const mine = recentWrites(key)
  const stored = local.find(key)
  if (!mine || stored === undefined) return
  const before = recordsOf(mine.before, list)
  const now = recordsOf(stored ?? '[]', list)
  let joined = now
  for (const text of [mine.after, theirs]) {
    if (text === stored) continue
    const changed = recordsOf(text, list).filter(belongsIn(list, key))
    joined = carryOver(before, changed, joined) ?? joined
  }
  if (joined === now) return
  const put = { key, text: JSON.stringify(joined), list }
  if (writeLists(put) && (list === CHARTS || list === TRASH)) mirrorList(put)
}
