/** Signing in with a phone number: by a code that is sent to it or, while none are sent, into the registration form. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import { appToast } from '../../shell/toast.ts'
import { askField, once, qcVal } from '../fields.ts'
import { accountScreen } from '../ports.ts'
import { askReferrer, typedReferrer } from '../referrer_field.ts'
import { noSms, smsFields, smsLogin } from '../sms/form.ts'
import { qwAgreeOK } from '../splash/agreement.ts'
import { qwLoginDone } from '../splash/login_done.ts'
import { setAuthMode } from '../state.ts'
import { byPhone, otherWays } from './other_ways.ts'
import { beginWithPhone, phoneBefore } from './register.ts'

/**
 * Two forms under one heading: with SMS sign-in the code is asked for here, otherwise the number
 * is only taken along into the registration.
 */
export function phoneForm(): Markup {
  if (byPhone()) {
    return html`<h2 class="cap">手机号登录 / 注册</h2>
<form>${smsFields({ at: 'ga', purpose: 'login', ready: qwAgreeOK, off: noSms })}
${askReferrer('ga-ref3')}
<p class="hint">仅新注册时使用，已有账号登录不受影响</p>
<button class="btn primary wide ac-go" id="ga-sms-go" data-tap="qcSmsLogin">登录 / 注册</button></form>
${otherWays('phone')}`
  }
  return html`<h2 class="cap">手机号登录 / 注册</h2>
<form>${askField('ga-phone1', '手机号', html`type="tel" autocomplete="tel" maxlength="24" value="${phoneBefore()}"`)}
<button class="btn primary wide ac-go" id="ga-phone-go" data-tap="qcPhoneStart">下一步</button></form>
<p class="hint">短信验证开通前，先用邮箱完成注册</p>
<p class="or">或</p>
<div class="ac-otp"><button class="tap" data-tap="qcSetMode" data-mode="login">已有账号？邮箱登录</button></div>`
}

function qcSmsLogin(): Promise<void> {
  return once('ga-sms-go', async () => {
    // Agreement comes first, then the referrer, then the sign-in. A null from `typedReferrer`
    // stops it before anything is sent.
    if (!qwAgreeOK(qcSmsLogin)) return
    const referrer = typedReferrer('ga-ref3')
    if (referrer !== null && (await smsLogin('ga', referrer))) qwLoginDone()
  })
}

function qcPhoneStart(): Promise<void> {
  return once('ga-phone-go', async () => {
    const phone = QC.normPhone(qcVal('ga-phone1'))
    if (!phone) {
      appToast('请填写正确的手机号')
      byId('ga-phone1')?.focus()
      return
    }
    // Tells the registration form whether a code is on its way, and picks the toast at the end.
    let sent = false
    if (QC.authCfg().phoneVerify === 'aliyun') {
      try {
        await QC.requestSmsCode(phone)
        sent = true
      } catch (error) {
        // Only 429 and 428 keep somebody on this form. After any other failure `sent` stays false
        // and the registration goes on, with the number as a mere contact.
        const { status } = asApiError(error)
        if (status === 429) appToast('发送太频繁了，请稍后再试')
        if (status === 428) appToast('需要先完成一次安全验证，请稍后再试')
        if (status === 429 || status === 428) return
      }
    }
    // The number and the mode have to be set before the screen is drawn, as the registration form
    // is built from them. The focus comes last, because its field exists only after that.
    beginWithPhone(phone, sent)
    setAuthMode('register')
    accountScreen.renderAccount()
    appToast(sent ? '验证码已发送，填好邮箱完成注册' : '手机号已作为联系方式保存')
    byId('ga-email')?.focus()
  })
}

// The buttons above name these two in `data-tap`; `qcSetMode` is registered by the form around
// them.
actions('tap', { qcPhoneStart, qcSmsLogin })
