/**
 * The sign-in splash: when it lies over the app, when it gives way to the account screen, and what waits for its end.
 * What is on it comes with `view.ts`, as soon as it is shown.
 */
import { guard } from '../../base/guard.ts'
import { QC } from '../../cloud/qc.ts'
import { QW_APP } from '../../shell/mode.ts'
import { activeScreen } from '../../shell/screens.ts'
import { qwTab } from '../../shell/travel.ts'
import { splashView } from '../ports.ts'
import { qcAuthMode, setAuthMode } from '../state.ts'
import { skippedEarly } from './early.ts'
import { forgetSkip, signInRequired, skippedSplash, skipSplash, splashWanted } from './wanted.ts'
import { smsOpen } from './ways.ts'

const root = document.documentElement

/** It is shown; the user went from it to the account screen; or it is gone. */
export let qwSplashSt: 'on' | 'acct' | 'off' = root.classList.contains('qw-splash-on') ? 'on' : 'off'
/** It was shown since the page was loaded. */
export let qwSplashSeen = skippedEarly
/** A sign-in that was begun on it is under way. */
export let qwFromSplash = false

export function setFromSplash(on: boolean): void {
  qwFromSplash = on
}

/** It was opened for who has to sign in. */
let forLocked = false

/** Whether somebody has to sign in before the app can be used. */
export const qwAuthGate = () => signInRequired(QW_APP, QC.authCfg())

const qwGateLocked = () => qwAuthGate() && !QC.loggedIn()

/** The address asks for it. */
const asked = QW_APP && /[?&]splash=1\b/.test(window.location.search)

function qwSplashWant(): boolean {
  const auth = QC.authCfg()
  return splashWanted({ app: QW_APP, auth, token: QC.loggedIn(), skipped: skippedSplash(), asked })
}

/** Whether codes are sent by SMS. */
export function qwSmsOn(): boolean {
  return smsOpen(QC.authCfg(), QC.smsAvail())
}

/** Nothing leads away from the sign-in while the app is locked. */
export function qwGateCls(): void {
  root.classList.toggle('qw-gate', qwSplashSt !== 'off' && qwGateLocked())
}

/** Takes over from the page's head, which has opened it before the first paint. */
export function qwSplashBoot(): void {
  if (qwSplashSt !== 'on') return
  if (qwSplashWant()) qwSplashShow()
  else qwSplashDone()
}

export function qwSplashShow(): void {
  forLocked = qwGateLocked()
  turn('on')
  splashView.paint()
}

function turn(to: typeof qwSplashSt): void {
  qwSplashSt = to
  if (to === 'on') qwSplashSeen = true
  root.classList.toggle('qw-splash-on', to === 'on')
  qwGateCls()
}

/** Gives way to the account screen, from which the user may come back. */
export function qwSplashHide(): void {
  if (qwSplashSt === 'on') turn('acct')
}

/** Comes back from the account screen. */
export function qwSplashBack(): void {
  noPhoneForm()
  turn('on')
  splashView.sub('main')
  splashView.paint()
}

function noPhoneForm(): void {
  if (qcAuthMode === 'phone') setAuthMode('login')
}

let waiting: (() => unknown)[] = []

/** Ends it; what has waited for that begins. */
export function qwSplashDone(): void {
  turn('off')
  qwFromSplash = false
  noPhoneForm()
  const next = waiting
  waiting = []
  for (const action of next) guard('after splash', action)
}

function whenOff(action: () => unknown): void {
  if (qwSplashSt === 'off') action()
  else waiting.push(action)
}

/** Settles once it is gone. */
export const qwSplashIdle = () => new Promise<void>(whenOff)

/** Runs an action so many ms after it has gone; counted from now when it is not there. */
export function qwAfterSplash(delay: number, action: () => unknown): void {
  whenOff(() => setTimeout(() => guard('after splash', action), delay))
}

/** Goes on as a guest, who is asked again when the service says so. */
export function qwSplashSkip(): void {
  if (qwAuthGate()) return
  skipSplash(QC.authCfg().ver)
  qwSplashDone()
}

/** Another configuration is in force. */
export function qwSplashCfgApply(): void {
  qwGateCls()
  if (qwSplashSt === 'off' && qwGateLocked()) qwSplashShow()
  else if (qwSplashSt === 'on') {
    const unlocked = forLocked && !qwGateLocked()
    const switchedOff = !QC.authCfg().splash && !qwAuthGate()
    if ((unlocked && !qwSplashWant()) || (switchedOff && !asked)) qwSplashDone()
    else splashView.paint()
  }
}

/** The account screen was left for another one; `back` when that was a step back. */
export function splashReturn(id: string, back: boolean): void {
  if (qwSplashSt !== 'acct' || id === 'screen-account') return
  if (!QC.loggedIn() && (qwAuthGate() || back)) qwSplashBack()
  else qwSplashDone()
}

/** The phone's back button, while the splash or the way from it to the account screen is open. */
export function splashPhoneBack(protocol: unknown, exitAsk: (protocol: unknown) => '0' | '1'): '0' | '1' | null {
  if (qwSplashSt === 'on') return splashView.leaveSms() ? '1' : exitAsk(protocol)
  if (qwSplashSt !== 'acct' || activeScreen() !== 'screen-account') return null
  qwSplashBack()
  qwTab('home')
  return '1'
}

/** Somebody has signed out: the next user is asked again, and at once where the app is locked. */
export function splashAfterSignOut(): void {
  forgetSkip()
  if (qwSplashSt === 'off' && qwGateLocked()) qwSplashShow()
}
