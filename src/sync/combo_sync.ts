/**
 * One sync of the saved comparisons and matches, after each sync of charts and soon after a change. A service may lack them:
 * then they stay on the device, and it is asked again some hours later.
 */
import { cmbChange, cmbGet } from '../archive/combos.ts'
import { type ComboKind, type ComboRecord, combos as comboCalls } from '../archive/ports.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { qcWarnAuth } from '../archive/sync_queue.ts'
import { asRecord, local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import type { ComboRow } from '../cloud/wire.ts'
import { isNativeApp } from '../shell/bridge.ts'
import { type ComboHead, type ComboMerge, comboVersion, isKnown, isSettled, mergeCombos } from './combo_merge.ts'
import * as queue from './combo_queue.ts'
import { comboMarks } from './combo_state.ts'
import { bindPhone, isAboutRecord, phoneNeeded, staysHere, tellLeftOut } from './refusals.ts'
import { AT_ONCE, CHANGED, Collection, isRow, type Write } from './rows.ts'
import { type RowVersion, rowVersion, same } from './versions.ts'

const KIND = { db: 'duibi', hp: 'hepan' } as const
const KINDS: readonly ComboKind[] = ['db', 'hp']

export const combos = new Collection<ComboRow>('combos', comboMarks, rowVersion)

/** A larger combo stays on the device. */
const LARGEST = 90 * 1024
/** How many rows one run writes. */
const WRITES = 60

export async function qcCmbSync(): Promise<void> {
  if (!queue.cmbRunBegin()) return
  const asked = signInMark()
  const run: Run = { left: () => asked !== signInMark() || !syncOn(), more: false }
  const start = Date.now()
  try {
    await bringTogether(run)
    if (!run.left() && !run.more && run.refusal === undefined) local.write(qwNsKey('qc_clast'), String(start))
  } catch (error) {
    run.failure = asRecord(error)
  }
  const again = queue.cmbRunEnd()
  // the next user may have asked for theirs meanwhile
  if (run.left()) return queue.cmbRunAgain(again ? 1200 : undefined)
  const { auth, offline, blocked, status } = run.failure ?? {}
  if (auth) return qcWarnAuth()
  if (phoneNeeded(run.failure)) return bindPhone()
  if (!offline && !blocked && (status === 404 || status === 403)) queue.pause()
  else if (run.more || again) queue.cmbRunAgain(run.more ? 3000 : 1200)
  else if (run.failure) queue.cmbRunAgain()
  comboCalls.redraw()
  if (run.refusal !== undefined) tellLeftOut(run.refusal)
}

/** Combos that the cloud does not take as they are, with their versions: it is not asked again before they change. */
const refused = new Map<string, RowVersion>()

interface Run {
  /** Whether the user for whom it began has left, or has switched the sync off. */
  left: () => boolean
  /** There is more to send, or another device was faster. */
  more: boolean
  /** The cloud does not take some combos: why it will not later either, or an empty text. */
  refusal?: string
  failure?: Partial<ApiError>
}

/** Brings here what the cloud has, deletions too, and sends nothing: the cloud is about to be emptied. */
export async function takeCombos(): Promise<void> {
  const asked = signInMark()
  try {
    await bringTogether({ left: () => asked !== signInMark(), more: false }, false)
  } catch (error) {
    // a service without combos has none to bring
    const { status } = asApiError(error)
    if (status !== 404 && status !== 403) throw error
  }
}

/** Without `sends` the cloud only tells. */
async function bringTogether(run: Run, sends = true): Promise<void> {
  // what is known here is read before the cloud is asked, so that its answer is never the older one
  const marks = combos.known.snapshot()
  const heads = await combos.pullHeads()
  const idsHere = () => new Set(KINDS.flatMap(kind => cmbGet(kind)).map(({ id }) => id))
  const before = idsHere()
  const settled = new Set(heads.filter(row => isSettled(row, before, marks)))
  const rows = [...settled, ...(await combos.pullWhole(heads.filter(row => !settled.has(row))))]
  if (run.left()) return
  const here = idsHere()
  const gone = new Set(queue.pending().filter(id => !here.has(id)))
  // a deletion does not take away what another device has written since
  const toDelete = rows.filter(row => !row.deleted && gone.has(row.cid) && isKnown(row, marks))
  const deleting = new Set(toDelete.map(({ cid }) => cid))
  queue.setPending(queue.pending().filter(id => !gone.has(id) || deleting.has(id)))

  const writes: Write<ComboRow>[] = []
  for (const kind of KINDS) {
    const mine = rows.filter(row => row.kind === KIND[kind] && !deleting.has(row.cid))
    const merge = store(kind, mine, marks)
    // what could not be stored here is as unknown as before
    if (!merge && sends) continue
    if (!merge) throw new Error('the combos of the cloud are not here')
    combos.known.noteSeen(mine.map(row => [row.cid, rowVersion(row)]))
    toDelete.push(...merge.toDelete)
    const saved = new Map(cmbGet(kind).map(record => [record.id, record]))
    for (const { id, row } of merge.toPush) writes.push(...changeOf(saved.get(id), row, KIND[kind]))
  }
  // no list shows deleted ones: nothing of them is kept
  const deletion = (row: ComboHead) => ({ deleted: true, data: null, rev: rowVersion(row).rev + 1, cupd: Date.now() })
  const deletions = toDelete.map(row => ({ cid: row.cid, row, change: deletion(row) }))
  if (sends) await send([...deletions, ...writes], run)
}

/** Merges into the list as it stands now; null when the device could not store it. */
function store(
  kind: ComboKind,
  rows: readonly ComboHead[],
  marks: Parameters<typeof mergeCombos>[2],
): ComboMerge | null {
  let merge: ComboMerge | null = null
  let waits = false
  const outcome = queue.cmbApply(() =>
    cmbChange(kind, list => {
      const merged = mergeCombos(list, rows, marks)
      // another page of the app may be in use now, and must not find its lists changed while it writes
      waits = merged.list !== null && document.visibilityState === 'hidden' && !isNativeApp()
      if (!waits) merge = merged
      return waits ? null : merged.list
    }),
  )
  // the next occasion is when the page is seen again
  if (waits) queue.cmbRunAgain()
  if (outcome === 'stored') redrawRecords()
  return outcome === 'refused' ? null : merge
}

function changeOf(record: ComboRecord | undefined, row: ComboHead | null, kind: string): Write<ComboRow>[] {
  if (!record || !queue.VALID_ID.test(record.id)) return []
  const text = JSON.stringify(record)
  if (new Blob([text]).size > LARGEST) return []
  const { rev, cupd } = comboVersion(record)
  if (same({ rev, cupd }, refused.get(record.id))) return []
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
    if (done.size) queue.setPending(queue.pending().filter(id => !done.has(id)))
    for (const [n, { cid, change }] of batch.entries()) {
      const answer = answers[n]!
      if (!(answer instanceof Error)) continue
      // whatever else there is would fail in the same way
      if (!isAboutRecord(answer)) throw answer
      refused.set(cid, change)
      run.refusal ||= staysHere(answer)
    }
  }
}
