/** Plugs the sync in. */
import { cloud } from '../archive/ports.ts'
import { qcLastRun, qcSyncWaiting, qcWarnAuth } from '../archive/sync_queue.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { sync } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { syncOn } from '../cloud/sync_switch.ts'
import { redraw } from '../shell/ports.ts'
import { qcSync } from './chart_sync.ts'
import { charts, holds, restore } from './charts.ts'
import { qcPushOne } from './push_one.ts'
import { rowVersion } from './versions.ts'

/** Syncs when the last sync is at least so many ms old. The session is renewed first, so that the user is asked in time. */
export async function qcSyncIfStale(minAge: number): Promise<void> {
  const age = Date.now() - qcLastRun
  // a clock that was put back must not hold up the sync
  if (!QC.loggedIn() || (age >= 0 && age < minAge)) return
  await QC.refresh()
  if (QC.loggedIn()) return qcSync()
  redraw.qcAcctBar()
  redrawRecords()
  qcWarnAuth()
}

export { qcSyncWaiting }

/** Called once. */
export function startSync(): void {
  cloud.provide({
    syncOn,
    qcSync,
    qcPushOne,
    holds,
    restore,
    listDeleted: () => charts.listDeleted(),
    noteSeen: versions => charts.known.noteSeen(Object.entries(versions).map(([id, version]) => [id, rowVersion(version)])),
  })
  sync.provide({ offered: () => true, switchedOn: () => void qcSync() })
}
