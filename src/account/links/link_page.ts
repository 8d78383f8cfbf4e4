/**
 * The page behind an e-mailed link: it proves an address, gives the account another one, or takes a new password. It lies
 * over everything but dialogs.
 */
import './link_page.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import type { WayIn } from '../../cloud/wire.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { qwEyeSvg } from '../../shell/icons.ts'
import { overlay } from '../../shell/overlays.ts'
import { appToast } from '../../shell/toast.ts'
import { signedIn } from '../after_sign_in.ts'
import { qwAuthChanged } from '../changes.ts'
import { accountName, askField, once, qcVal } from '../fields.ts'
import { tellEnded } from '../mailbox.ts'
import { passwordFault } from '../password.ts'
import { accountScreen } from '../ports.ts'
import { qwPwSmsStep } from '../sms/step.ts'
import { beginAuthFlow, qwAuthRelease } from '../splash/hold.ts'
import { qwSplashSt, setFromSplash } from '../splash/splash.ts'
import { setAuthMode } from '../state.ts'
import { claimsOf, type MailLink } from './mail_link.ts'

const ID = 'qw-tkpg'

/**
 * Says both whether the page is open and for which link. Functions that wait for the service keep
 * the object and compare it afterwards: if it differs, the page was closed or shows another link,
 * and they must not write into it.
 */
let link: MailLink | null = null

export const isOpen = () => link !== null

export function qwTkShow(opened: MailLink): void {
  link = opened
  if (!byId(ID)) {
    document.body.insertAdjacentHTML(
      'beforeend',
      `<div id="${ID}" role="dialog" aria-modal="true" tabindex="-1"></div>`,
    )
    // The element is made once and its content replaced for each link. Submit events bubble, so
    // this one listener covers every later form; without it, submitting would load the page anew.
    byId(ID)!.addEventListener('submit', event => event.preventDefault())
  }
  const page = byId(ID)!
  page.setAttribute('aria-labelledby', 'tk-h')
  setHtml(page, html`<div class="tk">${qwEyeSvg()}${content(link)}</div>`)
  page.classList.add('show')
  page.focus({ preventScroll: true })
  // Paired with qwAuthRelease() in qwTkClose().
  beginAuthFlow()
  // A verification needs no input and starts by itself. It has to come after the content is set,
  // since prove() writes its outcome into the line tk-sub.
  if (link.kind === 'verify') void prove()
}

function content(opened: MailLink): Markup {
  const { email, newEmail } = claimsOf(opened)
  if (opened.kind === 'verify') return html`${head('验证邮箱', '正在验证…')}${close}`
  if (opened.kind !== 'email')
    return form(
      head('重置密码', '设置一个新密码（至少 8 位）'),
      email,
      html`${newField('tk-p1', '新密码（至少 8 位）')}${newField('tk-p2', '重复新密码')}`,
    )
  const address = qnRaw(newEmail)
  const told = newEmail ? qnT(html`将邮箱设为 ${address}`, html`Set email to ${address}`) : html`确认后即可用邮箱登录`
  // An e-mail in the token means that the account already has an address: its current password is
  // asked for. Without one, a first password is set and typed twice. qwTkGo() makes the same
  // distinction with `old`, and the two must agree, because tk-p2 exists only in the second case.
  return form(
    head('确认邮箱', told),
    email || newEmail,
    email
      ? askField('tk-p1', '当前登录密码', html`type="password" autocomplete="current-password" maxlength="72"`)
      : html`${newField('tk-p1', '设置登录密码（至少 8 位）')}${newField('tk-p2', '重复密码')}`,
  )
}

/**
 * Both ids are used elsewhere: tk-h gives the dialog its name, and prove() replaces the text of
 * tk-sub, which as a status is read out when it changes.
 */
const head = (title: string, text: string | Markup) =>
  html`<h1 id="tk-h">${title}</h1><p class="soft" id="tk-sub" role="status">${text}</p>`
const close = html`<button class="btn wide" id="tk-close" type="button" data-tap="qwTkClose">关闭</button>`
const newField = (id: string, name: string) =>
  askField(id, name, html`type="password" autocomplete="new-password" maxlength="72"`)

function form(above: Markup, account: string, fields: Markup): Markup {
  return html`<form>${above}${accountName(account)}${fields}
<button class="btn primary wide" id="tk-go" data-tap="qwTkGo">确定</button>${close}</form>`
}

function qwTkClose(): void {
  // Clearing the link is also what tells a request still under way that its page is gone.
  link = null
  byId(ID)?.classList.remove('show')
  qwAuthRelease()
}

async function prove(): Promise<void> {
  const mine = link!
  const say = (text: string) => link === mine && setHtml(byId('tk-sub'), html`${text}`)
  // Read before the request, because it is about the session that the link met on this device.
  const elsewhere = !QC.loggedIn()
  try {
    await QC.confirmVerification(mine.token)
  } catch (error) {
    const { offline, status = 0 } = asApiError(error)
    if (offline) say('网络不可达，联网后请再点一次邮件里的链接')
    else say(isBusy(status) ? '服务暂时出了问题，请稍后再点一次邮件里的链接' : '链接已失效，请在账号页重发验证邮件')
    return
  }
  say('邮箱已验证')
  if (elsewhere && link === mine) {
    const next = html`<p class="note">记录要从注册时用的那台设备开始备份：请在那里再打开一次青梧道。</p>`
    byId('tk-sub')?.insertAdjacentHTML('afterend', next.toString())
  }
  // The id is read after the confirmation, so followUp() sees no change of account: it refreshes a
  // session if there is one and tells the app.
  await followUp(QC.user()?.id)
}

function qwTkGo(): Promise<void> {
  return once('tk-go', async () => {
    const opened = link
    if (!opened) return
    const password = qcVal('tk-p1')
    const { id, email } = claimsOf(opened)
    // Whether the account has an address already, so that the password typed is the current one
    // and not a new one.
    const old = opened.kind === 'email' && !!email
    // Has to be kept before the request, which may end the session or start another; followUp()
    // compares with it.
    const before = QC.user()?.id
    const fault = old ? !password && '请填写当前登录密码' : passwordFault(password, qcVal('tk-p2'))
    if (fault) {
      appToast(fault)
      return
    }
    // A first address is set only from a session of the very account that the token names. Being
    // signed out fails as well, since there is no user id then.
    if (opened.kind === 'email' && !old && QC.user()?.id !== id) {
      appToast('请先在本设备登录该账号，再点邮件里的链接', 3200)
      return
    }
    let ended: readonly WayIn[] = []
    try {
      // Only confirmPasswordReset() reports ways that have ended; for the other two the list stays
      // empty. confirmEmail() takes the current and the new password as separate arguments, and
      // `old` decides which of them is filled.
      if (opened.kind === 'freset') await QC.fusionReset(opened.token, password)
      else if (opened.kind === 'reset') ended = await QC.confirmPasswordReset(opened.token, password)
      else await QC.confirmEmail(opened.token, old ? password : '', old ? '' : password)
    } catch (error) {
      if (link === opened) await refused(opened, asApiError(error), old)
      return
    }
    // If the user has closed the page meanwhile, there is nothing to close, but the success is
    // still told and followed up.
    if (link === opened) qwTkClose()
    const say = () => appToast(opened.kind === 'email' ? '邮箱已设置' : '密码已重置，请用新密码登录', 3200)
    say()
    await followUp(before)
    // the session that was here ends with the old password; right now that is told as if it had expired
    if (before && !QC.loggedIn()) setTimeout(say)
    // After a reset without a session the next step is to sign in with the new password, so the
    // account screen opens for that, unless the splash is up.
    if (opened.kind !== 'email' && !QC.loggedIn() && qwSplashSt === 'off') {
      setAuthMode('login')
      accountScreen.openAccount()
    }
    tellEnded(ended)
  })
}

/** Nothing is wrong with the link: it can be used again. */
const isBusy = (status: number) => status === 429 || status >= 500

async function refused(
  opened: MailLink,
  { offline, status = 0, refusal: code, message }: ApiError,
  old: boolean,
): Promise<void> {
  const say = (text: string) => appToast(text, 3200)
  if (offline) say('网络不可达')
  else if (status >= 500) say(message)
  else if (opened.kind === 'freset') {
    if (code === 'bad_password') say('密码至少 8 位')
    else if (status === 429) say('太频繁了，请稍后再试')
    else {
      // Codes with this prefix are about the ticket itself, so the page closes. Other refusals
      // show the same text but leave the page open.
      if (code.startsWith('reset_ticket_')) qwTkClose()
      say('验证已过期，请重新用手机号找回')
    }
  } else if (opened.kind === 'reset') say(status === 429 ? '太频繁了，请稍后再试' : '链接已失效，请重新发起')
  else if (code === 'need_sms') {
    say('请先验证绑定的手机号')
    // Once the phone is confirmed the same submission is repeated, with the password read from the
    // field again. The timeout lets the run of qwTkGo() that is still waiting for this function
    // end first. If the page was closed during the step, nothing is sent.
    if ((await qwPwSmsStep()) && link === opened) setTimeout(qwTkGo)
  } else if (status === 429 || code === 'too_many_attempts') say('尝试太多次了，请 15 分钟后再试')
  else if (code === 'email_taken') say('这个邮箱已被其他账号使用')
  else if (code === 'login_required') say('请先在本设备登录该账号，再点邮件里的链接')
  else if (code === 'bad_credentials' || (old && status === 400 && code !== 'bad_token')) say('密码不对，或链接已失效')
  else say('链接已失效，请重新发起')
}

/** The link may have signed somebody in, or ended the session that was here: the whole app follows. */
async function followUp(before: string | undefined): Promise<void> {
  // Three outcomes: nobody before and an account now, or a different account, counts as a sign-in;
  // the same account is only refreshed; with no session left the app is just told of the change.
  if (QC.loggedIn() && QC.user()?.id !== before) {
    setFromSplash(qwSplashSt !== 'off')
    signedIn()
    return
  }
  if (QC.loggedIn()) await QC.refresh()
  qwAuthChanged()
}

overlay({ id: ID, close: qwTkClose })
actions('tap', { qwTkGo, qwTkClose })
