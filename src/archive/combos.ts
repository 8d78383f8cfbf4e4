/** Saved comparison boards (`db`) and matches (`hp`), called combos: lists of the present user, last saved first. */
import { guard } from '../base/guard.ts'
import { isRecord, local } from '../base/storage.ts'
import { keyOf, type Outcome, type RecordList, readList, readStored, writeLists } from './list_store.ts'
import { type ComboKind, type ComboRecord, combos } from './ports.ts'
import { changesSince, versionsOf } from './recent_changes.ts'
import { numberInOrder } from './record.ts'
import { ppStoreWarn } from './store_warning.ts'

const LIST = {
  /** Puts the fields that all screens and the sync rely on in order. */
  inOrder(combo: Record<string, unknown>): void {
    for (const key of ['name', 'sig', 'rel']) if (typeof combo[key] !== 'string') delete combo[key]
    for (const key of ['rev', 'updatedAt', 'createdAt', 'mt', 'cursor', 'page']) numberInOrder(combo, key)
    combo.people = Array.isArray(combo.people) ? combo.people.filter(isRecord) : []
  },
  fits: (value: Record<string, unknown>) => 'id' in value && Array.isArray(value.people),
}

const LISTS: Record<ComboKind, RecordList<ComboRecord>> = {
  db: { name: 'qingwu_duibi', ...LIST },
  hp: { name: 'qingwu_hepan', ...LIST },
}
export const COMBO_LISTS = Object.values(LISTS)

/** The saved combos of a kind, read afresh. */
export function cmbGet(kind: ComboKind): ComboRecord[] {
  return readList(LISTS[kind])
}

/**
 * The way to change saved combos, as `ppChangeRecords` is for charts: `change` gets the list as it stands and answers the
 * new one, or null when there is nothing to change.
 */
export function cmbChange(kind: ComboKind, change: (list: ComboRecord[]) => ComboRecord[] | null): Outcome {
  const list = LISTS[kind]
  const key = keyOf(list)
  const stored = readStored(list)
  const versions = versionsOf(stored?.records ?? [])
  const changed = stored && change(stored.records)
  if (stored && !changed) return 'unchanged'
  if (changed) {
    const follow = guard('combo sync', () => combos.qwCmbOnSet(kind, key, changed), null)
    if (writeLists({ key, text: JSON.stringify(changed), list, changes: changesSince(versions, changed) })) {
      if (follow) guard('combo sync', follow)
      return 'stored'
    }
  }
  ppStoreWarn()
  return 'refused'
}

/** Whether comparisons or matches are saved. */
export function qwCmbHasAny(): boolean {
  return COMBO_LISTS.some(list => (local.read(keyOf(list)) ?? '').length > 2)
}
