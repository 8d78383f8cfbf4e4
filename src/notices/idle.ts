/** Whether something occupies the user: what opens by itself waits until they are free. */
import { qwAuthBusy } from '../account/splash/hold.ts'
import { qwSplashSt } from '../account/splash/splash.ts'
import { guard } from '../base/guard.ts'
import { pause } from '../base/pause.ts'
import { qwEscOpen } from '../shell/overlays.ts'

/** They lie over nothing that somebody reads. */
const SMALL = ['rec-swipe', 'rec-cm']

function qwOvBusy(): boolean {
  const busy = () => qwEscOpen().some(({ id }) => !SMALL.includes(id)) || qwSplashSt !== 'off' || qwAuthBusy()
  return guard('busy', busy, false)
}

/** Settles once the user was found free twice in a row. */
export async function qwOvIdle(): Promise<void> {
  for (let free = 0; ; ) {
    free = qwOvBusy() ? 0 : free + 1
    if (free === 2) return
    await pause(600)
  }
}
