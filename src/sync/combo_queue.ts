/**
 * What the sync of saved comparisons and matches has to do, noted when a list is written. The sync itself is loaded when it
 * runs.
 */
import type { ComboKind, ComboRecord } from '../archive/ports.ts'
import { byItself } from '../archive/store_warning.ts'
import { local } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { gates } from '../cloud/ports.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import { runs } from './ports.ts'

export const VALID_ID = /^[\w-]{1,64}$/
const PAUSE = 6 * 3_600_000

/** Deletions that the cloud does not know of yet. */
export function pending(): string[] {
  const ids = local.readJson(qwNsKey('qc_cpend'))
  return Array.isArray(ids) ? ids.filter(id => typeof id === 'string' && VALID_ID.test(id)) : []
}

export function setPending(ids: readonly string[]): void {
  if (ids.length) local.writeJson(qwNsKey('qc_cpend'), ids.slice(-2000))
  else local.remove(qwNsKey('qc_cpend'))
}

/** The service keeps no combos: it is asked again some hours later. */
export function pause(): void {
  local.write(qwNsKey('qc_cna'), String(Date.now()))
}

/** What kept the service from taking combos may be over. */
export function clearPause(): void {
  local.remove(qwNsKey('qc_cna'))
}

/** Whether combos are kept in the cloud. */
export function qwCmbCloudOn(): boolean {
  const since = Date.now() - Number(local.read(qwNsKey('qc_cna')))
  return syncOn() && !(since >= 0 && since < PAUSE)
}

/** Whether a sync may run: also the present privacy policy must have been accepted. */
const qcCmbReady = () => qwCmbCloudOn() && gates.accepted()

let running = false
export const isRunning = (): boolean => running
/** Another run was asked for during this one. */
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
  const due = Math.abs(Date.now() - lastRun) >= 30_000 || lastUser !== QC.user()?.id
  if (!dirty && !due && !pending().length) return
  clearTimeout(timer)
  timer = setTimeout(runs.qcCmbSync, delay)
}

/** Starts one that waits for its delay at once: the page is about to be hidden. */
export function qcCmbWaiting(): void {
  if (timer !== undefined) runs.qcCmbSync()
}

/** For the sync: a run begins. False when another is under way, or when there is nothing to sync with. */
export function cmbRunBegin(): boolean {
  clearTimeout(timer)
  timer = undefined
  if (!qcCmbReady()) return false
  again = running
  if (running) return false
  running = true
  dirty = false
  lastUser = QC.user()?.id
  return true
}

/** For the sync: the run has ended. Answers whether another one was asked for. */
export function cmbRunEnd(): boolean {
  running = false
  lastRun = Date.now()
  return again
}

/** For the sync: something is left to do, at the next occasion or after a while. */
export function cmbRunAgain(delay?: number): void {
  dirty = true
  if (delay) qcCmbSoon(delay)
}

/** The list that is being written comes from the cloud. */
let applying = false

/** For the sync: writes what came from the cloud. */
export function cmbApply<T>(write: () => T): T {
  applying = true
  try {
    return byItself(write)
  } finally {
    applying = false
  }
}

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
      // where `rev` tells that it is newer, the time is that of this device alone: no other one makes the same version
      const after = (record.rev ?? 0) > (Number(was?.rev) || 0) ? 0 : (Number(was?.mt) || 0) + 1
      record.mt = Math.max(Date.now(), after)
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
