/** The charts of the present user, and the only way to write them; whatever follows from a write is listed here. */
import { guard, runSteps, type Step } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { carryOver } from './carry_over.ts'
import { qwCmbRenameSync } from './combo_names.ts'
import { qwCmbHasAny } from './combos.ts'
import { CHARTS, keyOf, type Outcome, type Put, parseRecords, readStored, writeLists } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import { cloud, writes } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { ppStoreWarn } from './store_warning.ts'
import { qcApplying, qcSchedule } from './sync_queue.ts'

export type { Outcome } from './list_store.ts'

/**
 * The way to change saved charts: `change` gets the list as it stands, newest first, and answers the new one, or null when
 * there is nothing to change. Reading, changing and writing are one synchronous step, so nobody else's change is lost.
 * A refusal has been told to the user; nothing may then be reported as saved. Single fields: see `change.ts`.
 */
export function ppChangeRecords(change: (records: ChartRecord[]) => ChartRecord[] | null): Outcome {
  const stored = readStored(CHARTS)
  const changed = stored && change(stored.records)
  if (stored && !changed) return 'unchanged'
  if (changed && writeCharts(changed)) return 'stored'
  ppStoreWarn()
  // the phone's own store and the cloud may have room
  if (changed) mirrorList(putOf(changed))
  scheduleSync()
  return 'refused'
}

let seen: { text: string | null; records: readonly Readonly<ChartRecord>[] } = { text: null, records: [] }

/**
 * All saved charts, newest first, to look at and not to change: read anew only when the stored text is another one, for
 * what must be quick with thousands of charts.
 */
export function ppSeeRecords(): readonly Readonly<ChartRecord>[] {
  const text = local.read(keyOf(CHARTS))
  if (text !== seen.text) {
    seen = { text, records: (readStored(CHARTS)?.records ?? []).map(record => Object.freeze(record)) }
  }
  return seen.records
}

/** The stored text that a record was read from, for records that `ppGetRecords` has handed out. */
const sources = new WeakMap<ChartRecord, string>()
/** The last reading was refused: whoever writes next may take the list for an empty one. */
let unread = false

/** The same to change and to hand to `ppSetRecords`. */
export function ppGetRecords(): ChartRecord[] {
  const stored = readStored(CHARTS)
  unread = !stored
  for (const record of stored?.records ?? []) sources.set(record, stored!.text!)
  return stored?.records ?? []
}

/**
 * Replaces the saved charts, for whoever cannot change them in one step (`ppChangeRecords`). What others have written since
 * the records were read is joined. False when the device could not store them: then the old ones still stand, the user has
 * been warned, and nothing may be reported as saved.
 */
export function ppSetRecords(records: ChartRecord[]): boolean {
  const outcome = ppChangeRecords(now => {
    const source = unread ? '[]' : records.map(record => sources.get(record)).find(text => text !== undefined)
    const since = source !== undefined && source !== local.read(keyOf(CHARTS))
    return (since && carryOver(parseRecords(source, CHARTS) ?? [], now, records)) || records
  })
  unread &&= outcome === 'refused'
  return outcome === 'stored'
}

/**
 * Writes the charts, and `others` with them or not at all. For the archive's own changes of several lists: everybody else
 * uses `ppChangeRecords`.
 */
export function writeCharts(records: ChartRecord[], ...others: readonly Put<string>[]): boolean {
  guard('chart upkeep', () => writes.qwChartFixKeep(records))
  const put = putOf(records)
  const old = writeLists(...others, put)?.pop()
  if (old === undefined) return false
  ppStoreWarn.full = false
  runSteps(AFTER_WRITE, { puts: [...others, put], before: listOf(old), after: listOf(put.text), records })
  return true
}

const putOf = (records: readonly ChartRecord[]): Put<string> => ({
  key: keyOf(CHARTS),
  text: JSON.stringify(records),
  list: CHARTS,
})

interface Write {
  puts: readonly Put<string>[]
  /** The list before. Callers change records in place, so only the stored text knows it. */
  before: () => ChartRecord[]
  after: () => ChartRecord[]
  records: readonly ChartRecord[]
}

const AFTER_WRITE: readonly Step<[Write]>[] = [
  ['native copy', ({ puts }) => puts.filter(put => put.list).forEach(mirrorList)],
  ['change log', ({ before, after }) => !qcApplying && writes.diff(before, after)],
  ['names in combos', ({ before, records }) => qwCmbHasAny() && qwCmbRenameSync(before(), records)],
  ['cloud sync', scheduleSync],
]

function scheduleSync(): void {
  if (!qcApplying && cloud.syncOn()) qcSchedule()
}

/** The records of a text, worked out once and only when they are asked for. */
function listOf(text: string): () => ChartRecord[] {
  let list: ChartRecord[] | undefined
  return () => {
    list ??= parseRecords(text, CHARTS) ?? []
    return list
  }
}
