/** The account screen: who is signed in and what belongs to them, else the form to sign in. */
import './account.css'
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import type { ApiError } from '../cloud/request.ts'
import type { CloudUser } from '../cloud/user.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { APP_VERSION } from '../shell/mode.ts'
import { appToast } from '../shell/toast.ts'
import { qwNickInitial } from './chips.ts'
import { once } from './fields.ts'
import { accountForm } from './form/form.ts'
import { OFFLINE } from './refusals.ts'

/** Draws the screen for who is signed in now. */
export function renderAccount(): void {
  const body = byId('acct-body')
  const user = QC.user()
  setHtml(body, user ? signedInBody(user) : accountForm())
  setHtml(byId('app-ver'), html`v${APP_VERSION}`)
}

/** Whether somebody is filling in the form: then it is not drawn anew behind their back. */
export function qwAcctTyping(): boolean {
  const body = byId('acct-body')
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

function fact(name: string, picture: IconName, value: Markup, buttons?: Markup | false, id?: string): Markup {
  return html`<div class="kv"${id && html` id="${id}"`}><span>${icon(picture)}${name}</span>${value}${buttons}</div>`
}

function signedInBody(user: CloudUser): Markup {
  const nick = QC.nick()
  return html`<div class="card">
<div class="kv who"><i class="ava qw-raw">${qwNickInitial(nick)}</i><b><small>昵称</small><span class="qw-raw">${nick}</span></b></div>
${emailRow(user)}
</div>
<button class="btn wide ac-end" data-tap="qcLogout">退出登录</button>`
}

function emailRow({ email, verified }: CloudUser): Markup {
  if (!email) return fact('邮箱', 'mail', html`<b class="none">未设置（选填）</b>`, false, 'ga-email-row')
  const value = html`<b><span class="qw-raw">${email}</span><small>${verified ? '已验证 ✓' : '未验证'}</small></b>`
  const resend = html`<button id="ga-resend" data-tap="qcResendVerify">重发验证邮件</button>`
  return fact('邮箱', 'mail', value, !verified && resend, 'ga-email-row')
}

function qcResendVerify(): Promise<void> {
  return once('ga-resend', async () => {
    const email = QC.user()?.email
    if (!email) return
    try {
      await QC.requestVerify(email)
      appToast('验证邮件已重发，请查收')
    } catch (error) {
      const { offline, status } = error as ApiError
      appToast(offline ? OFFLINE : status === 429 ? '发送太频繁，请稍后再试' : '发送失败，请稍后再试')
    }
  })
}

actions('tap', { qcResendVerify })
// a form's button does what there is to do; the browser would load the page anew
byId('acct-body')?.addEventListener('submit', event => event.preventDefault())
