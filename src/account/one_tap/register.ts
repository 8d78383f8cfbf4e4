/** Registering with the phone's own number, which nobody has used here yet. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { asRecord } from '../../base/storage.ts'
import type { Unregistered } from '../../cloud/one_tap.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { dialogCloser } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { edit } from '../edit_dialog.ts'
import { codeField, doc, typedCode } from '../fields.ts'
import { askReferrer, typedReferrer } from '../referrer_field.ts'
import { challenged, qwCapRun } from '../sms/captcha.ts'
import { waitToResend } from '../sms/form.ts'
import { qwLoginErr } from '../sms/login_errors.ts'
import { qwLoginDone } from '../splash/login_done.ts'
import { Fallback } from './parameters.ts'
import { qwFzRun } from './run.ts'

export type Registration = Unregistered & { ref: string }

/** Asks for the agreement, and for who has invited them. */
export async function qwFzReg(info: Registration): Promise<void> {
  // The referrer handed in holds until `save` accepts the form; what is typed there then replaces
  // it.
  let ref = info.ref
  const agreed = await edit({
    title: qnT('这个号码还没注册', 'This number isn’t registered'),
    label: qnT('发送验证码', 'Send code'),
    fields: html`<p>${about(info.mask)}</p>
${askReferrer('fz-ref')}
<label class="tick"><input type="checkbox" id="fz-agree"><i class="box"></i><span>${agreement()}</span></label>`,
    async save() {
      const found = typedReferrer('fz-ref')
      // Only null holds the form back; an empty text would pass.
      if (found === null) return false
      if (!byId<HTMLInputElement>('fz-agree')?.checked) {
        appToast('请先勾选同意用户协议与隐私政策')
        return false
      }
      ref = found
      return true
    },
  })
  if (agreed) await (info.via === 'sms' ? bySms({ ...info, ref }) : byVerification({ ...info, ref }))
}

const bold = (mask: string) => html`<b class="num nowrap">${mask}</b>`
const about = (mask: string): Markup =>
  qnT(
    html`本机号码 ${bold(mask)} 还没注册。发送验证码到这个号码，验证通过就完成注册。`,
    html`${bold(mask)} isn’t registered yet. We’ll text a code to this number. Verify it to finish signing up.`,
  )

function agreement(): Markup {
  return qnEn()
    ? html`I agree to the ${doc('Terms', 'terms.html')} and ${doc('Privacy Policy', 'privacy.html')}`
    : html`我已阅读并同意《${doc('用户协议', 'terms.html')}》与《${doc('隐私政策', 'privacy.html')}》`
}

/**
 * A second run of the plugin, now for `register`. The ticket serves twice in it: for fetching the
 * parameters and, next to the verification token, for the final request. Turning back brings no
 * `user` and ends without a message.
 */
async function byVerification({ phone, ticket, ref }: Registration): Promise<void> {
  try {
    const { user } = await qwFzRun('register', { phone, regTicket: ticket, ref })
    if (user) qwLoginDone()
  } catch (error) {
    if (error instanceof Fallback) appToast('短信验证没成功，请稍后再试')
    else qwLoginErr(error)
  }
}

/** The ticket and the button that sends once more. */
let sendAgain: (() => Promise<boolean>) | undefined
const AGAIN = 'fz-get'

/**
 * The first code must be out before the dialog asks for it. `sendAgain` is set before the dialog
 * exists, since its button reaches the action by name and cannot hand over the ticket.
 */
async function bySms({ mask, ticket, ref }: Registration): Promise<void> {
  if (!(await send(ticket))) return
  sendAgain = () => send(ticket)
  const again = html`<button class="side num" id="${AGAIN}" type="button" data-tap="qwFzRegAgain">重新发送</button>`
  // Not awaited yet: the answer comes only when the dialog is done, while `waitToResend` needs the
  // button inside it.
  const asked = edit({
    title: qnT('输入验证码', 'Enter the code'),
    label: qnT('完成注册', 'Finish'),
    fields: html`<p>${qnT(
      html`验证码已发送到 ${bold(mask)}，10 分钟内有效。`,
      html`We texted a code to ${bold(mask)}. It’s valid for 10 minutes.`,
    )}</p>${codeField(again)}`,
    async save() {
      const code = typedCode()
      if (!code) return false
      // Taken before the wait for the service, since another dialog may be open by the time it
      // answers.
      const close = dialogCloser()
      try {
        // The typed code takes the place of the verification token that a run of the plugin would
        // yield, hence the empty second argument.
        const { user } = await QC.fusionRegister(ticket, '', { code, ref })
        if (!user) appToast('出错了，请稍后再试')
        return !!user
      } catch (error) {
        // A wrong or expired code leaves the dialog open, so another can be typed for the same
        // ticket.
        qwLoginErr(error)
        // any other refusal stays one
        if (!['code_invalid', 'code_expired', 'bad_code'].includes(asApiError(error).refusal)) close(false)
        return false
      }
    },
  })
  waitToResend(AGAIN)
  if (await asked) qwLoginDone()
}

/**
 * Calls itself with the solved captcha as `proof`, and asks for another one if the service
 * challenges that too. False means that no code is known to have gone out: the captcha was not
 * solved, or the request failed.
 */
async function send(ticket: string, proof?: string): Promise<boolean> {
  try {
    await QC.fusionRegSms(ticket, proof)
    appToast('验证码已发送')
    return true
  } catch (failure) {
    const error = asApiError(failure)
    if (challenged(error)) {
      const solved = await qwCapRun(asRecord(error.data).captcha)
      return solved ? send(ticket, solved) : false
    }
    if (error.status === 429) appToast('发送太频繁了，请稍后再试')
    else qwLoginErr(error)
    return false
  }
}

// The wait starts over only after a code has been sent again; a failed attempt leaves the button
// as it was.
actions('tap', { qwFzRegAgain: async () => (await sendAgain?.()) && waitToResend(AGAIN) })
