/** Moves the lists between the guest of this device and a user, also their native copies. */
import { local } from '../base/storage.ts'
import { capPlugin } from '../shell/bridge.ts'
import { COMBO_LISTS } from './combos.ts'
import { CHARTS, type RecordList, readStored, TRASH, writeLists } from './list_store.ts'
import { moveCopy } from './native_copy.ts'
import { isLater, joinRecords, type Kept } from './record.ts'

const LISTS: readonly RecordList<Kept>[] = [TRASH, CHARTS, ...COMBO_LISTS]

/**
 * Joins the guest's lists to those of a user, whose records come first. With `keep`, each is also left under
 * `<name>@legacy` where there is room. Answers the names of the lists that moved; one that finds no room stays the guest's.
 */
export function adoptLists(userId: string, keep: boolean): string[] {
  const moved = LISTS.filter(list => {
    const { name } = list
    const text = local.read(name)
    if (!moveList(list, name, `${name}@${userId}`)) return false
    if (keep && local.read(`${name}@legacy`) === null) local.write(`${name}@legacy`, text!)
    return true
  })
  moveCopies(name => [name, `${name}@${userId}`])
  return moved.map(({ name }) => name)
}

/** Joins the lists of a user whose account is deleted to the guest's. */
export function releaseLists(userId: string): void {
  for (const list of LISTS) moveList(list, `${list.name}@${userId}`, list.name)
  moveCopies(name => [`${name}@${userId}`, name])
}

/** False when there was nothing to move, or no way. */
function moveList(list: RecordList<Kept>, from: string, to: string): boolean {
  const [coming, there] = [readStored(list, from), readStored(list, to)]
  if (!coming || !there || coming.text === null) return false
  const newer = new Map(coming.records.map(record => [record.id, record]))
  const kept = there.records.map(record => {
    const other = newer.get(record.id)
    return other && isLater(other, record) ? other : record
  })
  const text = JSON.stringify(joinRecords(kept, coming.records))
  // moved and not copied: a storage may have no room for both
  const changes = { put: coming.records, gone: [] }
  return writeLists({ key: to, text, list, changes }, { key: from, text: null, list }) !== null
}

function moveCopies(keys: (name: string) => [from: string, to: string]): void {
  const store = capPlugin('Preferences')
  if (store) for (const { name } of [TRASH, CHARTS]) void moveCopy(store, ...keys(name))
}
