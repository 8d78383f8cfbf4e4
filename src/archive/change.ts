/**
 * Changes of saved charts on the user's behalf: one or many in one write, and sent to the cloud when stored. Each raises the
 * chart's `rev` by one.
 */
import { writeError } from '../base/storage.ts'
import { undecided } from '../cloud/brought.ts'
import { emptying } from '../cloud/sync_switch.ts'
import type { ChartInput } from '../engine/chart_input.ts'
import { appToast } from '../shell/toast.ts'
import { CHARTS, type Outcome, type Put, ppStoreFull, readStored, TRASH } from './list_store.ts'
import { cloud } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { redrawRecords } from './redraw.ts'
import { ppChangeRecords, ppReplaceRecords, writeCharts } from './store.ts'
import { ppStoreWarn } from './store_warning.ts'
import { gonePut, pendingDelPut, qcPushNow } from './sync_queue.ts'
import { ppGetTrash, trashPut, withDeleted } from './trash.ts'

/** Two tabs can save at the same moment, and neither sees the other's chart yet: each has milliseconds of its own. */
const OWN_MS = Math.floor(Math.random() * 1000)
let second = 0

/** An id that no chart here has, nor one in the trash. */
function newId(records: readonly ChartRecord[]): string {
  const taken = new Set([...records, ...ppGetTrash()].map(record => record.id))
  second = Math.max(second + 1, Math.floor(Date.now() / 1000))
  while (taken.has(`c${second * 1000 + OWN_MS}`)) second++
  return `c${second * 1000 + OWN_MS}`
}

/** Saves a chart as a new record at the head of the list; undefined when the device could not store it. */
export function addRecord(input: ChartInput): ChartRecord | undefined {
  let added: ChartRecord | undefined
  const outcome = ppChangeRecords(records => {
    added = { ...input, id: newId(records), updatedAt: Date.now(), rev: 1 }
    return [added, ...records]
  })
  if (outcome !== 'stored') return undefined
  void qcPushNow(added)
  return added
}

/**
 * Replaces the saved charts with these ids by what `change` makes of each, all in one write; null leaves a chart as it is.
 * Those that are gone are passed over.
 */
export function changeRecords(ids: Iterable<string>, change: (record: ChartRecord) => ChartRecord | null): Outcome {
  return rewrite(ids, change).outcome
}

/** The same for one chart. Undefined when it is gone, or when the device could not store the change. */
export function changeRecord(id: string, change: (record: ChartRecord) => ChartRecord): ChartRecord | undefined {
  const { outcome, replaced } = rewrite([id], change)
  return outcome === 'stored' ? replaced[0] : undefined
}

function rewrite(ids: Iterable<string>, change: (record: ChartRecord) => ChartRecord | null) {
  const updatedAt = Date.now()
  const done = ppReplaceRecords(new Set(ids), old => {
    const { id, rev = 0 } = old
    const record = change(old)
    return record && { ...record, id, updatedAt, rev: rev + 1 }
  })
  // many wait for the sync that follows every write
  if (done.outcome === 'stored' && done.replaced.length === 1) void qcPushNow(done.replaced[0])
  return done
}

/**
 * Moves saved charts to the trash in one write; the next sync does the same in the cloud. In a full storage older entries
 * of the trash make room. When there is none all charts stay, and `refused` is for the caller to tell: with `forGood` they
 * need no room in the trash.
 */
export function removeRecords(ids: ReadonlySet<string>, forGood = false): Outcome {
  const [charts, trash] = [readStored(CHARTS), readStored(TRASH)]
  if (!charts || !trash) return 'refused'
  const removed = charts.records.filter(record => ids.has(record.id))
  if (!removed.length) return 'unchanged'
  const rest = charts.records.filter(record => !ids.has(record.id))
  // a deletion that the cloud never hears of would bring the chart back
  const syncs = cloud.syncOn() || undecided() > 0 || emptying()
  const pending = syncs ? pendingDelPut({ deleted: removed.map(({ id }) => id) }) : []
  const write = (...others: Put<string>[]) => writeCharts(rest, { put: [], gone: removed }, ...others, ...pending)
  return (
    forGood
      ? write(...gonePut({ deleted: removed.map(({ id }) => id) }))
      : withTrash(trash.records, removed, write)
  )
    ? 'stored'
    : 'refused'
}

function withTrash(old: ChartRecord[], removed: ChartRecord[], write: (trash: Put<string>) => boolean): boolean {
  let trash = withDeleted(old, removed)
  for (let dropped = 1; ; dropped *= 2) {
    // the trash comes first: the log of changes finds the charts there when the list is written
    if (write(trashPut(trash, old))) return true
    if (trash.length === removed.length || !ppStoreFull(writeError())) return false
    trash = trash.slice(0, Math.max(removed.length, trash.length - dropped))
  }
}

/**
 * Puts charts at the head of the list, or at its end, and takes them out of the trash and of the deletions that wait for the
 * cloud.
 */
export function putBack(make: (records: readonly ChartRecord[]) => ChartRecord[], atEnd = false): Outcome {
  const [charts, trash] = [readStored(CHARTS), readStored(TRASH)]
  const back = charts && trash ? make(charts.records) : []
  if (charts && trash && !back.length) return 'unchanged'
  const ids = new Set(back.map(record => record.id))
  const left = (trash?.records ?? []).filter(record => !ids.has(record.id))
  const others = [
    trashPut(left, trash?.records ?? []),
    ...pendingDelPut({ back: [...ids] }),
    ...gonePut({ back: [...ids] }),
  ]
  const list = atEnd ? [...(charts?.records ?? []), ...back] : [...back, ...(charts?.records ?? [])]
  if (charts && trash && writeCharts(list, { put: back, gone: [] }, ...others)) return 'stored'
  ppStoreWarn()
  return 'refused'
}

/** Gives a saved chart its star, or takes it. */
export function ppToggleFav(id: string): void {
  const record = changeRecord(id, old => ({ ...old, fav: !old.fav }))
  if (!record) return
  redrawRecords()
  appToast(record.fav ? '已加星标，置顶显示' : '已取消星标')
}
