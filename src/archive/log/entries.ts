/** The entries of the change log that wait on this device, and why a chart is not in the cloud. */
import { asRecord, isRecord, local } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { syncOptOut } from '../../cloud/sync_switch.ts'
import { cloud } from '../ports.ts'

export interface ChartLogEntry {
  /** Unique: the time it was made, and a running number. */
  k: string
  /** The chart's id; "*" for several. */
  cid: string
  act: string
  /** Where the chart came from, and what kind of action it was. */
  src: string
  sub: string
  /** How many charts it stands for. */
  n: number
  at: number
  /** Who was signed in; empty for a guest. */
  uid: string
  /** Whether the cloud has it is not known yet. */
  pend: 0 | 1
  synced: boolean
  /** Why it is not in the cloud. */
  why: string
}

/** What an entry is made of. */
export interface Candidate {
  cid: string
  act: string
  src?: string
  sub?: string
  n?: number
  /** What is known of its way to the cloud; left out while that is open. */
  end?: { synced: boolean; why: string }
}

/** Entries that are kept. */
const KEPT = 400

export const KEYS = {
  queue: 'qw_clog_q',
  device: 'qw_clog_dev',
  outcomes: 'qw_clog_res',
  lastError: 'qw_clog_last',
  dropped: 'qw_clog_drop',
  pausedTill: 'qw_clog_off',
  status: 'qw_clog_st',
}

export const numberAt = (key: string) => Number(local.readJson(key)) || 0

export function queue(): ChartLogEntry[] {
  const entries = local.readJson(KEYS.queue)
  return Array.isArray(entries) ? entries.filter((entry): entry is ChartLogEntry => isRecord(entry)) : []
}

/** Why the sync does nothing; empty when it is on. */
export function why(): string {
  if (!QC.base) return 'nocloud'
  if (!QC.loggedIn()) return 'anon'
  if (cloud.syncOn()) return ''
  if (syncOptOut()) return 'optout'
  if (QC.needPhone()) return 'phone'
  return QC.idOK() ? 'off' : 'unverified'
}

/** What kind of failure it was. */
export function errWhy(error: unknown): string {
  const { conflict, offline, auth, status, message, data } = asRecord(error)
  if (!error) return 'error'
  if (conflict) return 'conflict'
  if (offline) return 'offline'
  if (auth || status === 401) return 'auth'
  if (status === 403) return 'forbidden'
  if (/json size|size_limit|maximum allowed/i.test(`${message} ${JSON.stringify(data ?? '')}`)) return 'big'
  if (status === 400) return 'invalid'
  if (status === 429) return 'rate'
  return Number(status) >= 500 ? 'http_5xx' : 'error'
}

export const cleanId = (id: unknown) =>
  String(id ?? '')
    .replace(/[^\w*-]/g, '')
    .slice(0, 64)

let count = 0

/** Writes entries behind those that wait; the oldest go where there are too many. */
export function enqueue(candidates: readonly Candidate[]): void {
  const reason = why()
  const at = Date.now()
  const made = candidates.map(({ cid, act, src = '', sub = '', n = 1, end }): ChartLogEntry => {
    const synced = end?.synced ?? false
    const because = synced ? '' : end ? end.why || reason || 'pending' : reason
    const k = at.toString(36) + (count++).toString(36)
    const pend = end || reason ? 0 : 1
    return { k, cid: cleanId(cid), act, src, sub, n, at, uid: QC.user()?.id ?? '', pend, why: because, synced }
  })
  const entries = [...queue(), ...made.filter(({ cid }) => cid)]
  const excess = entries.length - KEPT
  if (excess > 0) local.writeJson(KEYS.dropped, numberAt(KEYS.dropped) + excess)
  local.writeJson(KEYS.queue, entries.slice(-KEPT))
}

type Outcome = { ok: boolean; why: string; at: number }

/** What has become of single charts that were sent. */
export function outcomes(): Record<string, Outcome> {
  return asRecord(local.readJson(KEYS.outcomes)) as Record<string, Outcome>
}
