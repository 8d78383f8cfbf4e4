/** The account screen: who is signed in and what belongs to them, else the form to sign in. */
import './account.css'
import { actions, tapAction } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { cut } from '../base/text.ts'
import { sync } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { asApiError } from '../cloud/request.ts'
import { emptying, syncAwaitsPhone, syncOptOut, syncWanted } from '../cloud/sync_switch.ts'
import type { CloudUser } from '../cloud/user.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { icon } from '../shell/icons.ts'
import { APP_VERSION } from '../shell/mode.ts'
import { patch } from '../shell/patch.ts'
import { QW_SC_RX } from '../shell/sharing/share_codes.ts'
import { qwMyRefCode, qwMyShareCode } from '../shell/sharing/share_links.ts'
import { appToast } from '../shell/toast.ts'
import { qwNickInitial } from './chips.ts'
import { notSaved, saved } from './edit_dialog.ts'
import { fact } from './facts.ts'
import { once } from './fields.ts'
import { accountForm, formFollows } from './form/form.ts'
import { accountParts, oneTap } from './ports.ts'
import './profile.ts'
import { qwRefClaimOpen } from './referrer.ts'
import { OFFLINE } from './refusals.ts'
import './share_code.ts'
import { qwAcctLoginSec, qwLinksLoad } from './social/links.ts'
import { emailFact, memberIdFact, passwordFact, phoneFact } from './ways_in.ts'

export { formFollows, qwLinksLoad }

/** Draws the screen for who is signed in now. */
export function renderAccount(): void {
  const body = byId('acct-body')
  const user = QC.user()
  // Asked anew at each drawing; nothing here waits for the answer.
  oneTap.probe()
  // who comes back to it with the keyboard stays where they were
  if (body && user) patch(body, signedInBody(user))
  else setHtml(body, accountForm())
  const why = byId('ac-why')
  // The element with the id "ac-why" shows only while nobody is signed in.
  if (why) why.hidden = !!user
  setHtml(byId('app-ver'), html`v${APP_VERSION}`)
}

/** Whether somebody is filling in the form: then it is not drawn anew behind their back. */
export function qwAcctTyping(): boolean {
  // Two signs count as filling in. One is the focus in a field, even an empty one. The other is a
  // field that differs from what it was drawn with, so typed text stays protected after the focus
  // has moved elsewhere. Ticked boxes and radio buttons do not count as a difference, and a list
  // counts only when the chosen option is neither its marked default nor its first.
  const body = byId('acct-body')
  // With a user signed in there is no form to protect, so the screen may be redrawn at any time.
  if (!body || QC.loggedIn()) return false
  const at = document.activeElement
  if (at && body.contains(at) && at.matches('input, select, textarea')) return true
  return (
    all<HTMLInputElement>('input:not([type="hidden"]):not([type="checkbox"]):not([type="radio"])', body).some(
      field => field.value !== field.defaultValue,
    ) ||
    all<HTMLSelectElement>('select', body).some(
      list => !list.selectedOptions[0]?.defaultSelected && list.selectedIndex > 0,
    )
  )
}

const OPTIONAL = '未填写（选填）'

function signedInBody(user: CloudUser): Markup {
  const nick = QC.nick()
  const { profile } = user
  // A name made of blanks alone becomes empty here, so its row reads as not filled in and its
  // button says 添加 in place of 改.
  const realName = user.realName.trim()
  return html`<div class="card">
<div class="kv who"><i class="ava qw-raw">${qwNickInitial(nick)}</i><b><small>昵称</small><span class="qw-raw">${nick}</span></b><button data-tap="qcEditNickname">改</button></div>
${memberIdFact()}
${emailFact(user)}
${phoneFact(user)}
${fact({
  id: 'ga-rn-row',
  name: '真实姓名',
  picture: 'person',
  value: realName && qnRaw(realName),
  none: OPTIONAL,
  buttons: [[realName ? '改' : '添加', 'qcEditRealName']],
})}
${passwordFact(user)}
${fact({
  id: 'ga-about',
  name: '关于我',
  picture: 'chat',
  value: profile && qnRaw(shortened(profile)),
  none: OPTIONAL,
  buttons: [[profile ? '改' : '添加', 'qcEditProfile']],
})}
${shareCodeFact()}
${referrerFact(user)}
${!!tapAction('qwMyReports') && fact({ id: 'ga-reports', name: '我的报告', picture: 'doc', buttons: [['查看', 'qwMyReports']] })}
</div>
${qwAcctLoginSec()}
${sync.offered() && syncCard(user)}
${mailCard()}
${accountParts.notices()}
${accountParts.assistant()}
<button class="btn wide ac-end" data-tap="qcLogout">退出登录</button>
<button class="tap ac-others" id="ga-others" data-tap="qcLogoutOthers">退出其他设备</button>
<button class="ac-del" data-tap="qcDeleteAccount">注销账号（慎用）<small>删除云端账号与全部云端记录，不可恢复<br>本机记录会保留在这台设备上</small></button>`
}

function shareCodeFact(): Markup | false {
  const code = qwMyRefCode()
  // A button is offered only when an action of that name is registered; otherwise a tap on it
  // would do nothing.
  const offers = (name: string) => !!tapAction(name)
  return (
    code !== '' &&
    fact({
      id: 'ga-sc-row',
      name: qnT('我的分享码', 'Share code'),
      picture: 'link',
      value: html`<span class="num qw-raw">${code}</span>`,
      buttons: [
        qwMyShareCode() !== '' && ['复制', 'qwCopyShareCode'],
        offers('qwRefShare') && ['分享', 'qwRefShare'],
        offers('qwRefPoster') && ['海报', 'qwRefPoster'],
      ],
    })
  )
}

/** Who has brought the user here; nothing when nobody has and it is too late to say so. */
function referrerFact(user: CloudUser): Markup | false {
  const { referrer, referredBy } = user
  const row = { id: 'ga-ref-row', name: '推荐人', picture: 'user' } as const
  const isCode = QW_SC_RX.test(referrer)
  // The order of the cases matters. An existing link comes first, since it rules out a claim; then
  // the claim, while the week lasts; last, whatever text was left as referrer.
  if (referredBy) {
    return fact({
      ...row,
      value: isCode ? html`<span class="num qw-raw">${referrer}</span>` : '已绑定',
      state: isCode ? '已绑定' : '',
    })
  }
  if (qwRefClaimOpen(user)) return fact({ ...row, none: '未填写', buttons: [['补填推荐人', 'qwRefClaim']] })
  // Free text is shown, but not a share code or an internal id that led to no link: "u_" with 15
  // word characters after it gives no row at all.
  const own = referrer !== '' && !isCode && !/^u_\w{15}$/i.test(referrer)
  return own && fact({ ...row, value: html`<span class="soft qw-raw">${cut(referrer, 24)}</span>` })
}

/** The first words, as many as a line holds. */
function shortened(text: string): string {
  const first = cut(text, 16)
  // The dots appear only if cut has dropped something: a text that comes back at full length is
  // shown as it is.
  return first.length < text.length ? `${first}…` : text
}

/**
 * The button's id is "ga-" and the name of its action. qcToggleEmail passes the same id to once,
 * so the two must change together. aria-checked is written as the word "true" or "false", the
 * values that a switch takes.
 */
const toggle = (on: boolean, tap: string, label: string) =>
  html`<button class="switch${on && ' on'}" id="ga-${tap}" data-tap="${tap}" role="switch" aria-checked="${String(on)}" aria-label="${label}"></button>`

/** How the sync stands, and what is to be known about that. */
function syncWords({ email, verified }: CloudUser): readonly [state: string, note: string] {
  // The first case that fits wins, from running to switched off. A user who lacks a phone number
  // and has an unverified e-mail address is told of the number first. Whoever has opted out skips
  // both of these hints, since meeting them would not start the sync.
  if (QC.syncOn()) return ['已开启 · 记录自动备份、跨设备更新恢复', '改动会自动同步，不用手动上传。']
  // The sync is wanted here but not running, because the line above has already dealt with a
  // running one.
  if (syncWanted()) return ['已开启 · 先确认这台设备上的记录是不是你的', '确认之前什么都不会上传。']
  if (!syncOptOut()) {
    if (QC.needPhone() || syncAwaitsPhone())
      return ['绑定手机号后自动开启 · 现在只存本机', '绑定好手机号，云端同步就会开启。']
    if (email && !verified) return ['验证邮箱后自动开启 · 现在只存本机', '打开验证邮件里的链接，云端同步就会开启。']
  }
  // Switched off, but the deletion in the cloud is still to be finished, so this must be said
  // before the plain "off" below.
  if (emptying()) return ['已关闭 · 云端的备份还没有删掉', '联网后会接着删，记录仍在本机。']
  return ['已关闭 · 仅存本机', '重新开启需再次同意《隐私政策》，将账号信息与记录存放在服务器。']
}

function syncCard(user: CloudUser): Markup {
  // The picture follows whether the sync runs, the switch whether it is wanted. While the records
  // on this device await confirmation, the switch is therefore on beside the picture of a device.
  const [state, note] = syncWords(user)
  return html`<div class="card">
<div class="ac-sync">${icon(QC.syncOn() ? 'cloudOk' : 'device')}<span><b>云端同步</b><small>${state}</small></span>${toggle(syncWanted(), 'qcToggleSync', '云同步开关')}</div>
<p class="note">${note}</p>
</div>`
}

function mailCard(): Markup {
  const on = QC.emailOn()
  return html`<div class="card"><div class="row"><span>接收系统邮件通知<small>${
    on ? '已开启 · 写反馈后会收到回执' : '已关闭 · 只发登录和验证邮件（可随时重开）'
  }</small></span>${toggle(on, 'qcToggleEmail', '邮件通知开关')}</div></div>`
}

function qcToggleEmail(): Promise<void> {
  return once('ga-qcToggleEmail', async () => {
    // The new value is the opposite of the setting at the moment of the tap, not of what the
    // switch happened to show when it was drawn.
    const on = !QC.emailOn()
    try {
      await QC.setEmailOn(on)
    } catch (error) {
      notSaved(error)
      // Without this return a failed change would be reported as saved too.
      return
    }
    saved(on ? '已开启系统邮件通知' : '已关闭系统邮件通知（已记录时间，可随时重开）')
  })
}

function qcResendVerify(): Promise<void> {
  return once('ga-resend', async () => {
    const email = QC.user()?.email
    // Without an address there is nowhere to send to, and the tap ends without a message.
    if (!email) return
    try {
      await QC.requestVerify(email)
      appToast('验证邮件已重发，请查收')
    } catch (error) {
      const { offline, status } = asApiError(error)
      // Being offline is checked before the status, as a request that never arrived has no answer
      // worth reading. Only 429 is told apart from the other failures.
      appToast(offline ? OFFLINE : status === 429 ? '发送太频繁，请稍后再试' : '发送失败，请稍后再试')
    }
  })
}

// Only the two actions defined here are registered. Others that the markup names come from modules
// loaded above, such as profile.ts, which is imported for that effect alone and must stay so
// although no name is taken from it.
actions('tap', { qcResendVerify, qcToggleEmail })
// a form's button does what there is to do; the browser would load the page anew
byId('acct-body')?.addEventListener('submit', event => event.preventDefault())
