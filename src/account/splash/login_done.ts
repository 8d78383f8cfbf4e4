/** The end of every sign-in on the splash. */
import { guard } from '../../base/guard.ts'
import { appToast } from '../../shell/toast.ts'
import { signedIn } from '../after_sign_in.ts'
import { splashView } from '../ports.ts'
import { qwRefAfterAuth } from './referrer.ts'
import { qwSplashSt, setFromSplash } from './splash.ts'

export function qwLoginDone(): void {
  setFromSplash(qwSplashSt !== 'off')
  appToast('已登录')
  guard('splash', () => splashView.sub('main'))
  guard('referrer', qwRefAfterAuth)
  signedIn()
}
