/**
 * Brings what was stored under old rules of casting up to the present ones, once for each chart: some seconds after the
 * start, in short slices, and never over a chart that has changed meanwhile or is being edited.
 */
import { pause } from '../../base/pause.ts'
import { whenStill } from '../../base/press.ts'
import { atRest, inSlices } from '../../base/slices.ts'
import { asRecord, local } from '../../base/storage.ts'
import { shownChart, writes } from '../ports.ts'
import type { ChartRecord } from '../record.ts'
import { redrawRecords } from '../redraw.ts'
import { ppReplaceRecords, ppSeeRecords, seeRecord } from '../store.ts'
import { byItself } from '../store_warning.ts'
import { qcApplying, qcSyncing } from '../sync_queue.ts'
import {
  type FixPlan,
  type FixRule,
  QW_FIX_RULE,
  QW_FIX_RULE_S,
  qwFixApply,
  qwFixLogMerge,
  qwFixLogOf,
  qwFixPlan,
  qwFixPlanSouth,
  withTexts,
} from './plan.ts'

/** How the last run went, for whoever looks into a chart that is not as expected. Kept for the device, not for a user. */
const QWF_KEY = 'qw_fix_zi23'

/** How many ids the notes of a run hold. */
const NOTED = 50

interface Counts {
  /** Charts that a rule concerns, and what became of them. */
  changed: number
  ok: number
  fail: number
  /** Changed meanwhile, or being edited: left to the next run. */
  deferred: number
  done: number
  review: number
  reviewIds: string[]
  lastFixed: string[]
}

export interface FixRun extends Counts {
  scanned: number
  skipped: number
  /** Charts whose texts alone were renewed. */
  refreshed: number
  failIds: { id: string; why: string }[]
  south: Counts
}

const counts = (): Counts => ({
  changed: 0,
  ok: 0,
  fail: 0,
  deferred: 0,
  done: 0,
  review: 0,
  reviewIds: [],
  lastFixed: [],
})

/** What is to be done to a chart of this version. */
interface Item {
  rev?: number
  updatedAt?: number
  south?: FixPlan
  zi?: FixPlan
  refresh?: FixPlan
}

let busy = false
/** When the last run ended, in ms. */
let ready = 0

/** `force` also takes charts whose fix was undone. Null when a run is under way. */
export async function qwChartFixRun({
  ids,
  force = false,
}: {
  ids?: string[]
  force?: boolean
} = {}): Promise<FixRun | null> {
  if (busy) return null
  busy = true
  try {
    const run: FixRun = { ...counts(), scanned: 0, skipped: 0, refreshed: 0, failIds: [], south: counts() }
    const items = await inSlices(scan(run, ids && new Set(ids), force), undefined, atRest)
    // a long list takes its time to be written: no thumb is to get stuck on it
    await new Promise<void>(done => whenStill({}, done))
    // its merge would find other versions than those that were looked at
    for (let i = 0; qcSyncing && i < 40; i++) await pause(1500)
    apply(run, items)
    keepState(run)
    return run
  } finally {
    ready = Date.now()
    busy = false
  }
}

function* scan(
  run: FixRun,
  ids: ReadonlySet<string> | undefined,
  force: boolean,
): Generator<number, Map<string, Item>> {
  const items = new Map<string, Item>()
  for (const record of ppSeeRecords()) {
    const { id, rev, updatedAt } = record
    if (ids && !ids.has(id)) continue
    run.scanned++
    const item: Item = { rev, updatedAt }
    const south = qwFixPlanSouth(record)
    const zi = qwFixPlan(record)
    if (countSouth(run.south, record, south, force)) item.south = south
    if (countZi(run, record, zi, force)) item[zi.h23 && (force || record.rv !== QW_FIX_RULE) ? 'zi' : 'refresh'] = zi
    if (item.south || item.zi || item.refresh) items.set(id, item)
    yield run.scanned
  }
  return items
}

function note(run: Counts, id: string): void {
  run.review++
  if (run.reviewIds.length < NOTED) run.reviewIds.push(id)
}

/** Counts a plan; true when it is to be carried out. */
function countSouth(run: Counts, { id, sr, fixHold }: Readonly<ChartRecord>, plan: FixPlan, force: boolean): boolean {
  const { act, why, review } = plan
  const fixes = act === 'fix' && (force || fixHold !== QW_FIX_RULE_S)
  if (fixes) run.changed++
  else if (act === 'fail') run.fail++
  else if (review) note(run, id)
  else if (act === 'fix' || sr || why === 'pillars_new') run.done++
  return fixes
}

function countZi(run: FixRun, { id, rv, fixHold }: Readonly<ChartRecord>, plan: FixPlan, force: boolean): boolean {
  const { act, why, h23, stale, review } = plan
  if (act === 'fail') {
    run.fail++
    if (run.failIds.length < NOTED) run.failIds.push({ id, why })
    return false
  }
  if (act === 'skip' || (fixHold === QW_FIX_RULE && !force)) {
    run.skipped++
    if (review) note(run, id)
    return false
  }
  if (h23 && (force || rv !== QW_FIX_RULE)) {
    run.changed++
    return true
  }
  if (rv === QW_FIX_RULE) run.done++
  // an undone fix has its old texts back
  return stale === true && !fixHold
}

function apply(run: FixRun, items: ReadonlyMap<string, Item>): void {
  if (!items.size) return
  const at = new Date().toISOString()
  const left = new Set(items.keys())
  const editing = shownChart.editing()
  const fix = (record: ChartRecord) => {
    const { rev, updatedAt, south, zi, refresh } = items.get(record.id)!
    if (record.rev !== rev || record.updatedAt !== updatedAt || record.id === editing) return null
    left.delete(record.id)
    let fixed = south ? qwFixApply(record, QW_FIX_RULE_S, south, at) : record
    if (zi) fixed = qwFixApply(fixed, QW_FIX_RULE, zi, at)
    return refresh ? withTexts(fixed, refresh.extra) : fixed
  }
  const { outcome, replaced } = byItself(() => ppReplaceRecords(new Set(items.keys()), fix))
  for (const [id, { south, zi, refresh }] of items) {
    const end = left.has(id) ? 'deferred' : outcome === 'stored' ? 'ok' : 'fail'
    if (south) tally(run.south, id, end)
    if (zi) tally(run, id, end)
    if (zi && end === 'fail' && run.failIds.length < NOTED) run.failIds.push({ id, why: 'store_full' })
    if (refresh && end === 'ok') run.refreshed++
  }
  if (outcome === 'stored' && replaced.length) redrawRecords()
}

function tally(run: Counts, id: string, end: 'deferred' | 'ok' | 'fail'): void {
  run[end]++
  if (end === 'ok' && run.lastFixed.length < 20) run.lastFixed.push(id)
}

/** The notes of the last run; null when there was none. */
export function qwChartFixState(): Record<string, unknown> | null {
  const state = asRecord(local.readJson(QWF_KEY))
  return state.rule === QW_FIX_RULE ? state : null
}

function keepState(run: FixRun): void {
  const old = qwChartFixState() ?? {}
  const now = new Date().toISOString()
  const since = (then: Record<string, unknown>, now: Counts) => ({
    totalOk: (Number(then.totalOk) || 0) + now.ok,
    lastFixed: now.ok ? now.lastFixed : (then.lastFixed ?? []),
  })
  const south = { rule: QW_FIX_RULE_S, ...run.south, ...since(asRecord(old.south), run.south) }
  const runs = (Number(old.runs) || 0) + 1
  local.writeJson(QWF_KEY, {
    rule: QW_FIX_RULE,
    first: old.first ?? now,
    last: now,
    runs,
    ...run,
    ...since(old, run),
    south,
  })
}

/** What is saved from now on is cast by the present rule; what the sync writes is left as the cloud has it. */
function qwChartFixKeep(records: ChartRecord[]): void {
  if (qcApplying || !ready) return
  for (const record of records) {
    const { rv, fixHold, cal, updatedAt = 0 } = record
    if (!rv && fixHold !== QW_FIX_RULE && cal !== 'ganzhi' && updatedAt >= ready) record.rv = QW_FIX_RULE
  }
}

writes.provide({ qwChartFixKeep })

type Restored = { ok: false; why: 'not_found' | 'no_fixlog' | 'store_full' } | { ok: true }

/** Takes the fix of one chart back, and keeps the rule away from it. */
export function qwChartFixRestore(id: string, rule: FixRule = QW_FIX_RULE): Restored {
  const found = seeRecord(id)
  if (!found) return { ok: false, why: 'not_found' }
  if (!qwFixLogOf(found, rule)) return { ok: false, why: 'no_fixlog' }
  const { outcome } = ppReplaceRecords(new Set([id]), record => {
    const entry = qwFixLogOf(record, rule)
    if (!entry) return null
    const { stored, gan } = entry.before
    const fixLog = qwFixLogMerge(record.fixLog, { ...entry, restoredAt: new Date().toISOString() })
    const back: ChartRecord = { ...record, ...stored, fixLog, fixHold: rule }
    if (gan && record.gan) back.gan = [...gan, ...record.gan.slice(4)]
    delete back[rule === QW_FIX_RULE ? 'rv' : 'sr']
    return back
  })
  return outcome === 'stored' ? { ok: true } : { ok: false, why: 'store_full' }
}
