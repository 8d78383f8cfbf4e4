/** Changing the password, and the way back for who has forgotten it. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog, appDialogCancel } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { edit, saved } from './edit_dialog.ts'
import { ADDRESS, qwEmailSet } from './email_address.ts'
import { accountName, askField, once, qcVal } from './fields.ts'
import { fieldCode } from './refusals.ts'
import { qwPwSmsNeed, qwPwSmsStep } from './sms/step.ts'

const field = (id: string, name: string, use: string) =>
  askField(id, name, html`type="password" maxlength="72" autocomplete="${use}"`)

/** What is wrong with a new password; empty when it can be sent. */
export function passwordFault(password: string, again: string): string {
  if (password.length < 8) return '新密码至少 8 位'
  if (password.length > 71) return '新密码太长了'
  return password === again ? '' : '两次输入的密码不一致'
}

/** Where an account has an address, the mailed link sets its first password too; else the address comes first. */
async function qwPwSet(): Promise<void> {
  if (QC.hasEmail()) return qwPwForgot()
  if (qwPwSmsNeed() && !(await qwPwSmsStep())) return
  const go = await appDialog({
    type: 'neutral',
    title: '设置登录密码',
    message: '登录密码要配合邮箱使用。先设置邮箱：确认邮件里的链接会请你同时设好登录密码。',
    buttons: [
      { label: '取消', value: false },
      { label: '设置邮箱', value: true, primary: true },
    ],
  })
  if (go === true) await qwEmailSet()
}

function qwPwChange(): unknown {
  return edit({
    title: '修改登录密码',
    label: '确认修改',
    fields: html`${accountName(QC.user()?.email)}
${field('ad-input', '当前密码', 'current-password')}${field('pw-new', '新密码（至少 8 位）', 'new-password')}${field('pw-new2', '重复新密码', 'new-password')}
<p class="hint">改好后本机保持登录，其他设备需要重新登录。</p>
<button class="tap link" type="button" data-tap="qwPwForgot">忘记当前密码？</button>`,
    async save() {
      const [now, next] = [qcVal('ad-input'), qcVal('pw-new')]
      const fault =
        (!now && '请填写当前密码') ||
        passwordFault(next, qcVal('pw-new2')) ||
        (next === now && '新密码不能和当前密码一样')
      if (fault) {
        appToast(fault)
        return false
      }
      try {
        await QC.changePassword(now, next)
      } catch (error) {
        return notChanged(asApiError(error))
      }
      return saved('密码已修改，其他设备需要重新登录')
    },
  })
}

/** Says what has become of the change; true when there is nothing more to do in the dialog. */
function notChanged(error: ApiError): boolean {
  const { code, offline, status, refusal, auth } = error
  const changed = code === 'pw_changed_relogin'
  // a session that has expired changes no password: the old one still holds
  if (changed || status === 401 || auth) {
    QC.logout()
    appToast(changed ? '密码已修改，请用新密码重新登录' : '登录已过期，请重新登录', 3200)
    return true
  }
  if (offline) appToast('网络不可达')
  else if (status === 429 || refusal === 'too_many_attempts') appToast('尝试太多次了，请 15 分钟后再试')
  else if (refusal === 'bad_password') appToast('新密码至少 8 位')
  else if (fieldCode(error, 'oldPassword')) appToast('当前密码不对')
  else appToast(fieldCode(error, 'password') ? '新密码不符合要求，请换一个' : '修改失败，请稍后再试')
  return false
}

/** Has the link for a new password mailed; false when that failed, and then the user has been told. */
async function mailLink(email: string): Promise<boolean> {
  try {
    await QC.requestPasswordReset(email)
    return true
  } catch (error) {
    const { offline, status } = asApiError(error)
    appToast(offline ? '网络不可达' : status === 429 ? '发送太频繁，请稍后再试' : '发送失败，请稍后再试')
    return false
  }
}

async function qwPwForgot(): Promise<void> {
  const email = QC.user()?.email
  if (!email) return
  appDialogCancel()
  if (!(await mailLink(email))) return
  const to = qnRaw(email)
  const text = qnT(
    html`重置邮件已发到 ${to}，点信里的链接设新密码`,
    html`Reset email sent to ${to}. Open the link to set a new password`,
  )
  appToast(text, 4200)
}

// whether the address has an account is nobody else's business
const ON_ITS_WAY = '如果该邮箱已注册，重置邮件随后送达'

/** The same while nobody is signed in: to the address in the form, else to one that is asked for. */
function qwForgot(): Promise<void> {
  return once('ga-forgot', async () => {
    const typed = qcVal('ga-email')
    if (ADDRESS.test(typed)) {
      if (await mailLink(typed)) appToast(ON_ITS_WAY, 3600)
      return
    }
    await edit({
      title: '找回密码',
      label: '发送重置邮件',
      fields: askField(
        'ad-input',
        '注册时用的邮箱',
        html`type="email" autocomplete="email" autocapitalize="off" spellcheck="false" maxlength="120"`,
      ),
      async save() {
        const email = qcVal('ad-input')
        if (!ADDRESS.test(email)) {
          appToast('请填写正确的邮箱地址')
          return false
        }
        const sent = await mailLink(email)
        if (sent) appToast(ON_ITS_WAY, 3600)
        return sent
      },
    })
  })
}

actions('tap', { qwPwSet, qwPwChange, qwPwForgot, qwForgot })
