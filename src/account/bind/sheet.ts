/** The sheet in which a phone number is bound to an account. It lies over everything but dialogs and mailed links. */
import './sheet.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import { overlay } from '../../shell/overlays.ts'
import { qwRefCode } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { saved } from '../edit_dialog.ts'
import { once } from '../fields.ts'
import { ownMailbox } from '../mailbox.ts'
import { type BindMode, type BindTicket, bindSheet, oneTap } from '../ports.ts'
import { setNumber, smsFields, typedCode, typedNumber } from '../sms/form.ts'
import { qwLoginErr } from '../sms/login_errors.ts'
import { qwCcSplit } from '../sms/number.ts'
import { qwPwSmsNeed, qwPwSmsStep } from '../sms/step.ts'
import { beginAuthFlow, qwAuthRelease } from '../splash/hold.ts'
import { qwLoginDone } from '../splash/login_done.ts'

const ID = 'qw-bindph'

interface Open {
  mode: BindMode
  pending?: BindTicket
  /** For whom it was opened; empty while a first sign-in waits for the number. */
  user: string
  /** The mailbox is known to be the user's, or they go on without. */
  mailbox: boolean
  /** The number that is bound now was proved again. */
  reauth: boolean
}

export let qwBindSt: Open | null = null

const SUBTITLES: Readonly<Record<BindMode, string>> = {
  ticket: '首次登录，请绑定手机号',
  force: '为了账号安全，请先绑定手机号',
  soft: '绑定后可用手机号登录，账号更安全',
  self: '绑定后可用手机号登录，账号更安全',
}
/** The way out: its id, name and action. */
const LEAVE: Readonly<Record<BindMode, readonly [id: string, label: string, tap: string]>> = {
  ticket: ['bp-alt', '换一种方式', 'qwBindClose'],
  force: ['bp-out', '退出登录', 'qcLogout'],
  soft: ['bp-later', '以后再说', 'qwBindClose'],
  self: ['bp-later', '取消', 'qwBindClose'],
}

export function qwBindOpen(mode: BindMode, pending?: BindTicket): void {
  qwBindSt = { mode, pending, user: QC.user()?.id ?? '', mailbox: false, reauth: false }
  const sheet = byId(ID) ?? make()
  const [id, label, tap] = LEAVE[mode]
  const title = mode === 'self' && QC.phoneVerified() ? '更换手机号' : '绑定手机号'
  setHtml(
    sheet,
    html`<form class="bp"><h1 id="bp-h">${title}</h1><p class="soft" id="bp-sub">${SUBTITLES[mode]}</p>
<button class="btn wide" id="bp-fz" type="button" data-tap="qwFzBind"${!oneTap.on() && html` hidden`}>本机号码一键绑定</button>
${smsFields({ at: 'bp', purpose: 'bind', ready: proveBefore, off: () => appToast('该方式暂未开放') })}
<button class="btn primary wide" id="bp-go" data-tap="qwBindGo">绑定</button>
<div class="bp-links"><button class="tap" id="${id}" type="button" data-tap="${tap}">${label}</button></div></form>`,
  )
  const known = mode !== 'ticket' && !QC.phoneVerified() && qwCcSplit(QC.phone())
  if (known) setNumber('bp', known.cc, known.nat)
  sheet.classList.add('show')
  beginAuthFlow()
  oneTap.probe()
  byId('bp-tel')?.focus()
}

function make(): HTMLElement {
  const sheet = document.createElement('div')
  sheet.id = ID
  sheet.setAttribute('role', 'dialog')
  sheet.setAttribute('aria-modal', 'true')
  sheet.setAttribute('aria-labelledby', 'bp-h')
  sheet.addEventListener('submit', event => event.preventDefault())
  document.body.append(sheet)
  return sheet
}

function qwBindClose(): void {
  qwBindSt = null
  byId(ID)?.classList.remove('show')
  qwAuthRelease()
}

/**
 * A number lasts only with an account whose mailbox is known to be its user's. Whoever changes one also proves the number
 * that is bound now, once for each time that the sheet is open.
 */
export async function proveBefore(): Promise<boolean> {
  const sheet = qwBindSt
  if (sheet && !sheet.pending && !sheet.mailbox) {
    // who cannot leave the sheet without a number, and reads that mail no more, must not be locked out by it
    const leave = sheet.mode === 'force' ? '先不确认' : undefined
    sheet.mailbox = (await ownMailbox(leave)) || !!leave
    if (!sheet.mailbox || sheet !== qwBindSt) return false
  }
  if (sheet?.mode !== 'self' || sheet.reauth || !qwPwSmsNeed()) return true
  if (!(await qwPwSmsStep('rebind')) || sheet !== qwBindSt) return false
  sheet.reauth = true
  return true
}

function qwBindGo(): Promise<void> {
  return once('bp-go', async () => {
    const sheet = qwBindSt
    const phone = sheet && typedNumber('bp')
    const code = phone && typedCode('bp')
    if (!sheet || !phone || !code) return
    try {
      if (sheet.pending) {
        await QC.bindPhone({ phone, code, bindTicket: sheet.pending.ticket, ref: qwRefCode() })
      } else await QC.bindPhone({ phone, code })
    } catch (error) {
      if (sheet === qwBindSt) await notBound(sheet, asApiError(error), qwBindGo)
      return
    }
    qwBound(!!sheet.pending)
  })
}

/** A number was bound: ends the sheet, and the sign-in that has waited for it. */
export function qwBound(signedIn: boolean): void {
  if (qwBindSt) qwBindClose()
  if (signedIn) {
    qwLoginDone()
    return
  }
  saved('手机号已绑定')
  QC._autoSyncCheck()
}

/** Says why it was not, and goes on where that helps. */
export async function notBound(sheet: Open, error: ApiError, again: () => unknown): Promise<void> {
  const code = error.refusal
  if (code.startsWith('bind_ticket_')) {
    qwBindClose()
    appToast('登录已过期，请重新选择登录方式')
  } else if (code === 'need_sms') {
    sheet.reauth = false
    appToast('请先验证原绑定手机号')
    if (!(await qwPwSmsStep('rebind')) || sheet !== qwBindSt) return
    sheet.reauth = true
    setTimeout(again)
  } else if (code === 'provider_taken' && sheet.pending?.provider === 'huawei') {
    appToast('这个手机号已绑定其他华为账号，请用手机号登录后在账号页处理')
  } else qwLoginErr(error)
}

// who has signed out, or in as somebody else, in another tab leaves it too
window.addEventListener('qw:auth', () => qwBindSt && qwBindSt.user !== (QC.user()?.id ?? '') && qwBindClose())
overlay({ id: ID, close: qwBindClose, stays: () => bindSheet.holds() })
actions('tap', { qwBindClose, qwBindGo })
