/** Signing in with a code by SMS. A number that nobody has makes an account. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import type { ApiError } from '../../cloud/request.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { appToast } from '../../shell/toast.ts'
import { askField, countDown, once, qcVal } from '../fields.ts'
import { splashView } from '../ports.ts'
import { qwAgreeOK } from './agreement.ts'
import { qwCapCfg, qwCapRun, usable } from './captcha.ts'
import { qwLoginDone } from './login_done.ts'
import { qwLoginErr } from './login_errors.ts'
import { qwSpRefErr, qwSpRefShow, qwSpRefVal, referrerField, referrerToggle } from './referrer.ts'
import { QW_CC, qwE164 } from './sms_number.ts'

export function smsForm(): Markup {
  const codes = QW_CC.map(cc => html`<option value="${cc}">+${cc}</option>`)
  const send = html`<button class="side num" id="sp-getcode" type="button" data-tap="qwSmsGet">获取验证码</button>`
  return html`<form id="sp-sms" hidden>
<div class="tel"><span class="cc num"><span id="sp-ccv">+86</span>${icon('down')}<select id="sp-cc" aria-label="国家或地区" data-change="spCc">${codes}</select></span>${askField('sp-tel', '手机号', html`type="tel" autocomplete="tel-national" maxlength="20"`)}</div>
${askField('sp-code', '短信验证码', html`type="text" inputmode="numeric" autocomplete="one-time-code" maxlength="8"`, send)}
${referrerField()}
<button class="btn primary wide" id="sp-sms-go" data-tap="qwSmsLogin">登录 / 注册</button>
<div class="sp-more">${referrerToggle()}<button class="tap link" id="sp-sms-back" type="button" data-tap="spWays">换一种方式</button></div>
</form>`
}

/** Puts a number into the form. */
export function setNumber(cc: string, rest: string): void {
  const list = byId<HTMLSelectElement>('sp-cc')
  const field = byId<HTMLInputElement>('sp-tel')
  if (list) list.value = cc
  if (field) field.value = rest
  showCode()
}

function showCode(): void {
  byId('sp-ccv')!.textContent = `+${byId<HTMLSelectElement>('sp-cc')!.value}`
}

/** The number in the form; null when it is none, and then the user has been told. */
function number(): string | null {
  const phone = qwE164(byId<HTMLSelectElement>('sp-cc')?.value ?? '', qcVal('sp-tel'))
  if (phone) return phone
  appToast('请填写正确的手机号')
  byId('sp-tel')?.focus()
  return null
}

/** Sends a code; `proof` is what the captcha has answered. */
export async function qwSmsGet(proof?: string): Promise<void> {
  const phone = number()
  if (!phone || !qwAgreeOK(() => qwSmsGet(proof))) return
  const button = byId<HTMLButtonElement>('sp-getcode')
  if (!button || button.disabled) return
  const settings = qwCapCfg()
  if (!proof && settings?.mode === 'always') {
    const solved = await qwCapRun(settings)
    if (solved) await qwSmsGet(solved)
    return
  }
  button.disabled = true
  try {
    const { resendSec } = await QC.smsSend(phone, 'login', proof)
    const seconds = Math.min(Number(resendSec) || 60, 300)
    countDown('sp-getcode', seconds, left => qwL3(`${left} 秒后重发`, `Resend in ${left}s`), qwL3('重新获取', 'Resend'))
    appToast('验证码已发送')
    byId('sp-code')?.focus()
  } catch (error) {
    button.disabled = false
    await notSent(error as ApiError)
  }
}

async function notSent({ offline, status = 0, data }: ApiError): Promise<void> {
  const { error, captcha } = asRecord(data)
  if (offline) appToast('网络不可达')
  else if (status === 428 || error === 'challenge_required') {
    const challenge = captcha ? asRecord(captcha) : qwCapCfg()
    const solved = challenge && usable(challenge) ? await qwCapRun(challenge) : undefined
    if (solved) await qwSmsGet(solved)
    if (solved === undefined) appToast('请用邮箱验证码或稍后再试')
  } else if (error === 'country_unsupported') appToast('该地区暂不支持短信，请用邮箱注册')
  else if (error === 'captcha_failed') appToast('人机验证未通过，请重试')
  else if (status === 429) appToast('发送太频繁了，请稍后再试')
  else if (error === 'bad_phone') appToast('请填写正确的手机号')
  else if (status === 503 || status === 404 || NOT_THERE.includes(String(error))) await qwSmsFallback()
  else appToast(status >= 500 ? '短信发送失败，请稍后再试' : '出错了，请稍后再试')
}

const NOT_THERE = ['not_configured', 'sms_not_configured', 'unavailable']

/** No codes are sent any more: the splash offers the sign-in by e-mail instead. */
async function qwSmsFallback(): Promise<void> {
  appToast('短信暂时用不了，请稍后再试或用邮箱登录', 3200)
  await QC.loadSmsStatus()
  splashView.paint()
}

function qwSmsLogin(): Promise<void> {
  return once('sp-sms-go', async () => {
    if (!qwAgreeOK(qwSmsLogin)) return
    const phone = number()
    if (!phone) return
    const code = qcVal('sp-code')
    if (!/^\d{4,8}$/.test(code)) {
      appToast('请填写短信验证码')
      byId('sp-code')?.focus()
      return
    }
    const referrer = qwSpRefVal()
    if (referrer === null) {
      qwSpRefShow(true)
      qwSpRefErr(true)
      appToast('分享码无效，请核对或留空')
      byId('sp-ref')?.focus()
      return
    }
    try {
      await QC.loginSms(phone, code, referrer)
    } catch (error) {
      qwLoginErr(error)
      return
    }
    qwLoginDone()
  })
}

actions('tap', { qwSmsGet: () => qwSmsGet(), qwSmsLogin, spWays: () => splashView.sub('main') })
actions('change', { spCc: showCode })
