/** Keeps the names of saved charts apart. */
import { ppNameKey, ppNameTidy } from '../base/text.ts'
import { undecided } from '../cloud/brought.ts'
import { appToast } from '../shell/toast.ts'
import { ppNextCaseName, raiseCaseSeqHint } from './case_names.ts'
import { freeName, ppCaseMax, ppCasePrefix, ppTidyMsg, type Rename } from './names.ts'
import { cloud, shownChart } from './ports.ts'
import { type ChartRecord, madeAt } from './record.ts'
import { redrawRecords } from './redraw.ts'
import { ppReplaceRecords, ppSeeRecords } from './store.ts'
import { qcLastSync } from './sync_queue.ts'

/** The wanted name when no other record bears it, else one like it that is free. `except`: the record to be named. */
export function ppUniqueName(wanted: unknown, records: readonly ChartRecord[], except?: string | null): string {
  const others = records.filter(record => record.id !== except)
  const keys = new Set(others.map(record => ppNameKey(record.name)))
  return freeName(
    wanted,
    key => keys.has(key),
    () => ppNextCaseName(others),
  )
}

/** A free name for a chart that is saved without asking, and whether the name it had was taken. */
export function freeNameFor(wanted: unknown, records: readonly ChartRecord[]): { name: string; renamed: boolean } {
  const name = ppUniqueName(wanted, records)
  const key = ppNameKey(wanted)
  return { name, renamed: key !== '' && ppNameKey(name) !== key }
}

/** Names many new charts at once: each gets the wanted name, or one like it that no chart has, nor one named before it. */
export function nameGiver(records: readonly ChartRecord[]): (wanted: unknown) => string {
  const keys = new Set(records.map(record => ppNameKey(record.name)))
  const counted = new Map<string, number>()
  let caseNo = ppCaseMax(records)
  const nextCase = () => ppCasePrefix() + ++caseNo
  return wanted => {
    const name = freeName(wanted, key => keys.has(key), nextCase, counted)
    keys.add(ppNameKey(name))
    raiseCaseSeqHint(caseNo)
    return name
  }
}

export interface TidyOptions {
  /** Records just added: they yield their names to the others. */
  last?: string | readonly string[]
  /** After a sync: the `updatedAt` that the merge gave each record. */
  merged?: ReadonlyMap<string, number>
  quiet?: boolean
  /** Milliseconds before the user is told. */
  delay?: number
}

/**
 * Gives new names to unnamed records and to those whose name an earlier record bears. Answers how many.
 * While sync is on, records that were not just added wait for the next sync, whose merge they must not disturb.
 */
export function ppEnsureUniqueNames({ last = [], merged, quiet, delay = 0 }: TidyOptions = {}): number {
  const added = new Set(typeof last === 'string' ? [last] : last)
  const onlyAdded = cloud.syncOn() && !merged
  // what may go back to the guest goes back as it was
  if (undecided() || (onlyAdded && added.size === 0)) return 0

  const records = ppSeeRecords()
  let caseNo = ppCaseMax(records)
  const renames = newNames(
    records,
    passOrder(records, added),
    ({ id }) => !onlyAdded || added.has(id),
    () => ppCasePrefix() + ++caseNo,
  )
  if (!renames.length) return 0

  const lastSync = qcLastSync()
  const updatedAt = Math.max(Date.now(), lastSync + 1)
  const names = new Map(renames.map(rename => [rename.id, rename.to]))
  const { outcome } = ppReplaceRecords(new Set(names.keys()), ({ tidied: _, tidyFrom: __, ...record }) => {
    const before = record.updatedAt ?? 0
    const unchanged = merged
      ? merged.get(record.id) === before
      : lastSync > 0 && before <= lastSync && !added.has(record.id)
    // the sync lets any real change of another device win over a rename marked so
    const mark = unchanged && { tidied: updatedAt, tidyFrom: before }
    return { ...record, name: names.get(record.id), rev: (record.rev ?? 0) + 1, updatedAt, ...mark }
  })
  if (outcome !== 'stored') return 0
  raiseCaseSeqHint(caseNo)

  const shown = renames.find(rename => rename.id === shownChart.editing())
  if (shown) shownChart.ppApplyName(shown.to)
  redrawRecords()
  if (!quiet) setTimeout(() => appToast(ppTidyMsg(renames), 4200), delay)
  return renames.length
}

/** New names for records without one, and for those whose name an earlier one bears; only `may` yields. */
function newNames(
  records: readonly ChartRecord[],
  places: readonly number[],
  may: (record: ChartRecord) => boolean,
  nextCase: () => string,
): Rename[] {
  const keys = records.map(record => ppNameKey(record.name))
  const taken = new Set(keys)
  const claimed = new Set<string>()
  const counted = new Map<string, number>()
  const renames: Rename[] = []
  for (const i of places) {
    const record = records[i]!
    const key = keys[i]!
    const yields = (!key || claimed.has(key)) && may(record)
    if (key) claimed.add(key)
    if (!yields) continue
    const from = ppNameTidy(record.name)
    const to = freeName(from, other => taken.has(other), nextCase, counted)
    taken.add(ppNameKey(to))
    claimed.add(ppNameKey(to))
    renames.push({ id: record.id, from, to })
  }
  return renames
}

/** Who keeps a name: first those that were not just added, then the older one. Places in the list. */
function passOrder(records: readonly ChartRecord[], added: ReadonlySet<string>): number[] {
  const entries = records.map((record, i) => ({
    i,
    id: record.id,
    added: added.has(record.id),
    time: madeAt(record.id) ?? record.updatedAt,
  }))
  entries.sort(
    (a, b) =>
      Number(a.added) - Number(b.added) ||
      Number(a.time === undefined) - Number(b.time === undefined) ||
      (a.time ?? 0) - (b.time ?? 0) ||
      (a.time !== undefined && a.id !== b.id ? (a.id < b.id ? -1 : 1) : b.i - a.i),
  )
  return entries.map(entry => entry.i)
}
