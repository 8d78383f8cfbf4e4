/** Single changes of saved charts on the user's behalf: read afresh, written, and sent to the cloud when stored. */
import type { ChartInput } from '../engine/chart_input.ts'
import { appToast } from '../shell/toast.ts'
import { cloud } from './ports.ts'
import { type ChartRecord, freeId } from './record.ts'
import { redrawRecords } from './redraw.ts'
import { ppGetRecords, ppSetRecords } from './store.ts'
import { qcPushNow, qcQueueDel, qcUnqueueDel } from './sync_queue.ts'
import { ppGetTrash, ppSetTrash, ppTrashAdd } from './trash.ts'

/** An id that no chart here has, nor one in the trash. */
export function newId(records: readonly ChartRecord[] = ppGetRecords()): string {
  return freeId(`c${Date.now()}`, new Set([...records, ...ppGetTrash()].map(record => record.id)))
}

/** Saves a chart as a new record at the head of the list; undefined when the device could not store it. */
export function addRecord(input: ChartInput): ChartRecord | undefined {
  const records = ppGetRecords()
  const record: ChartRecord = { ...input, id: newId(records), updatedAt: Date.now(), rev: 1 }
  if (!ppSetRecords([record, ...records])) return undefined
  void qcPushNow(record)
  return record
}

/**
 * Replaces the saved chart with this id by what `change` makes of it. Undefined when the chart is gone or the device
 * could not store the change.
 */
export function changeRecord(id: string, change: (record: ChartRecord) => ChartRecord): ChartRecord | undefined {
  const records = ppGetRecords()
  const at = records.findIndex(record => record.id === id)
  const old = records[at]
  if (!old) return undefined
  const record = { ...change(old), id, updatedAt: Date.now(), rev: (old.rev ?? 0) + 1 }
  records[at] = record
  if (!ppSetRecords(records)) return undefined
  void qcPushNow(record)
  return record
}

/**
 * Moves saved charts to the trash, here and in the cloud. False when the device could not keep them there: then they
 * stay in the list.
 */
export function removeRecords(ids: ReadonlySet<string>): boolean {
  const records = ppGetRecords()
  const removed = records.filter(record => ids.has(record.id))
  const rest = records.filter(record => !ids.has(record.id))
  const trash = ppGetTrash()
  // first the trash: the log of changes finds them there when the list is written
  if (ppTrashAdd(...removed)) {
    if (!ppSetRecords(rest)) {
      ppSetTrash(trash)
      return false
    }
  } else {
    // a full storage has no room for a chart in both: the shorter list makes it, or is taken back
    if (!ppSetRecords(rest)) return false
    if (!ppTrashAdd(...removed)) {
      ppSetRecords(records)
      return false
    }
  }
  if (cloud.syncOn()) for (const { id } of removed) void deleteInCloud(id)
  return true
}

/** What the cloud does not take now waits for the next sync. */
async function deleteInCloud(id: string): Promise<void> {
  qcQueueDel(id)
  try {
    await cloud.softDelete(id)
    qcUnqueueDel(id)
  } catch {
    // it stays queued
  }
}

/** Gives a saved chart its star, or takes it. */
export function ppToggleFav(id: string): void {
  const record = changeRecord(id, old => ({ ...old, fav: !old.fav }))
  if (!record) return
  redrawRecords()
  appToast(record.fav ? '已加星标，置顶显示' : '已取消星标')
}
