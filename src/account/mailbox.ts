/**
 * Showing that the account's mailbox is one's own, by a code from it. As long as nobody has, the first sign-in by such a
 * code ends every other way into the account, for a stranger may have registered the address.
 */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { asApiError } from '../cloud/request.ts'
import type { WayIn } from '../cloud/wire.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog, dialogCloser } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { edit, saved } from './edit_dialog.ts'
import { codeField, stopCount, typedCode } from './fields.ts'
import { codeWrong } from './refusals.ts'
import { waitToResend } from './sms/form.ts'
import { qwLoginErr } from './sms/login_errors.ts'

const SEND = 'ad-mail-get'

/** Settles with true once the mailbox is known to be the user's, or there is none. `leave` names the way past it. */
export async function ownMailbox(leave?: string): Promise<boolean> {
  const { email = '', ownerProved = true } = QC.user() ?? {}
  if (!email || ownerProved) return true
  const to = qnRaw(email)
  const send = html`<button class="side num" id="${SEND}" type="button" data-tap="qwMailCode">发送验证码</button>`
  const asked = edit({
    title: '确认是你的邮箱',
    label: '确认',
    leave,
    fields: html`<p>${qnT(
      html`验证码发到 ${to}。确认以后，换设备登录也不会丢掉手机号和微信。`,
      html`The code goes to ${to}. Once confirmed, your phone number and WeChat stay linked when you sign in elsewhere.`,
    )}</p>${codeField(send)}`,
    save: prove,
  })
  void qwMailCode()
  const done = await asked
  stopCount(SEND)
  return done
}

async function prove(): Promise<boolean> {
  const code = typedCode()
  if (!code) return false
  try {
    await QC.proveMailbox(code)
  } catch (error) {
    if (codeWrong(error)) appToast('验证码不对，请重新输入')
    else qwLoginErr(error)
    return false
  }
  return saved('邮箱已确认')
}

async function qwMailCode(): Promise<void> {
  const button = byId<HTMLButtonElement>(SEND)
  if (!button || button.disabled) return
  const close = dialogCloser()
  button.disabled = true
  try {
    const { resendSec } = await QC.sendMailboxCode()
    waitToResend(SEND, resendSec)
  } catch (error) {
    button.disabled = false
    const { offline, status } = asApiError(error)
    // it was shown on another device
    if (status === 409) {
      await QC.refresh()
      close(true)
    } else if (offline) appToast('网络不可达')
    else appToast(status === 429 ? '发送太频繁，请稍后再试' : '邮件没发出去，请稍后再试')
  }
}

const NAMES: Readonly<Record<WayIn, readonly [zh: string, en: string]>> = {
  password: ['密码', 'password'],
  phone: ['手机号', 'phone number'],
  wechat: ['微信', 'WeChat'],
  huawei: ['华为账号', 'HUAWEI ID'],
}

/** Names what opens the account no longer, now that its mailbox was proved. */
export function tellEnded(ways: readonly WayIn[]): void {
  const names = ways.map(way => NAMES[way]?.[qnEn() ? 1 : 0]).filter(Boolean)
  if (!names.length) return
  void appDialog({
    type: 'info',
    title: '有些登录方式已解除',
    message: qnT(
      `这个邮箱刚刚第一次得到确认。以前设的${names.join('、')}也可能是别人留下的，所以不能再用来登录，原来登录着的设备也要重新登录。是你自己的，在「账号」页重新设一次就好。`,
      `This mailbox has just been confirmed for the first time. What was set before might have been somebody else’s, so it no longer signs in: ${names.join(', ')}. Other devices have to sign in again. If it was yours, set it again on the Account page.`,
    ),
    buttons: [{ label: '知道了', value: true, primary: true }],
  })
}

actions('tap', { qwMailCode, qwMailOwn: () => ownMailbox() })
