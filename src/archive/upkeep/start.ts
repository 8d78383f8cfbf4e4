/** Starts the upkeep when the app has come to rest: not before the first sync, whose charts are looked at too. */
import { faults } from '../../base/guard.ts'
import { atRest } from '../../base/slices.ts'
import { cloud } from '../ports.ts'
import { qcLastRun, qcSyncing } from '../sync_queue.ts'

/** The first sync is waited for no longer than this, in ms. */
const PATIENCE = 20_000

/** Called once, when the page has loaded. */
export function startUpkeep(): void {
  const since = Date.now()
  const look = () => {
    const firstSync = cloud.syncOn() && !qcLastRun && Date.now() - since < PATIENCE
    if (qcSyncing || firstSync) setTimeout(look, 1500)
    else atRest(run)
  }
  setTimeout(look, 2500)
}

async function run(): Promise<void> {
  try {
    const { qwChartFixRun } = await import('./run.ts')
    await qwChartFixRun()
  } catch (error) {
    faults.note('chart upkeep', error)
  }
}
