/**
 * One sync of the saved comparisons and matches, after each sync of charts and soon after a change. A service may lack them:
 * then they stay on the device, and it is asked again some hours later.
 */
import { cmbChange, cmbGet } from '../archive/combos.ts'
import { type ComboKind, type ComboRecord, combos as comboCalls } from '../archive/ports.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { qcWarnAuth } from '../archive/sync_queue.ts'
import { asRecord, local } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { qwNsKey } from '../cloud/keys.ts'
import type { ApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import type { ComboRow } from '../cloud/wire.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { type ComboMerge, comboVersion, isKnown, mergeCombos } from './combo_merge.ts'
import { Known } from './marks.ts'
import { policy } from './ports.ts'
import { CHANGED, Collection, isRow, type Write } from './rows.ts'
import { rowVersion, same } from './versions.ts'

const KIND = { db: 'duibi', hp: 'hepan' } as const
const KINDS: readonly ComboKind[] = ['db', 'hp']

const combos = new Collection<ComboRow>('combos', new Known('qc_cseen', 'qc_csent'), rowVersion)

const VALID_ID = /^[\w-]{1,64}$/
/** A larger combo stays on the device. */
const LARGEST = 90 * 1024
/** How many rows one run writes, and how many at the same time. */
const [WRITES, AT_ONCE] = [60, 6]
const PAUSE = 6 * 3_600_000

/** Deletions that the cloud does not know of yet. */
function pending(): string[] {
  const ids = local.readJson(qwNsKey('qc_cpend'))
  return Array.isArray(ids) ? ids.filter(id => typeof id === 'string' && VALID_ID.test(id)) : []
}

function setPending(ids: readonly string[]): void {
  if (ids.length) local.writeJson(qwNsKey('qc_cpend'), ids.slice(-2000))
  else local.remove(qwNsKey('qc_cpend'))
}

/** Whether the service has said lately that it keeps no combos. */
function paused(): boolean {
  const since = Date.now() - Number(local.read(qwNsKey('qc_cna')))
  return since >= 0 && since < PAUSE
}

/** What kept the service from taking combos may be over. */
export function clearPause(): void {
  local.remove(qwNsKey('qc_cna'))
}

/** Whether combos are kept in the cloud. */
export function qwCmbCloudOn(): boolean {
  return syncOn() && !paused()
}

/** Whether a sync may run: also the present privacy policy must have been accepted. */
const qcCmbReady = () => qwCmbCloudOn() && policy.accepted()

/** Whether the cloud has this very version of a combo. */
export function holdsCombo(combo: ComboRecord): boolean {
  return same(combos.known.seen(combo.id), comboVersion(combo))
}

let running = false
let again = false
/** Something has changed here, or has been left to do. */
let dirty = true
let timer: ReturnType<typeof setTimeout> | undefined
let lastRun = 0
let lastUser: string | undefined

/** Asks for a sync that has something to do, or was not made for half a minute. */
export function qcCmbSoon(delay = 1500): void {
  if (!qcCmbReady()) return
  if (running) {
    again = true
    return
  }
  const due = Date.now() - lastRun >= 30_000 || lastUser !== QC.user()?.id
  if (!dirty && !due && !pending().length) return
  clearTimeout(timer)
  timer = setTimeout(qcCmbSync, delay)
}

/** Starts one that waits for its delay at once: the page is about to be hidden. */
export function qcCmbWaiting(): void {
  if (timer !== undefined) void qcCmbSync()
}

/** The list that is being written comes from the cloud. */
let applying = false

/** Marks what a write of a list changes, and queues what it takes away. */
export function qwCmbOnSet(_: ComboKind, key: string, list: ComboRecord[]): (() => void) | null {
  if (applying) return null
  const stored = local.readJson(key)
  const old = new Map(
    (Array.isArray(stored) ? (stored as ComboRecord[]) : []).map(record => [String(record?.id), record]),
  )
  let changed = false
  for (const record of list) {
    const was = old.get(record.id)
    old.delete(record.id)
    if (was && contentOf(was) === contentOf(record)) {
      if (was.mt) record.mt ??= was.mt
    } else {
      record.mt = Math.max(Date.now(), (Number(was?.mt) || 0) + 1)
      changed = true
    }
  }
  const gone = [...old.keys()].filter(id => VALID_ID.test(id))
  if (!changed && !gone.length) return null
  return () => {
    if (!QC.loggedIn()) return
    const ids = pending()
    if (gone.length) setPending([...ids, ...gone.filter(id => !ids.includes(id))])
    dirty = true
    qcCmbSoon()
  }
}

/** All of a combo but its time here, and where somebody looks at it. */
function contentOf({ cursor: _, page: __, mt: ___, ...content }: ComboRecord): string {
  return JSON.stringify(content)
}

export async function qcCmbSync(): Promise<void> {
  clearTimeout(timer)
  timer = undefined
  if (!qcCmbReady()) return
  if (running) {
    again = true
    return
  }
  running = true
  again = false
  dirty = false
  const asked = signInMark()
  const run: Run = { left: () => asked !== signInMark() || !syncOn(), more: false }
  const start = Date.now()
  lastUser = QC.user()?.id
  try {
    await bringTogether(run)
    if (!run.left() && !run.more) local.write(qwNsKey('qc_clast'), String(start))
  } catch (error) {
    run.failure = asRecord(error)
  }
  running = false
  lastRun = Date.now()
  if (run.left()) return
  const { auth, offline, blocked, status } = run.failure ?? {}
  if (auth) return qcWarnAuth()
  if (!offline && !blocked && (status === 404 || status === 403)) local.write(qwNsKey('qc_cna'), String(Date.now()))
  else if (run.more || again) {
    dirty = true
    qcCmbSoon(run.more ? 3000 : 1200)
  }
  comboCalls.redraw()
}

interface Run {
  /** Whether the user for whom it began has left, or has switched the sync off. */
  left: () => boolean
  /** There is more to send, or another device was faster. */
  more: boolean
  failure?: Partial<ApiError>
}

async function bringTogether(run: Run): Promise<void> {
  // what is known here is read before the cloud is asked, so that its answer is never the older one
  const marks = combos.known.snapshot()
  const rows = await combos.pullAll()
  if (run.left()) return
  const here = new Set(KINDS.flatMap(kind => cmbGet(kind)).map(({ id }) => id))
  const gone = new Set(pending().filter(id => !here.has(id)))
  // a deletion does not take away what another device has written since
  const toDelete = rows.filter(row => !row.deleted && gone.has(row.cid) && isKnown(row, marks))
  const deleting = new Set(toDelete.map(({ cid }) => cid))
  setPending(pending().filter(id => !gone.has(id) || deleting.has(id)))

  const writes: Write<ComboRow>[] = []
  for (const kind of KINDS) {
    const mine = rows.filter(row => row.kind === KIND[kind] && !deleting.has(row.cid))
    const merge = store(kind, mine, marks)
    // what could not be stored here is as unknown as before
    if (!merge) continue
    combos.known.noteSeen(mine.map(row => [row.cid, rowVersion(row)]))
    toDelete.push(...merge.toDelete)
    const saved = new Map(cmbGet(kind).map(record => [record.id, record]))
    for (const { id, row } of merge.toPush) writes.push(...changeOf(saved.get(id), row, KIND[kind]))
  }
  const deletion = (row: ComboRow) => ({ deleted: true, rev: rowVersion(row).rev + 1, cupd: Date.now() })
  const deletions = toDelete.map(row => ({ cid: row.cid, row, change: deletion(row) }))
  await send([...deletions, ...writes], run)
}

/** Merges into the list as it stands now; null when the device could not store it. */
function store(
  kind: ComboKind,
  rows: readonly ComboRow[],
  marks: Parameters<typeof mergeCombos>[2],
): ComboMerge | null {
  let merge: ComboMerge | null = null
  let waits = false
  applying = true
  try {
    const outcome = cmbChange(kind, list => {
      const merged = mergeCombos(list, rows, marks)
      // another page of the app may be in use now, and must not find its lists changed while it writes
      waits = merged.list !== null && document.visibilityState === 'hidden' && !isNativeApp()
      if (!waits) merge = merged
      return waits ? null : merged.list
    })
    // the next occasion is when the page is seen again
    if (waits) dirty = true
    if (outcome === 'stored') redrawRecords()
    return outcome === 'refused' ? null : merge
  } finally {
    applying = false
  }
}

function changeOf(record: ComboRecord | undefined, row: ComboRow | null, kind: string): Write<ComboRow>[] {
  if (!record || !VALID_ID.test(record.id)) return []
  const text = JSON.stringify(record)
  if (new Blob([text]).size > LARGEST) return []
  const { rev, cupd } = comboVersion(record)
  const change = { data: JSON.parse(text), rev, cupd: cupd || Date.now(), deleted: false, ...(!row && { kind }) }
  return [{ cid: record.id, row, change }]
}

async function send(writes: readonly Write<ComboRow>[], run: Run): Promise<void> {
  const now = writes.slice(0, WRITES)
  run.more = now.length < writes.length
  for (let i = 0; i < now.length; i += AT_ONCE) {
    if (run.left()) return
    const batch = now.slice(i, i + AT_ONCE)
    const answers = await combos.send(batch)
    if (run.left()) return
    if (answers.includes(CHANGED)) run.more = true
    const done = new Set(batch.filter(({ change }, n) => change.deleted && isRow(answers[n]!)).map(({ cid }) => cid))
    if (done.size) setPending(pending().filter(id => !done.has(id)))
    const failure = answers.find((answer): answer is ApiError => answer instanceof Error)
    if (failure) throw failure
  }
}
