/** What is on the sign-in splash: the leaf with the five elements, the ways of signing in, the agreement. */
import './splash.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { accountScreen, oneTap, timeBasis } from '../ports.ts'
import { qwSmsGet, setNumber } from '../sms/form.ts'
import { qwCcSplit } from '../sms/number.ts'
import { socialButtons } from '../social/sign_in.ts'
import { qwAgreed, setAuthMode } from '../state.ts'
import { agreementRow, qwAgreeOK } from './agreement.ts'
import leaf from './leaf.html?raw'
import { qwSpRefSync } from './referrer.ts'
import { smsForm } from './sms.ts'
import {
  qwAuthGate,
  qwSmsOn,
  qwSplashBack,
  qwSplashHide,
  qwSplashShow,
  qwSplashSkip,
  qwSplashSt,
  setFromSplash,
} from './splash.ts'

function content(): Markup {
  return html`${raw(leaf)}
<p class="sp-line">看清你身上五种能量的配比</p>
<p class="sp-off" id="sp-net" role="status" hidden>网络不可用，联网后登录</p>
<div id="sp-main"><button class="btn primary wide" id="sp-fz" data-tap="qwFzLogin" hidden>本机号码一键登录 / 注册</button><button class="btn primary wide" id="sp-phone" data-tap="qwSplashGo"></button>
<div class="sp-3p" id="sp-3p" hidden></div>
<button class="tap link" id="sp-email" data-tap="qwSplashGo" data-kind="email">已有账号？邮箱登录</button></div>
${smsForm()}
${agreementRow()}
<button class="tap link" id="sp-skip" data-tap="qwSplashSkip" hidden>${qnT('先逛逛', 'Explore first')}</button>
<p class="note sp-small">平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考<br><span class="sp-tst"></span></p>`
}

const box = () => document.querySelector<HTMLElement>('#qw-splash .sp')

/** Fills the splash when it is shown for the first time. */
function fill(): void {
  const rest = byId('sp-rest')
  if (!rest || rest.firstChild) return
  setHtml(rest, content())
  timeBasis.paint()
  box()?.classList.add('ready')
}

/** Shows what can be done now. */
export function qwSplashPaint(): void {
  fill()
  const { phone, email } = QC.authCfg()
  const sms = phone && qwSmsOn()
  const button = byId('sp-phone')!
  const kind = sms ? 'phone' : 'email'
  if (button.dataset.kind !== kind) {
    button.dataset.kind = kind
    setHtml(button, html`${sms ? '手机号登录' : '邮箱登录 / 注册'}`)
  }
  hide('sp-phone', !phone && !email)
  const own = oneTap.shown()
  hide('sp-fz', !own)
  button.classList.toggle('primary', !own)
  const social = socialButtons()
  setHtml(byId('sp-3p'), html`${social}`)
  hide('sp-3p', !String(social))
  oneTap.probe()
  hide('sp-email', !sms || !email)
  hide('sp-skip', qwAuthGate())
  hide('sp-net', navigator.onLine !== false)
  if (!sms && smsOpen()) qwSplashSub('main')
}

function hide(id: string, hidden: boolean): void {
  byId(id)!.hidden = hidden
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
  setTimeout(() => byId('sp-tel')?.focus(), 60)
}

export function leaveSms(): boolean {
  const open = smsOpen()
  if (open) qwSplashSub('main')
  return open
}

/** One of the ways was chosen. */
function qwSplashGo(kind?: string): void {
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

/** Goes on with a number that was typed on the account screen. */
export function qwPhoneToSms(phone: string): void {
  const { cc, nat } = qwCcSplit(phone) ?? { cc: '86', nat: phone }
  setAuthMode('login')
  qwSplashBack()
  if (qwSplashSt !== 'on') qwSplashShow()
  qwSplashSub('sms')
  setNumber('sp', cc, nat)
  if (qwAgreed) void qwSmsGet('sp')
  else appToast('请先勾选同意用户协议与隐私政策')
}

actions('tap', { qwSplashGo: el => qwSplashGo(el.dataset.kind), qwSplashSkip })
byId('qw-splash')?.addEventListener('submit', event => event.preventDefault())
