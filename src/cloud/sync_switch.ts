/**
 * The switch for the cloud sync: on, off, or never chosen. It is that of who is signed in; each person of a device has a choice
 * of their own.
 */
import { local } from '../base/storage.ts'
import { undecided } from './brought.ts'
import { qwNsKey } from './keys.ts'
import { received } from './ports.ts'
import { session } from './session.ts'

const OPT_OUT = 'qc_sync_optout'

/** Whether the switch is on. */
export function syncWanted(): boolean {
  return local.read('qc_sync') === '1' && session() !== null
}

/** Whether records are sent: not before the user has been asked about those of a guest. */
export function syncOn(): boolean {
  return syncWanted() && !undecided()
}

/** The user has switched it off themselves. Earlier versions noted that for the device: it was who is signed in there. */
export function syncOptOut(): boolean {
  return [OPT_OUT, qwNsKey(OPT_OUT)].some(key => local.read(key) === '1')
}

/** Nobody has switched it off: the service takes nothing before the user has bound a phone. */
export function syncAwaitsPhone(): boolean {
  return local.read('qc_sync') === '0' && !syncOptOut()
}

export function setSync(on: boolean): void {
  local.write('qc_sync', on ? '1' : '0')
  if (on) for (const key of [OPT_OUT, qwNsKey(OPT_OUT)]) local.remove(key)
  received.account()
}

/** The user switches it off: it does not come on by itself again, also when they come back after others. */
export function setSyncOptOut(): void {
  local.write(qwNsKey(OPT_OUT), '1')
  setSync(false)
}

/** The user leaves, and the next one chooses anew. */
export function clearSync(): void {
  const own = qwNsKey(OPT_OUT)
  if (own !== OPT_OUT && syncOptOut() && local.write(own, '1')) local.remove(OPT_OUT)
  local.remove('qc_sync')
}
