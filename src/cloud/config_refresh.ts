/** Keeps the remote configuration fresh while the page stays open. */
import { guard } from '../base/guard.ts'
import { port } from '../base/port.ts'
import { onVisible } from '../base/visible.ts'
import { QC } from './client.ts'

/** Redraws what shows the configuration. Runs without a service too: the day may have changed as well. */
export const refreshed = port({ redraw: () => {} })

let lastRun = 0

/** Reads the configuration again and redraws the screen that shows it, at most once a minute unless forced. */
export async function qwCfgRefresh(force = false): Promise<void> {
  if (!force && Date.now() - lastRun < 60_000) return
  lastRun = Date.now()
  void QC.loadSiteCfg(true)
  await QC.loadLayout()
  guard('configuration', refreshed.redraw)
}

/** Refreshes when the user comes back, and every ten minutes while the page is visible. */
export function watchConfig(): void {
  onVisible('configuration', () => qwCfgRefresh())
  setInterval(() => document.visibilityState === 'visible' && guard('configuration', () => qwCfgRefresh()), 600_000)
}
