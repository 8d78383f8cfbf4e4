/** Before the keys of an account change, its user proves that the phone bound to it is in their hands. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import { signInMark } from '../../cloud/session_changes.ts'
import { qnT } from '../../i18n/lang.ts'
import { dialogCloser } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { edit } from '../edit_dialog.ts'
import { codeField, stopCount, typedCode } from '../fields.ts'
import { qwSmsOn } from '../splash/splash.ts'
import { challenged, qwCapCfg, qwCapRun } from './captcha.ts'
import { waitToResend } from './form.ts'

const SEND = 'ad-pw-get'

/** The service remembers a proof for somewhat longer, for this sign-in. */
const HOLDS = 10 * 60_000
let proved = { by: '', at: 0 }

export function qwPwSmsNeed(): boolean {
  const age = Date.now() - proved.at
  const still = proved.by === signInMark() && age >= 0 && age < HOLDS
  return QC.phoneVerified() && qwSmsOn() && !still
}

/** A number of which only its owner knows the rest. */
function qwPwMask(phone: string): string {
  return phone.length > 7 ? `${phone.slice(0, -8)}****${phone.slice(-4)}` : '****'
}

/** What the number is proved for. */
const WHY = {
  rebind: [
    '更换手机号前，先向原绑定的手机号发送验证码：',
    'Before changing your phone number, we first send a code to the current one: ',
  ],
  email: [
    '为保护账号，设置邮箱前先向绑定的手机号发送验证码：',
    'To keep your account safe, we first send a code to your phone: ',
  ],
  password: [
    '为保护账号，设置密码前先向绑定的手机号发送验证码：',
    'To keep your account safe, we first send a code to your phone: ',
  ],
} as const

/** Settles with true once the number is proved, or needs no proof; with false when the user has thought better of it. */
export async function qwPwSmsStep(before: keyof typeof WHY = 'password'): Promise<boolean> {
  const phone = html`<b class="num nowrap">${qwPwMask(QC.phone())}</b>`
  const [zh, en] = WHY[before]
  const send = html`<button class="side num" id="${SEND}" type="button" data-tap="qwPwSmsGet">发送验证码</button>`
  const passed = await edit({
    title: '先验证手机',
    label: '下一步',
    fields: html`<p>${qnT(zh, en)}${phone}</p>${codeField(send)}`,
    save: verify,
  })
  stopCount(SEND)
  if (passed) proved = { by: signInMark(), at: Date.now() }
  return passed
}

async function verify(): Promise<boolean> {
  const code = typedCode()
  if (!code) return false
  try {
    await QC.pwsetSmsVerify(code)
  } catch (failure) {
    const { offline, status, refusal } = asApiError(failure)
    const wrong = ['code_invalid', 'bad_code'].includes(refusal)
    // there is nothing to prove any more
    if (status === 409) return true
    if (offline) appToast('网络不可达')
    else if (status === 429) appToast('尝试太多次了，请重新获取验证码')
    else appToast(wrong ? '验证码不对，请重新输入' : '验证失败，请稍后再试')
    return false
  }
  appToast('手机验证已通过')
  return true
}

async function qwPwSmsGet(proof?: string): Promise<void> {
  const button = byId<HTMLButtonElement>(SEND)
  if (!button || button.disabled) return
  const close = dialogCloser()
  if (!proof && qwCapCfg()?.mode === 'always') {
    const solved = await qwCapRun(null)
    if (solved) await qwPwSmsGet(solved)
    return
  }
  button.disabled = true
  try {
    const { resendSec } = await QC.pwsetSmsSend(proof)
    waitToResend(SEND, resendSec)
    appToast('验证码已发送')
    byId('ad-input')?.focus()
  } catch (error) {
    button.disabled = false
    const failure = asApiError(error)
    const { offline, status } = failure
    if (challenged(failure)) {
      const solved = await qwCapRun(asRecord(failure.data).captcha)
      if (solved) await qwPwSmsGet(solved)
    } else if (status === 409) close(true)
    else if (offline) appToast('网络不可达')
    else if (status === 429) appToast('发送太频繁，请稍后再试')
    else appToast(status === 503 ? '短信暂时用不了，请稍后再试' : '发送失败，请稍后再试')
  }
}

actions('tap', { qwPwSmsGet: () => qwPwSmsGet() })
