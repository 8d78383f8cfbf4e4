/** Where a phone number is typed, and the code that is sent to it: to sign in with it, and to bind it. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { appToast } from '../../shell/toast.ts'
import { askField, countDown, leadOn, qcVal, stopCount } from '../fields.ts'
import { challenged, qwCapCfg, qwCapRun } from './captcha.ts'
import { qwLoginErr } from './login_errors.ts'
import { QW_CC, qwE164 } from './number.ts'

interface SmsForm {
  /** What the ids of its fields begin with. */
  at: 'sp' | 'ga' | 'bp'
  purpose: 'login' | 'bind'
  /** Whether a code may be sent now; if not, it calls `next` once it may. */
  ready(next: () => unknown): boolean | Promise<boolean>
  /** The service sends no codes. */
  off(): unknown
}

/** The buttons that send a code. */
const BUTTON = { sp: 'sp-getcode', ga: 'ga-getcode', bp: 'bp-get' } as const

const forms = new Map<string, SmsForm>()

/** The fields, with the button that sends a code. */
export function smsFields(form: SmsForm): Markup {
  const { at } = form
  forms.set(at, form)
  // what the button of an earlier form has counted concerns another number
  stopCount(BUTTON[at])
  const codes = QW_CC.map(cc => html`<option value="${cc}">+${cc}</option>`)
  const send = html`<button class="side num" id="${BUTTON[at]}" type="button" data-tap="qwSmsGet" data-form="${at}">获取验证码</button>`
  return html`<div class="tel"><span class="cc num"><span>+86</span>${icon('down')}<select id="${at}-cc" aria-label="国家或地区" data-change="smsCc">${codes}</select></span>${askField(`${at}-tel`, '手机号', html`type="tel" autocomplete="tel-national" maxlength="20"`)}</div>
${askField(`${at}-code`, '短信验证码', html`type="text" inputmode="numeric" autocomplete="one-time-code" maxlength="8"`, send)}`
}

/** Puts a number into a form. */
export function setNumber(at: SmsForm['at'], cc: string, rest: string): void {
  const list = byId<HTMLSelectElement>(`${at}-cc`)
  const field = byId<HTMLInputElement>(`${at}-tel`)
  if (field) field.value = rest
  if (!list) return
  list.value = cc
  showCode(list)
}

function showCode(list: HTMLElement): void {
  list.parentElement!.querySelector('span')!.textContent = `+${(list as HTMLSelectElement).value}`
}

/** The number in a form; null when it is none, and then the user has been told. */
export function typedNumber(at: SmsForm['at']): string | null {
  const phone = qwE164(byId<HTMLSelectElement>(`${at}-cc`)?.value ?? '', qcVal(`${at}-tel`))
  if (phone) return phone
  appToast('请填写正确的手机号')
  byId(`${at}-tel`)?.focus()
  return null
}

/** The code in a form, in the same way. */
export function typedCode(at: SmsForm['at']): string | null {
  const code = qcVal(`${at}-code`)
  if (/^\d{4,8}$/.test(code)) return code
  appToast('请填写短信验证码')
  byId(`${at}-code`)?.focus()
  return null
}

/** Signs in with what is in a form; false when that failed, and then the user has been told. */
export async function smsLogin(at: SmsForm['at'], referrer: string): Promise<boolean> {
  const phone = typedNumber(at)
  const code = phone && typedCode(at)
  if (!phone || !code) return false
  try {
    await QC.loginSms(phone, code, referrer)
    return true
  } catch (error) {
    qwLoginErr(error)
    return false
  }
}

/** Sends a code to the number in the form; `proof` is what the captcha has answered. */
async function qwSmsGet(at: SmsForm['at'], proof?: string): Promise<void> {
  const form = forms.get(at)
  const phone = typedNumber(at)
  if (!form || !phone || !(await form.ready(() => qwSmsGet(at, proof)))) return
  const button = byId<HTMLButtonElement>(BUTTON[at])
  if (!button || button.disabled) return
  const settings = qwCapCfg()
  if (!proof && settings?.mode === 'always') {
    const solved = await qwCapRun(settings)
    if (solved) await qwSmsGet(at, solved)
    return
  }
  button.disabled = true
  try {
    const { resendSec } = await QC.smsSend(phone, form.purpose, proof)
    waitToResend(button.id, resendSec)
    appToast('验证码已发送')
    leadOn(`${at}-tel`, `${at}-code`)
  } catch (error) {
    button.disabled = false
    await notSent(form, asApiError(error))
  }
}

/** Keeps a button from sending again before the service does. */
export function waitToResend(button: string, resendSec?: number): void {
  const seconds = Math.min(Number(resendSec) || 60, 300)
  countDown(button, seconds, left => qwL3(`${left} 秒后重发`, `Resend in ${left}s`), qwL3('重新获取', 'Resend'))
}

/** What is said there where somebody wants to sign in. */
export const noSms = () => appToast('短信暂时用不了，请稍后再试或用邮箱登录', 3200)

async function notSent({ at, off }: SmsForm, failure: ApiError): Promise<void> {
  const { offline, status = 0, refusal, data } = failure
  if (offline) appToast('网络不可达')
  else if (challenged(failure)) {
    const solved = await qwCapRun(asRecord(data).captcha)
    if (solved) await qwSmsGet(at, solved)
  } else if (refusal === 'country_unsupported') appToast('该地区暂不支持短信，请用邮箱注册')
  else if (refusal === 'captcha_failed') appToast('人机验证未通过，请重试')
  else if (status === 429) appToast('发送太频繁了，请稍后再试')
  else if (refusal === 'bad_phone') appToast('请填写正确的手机号')
  else if (QC.sendsNone(failure)) off()
  else appToast(status >= 500 ? '短信发送失败，请稍后再试' : '出错了，请稍后再试')
}

actions('tap', { qwSmsGet: el => qwSmsGet(el.dataset.form as SmsForm['at']) })
actions('change', { smsCc: showCode })
