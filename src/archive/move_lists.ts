/** Moves the lists between the guest of this device and a user, also their native copies. */
import { qwHash } from '../base/hash.ts'
import type { GuestRecords } from '../cloud/ports.ts'
import { capPlugin } from '../shell/bridge.ts'
import { COMBO_LISTS } from './combos.ts'
import { sameContent } from './content.ts'
import { CHARTS, type Put, type RecordList, readList, readStored, TRASH, writeLists } from './list_store.ts'
import { otherVersionName } from './names.ts'
import { mirrorList, moveCopy } from './native_copy.ts'
import { tellMoved } from './recent_changes.ts'
import { type ChartRecord, isLater, joinRecords, type Kept } from './record.ts'

const LISTS: readonly RecordList<Kept>[] = [TRASH, CHARTS, ...COMBO_LISTS]

/**
 * Joins the guest's lists to those of a user, whose records come first. Answers the names of the lists that moved; one that
 * finds no room stays the guest's.
 */
export function adoptLists(userId: string): string[] {
  const moved = LISTS.filter(list => moveList(list, list.name, `${list.name}@${userId}`))
  moveCopies(name => [name, `${name}@${userId}`])
  return moved.map(({ name }) => name)
}

/** What the guest has, so that it can come back from the user's lists. */
export function guestRecords(userId: string): GuestRecords {
  const guests = LISTS.map(list => ({ list, records: readList(list, list.name) }))
  const both = guests.map(({ list, records }) => {
    const own = new Map(readList(list, `${list.name}@${userId}`).map(record => [record.id, record]))
    const pairs = records.flatMap((record): [Kept, Kept][] => {
      const twin = own.get(record.id)
      return twin ? [[record, twin]] : []
    })
    return [list.name, pairs] as const
  })
  const count = (of: typeof guests) => of.reduce((sum, { records }) => sum + records.length, 0)
  return {
    // who has nothing but deleted ones is asked about those
    n: count(guests.filter(({ list }) => list !== TRASH)) || count(guests),
    ids: guests.flatMap(({ records }) => records.map(({ id }) => id)),
    both: Object.fromEntries(both.filter(([, pairs]) => pairs.length)),
  }
}

/** Brings the guest's records back as they were, with what was changed since. False when the device could not store that. */
export function giveBack(userId: string, { ids, both }: GuestRecords): boolean {
  const places = new Map(ids.map((id, i) => [id, i]))
  const puts: Put<string>[] = []
  for (const list of LISTS) {
    const { name } = list
    const [there, here] = [readStored(list, `${name}@${userId}`), readStored(list, name)]
    if (!there || !here) return false
    const twins = new Map((both[name] as [Kept, Kept][] | undefined)?.map(pair => [pair[0].id, pair]))
    const back = there.records.filter(({ id }) => places.has(id)).map(record => twins.get(record.id)?.[0] ?? record)
    if (!back.length) continue
    back.sort((a, b) => places.get(a.id)! - places.get(b.id)!)
    const copies = new Set([...twins.values()].flatMap(pair => otherVersion(list, ...pair)).map(({ id }) => id))
    const stays = ({ id, rev }: Kept) => !places.has(id) && !(copies.has(id) && rev === 1)
    const own = there.records.flatMap(record => twins.get(record.id)?.[1] ?? (stays(record) ? record : []))
    const gone = back.filter(({ id }) => !twins.has(id))
    puts.push(
      { key: `${name}@${userId}`, text: JSON.stringify(own), list, changes: { put: [], gone } },
      { key: name, text: JSON.stringify(joinRecords(here.records, back)), list, changes: { put: back, gone: [] } },
    )
  }
  if (puts.length && !writeLists(...puts)) return false
  for (const put of puts) if (!(COMBO_LISTS as unknown[]).includes(put.list)) mirrorList(put)
  return true
}

/** Joins the lists of a user whose account is deleted to the guest's. */
export function releaseLists(userId: string): void {
  for (const list of LISTS) {
    const [from, to] = [`${list.name}@${userId}`, list.name]
    // the mark may find no room
    if (!moveList(list, from, to, list === CHARTS)) moveList(list, from, to)
  }
  moveCopies(name => [`${name}@${userId}`, name])
}

export function removeCopies(userId: string): void {
  const store = capPlugin('Preferences')
  for (const { name } of [TRASH, CHARTS]) void store?.remove?.({ key: `${name}@${userId}` })
}

/**
 * The earlier of two versions of a chart, to stay beside the later one where that was surely not made from it: it has as many
 * changes, or a more recent one. Where a deleted account has left one of them nobody can say, and it stays. The id follows from
 * the version, so that `giveBack` finds it.
 */
function otherVersion(list: RecordList<Kept>, a: Kept, b: Kept): ChartRecord[] {
  const [earlier, later] = (isLater(a, b) ? [b, a] : [a, b]) as [ChartRecord, ChartRecord]
  const { copyOf, tidied, tidyFrom, orphan, ...record } = earlier
  const { id, name, rev = 0, updatedAt = 0 } = record
  const since = (later.updatedAt ?? 0) - updatedAt
  const apart = (later.rev ?? 0) === rev ? since > 0 : since < 0
  const stays = apart || orphan || later.orphan
  if (list !== CHARTS || !stays || sameContent(earlier, later)) return []
  return [{ ...record, id: `c${updatedAt + (qwHash(id) % 1e6)}d`, name: otherVersionName(name), rev: 1 }]
}

/** False when there was nothing to move, or no way. `orphan`: the charts' account is deleted. */
function moveList(list: RecordList<Kept>, from: string, to: string, orphan = false): boolean {
  const [coming, there] = [readStored(list, from), readStored(list, to)]
  if (!coming || !there || coming.text === null) return false
  const came = new Map(coming.records.map(record => [record.id, record]))
  const moved = coming.records.map(record => ({ ...record, orphan: orphan || undefined }))
  const newer = new Map(moved.map(record => [record.id, record]))
  const kept = there.records.map(record => {
    const other = newer.get(record.id)
    return other && isLater(other, record) ? other : record
  })
  const others = there.records.flatMap(record => {
    const twin = came.get(record.id)
    return twin ? otherVersion(list, twin, record) : []
  })
  const put = [...moved, ...others]
  const text = JSON.stringify(joinRecords(kept, put))
  // moved and not copied: a storage may have no room for both
  const changes = { put, gone: [] }
  tellMoved(from, to)
  return writeLists({ key: to, text, list, changes }, { key: from, text: null, list }) !== null
}

function moveCopies(keys: (name: string) => [from: string, to: string]): void {
  const store = capPlugin('Preferences')
  if (store) for (const { name } of [TRASH, CHARTS]) void moveCopy(store, ...keys(name))
}
