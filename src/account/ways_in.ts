/** The rows of the account that say how its user signs in, and how they can be reached. */
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import type { CloudUser } from '../cloud/user.ts'
import { qnRaw } from '../i18n/raw.ts'
import './email_address.ts'
import { fact } from './facts.ts'
import './mailbox.ts'
import './member_id.ts'
import './password.ts'
import { oneTap } from './ports.ts'
import { qwSmsOn } from './splash/splash.ts'

export function memberIdFact(): Markup | null {
  const id = QC.memberId()
  if (!id) return null
  const left = QC.memberIdLeft() > 0
  return fact({
    id: 'ga-mid-row',
    name: '会员 ID',
    picture: 'idc',
    value: html`<span class="num qw-raw">${id}</span>`,
    state: left ? '' : '已修改过',
    buttons: [['复制', 'qwCopyMid'], left && ['修改', 'qwMidEdit']],
  })
}

export function emailFact(user: CloudUser): Markup {
  const { email, verified } = user
  return fact({
    id: 'ga-email-row',
    name: '邮箱',
    picture: 'mail',
    value: email && qnRaw(email),
    state: email && verified ? '已验证 ✓' : '',
    none: '未设置（选填）',
    buttons: [[email ? '更换' : '去设置', 'qwEmailSet']],
    below: email !== '' && toProve(user),
  })
}

/** What is left to do: opening the link in the letter, or a code where the link was opened somewhere else. */
function toProve({ verified, ownerProved }: CloudUser): Markup | false {
  if (!verified) return html`未验证<button id="ga-resend" data-tap="qcResendVerify">重发验证邮件</button>`
  return !ownerProved && html`还没确认是本人<button id="ga-own" data-tap="qwMailOwn">确认</button>`
}

/** A number is bound by a code, or by the phone itself; where neither can be had it is only written down. */
export function phoneFact({ phone }: CloudUser): Markup {
  const proved = QC.phoneVerified()
  const row = { id: 'ga-phone-row', name: '手机号', picture: 'phone' } as const
  const value = html`<span class="num">${phone}</span>`
  if (qwSmsOn() || oneTap.on()) {
    const tap = qwSmsOn() ? 'qwBindSelf' : 'qwFzBind'
    const buttons = [[proved ? '更换' : '绑定', tap]] as const
    return fact({ ...row, value: proved && value, state: proved ? '已验证 ✓' : '', none: '未绑定', buttons })
  }
  const buttons = [!proved && ([phone ? '更换' : '添加', 'qcEditPhone'] as const)]
  const state = proved ? '已验证 ✓' : ''
  return fact({ ...row, value: phone && value, state, none: '未填写（选填）', buttons })
}

export function passwordFact({ email, hasPassword }: CloudUser): Markup {
  // a password belongs to an address, and goes when its owner turns out to be somebody else than who had set it
  const set = !!email && hasPassword
  return fact({
    id: 'ga-pw-row',
    name: '登录密码',
    picture: 'lock',
    value: set && '已设置',
    none: '未设置',
    buttons: [set ? ['修改', 'qwPwChange'] : ['设置', 'qwPwSet']],
  })
}
