/**
 * One sync of all charts: asks the cloud for its rows, brings both sides together, stores what has changed and sends what
 * the cloud lacks. What happens meanwhile, here or there, is left for the next run.
 */
import type { Put } from '../archive/list_store.ts'
import { qwClog } from '../archive/log/log.ts'
import type { ChartRecord } from '../archive/record.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { ppChangeRecords, ppSeeRecords } from '../archive/store.ts'
import { byItself } from '../archive/store_warning.ts'
import { ppCloudExtra } from '../archive/summary.ts'
import * as queue from '../archive/sync_queue.ts'
import { ppGetTrash, trashPut } from '../archive/trash.ts'
import { ppEnsureUniqueNames } from '../archive/unique_names.ts'
import { pause } from '../base/pause.ts'
import { inSlices } from '../base/slices.ts'
import { asRecord, local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import type { ApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import type { ChartRow } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { redraw } from '../shell/ports.ts'
import { appToastLater } from '../shell/toast.ts'
import { charts, nextVersion, sentChart } from './charts.ts'
import { qcCmbSoon } from './combo_queue.ts'
import { markBzFill, readFills } from './fills.ts'
import { forgetInCloud } from './for_good.ts'
import { type ChartMerge, mergeCharts, type Push, settledCharts } from './merge.ts'
import { bindPhone, isAboutRecord, phoneNeeded, staysHere, tellLeftOut } from './refusals.ts'
import { AT_ONCE, CHANGED, type Write } from './rows.ts'
import { type RowVersion, same, versionOf } from './versions.ts'

type Charts = readonly Readonly<ChartRecord>[]

/** What has become of a run. */
interface Run {
  /** Whether the user for whom it began has left, or has switched the sync off. */
  left: () => boolean
  /** Both sides have been brought together here. */
  done: boolean
  /** The cloud has taken all that it was to get. */
  sent: boolean
  /** Why it will not take some of that later either. */
  refusal?: string
  /** Something has changed meanwhile, which the next run brings together. */
  again: boolean
  /** The page is hidden: what the cloud has brought waits until it is seen again. */
  waits: boolean
  /** How many charts have come or changed here. */
  came: number
  downloaded: number
  conflicts: number
}

const newRun = (left: Run['left']): Run => ({
  left,
  done: false,
  sent: true,
  again: false,
  waits: false,
  came: 0,
  downloaded: 0,
  conflicts: 0,
})

/**
 * When charts came last while another device may be in the middle of sending thousands, in ms; else 0. Syncs follow on each
 * other until nothing has come for a while.
 */
let cameAt = 0
const A_WHILE = 5000

/** The last run has led to new names; those after the next one must not lead to another. */
let qcTidyRound = false

/** One that is asked for during a run follows on it. */
export async function qcSync(): Promise<void> {
  void qwClog.flush()
  if (!syncOn()) return forgetInCloud().catch(() => {})
  if (!queue.qcRunBegin()) return
  const start = Date.now()
  const asked = signInMark()
  const left = () => asked !== signInMark() || !syncOn()
  const run = newRun(left)
  let failure: unknown
  try {
    await bringTogether(run)
  } catch (error) {
    // what went wrong for who has left is nothing to the next user, nor to them
    if (!left()) failure = error
    if (failure && !asRecord(error).auth) qwClog.fail(error)
  }
  const complete = run.done && run.sent && !run.waits && !failure && !left()
  if (complete && !run.again) local.write(qwNsKey('qc_lastsync'), String(start))
  queue.qcRunEnd(complete)
  // the page answers in between: with thousands of charts each of these steps takes its time
  await pause()
  if (complete && !left()) tidyNames()
  await pause()
  redrawRecords()
  redraw.qcAcctBar()
  void qwClog.flush()
  if (asRecord(failure).auth) return queue.qcWarnAuth()
  if (phoneNeeded(failure)) return bindPhone()
  qcCmbSoon(0)
  if (run.done && !left()) tell(run)
  if (run.came > (cameAt ? 0 : AT_ONCE)) cameAt = Date.now()
  else if (Date.now() - cameAt >= A_WHILE) cameAt = 0
  if (run.again || queue.qcRerun) queue.qcSchedule()
  else if (cameAt) queue.qcSchedule(A_WHILE)
}

function tidyNames(): void {
  const merged = new Map(ppSeeRecords().map(record => [record.id, record.updatedAt ?? 0]))
  const tidy = () => byItself(() => ppEnsureUniqueNames({ merged, delay: 2200 }))
  if (qcTidyRound) queue.qcApply(tidy)
  qcTidyRound = !qcTidyRound && tidy() > 0
}

function tell({ sent, refusal, downloaded, conflicts }: Run): void {
  if (conflicts) {
    const text = qnT(
      `有 ${conflicts} 条记录在两台设备上都改过，另一版已另存为「（另一版本）」，两边都保留`,
      `${conflicts === 1 ? 'One record was' : `${conflicts} records were`} changed on two devices. The other version is kept as a record of its own.`,
    )
    appToastLater(text, 4200)
  } else if (downloaded) {
    const text = qnT(
      `已从云端恢复 / 更新 ${downloaded} 条记录`,
      `${downloaded === 1 ? 'One record' : `${downloaded} records`} restored or updated from the cloud`,
    )
    appToastLater(text)
  } else if (!sent) tellLeftOut(refusal)
}

/** Brings here what the cloud has, deletions too, and sends nothing: the cloud is about to be emptied. */
export async function takeCharts(): Promise<void> {
  const asked = signInMark()
  const run = newRun(() => asked !== signInMark())
  await bringTogether(run, false)
  if (!run.done || run.waits) throw new Error('the charts of the cloud are not here')
  // something was changed here meanwhile
  if (run.again) await takeCharts()
}

/** Without `sends` the cloud only tells. */
async function bringTogether(run: Run, sends = true): Promise<void> {
  // what fails is tried again with the next run
  await forgetInCloud().catch(() => {})
  // what is known here is read before the cloud is asked, so that its answer is never the older one
  const records = ppSeeRecords()
  const trash = ppGetTrash()
  const versions = charts.known.snapshot()
  const known = {
    ...versions,
    records,
    trash,
    deleted: new Set([...queue.qcPendingDel(), ...queue.qcGone()]),
    lastSync: versions.seen.size ? 0 : queue.qcLastSync(),
    filled: readFills(),
    extraOf: ppCloudExtra,
  }
  const heads = await charts.pullHeads()
  const settled = await inSlices(settledCharts(heads, known))
  const rows = await charts.pullWhole(heads.filter(({ cid }) => !settled.has(cid)))
  const merge = await inSlices(mergeCharts({ ...known, rows, settled, now: Date.now() }))
  if (run.left()) return
  const late = store(records, trash, merge, run)
  if (!late) return
  run.done = true
  await pause()
  if (run.left() || !sends) return
  queue.qcUnqueueDel(...merge.settled.filter(id => !late.has(id)))
  await sendDeletions(merge, run)
  const before = (id: string) => [known.seen.get(id), ...known.sent(id)]
  await sendCharts(merge, late, before, run)
}

/** Stores what the merge has changed. Answers the charts that it must leave alone; null when the device refuses. */
function store(before: Charts, trash: ChartRecord[], merge: ChartMerge, run: Run): ReadonlySet<string> | null {
  const versions = new Map(before.map(record => [record.id, versionOf(record)]))
  const plans = new Set([...merge.changes.keys(), ...merge.copies.keys(), ...merge.added.map(({ id }) => id)])
  const changes = plans.size > 0 || merge.trash.size > 0
  // another page of the app may be in use now, and must not find its charts changed while it writes
  run.waits = changes && document.visibilityState === 'hidden' && !isNativeApp()
  let late = qcLateLocal(versions, ppSeeRecords())
  if (run.waits) for (const id of [...plans, ...trash.map(record => record.id)]) late.add(id)
  const seen = () => [...merge.seen].filter(([id]) => !late.has(id))
  if (changes && !run.waits) {
    const change = (records: ChartRecord[]) => {
      late = qcLateLocal(versions, records)
      return withMerge(records, merge, late)
    }
    const also = () => [
      charts.known.seenPut(seen()),
      ...(merge.trash.size ? [mergedTrash(merge, late)] : []),
      // what another device has restored is not to be emptied any more
      ...queue.gonePut({ back: merge.added.map(({ id }) => id) }),
    ]
    if (queue.qcApply(() => ppChangeRecords(change, also)) === 'refused') return null
    const stored = ([id]: readonly [id: string, record: unknown]) => !late.has(id)
    const taken = [...merge.changes].filter(([id, record]) => record && same(versionOf(record), merge.seen.get(id)))
    run.conflicts = [...merge.copies].filter(stored).length
    run.downloaded = merge.added.filter(({ id }) => !late.has(id)).length + taken.filter(stored).length
    run.again = [...plans].some(id => late.has(id))
    run.came = merge.added.length + merge.changes.size
    charts.known.settle(seen())
  } else charts.known.noteSeen(seen())
  return late
}

/** The charts that were saved, changed or deleted here while the sync was asking the cloud. */
function qcLateLocal(before: ReadonlyMap<string, RowVersion>, records: Charts) {
  const gone = new Set(before.keys())
  const late = new Set<string>()
  for (const record of records) {
    gone.delete(record.id)
    if (!same(versionOf(record), before.get(record.id))) late.add(record.id)
  }
  for (const id of gone) late.add(id)
  return late
}

/** The list with what the merge has changed. */
function withMerge(records: readonly ChartRecord[], merge: ChartMerge, late: ReadonlySet<string>): ChartRecord[] {
  const copies = [...merge.copies].filter(([id]) => !late.has(id)).map(([, copy]) => copy)
  const added = [...copies, ...merge.added.filter(({ id }) => !late.has(id))]
  const kept = records.flatMap(record => {
    const change = late.has(record.id) ? undefined : merge.changes.get(record.id)
    return change === undefined ? [record] : change ? [change] : []
  })
  return [...added, ...kept]
}

/** The trash as it stands, for something may have been deleted since the sync began, with what the merge has changed. */
function mergedTrash({ trash }: ChartMerge, late: ReadonlySet<string>): Put<string> {
  const old = ppGetTrash()
  const merged = old.flatMap(record => {
    const change = late.has(record.id) ? undefined : trash.get(record.id)
    return change === undefined ? [record] : change ? [change] : []
  })
  return trashPut(merged, old)
}

async function sendDeletions({ toDelete }: ChartMerge, run: Run): Promise<void> {
  const writesOf = (batch: readonly (typeof toDelete)[number][]) => {
    const ids = new Set(queue.qcPendingDel())
    const trash = new Map(ppGetTrash().map(record => [record.id, record]))
    return batch
      .filter(({ id, spare }) => spare || ids.has(id))
      .map(({ id, row }): Write<ChartRow> => {
        // without what it holds, a new row would say that it was deleted for good
        const data = row ? {} : { data: trash.get(id) ?? null }
        return { cid: id, row, change: { deleted: true, ...data, ...nextVersion(row) } }
      })
  }
  await sendAll(run, toDelete, writesOf, id => queue.qcUnqueueDel(id))
}

/** Charts that the cloud does not take as they are, with their versions: it is not asked again before they change. */
const refused = new Map<string, RowVersion>()

/** `before`: the versions of a chart that the cloud was known to have, or had been sent, when the run began. */
async function sendCharts(
  { toPush }: ChartMerge,
  late: ReadonlySet<string>,
  before: (id: string) => readonly (RowVersion | undefined)[],
  run: Run,
): Promise<void> {
  const { known } = charts
  // with thousands of charts people open another tab meanwhile, which has the same ones to send
  const isSentElsewhere = (record: Readonly<ChartRecord>) => {
    const isThis = (version: RowVersion | null | undefined) => same(version, versionOf(record))
    return [known.seen(record.id), ...known.sent(record.id)].some(isThis) && !before(record.id).some(isThis)
  }
  const fills = new Map(toPush.map(({ id, fill }) => [id, fill]))
  const writesOf = (batch: readonly Push[]) => {
    const saved = new Map(ppSeeRecords().map(record => [record.id, record]))
    return batch.flatMap(({ id, row }): Write<ChartRow>[] => {
      const record = saved.get(id)
      if (!record || same(versionOf(record), refused.get(id))) return []
      // the next run sees whether it has arrived
      const elsewhere = !row && isSentElsewhere(record)
      run.again ||= elsewhere
      return elsewhere ? [] : [{ cid: id, row, change: sentChart(record) }]
    })
  }
  const taken = (id: string) => {
    const fill = fills.get(id)
    if (fill) markBzFill(id, fill)
  }
  const open = toPush.filter(({ id }) => !late.has(id))
  // before a version is written over, its copy is there
  for (const copies of [true, false])
    await sendAll(
      run,
      open.filter(({ copy }) => Boolean(copy) === copies),
      writesOf,
      taken,
    )
}

/** Sends what `writesOf` makes of the items, a few at a time; `taken` gets the ids that the cloud has taken. */
async function sendAll<T>(
  run: Run,
  items: readonly T[],
  writesOf: (batch: readonly T[]) => Write<ChartRow>[],
  taken: (id: string) => void,
): Promise<void> {
  for (let i = 0; i < items.length; i += AT_ONCE) {
    if (run.left()) throw new Error('the user has left')
    const writes = writesOf(items.slice(i, i + AT_ONCE))
    const answers = await charts.send(writes)
    if (run.left()) throw new Error('the user has left')
    const failures = answers.filter((answer): answer is ApiError => answer instanceof Error)
    for (const [n, { cid, change }] of writes.entries()) {
      const answer = answers[n]!
      const error = answer === CHANGED ? { conflict: true } : answer instanceof Error ? answer : undefined
      qwClog.res(cid, !error, error)
      if (answer === CHANGED) run.again = true
      else if (!(answer instanceof Error)) taken(cid)
      else if (isAboutRecord(answer)) {
        refused.set(cid, change)
        run.refusal ||= staysHere(answer)
      }
    }
    if (failures.length) run.sent = false
    // whatever else there is would fail in the same way
    const stop = failures.find(failure => !isAboutRecord(failure))
    if (!stop) continue
    run.refusal ||= staysHere(stop)
    throw stop
  }
}
