/** Plugs the sync in. What a run needs is loaded when the first one begins: guests never need it. */
import { cloud, combos } from '../archive/ports.ts'
import { redrawRecords } from '../archive/redraw.ts'
import { qcLastRun, qcWarnAuth } from '../archive/sync_queue.ts'
import { actions } from '../base/actions.ts'
import { runSteps } from '../base/guard.ts'
import { loadOnce } from '../base/load_once.ts'
import { onOtherTab } from '../base/other_tabs.ts'
import { received, sync } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { emptying, setEmptying } from '../cloud/sync_switch.ts'
import { perUser } from '../shell/ports.ts'
import { appToast, appToastLater } from '../shell/toast.ts'
import { charts, hasAll, holds, keeps, restore } from './charts.ts'
import { qwCmbOnSet } from './combo_queue.ts'
import { runs } from './ports.ts'
import { rowVersion } from './versions.ts'

export const loadRuns = loadOnce(() => import('./runs.ts'))

/** What could not be loaded waits for the next occasion, as without a network. */
const qcSync = () =>
  loadRuns().then(
    runs => (emptying() ? runs.emptyCloud().catch(() => {}) : runs.qcSync()),
    () => {},
  )

/** Syncs when the last sync is at least so many ms old. The session is renewed first, so that the user is asked in time. */
export async function qcSyncIfStale(minAge: number): Promise<void> {
  const age = Date.now() - qcLastRun
  // a clock that was put back must not hold up the sync
  if (!QC.loggedIn() || (age >= 0 && age < minAge)) return
  await QC.refresh()
  await QC.finishDeletion().catch(() => {})
  // where the session has ended, the page has heard of it
  if (!QC.loggedIn()) return
  runSteps([
    ['note fields', perUser.qnPrefsSync],
    ['time basis', perUser.qwTstSync],
  ])
  return qcSync()
}

/** Called once. Without a service there is nothing to sync with. */
export function startSync(): void {
  if (!QC.base) return
  cloud.provide({
    syncOn: QC.syncOn,
    qcSync,
    qcPushOne: record => loadRuns().then(runs => runs.qcPushOne(record)),
    holds,
    restore,
    keeps,
    hasAll,
    forget: () => loadRuns().then(runs => runs.forgetInCloud()),
    listDeleted: () => charts.listDeleted(),
    noteSeen: versions => charts.known.noteSeen(Object.entries(versions).map(([id, row]) => [id, rowVersion(row)])),
  })
  combos.provide({ qwCmbOnSet })
  runs.provide({
    qcCmbSync: () =>
      loadRuns().then(
        ({ qcCmbSync }) => qcCmbSync(),
        () => {},
      ),
  })
  sync.provide({
    offered: () => true,
    switchedOn() {
      // whoever has just signed in reads that first
      const text = '已为你开启云同步（记录自动备份、跨设备恢复），可随时在「账号」页关闭'
      setTimeout(() => appToastLater(text, 7000, QC.syncWanted))
      void qcSync()
    },
  })
  onOtherTab('sync switch', 'qc_sync', () => {
    // an earlier version, which that tab may still run, leaves this to be done
    if (QC.syncWanted()) setEmptying(false)
    received.account()
    redrawRecords()
  })
  // whoever has noticed it first: the page has led away from what was the user's, and that is said last
  window.addEventListener('qw:auth', event => {
    const { refused, why } = (event as CustomEvent<{ refused: boolean; why: string }>).detail
    if (refused) setTimeout(() => (why ? appToast(why, 4200) : qcWarnAuth()))
  })
  actions('tap', { qcToggleSync: async () => (await loadRuns()).qcToggleSync(qcSync) })
}
