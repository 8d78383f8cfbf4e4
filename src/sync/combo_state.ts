/** Whether a saved comparison or match is in the cloud as it is here. */
import type { ComboRecord, SyncState } from '../archive/ports.ts'
import { comboVersion } from './combo_merge.ts'
import { isRunning, qwCmbCloudOn } from './combo_queue.ts'
import { Known } from './marks.ts'
import { same } from './versions.ts'

export const comboMarks = new Known('qc_cseen', 'qc_csent')

export function cmbSyncState(combo: ComboRecord): SyncState {
  if (!qwCmbCloudOn()) return 'off'
  if (same(comboMarks.seen(combo.id), comboVersion(combo))) return 'synced'
  return isRunning() ? 'syncing' : 'pending'
}
