/** Deletes the backup from the cloud. What was confirmed goes on with every occasion for a sync, until it is done. */
import { pushes, qcSchedule, qcSyncing } from '../archive/sync_queue.ts'
import { pause } from '../base/pause.ts'
import { local } from '../base/storage.ts'
import { undecided } from '../cloud/brought.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { _shared, ask } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import { emptying, setEmptying, syncOn } from '../cloud/sync_switch.ts'
import { appToast } from '../shell/toast.ts'
import { takeCharts } from './chart_sync.ts'
import { isRunning } from './combo_queue.ts'
import { takeCombos } from './combo_sync.ts'

/** Rejects while it is not done. */
export const emptyCloud = (): Promise<void> => _shared(`empty ${signInMark()}`, emptyOnce)

async function emptyOnce(): Promise<void> {
  const asked = signInMark()
  if (undecided()) throw new Error('some of the records here may be somebody else’s')
  // what is still on its way from here would arrive afterwards, and stay
  await pushes
  while (qcSyncing || isRunning()) await pause(200)
  // what another device has deleted since would come back from this one, and what it has saved would be gone
  await takeCharts()
  await takeCombos()
  if (asked !== signInMark() || !emptying()) throw new Error('the user has left, or has changed their mind')
  local.remove(qwNsKey('qc_lastsync'))
  try {
    await ask('POST /records/clear', { confirm: 'ALL' })
  } finally {
    // what was sent since the sync came on again may be gone with the rest
    if (asked === signInMark() && syncOn()) qcSchedule()
  }
  if (asked !== signInMark() || !emptying()) return
  setEmptying(false)
  appToast('云端的备份已删除，记录仍在本机')
}
