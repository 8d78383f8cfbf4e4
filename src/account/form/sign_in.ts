/** Signing in by e-mail: with a password, or with a mailed code. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import { qnT } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { signedIn } from '../after_sign_in.ts'
import { askField, countDown, leadOn, once, qcVal, stopCount, wrongField } from '../fields.ts'
import { tellEnded } from '../mailbox.ts'
import { oneTap } from '../ports.ts'
import { codeWrong, OFFLINE, qcLockMsg, retryAfter } from '../refusals.ts'
import { qwLoginErr } from '../sms/login_errors.ts'
import { qcOtpId, setOtpId } from '../state.ts'
import { otherWays } from './other_ways.ts'

/**
 * There are two forms but one e-mail field: qcSendOTP() reads ga-email from the first. The ga-otp
 * form is a place of its own because askForCode() replaces its content later.
 */
export function signInForm(): Markup {
  return html`<form novalidate>
${askField('ga-email', '邮箱', html`type="email" autocomplete="email" maxlength="254" autocapitalize="off" spellcheck="false"`)}
${askField('ga-pass', '密码（至少 8 位）', html`type="password" autocomplete="current-password"`)}
<button class="btn primary wide ac-go" id="ga-go" data-tap="qcLogin">登录</button>
<div class="ac-links"><button class="tap" id="ga-forgot" type="button" data-tap="qwForgot">忘记密码？</button>${oneTap.on() && html`<button class="tap" id="ga-forgot-fz" type="button" data-tap="qwFzFind">用手机号找回</button>`}</div>
</form>
<p class="or">或</p>
<form class="ac-otp" id="ga-otp"><button class="tap" id="ga-otp-ask" type="button" data-tap="qcSendOTP">用邮箱验证码登录（免密码）</button></form>
<div id="ga-ways">${otherWays('email')}</div>`
}

function welcome(): void {
  const ended = QC.waysEnded()
  // True only if the password is the single way that ended; then a toast is enough. With password
  // and phone the joined text is 'password,phone', so the plain toast comes and tellEnded() names
  // both. An empty list makes tellEnded() return without a dialog.
  const passwordOnly = ended.join() === 'password'
  if (passwordOnly) appToast('已登录。为了安全，这个邮箱以前设的密码已失效，可在「账号」页重新设置', 4200)
  else appToast('已登录')
  signedIn()
  if (!passwordOnly) tellEnded(ended)
}

function qcLogin(): Promise<void> {
  return once('ga-go', async () => {
    const [email, password] = [qcVal('ga-email'), qcVal('ga-pass')]
    if (!email || !password) {
      // Leads to the first field that is empty: with an e-mail given that is the password,
      // otherwise the e-mail.
      wrongField(email ? 'ga-pass' : 'ga-email', '请填邮箱和密码')
      return
    }
    try {
      await QC.login(email, password)
    } catch (error) {
      const locked = qcLockMsg(error)
      const { offline, message } = asApiError(error)
      // Being offline is tested first, then a lock. Only what is left is put down to the password
      // field, with the message from the service.
      if (offline) appToast('网络不可达')
      else if (locked) appToast(locked, 4200)
      else wrongField('ga-pass', html`<span>登录失败：</span><span>${message}</span>`)
      return
    }
    welcome()
  })
}

const RESEND = '重新发送验证码'
const resendIn = (left: number) => qnT(`重新发送（${left} 秒）`, `Resend (${left}s)`)

function qcSendOTP(): Promise<void> {
  return once('ga-otp-ask', async () => {
    const email = qcVal('ga-email')
    if (!email) {
      wrongField('ga-email', '请先填邮箱')
      return
    }
    // Serves both the first request and the resend button. That button exists only after
    // askForCode(), so on the first request there is nothing to disable.
    const again = byId<HTMLButtonElement>('ga-otp-re')
    if (again) again.disabled = true
    try {
      // qcLoginOTP() sends this id along with the code. A request that fails leaves the former id
      // in place, so a code that came earlier can still be tried.
      setOtpId(await QC.requestOTP(email))
    } catch (error) {
      const { status, offline } = asApiError(error)
      if (status === 429) appToast('发送太频繁，请稍后再试')
      else appToast(offline ? OFFLINE : '发送失败，请稍后再试')
      // After a 429 the button stays disabled while the wait is counted down. Any other failure
      // frees it at once for another try.
      if (status === 429) countDown('ga-otp-re', retryAfter(error), resendIn, RESEND)
      else if (again) again.disabled = false
      return
    }
    // Must come before countDown(), which works on the resend button that is put into the page
    // here.
    askForCode()
    appToast(QC.lastOtp?.reused ? '验证码刚发过，请查收邮箱' : '验证码已发到邮箱')
    // A wait that is missing or 0 becomes 60 seconds; a given 25 is counted from 25.
    countDown('ga-otp-re', QC.lastOtp?.retryAfter || 60, resendIn, RESEND)
  })
}

/** Puts the field for the code in the place of the offer to send one. */
function askForCode(): void {
  // On a resend the field is already there. Building it again would wipe out a code that is being
  // typed.
  if (byId('ga-code')) return
  const again = html`<button class="side num" id="ga-otp-re" type="button" data-tap="qcSendOTP" disabled>${RESEND}</button>`
  const code = html`type="text" inputmode="numeric" autocomplete="one-time-code" maxlength="10"`
  setHtml(
    byId('ga-otp'),
    html`${askField('ga-code', '输入邮箱收到的验证码', code, again)}<button class="btn primary wide" id="ga-otp-go" data-tap="qcLoginOTP">验证码登录</button>`,
  )
  // one thing to do on the page: typing the code in
  byId('ga-go')?.classList.remove('primary')
  leadOn('ga-email', 'ga-code')
}

function qcLoginOTP(): Promise<void> {
  return once('ga-otp-go', async () => {
    const code = qcVal('ga-code')
    if (!code || !qcOtpId) {
      wrongField('ga-code', '请输入验证码')
      return
    }
    try {
      await QC.loginOTP(qcOtpId, code)
    } catch (error) {
      if (codeWrong(error)) wrongField('ga-code', '验证码无效或已过期')
      else qwLoginErr(error)
      return
    }
    // Ends the countdown of the resend button before the app moves on from this form.
    stopCount('ga-otp-re')
    welcome()
  })
}

actions('tap', { qcLogin, qcSendOTP, qcLoginOTP })
