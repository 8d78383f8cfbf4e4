/** The user's switch for the cloud sync: on, off, or never chosen. */
import { local } from '../base/storage.ts'
import { undecided } from './brought.ts'
import { session } from './session.ts'

export function syncOn(): boolean {
  return local.read('qc_sync') === '1' && session() !== null && !undecided()
}

/** Whether its user has ever decided. Until then it comes on by itself, once it is certain who they are. */
export function syncChosen(): boolean {
  return local.read('qc_sync') !== null || local.read('qc_sync_optout') === '1'
}

export function setSync(on: boolean): void {
  local.write('qc_sync', on ? '1' : '0')
  if (on) local.remove('qc_sync_optout')
}

/** The user has switched it off themselves: it does not come on by itself again. */
export function setSyncOptOut(): void {
  local.write('qc_sync_optout', '1')
}

/** Back to never chosen, for the next user. */
export function clearSync(): void {
  local.remove('qc_sync')
}
