/**
 * On a first visit nobody knows yet whether guests may use the app. They see home at once; what they open waits until the
 * service has said so, or has had its time.
 */
import { late, whenLoaded } from '../../base/actions.ts'
import { QC } from '../../cloud/client.ts'
import { authBlock } from '../../cloud/shipped_config.ts'
import { QW_APP } from '../../shell/mode.ts'
import { activeScreen } from '../../shell/screens.ts'
import { signInRequired } from './wanted.ts'

/** Whether that must wait: then `next` runs as soon as it may, unless the user has gone elsewhere. */
export function waitsForGate(next: () => unknown): boolean {
  if (!QC.base || QC.loggedIn() || QC.siteCfg() || QC._siteTried) return false
  const from = activeScreen()
  const go = () => activeScreen() === from && !signInRequired(QW_APP, authBlock(QC.siteCfg())) && next()
  void whenLoaded(go, async () => {
    const loaded = await late.loaded()
    await QC._siteP
    return loaded
  })
  return true
}
