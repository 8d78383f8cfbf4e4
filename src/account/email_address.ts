/** Giving the account an e-mail address, or another one. It holds once the link in the mail that goes there was opened. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appToast } from '../shell/toast.ts'
import { edit } from './edit_dialog.ts'
import { askField, qcVal } from './fields.ts'
import { fieldCode } from './refusals.ts'
import { qwPwSmsNeed, qwPwSmsStep } from './sms/step.ts'

export const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

export async function qwEmailSet(): Promise<void> {
  // Empty while the account has no address. It picks the wording of the dialog and is what the new
  // address is compared with.
  const before = QC.user()?.email ?? ''
  // the phone proves who they are while there is no password that could
  if (!before && qwPwSmsNeed() && !(await qwPwSmsStep('email'))) return
  const more = html`type="email" autocomplete="email" autocapitalize="off" spellcheck="false" maxlength="120"`
  await edit({
    title: before ? '更换邮箱' : '设置邮箱',
    label: '发送确认邮件',
    fields: html`${askField('ad-input', before ? '新邮箱' : '邮箱', more)}<p class="hint">${
      before
        ? '确认邮件发到新邮箱，点信里的链接并输入当前登录密码完成更换。'
        : '选填，用于接收通知与更新，也可用邮箱登录。'
    }</p>`,
    // Runs when the dialog's main button is pressed. False keeps the dialog open with what was
    // typed; true closes it.
    async save() {
      const email = qcVal('ad-input')
      const same = email.toLowerCase() === before.toLowerCase()
      if (!ADDRESS.test(email) || same) {
        // With no address before, an empty field is "the same" too, hence the check of `before`:
        // that case gets the text about a proper address.
        appToast(before && same ? '和现在的邮箱一样' : '请填写正确的邮箱地址')
        return false
      }
      try {
        await QC.requestEmailChange(email)
      } catch (error) {
        appToast(whyNot(asApiError(error)), 3200)
        return false
      }
      const to = qnRaw(email)
      const sent = qnT(
        html`确认邮件已发到 ${to}，点信里的链接完成设置`,
        html`Confirmation sent to ${to}. Open the link to finish`,
      )
      appToast(sent, 4200)
      // Only the mail is on its way now. The account still has its former address, so nothing is
      // drawn anew here.
      return true
    },
  })
}

/**
 * A 400 speaks of the address only if the service names one of the two fields; any other refusal
 * gets the general text.
 */
function whyNot(error: ApiError): string {
  if (error.offline) return '网络不可达'
  if (error.status === 429) return '发得太频繁，请一分钟后再试'
  if (error.status === 400 && (fieldCode(error, 'newEmail') || fieldCode(error, 'email')))
    return '这个邮箱已被使用，或格式不对'
  return '确认邮件没发出去，请稍后再试（一分钟内只发一封）'
}

actions('tap', { qwEmailSet })
