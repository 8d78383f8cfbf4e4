/** The member ID: a short name of the account that its user reads out or pastes, and may change once. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { received } from '../cloud/ports.ts'
import { QC } from '../cloud/qc.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { edit } from './edit_dialog.ts'
import { askField, qcVal } from './fields.ts'

/**
 * Either 4 to 16 digits, or letters and digits mixed with at least one of each. '1234' and 'abc1'
 * pass; 'abcd' has no digit and '123' is too short. Capitals count as letters.
 */
const QW_MID_RX = /^(\d{4,16}|(?=.*\d)(?=.*[a-z])[a-z\d]{4,16})$/i

const MESSAGES: Readonly<Record<string, string>> = {
  bad_format: '4–16 位，纯数字或字母与数字组合',
  reserved: '这个 ID 是保留的，换一个吧',
  sensitive: '这个 ID 不可用，换一个吧',
  taken: '这个 ID 已被使用',
  same: '和现在的 ID 一样',
  used: '会员 ID 只能修改一次，你已修改过',
  rate_limited: '操作太频繁了，请稍后再试',
}

function qwMidMsg(code: string): string {
  // Looks among the table's own keys, because a code such as 'toString' would otherwise find an
  // inherited function. Unknown and empty codes get the general text.
  return (Object.keys(MESSAGES).includes(code) && MESSAGES[code]) || '出错了，请稍后再试'
}

function whyNot({ offline, status, refusal }: ApiError): string {
  // A code from the service goes before the status; a 429 without one is treated as
  // 'rate_limited'.
  return offline ? '网络不可达' : qwMidMsg(refusal || (status === 429 ? 'rate_limited' : ''))
}

/** What is wrong with an ID; empty when it can be had. */
async function fault(id: string): Promise<string> {
  if (!QW_MID_RX.test(id)) return qwMidMsg('bad_format')
  try {
    const { available, reason } = await QC.memberIdCheck(id)
    // Anything but a plain true is a refusal. Even without a reason qwMidMsg() gives a text, so a
    // refusal can't be mistaken for the empty string that means yes.
    return available === true ? '' : qwMidMsg(reason ?? '')
  } catch (error) {
    return whyNot(asApiError(error))
  }
}

/** The text that was typed last, whose answer alone is shown. */
let latest = 0
let waiting: number | undefined

function qwMidTyping(): void {
  // Each input makes earlier answers stale. If the check for 'ab12' is already under way as number
  // 4 when 'ab123' is typed, latest becomes 5 and the first answer is dropped. A check still
  // within its 450 ms is never sent.
  const mine = ++latest
  clearTimeout(waiting)
  const id = qcVal('ad-input')
  if (!id) say('')
  else if (!QW_MID_RX.test(id)) say(qwMidMsg('bad_format'), 'bad')
  else {
    say('检查中…')
    waiting = window.setTimeout(async () => {
      const wrong = await fault(id)
      if (mine === latest) say(wrong || '可以使用', wrong ? 'bad' : 'ok')
    }, 450)
  }
}

function say(text: string, state = ''): void {
  const line = byId('mid-st')
  // An answer may arrive after the dialog has closed.
  if (!line) return
  line.textContent = text
  line.dataset.state = state
}

async function qwMidEdit(): Promise<void> {
  if (!QC.loggedIn()) return
  if (!QC.memberIdLeft()) {
    appToast(qwMidMsg('used'))
    return
  }
  // Filled by save(), because edit() only settles with whether the dialog was accepted.
  let id = ''
  const more = html`type="text" maxlength="16" autocapitalize="off" autocomplete="off" spellcheck="false" data-input="qwMidTyping"`
  const chosen = await edit({
    title: '修改会员 ID',
    label: '下一步',
    fields: html`${askField('ad-input', '4–16 位字母或数字', more)}<p class="mid-st" id="mid-st" role="status"></p><p class="hint">纯数字，或字母与数字组合；只能修改一次。</p>`,
    async save() {
      id = qcVal('ad-input')
      // Makes checks from typing stale as well, so that a late one can't overwrite the verdict of
      // this one.
      latest++
      clearTimeout(waiting)
      // Checked anew, since the user may confirm before the check from typing has run.
      const wrong = await fault(id)
      if (wrong) say(wrong, 'bad')
      return !wrong
    },
  })
  if (chosen && (await sure(id))) await change(id)
}

async function sure(id: string): Promise<boolean> {
  const name = qnRaw(id)
  const answer = await appDialog({
    type: 'warn',
    title: '确认修改会员 ID',
    message: qnT(
      html`会员 ID 将改为「${name}」。<br>会员 ID 只能修改一次，确认后不能再改。`,
      html`Your member ID will become “${name}”.<br>It can be changed only once — this can’t be undone.`,
    ),
    buttons: [
      { label: '再想想', value: false },
      { label: '确认修改', value: true, primary: true },
    ],
  })
  // Leaving the dialog in any other way counts as no, as the change can't be undone.
  return answer === true
}

async function change(id: string): Promise<void> {
  try {
    // What the service says the ID is now goes before what was typed.
    const { memberId = id } = await QC.memberIdSet(id)
    const name = qnRaw(memberId)
    appToast(qnT(html`会员 ID 已改为 ${name}`, html`Member ID changed to ${name}`))
  } catch (error) {
    appToast(whyNot(asApiError(error)))
    // changed on another device: the row shall say so
    if (asApiError(error).refusal === 'used') await QC.refresh()
  }
  // Reached after success and failure alike, and after the refresh where there is one.
  received.account()
}

actions('tap', { qwMidEdit })
actions('input', { qwMidTyping })
