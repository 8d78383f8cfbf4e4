/**
 * Tells the service what became of saved charts on this device and whether that reached the cloud, for whoever looks into a
 * chart that did not arrive. Nothing of a chart goes along but its id. A log that fails disturbs nobody.
 */
import { asRecord, local } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { device } from '../../cloud/ports.ts'
import { QC } from '../../cloud/qc.ts'
import { randomText } from '../../cloud/request.ts'
import { syncOptOut } from '../../cloud/sync_switch.ts'
import { APP_LANG } from '../../i18n/lang.ts'
import { APP_VERSION } from '../../shell/mode.ts'
import { cloud, writes } from '../ports.ts'
import type { ChartRecord } from '../record.ts'
import { ppSeeRecords, seeRecord } from '../store.ts'
import { qcLastSync, qcPendingDel } from '../sync_queue.ts'
import { ppGetTrash } from '../trash.ts'
import { type Context, changes, SINGLE, sourceOf } from './changes.ts'
import {
  type Candidate,
  type ChartLogEntry,
  cleanId,
  enqueue,
  errWhy,
  KEYS,
  numberAt,
  outcomes,
  queue,
  why,
} from './entries.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
/** How many entries go at once. */
const BATCH = 100

function add(candidates: readonly Candidate[]): void {
  if (!candidates.length) return
  enqueue(candidates)
  schedule(MINUTE)
}

let context: (Context & { at: number }) | undefined

/** Says where the next write comes from; without anything, there is none after all. */
function ctx(about?: Partial<Context>): void {
  context = about && { act: '', src: '', sub: '', ...about, at: Date.now() }
}

interface Write {
  before: () => readonly ChartRecord[]
  after: () => readonly ChartRecord[]
  from?: Context
  user?: string
}

/** Comparing thousands of charts takes longer than writing them, so writes in quick succession are compared once, later. */
const REST = 3000
let waiting: Write | undefined
let comparing: ReturnType<typeof setTimeout> | undefined

function diff(before: () => readonly ChartRecord[], after: () => readonly ChartRecord[]): void {
  const from = context && Date.now() - context.at <= REST ? context : undefined
  context = undefined
  if (from || waiting?.from) compare()
  waiting = { before: waiting?.before ?? before, after, from, user: QC.user()?.id }
  clearTimeout(comparing)
  comparing = setTimeout(compare, REST)
}

function compare(): void {
  clearTimeout(comparing)
  const write = waiting
  waiting = undefined
  // the trash and the reasons are by now those of somebody else
  if (write && write.user === QC.user()?.id) add(changes(write.before(), write.after(), write.from))
}

interface Options {
  src?: string
  sub?: string
  n?: number
}

/** Something was done with a chart that did not change it. */
function act(action: string, id: string, { src = '', sub, n }: Options = {}): void {
  const record = seeRecord(id)
  const off = why()
  let end = { synced: false, why: off || (record ? 'pending' : 'na') }
  if (src === 'famous') end = { synced: false, why: 'na' }
  else if (record && cloud.holds(record)) end = { synced: true, why: '' }
  add([{ cid: id || '*', act: action, src: src || (record ? sourceOf(record) : ''), sub, n, end }])
}

function actMany(action: string, ids: readonly string[], options: Options = {}): void {
  const known = ids.filter(Boolean)
  for (const id of known.slice(0, SINGLE)) act(action, id, options)
  if (known.length > SINGLE) act(action, '*', { ...options, n: known.length - SINGLE })
}

/** One chart was sent to the cloud, or was not. */
function res(id: string, ok: boolean, error?: unknown): void {
  // that it has arrived shows in the version that the cloud has, unless something went wrong before
  if (ok && !local.read(KEYS.outcomes)?.includes(`"${cleanId(id)}"`)) return
  const known = Object.entries({ ...outcomes(), [cleanId(id)]: { ok, why: ok ? '' : errWhy(error), at: Date.now() } })
  known.sort(([, a], [, b]) => (Number(b?.at) || 0) - (Number(a?.at) || 0))
  local.writeJson(KEYS.outcomes, Object.fromEntries(known.slice(0, 500)))
  if (!ok) fail(error)
}

/** A whole sync has failed. */
function fail(error: unknown): void {
  local.writeJson(KEYS.lastError, { err: errWhy(error), errAt: Date.now() })
}

/** How things stand on this device. */
function state() {
  const records = ppSeeRecords()
  const { err = '', errAt = 0 } = asRecord(local.readJson(KEYS.lastError))
  return {
    localN: records.length,
    trashN: ppGetTrash().length,
    pendN: records.filter(record => !cloud.holds(record)).length,
    toggle: { 1: 'on', 0: 'off' }[local.read('qc_sync') ?? ''] ?? 'unset',
    optout: syncOptOut(),
    why: why(),
    lastSync: qcLastSync(),
    lastErr: err,
    lastErrAt: errAt,
    dropped: numberAt(KEYS.dropped),
    lang: APP_LANG,
    syncOn: cloud.syncOn(),
    verified: QC.idOK(),
  }
}

function deviceId(): string {
  const kept = local.readJson(KEYS.device)
  if (typeof kept === 'string' && /^[a-z0-9]{8,24}$/.test(kept)) return kept
  const id = randomText(12)
  local.writeJson(KEYS.device, id)
  return id
}

let next: ReturnType<typeof setTimeout> | undefined
let sending = false
let sentAt = 0

function schedule(delay: number): void {
  if (next) return
  const start = () => {
    next = undefined
    void flush()
  }
  next = setTimeout(start, Math.max(delay, 1000))
}

/**
 * What is known now of the entries' way to the cloud. An open one waits for the sync for five minutes; one of another user
 * waits for them for a month.
 */
function settled(entries: readonly ChartLogEntry[], now: number): { left: ChartLogEntry[]; ready: ChartLogEntry[] } {
  const user = QC.user()?.id
  const known = outcomes()
  const records = new Map(ppSeeRecords().map(record => [record.id, record]))
  const deletions = new Set(qcPendingDel())
  const ready: ChartLogEntry[] = []
  const left: ChartLogEntry[] = []
  for (const entry of entries) {
    const { cid, act: action, at, uid, pend } = entry
    // what a guest has done is nobody's business, whoever signs in here later
    if (!uid) continue
    const foreign = uid !== user
    if (foreign && now - at > 30 * DAY) continue
    const end = foreign || !pend ? undefined : endOf()
    const next = end ? { ...entry, ...end, pend: 0 as const } : entry
    left.push(next)
    if (!foreign && !next.pend) ready.push(next)

    function endOf(): { synced: boolean; why: string } | undefined {
      const outcome = known[cid]
      const record = records.get(cid)
      if (outcome && outcome.at >= at) return { synced: outcome.ok, why: outcome.why }
      const gone = action === 'delete' && now - at > 10_000 && !deletions.has(cid)
      if (gone || (action !== 'delete' && record && cloud.holds(record))) return { synced: true, why: '' }
      return now - at < 5 * MINUTE ? undefined : { synced: false, why: 'pending' }
    }
  }
  return { left, ready }
}

/** Sends what is ready. `force` does not wait until a minute has gone by since the last time. */
async function flush(force = false): Promise<unknown> {
  const now = Date.now()
  if (!QC.base || !QC.loggedIn() || numberAt(KEYS.pausedTill) > now) return null
  const rest = sentAt + MINUTE - now
  if (sending || (!force && rest > 0)) {
    schedule(sending ? MINUTE : rest)
    return null
  }
  compare()
  const entries = queue()
  const { left, ready } = settled(entries, now)
  if (left.length < entries.length || left.some((entry, i) => entry !== entries[i])) local.writeJson(KEYS.queue, left)
  const user = QC.user()?.id
  const open = left.some(({ pend, uid }) => pend && uid === user)
  const batch = ready.slice(0, BATCH)
  const status = state()
  const sig = JSON.stringify(status)
  const told = asRecord(local.readJson(KEYS.status))
  if (!force && !batch.length && told.sig === sig && now - Number(told.at) < 6 * HOUR) {
    if (open) schedule(MINUTE)
    return null
  }
  sending = true
  sentAt = now
  try {
    const items = batch.map(({ k: _, uid: __, pend: ___, ...item }) => item)
    const body = { dev: deviceId(), plat: device._plat(), ver: APP_VERSION, state: status, items }
    const answer = asRecord(await QC.ask('POST /chart-log', body))
    taken(answer, new Set(batch.map(({ k }) => k)), sig)
    if (answer.off !== true && (open || ready.length > batch.length)) schedule(MINUTE)
    return answer
  } catch {
    schedule(2 * MINUTE)
    return null
  } finally {
    sending = false
  }
}

function taken({ ok, off }: Record<string, unknown>, sent: ReadonlySet<string>, sig: string): void {
  const now = Date.now()
  if (off === true) {
    local.writeJson(KEYS.pausedTill, now + DAY)
    local.writeJson(KEYS.queue, queue().slice(-BATCH))
    return
  }
  // others have been added meanwhile
  local.writeJson(
    KEYS.queue,
    queue().filter(({ k }) => !sent.has(k)),
  )
  if (ok !== true) return
  local.writeJson(KEYS.status, { sig, at: now })
  local.remove(KEYS.dropped)
}

export const qwClog = { diff, act, actMany, res, fail, flush, state, why, errWhy, ctx, queue }

/** Called once, where there is a service. */
export function startChangeLog(): void {
  writes.provide({ diff, ctx, actMany })
  setTimeout(flush, 8000)
  onVisible('change log', () => flush())
  window.addEventListener('online', () => flush())
  window.addEventListener('pagehide', compare)
}
