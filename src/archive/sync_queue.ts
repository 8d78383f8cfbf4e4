/** Asks for syncs of charts without knowing how they run: the delay after writes, single pushes, deletions to send. */
import { local } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { appToast } from '../shell/toast.ts'
import type { Put } from './list_store.ts'
import { cloud } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { byItself } from './store_warning.ts'

/** The sync itself is writing the store: such a write is neither logged nor followed by another sync. */
export let qcApplying = false
/** A sync is running. */
export let qcSyncing = false
/** Another one is wanted when it ends. */
export let qcRerun = false
/** When the last one ended, in ms; 0 before the first. */
export let qcLastRun = 0

let timer: ReturnType<typeof setTimeout> | undefined

/** Asks for a sync so many ms after the last call, so that a burst of writes leads to one. */
export function qcSchedule(delay = 1200): void {
  clearTimeout(timer)
  timer = setTimeout(run, delay)
}

/** Starts a sync that waits for its delay at once: the page is about to be hidden. */
export function qcSyncWaiting(): void {
  if (timer !== undefined) run()
}

function run(): void {
  clearTimeout(timer)
  timer = undefined
  void cloud.qcSync()
}

/** For the sync: a run begins. False when another is in progress, which will then be followed by one more. */
export function qcRunBegin(): boolean {
  if (qcSyncing) {
    qcRerun = true
    return false
  }
  qcSyncing = true
  qcRerun = false
  clearTimeout(timer)
  timer = undefined
  return true
}

/** For the sync: the run has ended. One that has left something to do is followed by another at the next occasion. */
export function qcRunEnd(complete: boolean): void {
  qcSyncing = false
  qcLastRun = complete ? Date.now() : 0
}

/** For the sync: writes what came from the server. */
export function qcApply<T>(write: () => T): T {
  qcApplying = true
  try {
    return byItself(write)
  } finally {
    qcApplying = false
  }
}

/** Settles when all charts were sent that were to be sent at once. */
export let pushes: Promise<unknown> = Promise.resolve()

/**
 * Sends one saved chart, after those asked for before it, unless somebody else has signed in by then. A running sync is
 * asked to run again instead.
 */
export function qcPushNow(record: ChartRecord | null | undefined): Promise<void> | undefined {
  if (!record || !cloud.syncOn()) return undefined
  if (qcSyncing) {
    qcRerun = true
    return undefined
  }
  const user = qwNsKey('')
  const push = pushes.then(() => (user === qwNsKey('') && cloud.syncOn() ? cloud.qcPushOne(record) : undefined))
  pushes = push.catch(() => {})
  return push
}

/** The start of the last sync that left nothing to send, in ms; 0 when there was none. */
export function qcLastSync(): number {
  return Number(local.read(qwNsKey('qc_lastsync'))) || 0
}

interface Deletions {
  deleted?: readonly string[]
  back?: readonly string[]
}

/** Ids of deleted charts, under a name of their own for each user. */
function idsOf(name: string): string[] {
  const ids = local.readJson(qwNsKey(name))
  return Array.isArray(ids) ? ids.filter(id => typeof id === 'string') : []
}

/** Such a list as it is to be stored with the change that deletes charts or brings them back; none when it stays. */
function idsPut(name: string, { deleted = [], back = [] }: Deletions): Put<string>[] {
  const old = idsOf(name)
  const ids = [...new Set([...old, ...deleted])].filter(id => !back.includes(id))
  return ids.length === old.length ? [] : [{ key: qwNsKey(name), text: JSON.stringify(ids) }]
}

function write(puts: readonly Put<string>[]): void {
  for (const { key, text } of puts) local.write(key, text)
}

const PENDING = 'qc_pending_del'

/** The deleted charts that the cloud does not know to be deleted yet. */
export const qcPendingDel = () => idsOf(PENDING)
export const pendingDelPut = (change: Deletions) => idsPut(PENDING, change)
/** The deletions were sent, or the charts are back. */
export const qcUnqueueDel = (...done: readonly string[]) => write(pendingDelPut({ back: done }))

const GONE = 'qc_gone'

/** The charts deleted for good here of which the cloud may still keep something. Guests have nothing there. */
export const qcGone = () => idsOf(GONE)
export const gonePut = (change: Deletions) => (qwNsKey('') ? idsPut(GONE, change) : [])
/** The cloud has let go of them, or another device wants them. */
export const qcUnqueueGone = (...done: readonly string[]) => write(gonePut({ back: done }))

let warnedAt = Number.NEGATIVE_INFINITY

/** Says that the sign-in has expired, at most once in 10 minutes. */
export function qcWarnAuth(): void {
  if (Date.now() - warnedAt < 600_000) return
  warnedAt = Date.now()
  appToast('登录已过期，请重新登录后继续云同步')
}
