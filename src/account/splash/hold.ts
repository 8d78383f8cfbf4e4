/** What would interrupt somebody who is signing in waits until they are through. */
import { guard } from '../../base/guard.ts'
import { QC } from '../../cloud/qc.ts'
import { activeScreen } from '../../shell/screens.ts'
import { bindSheet, linkPage } from '../ports.ts'

/** A sign-in is open: the form, or the page behind an e-mailed link. */
let qwAuthFlow = false
/** What waits, with the delay that it was meant to have. */
let held: { delay: number; action: () => unknown }[] = []

export function beginAuthFlow(): void {
  qwAuthFlow = true
}

/** Somebody is signing in, or ends that. */
export function qwAuthBusy(): boolean {
  if (linkPage.isOpen() || bindSheet.isOpen()) return true
  qwAuthFlow &&= activeScreen() === 'screen-account'
  return qwAuthFlow
}

/** Runs an action now, or once nobody is signing in any more. */
export function qwAuthHold(delay: number, action: () => unknown): void {
  if (qwAuthBusy()) held.push({ delay, action })
  else action()
}

/** Lets go what has waited, in the distances that it was meant to have. */
export function qwAuthRelease(): void {
  qwAuthFlow = false
  const next = held
  held = []
  for (const { delay, action } of next) {
    const later = 400 + Math.max(0, delay - next[0]!.delay)
    setTimeout(() => guard('after sign-in', () => qwAuthHold(delay, action)), later)
  }
}

/** Follows a change of screen. */
export function qwAuthOnShow(): void {
  if (activeScreen() === 'screen-account' && !QC.loggedIn()) beginAuthFlow()
  else if (qwAuthFlow || held.length) qwAuthRelease()
}
