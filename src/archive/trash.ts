/** The recently deleted charts, newest first. */
import { keyOf, type Put, readList, TRASH, writeLists } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import { cloud } from './ports.ts'
import { changesSince, versionsOf } from './recent_changes.ts'
import type { ChartRecord } from './record.ts'
import { ppSeeRecords } from './store.ts'
import { gonePut } from './sync_queue.ts'

export const PP_TRASH_MAX = 100

export function ppGetTrash(): ChartRecord[] {
  return readList(TRASH)
}

/** The trash as it is to be stored. */
export function trashPut(trash: readonly ChartRecord[], old: readonly ChartRecord[]): Put<string> {
  const changes = changesSince(versionsOf(old), trash)
  return { key: keyOf(TRASH), text: JSON.stringify(trash), list: TRASH, changes }
}

/**
 * Takes charts out of the trash for good, those too that only the cloud has there: it is asked to empty them, unless they are
 * back. False when the device could not store that; then nothing has happened.
 */
export function forget(ids: readonly string[]): boolean {
  const old = ppGetTrash()
  const put = trashPut(
    old.filter(({ id }) => !ids.includes(id)),
    old,
  )
  const here = new Set(ppSeeRecords().map(({ id }) => id))
  const stored = writeLists(...gonePut({ deleted: ids.filter(id => !here.has(id)) }), put) !== null
  if (stored) mirrorList(put)
  return stored
}

/** The trash with charts that are deleted now, cut to its limit. */
export function withDeleted(trash: readonly ChartRecord[], records: readonly ChartRecord[]): ChartRecord[] {
  const deletedAt = Date.now()
  const ids = new Set(records.map(record => record.id))
  const added = records.map(record => ({ ...record, deletedAt }))
  return withinLimit([...added, ...trash.filter(record => !ids.has(record.id))])
}

/** How many that were deleted earlier are kept nowhere any longer once these are in the trash. */
export function pushedOut(ids: ReadonlySet<string>): number {
  const older = ppGetTrash().filter(({ id }) => !ids.has(id))
  const added = Array.from(ids, id => ({ id }))
  const left = new Set(withDeleted(older, added).map(({ id }) => id))
  return older.filter(({ id }) => !left.has(id) && !(cloud.syncOn() && cloud.keeps(id))).length
}

/** Cuts the list to its limit, but not through charts that were deleted together: each of them was to be found again. */
function withinLimit(list: ChartRecord[]): ChartRecord[] {
  const last = list[PP_TRASH_MAX - 1]
  return list.filter((record, i) => i < PP_TRASH_MAX || record.deletedAt === last?.deletedAt)
}
