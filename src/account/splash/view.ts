/** What is on the sign-in splash: the leaf with the five elements, the ways of signing in, the agreement. */
import { byId } from '../../base/dom.ts'
import { html, raw, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { QW_APP } from '../../shell/mode.ts'
import { accountScreen, oneTap, timeBasis } from '../ports.ts'
import { socialButtons } from '../social/sign_in.ts'
import { setAuthMode } from '../state.ts'
import { qwAgreeOK, watchAgreement } from './agreement.ts'
import leaf from './leaf.html?raw'
import { qwSpRefSync } from './referrer.ts'
import { smsForm } from './sms.ts'
import { qwSmsOn, qwSplashHide, setFromSplash } from './splash.ts'
import { hide, showWays } from './ways.ts'

const box = () => document.querySelector<HTMLElement>('#qw-splash .sp')

let filled = false

/** Adds what the page's first paint has left out. */
function fill(): void {
  if (filled) return
  filled = true
  setHtml(byId('sp-leaf'), raw(leaf))
  setHtml(byId('sp-sms'), smsForm())
  timeBasis.paint()
  watchAgreement()
}

/** Shows what can be done now. */
export function qwSplashPaint(): void {
  fill()
  showWays(QW_APP, QC.authCfg(), QC.smsAvail())
  const own = oneTap.shown()
  hide('sp-fz', !own)
  byId('sp-phone')!.classList.toggle('primary', !own)
  const social = socialButtons('sp')
  setHtml(byId('sp-3p'), html`${social}`)
  hide('sp-3p', !String(social))
  oneTap.probe()
  if (!(QC.authCfg().phone && qwSmsOn()) && smsOpen()) qwSplashSub('main')
}

const smsOpen = () => byId('sp-sms')?.hidden === false

/** Shows the ways of signing in, or the form for a code by SMS. */
export function qwSplashSub(view: 'main' | 'sms'): void {
  fill()
  const sms = view === 'sms'
  hide('sp-sms', !sms)
  hide('sp-main', sms)
  box()?.classList.toggle('sms', sms)
  if (!sms) return
  qwSpRefSync()
  byId('sp-tel')?.focus()
}

export function leaveSms(): boolean {
  const open = smsOpen()
  if (open) qwSplashSub('main')
  return open
}

/** One of the ways was chosen. */
export function qwSplashGo(kind?: string): void {
  if (!qwAgreeOK(() => qwSplashGo(kind))) return
  if (kind === 'phone' && qwSmsOn()) {
    qwSplashSub('sms')
    return
  }
  setFromSplash(true)
  setAuthMode(kind === 'phone' ? 'phone' : 'login')
  qwSplashHide()
  accountScreen.openAccount()
}

byId('qw-splash')?.addEventListener('submit', event => event.preventDefault())
