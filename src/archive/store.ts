/** The charts of the present user, and the only way to write them; whatever follows from a write is listed here. */
import { guard, runSteps, type Step } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { qwCmbRenameSync } from './combo_names.ts'
import { qwCmbHasAny } from './combos.ts'
import { CHARTS, keyOf, type Outcome, type Put, parseRecords, readStored, writeLists } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import { cloud, writes } from './ports.ts'
import { type Changes, changesSince, versionsOf, withChanges } from './recent_changes.ts'
import type { ChartRecord } from './record.ts'
import { ppStoreWarn } from './store_warning.ts'
import { qcApplying, qcSchedule } from './sync_queue.ts'

export type { Outcome } from './list_store.ts'

/**
 * The way to change saved charts: `change` gets the list as it stands, newest first, and answers the new one, or null when
 * there is nothing to change. Reading, changing and writing are one synchronous step, so nobody else's change is lost.
 * A refusal has been told to the user; nothing may then be reported as saved. `change.ts` has what is done most often.
 * What `also` answers is stored with the list, or neither is.
 */
export function ppChangeRecords(
  change: (records: ChartRecord[]) => ChartRecord[] | null,
  also: () => readonly Put<string>[] = () => [],
): Outcome {
  const stored = readStored(CHARTS)
  const versions = versionsOf(stored?.records ?? [])
  const changed = stored && change(stored.records)
  if (stored && !changed) return 'unchanged'
  return changed && writeCharts(changed, changesSince(versions, changed), ...also()) ? 'stored' : refused(changed)
}

/**
 * The same for single charts: `change` gets a copy of each with one of these ids, and answers what replaces it, or null to
 * leave it. All are written at once. With thousands of charts most of the time would go into reading those that stay.
 */
export function ppReplaceRecords(
  ids: ReadonlySet<string>,
  change: (record: ChartRecord) => ChartRecord | null,
): { outcome: Outcome; replaced: ChartRecord[] } {
  const replaced = new Map<string, ChartRecord>()
  const stored = look()
  for (const old of stored ?? []) {
    const record = ids.has(old.id) && change(copyOf(old))
    if (record) replaced.set(old.id, record)
  }
  const answer = (outcome: Outcome) => ({ outcome, replaced: [...replaced.values()] })
  if (stored && !replaced.size) return answer('unchanged')
  guard('chart upkeep', () => writes.qwChartFixKeep([...replaced.values()]))
  if (!stored) return answer(refused(null))
  const records = stored.map(old => (replaced.has(old.id) ? Object.freeze(copyOf(replaced.get(old.id)!)) : old))
  const changes = { put: [...replaced.values()], gone: [] }
  const lists = { before: () => stored, after: () => records }
  const text = write(records, changes, { text: withOne(stored, replaced), lists })
  if (!text) return answer(refused(records))
  seen = { text, ours: true, records }
  return answer('stored')
}

/** The stored text with the one record that has changed: to write thousands of others anew takes longer than all else. */
function withOne(stored: Charts, replaced: ReadonlyMap<string, ChartRecord>): string | undefined {
  const old = replaced.size === 1 && seen.ours && stored.find(({ id }) => replaced.has(id))
  if (!old) return undefined
  const [text, was] = [seen.text!, JSON.stringify(old)]
  const at = text.indexOf(was)
  if (at < 0 || text.lastIndexOf(was) !== at) return undefined
  return text.slice(0, at) + JSON.stringify(replaced.get(old.id)) + text.slice(at + was.length)
}

const copyOf = (record: Readonly<ChartRecord>): ChartRecord => JSON.parse(JSON.stringify(record))

function refused(records: Charts | null | undefined): Outcome {
  ppStoreWarn()
  // the phone's own store and the cloud may have room
  if (records) mirrorList(putOf(records))
  scheduleSync()
  return 'refused'
}

type Charts = readonly Readonly<ChartRecord>[]

interface Seen {
  text: string | null
  /** This page has written the text: each record stands in it as it would be written now. */
  ours?: boolean
  records: Charts
  damaged?: boolean
}

let seen: Seen = { text: null, records: [] }

/** The list to look at; undefined when the storage refuses to be read. */
function look(): Charts | undefined {
  const text = local.find(keyOf(CHARTS))
  if (text === undefined) return undefined
  if (text !== seen.text) {
    const { records = [], damaged = false } = readStored(CHARTS) ?? {}
    seen = { text, records: records.map(record => Object.freeze(record)), damaged }
  }
  // the storage hands out this very string again: thousands of charts need not be compared letter by letter
  seen.text = text
  return seen.records
}

/**
 * All saved charts, newest first, to look at and not to change: read anew only when the stored text is another one, for
 * what must be quick with thousands of charts.
 */
export function ppSeeRecords(): Charts {
  return look() ?? []
}

/** The saved chart with this id, to look at. */
export function seeRecord(id: string | null | undefined): Readonly<ChartRecord> | undefined {
  return id ? ppSeeRecords().find(record => record.id === id) : undefined
}

/** Whether the stored text is no list any more, so that only a part of the charts could be read. */
export function ppChartsDamaged(): boolean {
  return look() !== undefined && seen.damaged === true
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
    if (source === undefined || source === local.read(keyOf(CHARTS))) return records
    const then = versionsOf(parseRecords(source, CHARTS) ?? [])
    return withChanges(records, changesSince(then, now), ({ id }) => then.has(id)) ?? records
  })
  unread &&= outcome === 'refused'
  return outcome === 'stored'
}

/**
 * Writes the charts, and `others` with them or not at all. For the archive's own changes of several lists: everybody else
 * uses `ppChangeRecords`.
 */
export function writeCharts(records: ChartRecord[], changes: Changes, ...others: readonly Put<string>[]): boolean {
  guard('chart upkeep', () => writes.qwChartFixKeep(records))
  return write(records, changes, { others }) !== null
}

interface Writing {
  /** Stored with the list, or neither is. */
  others?: readonly Put<string>[]
  /** What the caller knows already: the list as text, and the lists before and after. */
  text?: string
  lists?: Pick<Write, 'before' | 'after'>
}

/** Answers the text that is stored now, or null. */
function write(records: Charts, changes: Changes, { others = [], text, lists }: Writing): string | null {
  const put = putOf(records, text)
  const old = writeLists(...others, { ...put, changes })?.pop()
  if (old === undefined) return null
  ppStoreWarn.full = false
  const { before, after } = lists ?? { before: listOf(old), after: listOf(put.text) }
  runSteps(AFTER_WRITE, { puts: [...others, put], before, after, records })
  return put.text
}

const putOf = (records: Charts, text = JSON.stringify(records)): Put<string> => ({
  key: keyOf(CHARTS),
  text,
  list: CHARTS,
})

interface Write {
  puts: readonly Put<string>[]
  /** The list before. Callers change records in place, so only the stored text knows it. */
  before: () => Charts
  after: () => Charts
  records: Charts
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
