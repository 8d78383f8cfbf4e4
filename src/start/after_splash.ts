/** What waits until the sign-in splash has gone, and until nobody is signing in. Without a service there is neither. */
import { qwAuthHold } from '../account/splash/hold.ts'
import { qwAfterSplash } from '../account/splash/splash.ts'
import { guard } from '../base/guard.ts'
import { QC } from '../cloud/client.ts'

type Later = () => unknown

/** Runs an action so many ms after the splash has closed; counted from now when there is none. */
export function afterSplash(delay: number, action: Later): void {
  if (QC.base) qwAfterSplash(delay, action)
  else setTimeout(() => guard('after splash', action), delay)
}

/** Runs an action now, or once a sign-in that is under way has ended: then those with the longer delays come later. */
export function afterSignIn(delay: number, action: Later): void {
  if (QC.base) qwAuthHold(delay, action)
  else action()
}
