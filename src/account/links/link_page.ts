/** The page behind an e-mailed link: it proves an address, or takes a new password. It lies over everything but dialogs. */
import './link_page.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import type { ApiError } from '../../cloud/request.ts'
import { qwEyeSvg } from '../../shell/icons.ts'
import { overlay } from '../../shell/overlays.ts'
import { appToast } from '../../shell/toast.ts'
import { qcAcctBar } from '../chips.ts'
import { accountName, askField, once, qcVal } from '../fields.ts'
import { passwordFault } from '../password.ts'
import { accountScreen } from '../ports.ts'
import { beginAuthFlow, qwAuthRelease } from '../splash/hold.ts'
import { addressOf, type MailLink } from './mail_link.ts'

const ID = 'qw-tkpg'

let link: MailLink | null = null

export const isOpen = () => link !== null

export function qwTkShow(opened: MailLink): void {
  link = opened
  if (!byId(ID)) {
    document.body.insertAdjacentHTML(
      'beforeend',
      `<div id="${ID}" role="dialog" aria-modal="true" tabindex="-1"></div>`,
    )
    byId(ID)!.addEventListener('submit', event => event.preventDefault())
  }
  const page = byId(ID)!
  page.setAttribute('aria-labelledby', 'tk-h')
  setHtml(
    page,
    html`<div class="tk">${qwEyeSvg()}${link.kind === 'reset' ? passwordForm(addressOf(link)) : proof()}</div>`,
  )
  page.classList.add('show')
  page.focus({ preventScroll: true })
  beginAuthFlow()
  if (link.kind === 'verify') void prove()
}

const head = (title: string, text: string) =>
  html`<h1 id="tk-h">${title}</h1><p class="soft" id="tk-sub" role="status">${text}</p>`
const close = html`<button class="btn wide" id="tk-close" type="button" data-tap="qwTkClose">关闭</button>`

const proof = (): Markup => html`${head('验证邮箱', '正在验证…')}${close}`

function passwordForm(address: string): Markup {
  const more = html`type="password" autocomplete="new-password" maxlength="72"`
  return html`<form>${head('重置密码', '设置一个新密码（至少 8 位）')}${accountName(address)}
${askField('tk-p1', '新密码（至少 8 位）', more)}${askField('tk-p2', '重复新密码', more)}
<button class="btn primary wide" id="tk-go" data-tap="qwTkGo">确定</button>${close}</form>`
}

function qwTkClose(): void {
  link = null
  byId(ID)?.classList.remove('show')
  qwAuthRelease()
}

async function prove(): Promise<void> {
  const mine = link!
  const say = (text: string) => link === mine && setHtml(byId('tk-sub'), html`${text}`)
  try {
    await QC.confirmVerification(mine.token)
  } catch (error) {
    const { offline } = error as ApiError
    say(offline ? '网络不可达，联网后请再点一次邮件里的链接' : '链接已失效，请在账号页重发验证邮件')
    return
  }
  say('邮箱已验证')
  await followUp()
}

function qwTkGo(): Promise<void> {
  return once('tk-go', async () => {
    const password = qcVal('tk-p1')
    const fault = passwordFault(password, qcVal('tk-p2'))
    if (fault || !link) {
      appToast(fault)
      return
    }
    try {
      await QC.confirmPasswordReset(link.token, password)
    } catch (error) {
      const { offline, status } = error as ApiError
      appToast(offline ? '网络不可达' : status === 429 ? '太频繁了，请稍后再试' : '链接已失效，请重新发起', 3200)
      return
    }
    qwTkClose()
    appToast('密码已重置，请用新密码登录', 3200)
    await followUp()
  })
}

/** Whoever is signed in here may be another person now, or nobody: their account says. */
async function followUp(): Promise<void> {
  if (!QC.loggedIn()) return
  await QC.refresh()
  accountScreen.renderAccount()
  qcAcctBar()
}

overlay({ id: ID, close: qwTkClose })
actions('tap', { qwTkGo, qwTkClose })
