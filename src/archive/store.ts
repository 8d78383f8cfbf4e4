/** The charts of the present user. `ppSetRecords` alone writes them; whatever follows from a write is listed here. */
import { guard, runSteps, type Step } from '../base/guard.ts'
import { local, writeError } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { appDialog } from '../shell/dialog.ts'
import { qwCmbRenameSync } from './combo_names.ts'
import { CHARTS, readList, writeList } from './list_store.ts'
import { mirrorList } from './native_copy.ts'
import { cloud, writes } from './ports.ts'
import { type ChartRecord, parseRecords } from './record.ts'
import { qcApplying, qcSchedule } from './sync_queue.ts'

/** All saved charts, newest first, read afresh: change them, hand them to `ppSetRecords`, and do not keep them. */
export function ppGetRecords(): ChartRecord[] {
  return readList(qwNsKey(CHARTS))
}

let seen: { text: string | null; records: readonly Readonly<ChartRecord>[] } = { text: null, records: [] }

/**
 * The same to look at, and not to change: read anew only when the stored text is another one. For what must be quick
 * with thousands of charts, such as a tap or a change of screen.
 */
export function ppSeeRecords(): readonly Readonly<ChartRecord>[] {
  const text = local.read(qwNsKey(CHARTS))
  if (text !== seen.text) seen = { text, records: ppGetRecords().map(record => Object.freeze(record)) }
  return seen.records
}

/**
 * Replaces the saved charts. False when the device could not store them: then the old ones still stand, the user has
 * been warned, and nothing may be reported as saved.
 */
export function ppSetRecords(records: ChartRecord[]): boolean {
  guard('chart upkeep', () => writes.qwChartFixKeep(records))
  const key = qwNsKey(CHARTS)
  const text = JSON.stringify(records)
  const { stored, old } = writeList(key, text)
  if (stored) ppStoreWarn.full = false
  else ppStoreWarn(writeError())
  runSteps(AFTER_WRITE, { key, text, old, stored, before: listOf(old), records })
  return stored
}

/** What became of a change: stored, refused by the storage (the user has been told), or nothing was to be changed. */
export type Outcome = 'stored' | 'refused' | 'unchanged'

/**
 * The way to change saved charts: `change` gets the list as it stands and answers the new one, or null when there is
 * nothing to change. Reading, changing and writing are one synchronous step, so nobody else's change is lost.
 */
export function ppChangeRecords(change: (records: ChartRecord[]) => ChartRecord[] | null): Outcome {
  const changed = change(ppGetRecords())
  if (!changed) return 'unchanged'
  return ppSetRecords(changed) ? 'stored' : 'refused'
}

interface Write {
  key: string
  text: string
  /** The text that stood there before. */
  old: string
  stored: boolean
  /** The list before. Callers change records in place, so only the stored text knows it. */
  before: () => ChartRecord[]
  records: ChartRecord[]
}

const AFTER_WRITE: readonly Step<[Write]>[] = [
  ['native copy', ({ key, text, old }) => mirrorList(key, text, old.length > 2)],
  ['change log', ({ stored, before, text }) => stored && !qcApplying && writes.diff(before, listOf(text))],
  ['names in combos', ({ stored, before, records }) => stored && qwCmbHasAny() && qwCmbRenameSync(before(), records)],
  ['cloud sync', () => !qcApplying && cloud.syncOn() && qcSchedule()],
]

/** The records of a text, worked out once and only when they are asked for. */
function listOf(text: string): () => ChartRecord[] {
  let list: ChartRecord[] | undefined
  return () => {
    list ??= parseRecords(text) ?? []
    return list
  }
}

/** Whether comparisons or matches are saved. */
export function qwCmbHasAny(): boolean {
  return ['qingwu_duibi', 'qingwu_hepan'].some(key => (local.read(qwNsKey(key)) ?? '').length > 2)
}

/** Whether a storage error says that there is no room left. */
export function ppStoreFull(error: unknown): boolean {
  const { name, code } = (error ?? {}) as { name?: unknown; code?: unknown }
  return name === 'QuotaExceededError' || name === 'NS_ERROR_DOM_QUOTA_REACHED' || code === 22 || code === 1014
}

let warnedAt = 0

/** Tells the user about a failed write, at most once in 30 s. `full` says whether the last failure was a full storage. */
export function ppStoreWarn(error: unknown): void {
  ppStoreWarn.full = ppStoreFull(error)
  // the native copy has taken what the web view refused for another reason
  if (!ppStoreWarn.full && isNativeApp()) return
  if (Date.now() - warnedAt < 30_000) return
  warnedAt = Date.now()
  if (!ppStoreWarn.full) {
    window.alert(qwL3('本地存储不可用（可能是无痕模式）。', 'Local storage is unavailable (maybe private browsing).'))
    return
  }
  void appDialog({
    type: 'warn',
    title: qnT('本机存储已满', 'Storage full'),
    message: qnT(
      '本机存储已满，最近的改动没有存进本机。请清空回收站或删掉不用的记录后再试。',
      'Local storage is full; your latest changes were not saved on this device. Empty the trash or delete records you no longer need, then try again.',
    ),
  })
}
ppStoreWarn.full = undefined as boolean | undefined
