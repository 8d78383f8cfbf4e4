/**
 * Several tabs write the same lists. Each reads a list right before it writes, but what it reads can be a moment old: then
 * the later write lacks what the earlier one has changed. So every tab hears of the others' writes, and makes its own last
 * changes once more where they are missing.
 */
import { guard } from '../base/guard.ts'
import { COMBO_LISTS } from './combos.ts'
import { CHARTS, type RecordList, readStored, TRASH, writeLists } from './list_store.ts'
import { combos } from './ports.ts'
import { hearNews, withOwnChanges } from './recent_changes.ts'
import type { Kept } from './record.ts'
import { redrawRecords } from './redraw.ts'

const LISTS: readonly RecordList<Kept>[] = [TRASH, CHARTS, ...COMBO_LISTS]

/** Lists that others have written, by key, until they have been looked through. */
const heard = new Map<string, RecordList<Kept>>()
let timer = 0

/** Follows what other tabs write. Called once. */
export function watchOtherTabs(): void {
  window.addEventListener('storage', ({ key, newValue, storageArea }) => {
    if (key === null || storageArea !== window.localStorage) return
    if (guard('other tabs', () => hearNews(key, newValue))) return
    const list = LISTS.find(({ name }) => key === name || key.startsWith(`${name}@`))
    if (!list) return
    heard.set(key, list)
    clearTimeout(timer)
    // not all at the same moment, or they would go on answering each other
    timer = window.setTimeout(lookThrough, 20 + 80 * Math.random())
  })
  window.addEventListener('pagehide', lookThrough)
}

function lookThrough(): void {
  if (!heard.size) return
  for (const [key, list] of heard) guard('other tabs', () => keepChanges(list, key))
  const charts = Array.from(heard.values()).includes(CHARTS)
  const groups = Array.from(heard.values()).some(list => (COMBO_LISTS as RecordList<Kept>[]).includes(list))
  heard.clear()
  redrawRecords()
  // an open comparison would save its people under their former names again
  if (charts) guard('other tabs', combos.renameOpen)
  // an open comparison that was deleted there is closed here, or it would save itself again
  if (groups) guard('other tabs', combos.redraw)
}

function keepChanges(list: RecordList<Kept>, key: string): void {
  const stored = readStored(list, key)
  // a list that is gone was moved, or taken off the device with all that was changed in it
  const records = stored && stored.text !== null && withOwnChanges(key, stored.records)
  if (records) writeLists({ key, text: JSON.stringify(records), list })
}
