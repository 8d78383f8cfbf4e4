/** The recently deleted charts, newest first. */
import { qwNsKey } from '../cloud/keys.ts'
import { readList, TRASH, writeList } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import type { ChartRecord } from './record.ts'

export const PP_TRASH_MAX = 100

export function ppGetTrash(): ChartRecord[] {
  return readList(qwNsKey(TRASH))
}

/** False when the device could not store the list; then the old one still stands. */
export function ppSetTrash(list: readonly ChartRecord[]): boolean {
  const key = qwNsKey(TRASH)
  const text = JSON.stringify(list)
  const { stored, old } = writeList(key, text)
  if (stored) mirrorList(key, text, old.length > 2)
  return stored
}

/**
 * Puts charts that are about to be deleted into the trash. False when it could not take them: then they must not be
 * deleted. In a full storage older entries make room.
 */
export function ppTrashAdd(...records: readonly ChartRecord[]): boolean {
  const deletedAt = Date.now()
  const added = records.map(record => ({ ...record, deletedAt }))
  const ids = new Set(records.map(record => record.id))
  const older = ppGetTrash().filter(record => !ids.has(record.id))
  const list = withinLimit([...added, ...older])
  while (!ppSetTrash(list)) {
    if (list.length <= added.length) return false
    list.pop()
  }
  return true
}

/** Cuts the list to its limit, but not through charts that were deleted together: each of them was to be found again. */
function withinLimit(list: ChartRecord[]): ChartRecord[] {
  const last = list[PP_TRASH_MAX - 1]
  return list.filter((record, i) => i < PP_TRASH_MAX || record.deletedAt === last?.deletedAt)
}
