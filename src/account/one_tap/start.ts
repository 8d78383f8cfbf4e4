/** Plugs in the phone's own number. Loaded only where the plugin is. */
import { oneTap, splashView } from '../ports.ts'
import { qwSplashSt } from '../splash/splash.ts'
import { qwFzOn, qwFzProbe, qwFzShow } from './available.ts'
import './flows.ts'
import { qwFzUnwarm, qwFzWarm } from './parameters.ts'

export function startOneTap(): void {
  const warm = () => qwSplashSt === 'on' && qwFzShow() && qwFzWarm()
  const probe = async (force = false) => {
    await qwFzProbe(force)
    warm()
  }
  oneTap.provide({ on: qwFzOn, shown: qwFzShow, probe: () => void probe(), warm, unwarm: qwFzUnwarm })
  window.addEventListener('online', () => void probe(true))
  // the splash may have been painted before this was loaded
  if (qwSplashSt === 'on') splashView.paint()
  void probe()
}
