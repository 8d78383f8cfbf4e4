/** Deleting the account: three gates, and each can be left without anything having happened. */
import './deletion.css'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { underWay } from '../base/under_way.ts'
import { QC } from '../cloud/qc.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { appDialog, type DialogOptions } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { askField, qcVal } from './fields.ts'
import { accountParts } from './ports.ts'

/**
 * Goes into each of the three gates. A dialog that is left without pressing a button answers
 * false, which ends the deletion just as the cancel button does.
 */
const DANGER = { type: 'danger', cancelValue: false } as const

/**
 * Nothing is deleted until all three gates have answered true. They run in turn, and the first
 * false ends it, so the later dialogs don't open at all.
 */
export async function qcDeleteAccount(button: HTMLElement): Promise<void> {
  const user = QC.user()
  if (!user) return
  // A failed count becomes null and doesn't stop the deletion: the first gate then just names no
  // number.
  const count = await underWay(
    button,
    QC.cloudCount().catch(() => null),
  )
  // somebody else has signed in meanwhile
  if (QC.user()?.id !== user.id) return
  if (!(await qwDelGate1(user.email || user.phone, count)) || !(await qwDelGate2()) || !(await qwDelGate3())) return
  // Stays up for as long as the request may take. Whichever way that ends, another toast follows:
  // the one below or one from `notDeleted`.
  appToast('正在删除云端数据…', 60_000)
  try {
    // signs out, and the page follows
    await QC.deleteAccount()
  } catch (error) {
    // Returns here, so that a failure never reaches the dialog that says the account is gone.
    notDeleted(asApiError(error))
    return
  }
  appToast('账号已注销')
  await appDialog({
    type: 'ok',
    title: '账号已注销',
    message: html`<p>云端账号与全部云端记录已删除。</p><br><p>感谢你曾与青梧道同行——本机记录仍在，随时可以继续使用。</p>`,
    cancelValue: true,
    buttons: [{ label: '完成', value: true, primary: true }],
  })
}

/**
 * The order counts: being offline comes first, as there is no answer to go by. A 403 that is
 * marked as blocked is not about self-service, so it falls through to the last line, which shows
 * the message that came with it.
 */
function notDeleted({ offline, status, blocked, message }: ApiError): void {
  if (offline) appToast('网络中断，注销未完成，联网后可重试', 3200)
  else if (status === 403 && !blocked) appToast(askElsewhere(), 3200)
  else appToast(html`<span>注销未完成：</span><span>${message || '请稍后重试'}</span>`, 3200)
}

/** The service deletes no accounts by itself: who does? */
function askElsewhere(): string {
  const address = accountParts.contact()
  return address
    ? qnT(`服务端暂未开放自助注销，请联系 ${address}`, `Accounts can’t be deleted here. Please write to ${address}`)
    : qnT(
        '服务端暂未开放自助注销，请在「意见反馈」里提出',
        'Accounts can’t be deleted here. Please ask for it under Feedback',
      )
}

/** Says what will be gone. */
async function qwDelGate1(label: string, count: number | null): Promise<boolean> {
  const who = html`<b class="qw-raw">${label}</b>`
  // Null means that the count is not known and leaves the brackets out. A count of 0 is known and
  // is shown as 0.
  const charts = count === null ? '' : html`<b class="num">${count}</b>`
  const message = qnEn()
    ? html`<p>After deletion, the following will be <b>permanently removed from our server and cannot be recovered</b>:</p>
<ul><li>Your account and email ${who}</li><li>Cloud chart records${charts && html` (${charts})`} and their case notes</li><li>Cloud boards, matches and other multi-person records</li><li>Deep Reading report history</li><li>Share and referral records (referral links are removed)</li></ul>
<p><b>Records on this device are kept.</b> To just stop uploading, turn off Cloud Sync.</p>`
    : html`<p>注销后，以下内容将从服务器<b>永久删除，无法恢复</b>：</p>
<ul><li>账号与邮箱 ${who}</li><li>云端排盘记录${charts && html`（${charts} 条）`}及其中的案主笔记</li><li>云端对比、合盘等多人记录</li><li>深度解读报告记录</li><li>分享与推荐记录（推荐关系一并解除）</li></ul>
<p><b>本机记录会保留</b>在这台设备上。只想停止上传的话，关掉「云端同步」就够了。</p>`
  const answer = await appDialog({
    ...DANGER,
    title: '注销账号',
    message: html`<div class="gate">${message}</div>`,
    wide: true,
    stack: true,
    buttons: [
      { label: '我再想想', value: false, primary: true },
      { label: '我已了解，继续', value: true },
    ],
  })
  // Anything but the value of the second button counts as a no.
  return answer === true
}

/** Whether a text is the word that confirms: 注销 in either script, or "delete" on an English page. */
export function qwDelWordOk(typed: string, english = qnEn()): boolean {
  // Blanks go everywhere, not only at the ends: "注 销" passes as "注销".
  const word = typed.replace(/\s/g, '')
  // The language of the page decides: "Delete" passes on an English page in any case of letters,
  // but not on a Chinese one.
  return english ? /^delete$/i.test(word) : /^[注註][销銷]$/.test(word)
}

/** The button of the open dialog that goes on. */
const goOn = () => document.querySelector<HTMLButtonElement>('#ad-btns [data-i="1"]')!

/** Wants a word typed. */
async function qwDelGate2(): Promise<boolean> {
  // Not awaited yet: the dialog has to be open for its field to take the focus below.
  const answer = ask({
    title: '确认注销',
    message: html`<div class="gate"><p>${qnEn() ? html`Type <b>DELETE</b> to continue:` : '请输入「注销」两个字以继续：'}</p>
${askField('ad-input', '', html`type="text" autocomplete="off" autocapitalize="off" spellcheck="false" maxlength="12" aria-label="确认注销" data-input="delTyped"`)}<p class="hint err" id="qw-del-tip" role="status"></p></div>`,
    buttons: [
      { label: '取消', value: false, primary: true },
      { label: '继续', value: true },
    ],
  })
  byId('ad-input')?.focus()
  // The word is read from the field once more after the answer, so a press of the button alone is
  // not enough. If the field is gone by then, `qcVal` gives '' and the gate stays shut.
  return (await answer) && qwDelWordOk(qcVal('ad-input'))
}

/**
 * Runs on every input in the field of the second gate and frees or locks its button. An empty
 * field locks it without the hint; "注" alone locks it and shows the hint.
 */
function delTyped(): void {
  const typed = qcVal('ad-input')
  const right = qwDelWordOk(typed)
  goOn().disabled = !right
  setHtml(byId('qw-del-tip'), html`${!right && typed && qnT('输入的内容不对', "That doesn't match")}`)
}

const SECONDS = 5

/** Leaves five seconds to think. */
async function qwDelGate3(): Promise<boolean> {
  // Shared by the label, the timer and the check at the end. It starts at 5, the first tick makes
  // it 4, and the fifth makes it 0, which frees the button and takes the number off its label.
  let left = SECONDS
  const label = () => (left ? qnT(`永久注销（${left}）`, `Delete (${left})`) : qnT('永久注销', 'Delete now'))
  const answer = ask({
    title: '最后确认',
    message: html`<div class="gate"><p>${
      qnEn()
        ? html`Your account will be deleted right away. <b>This can't be undone.</b>`
        : html`点「永久注销」后立即删除，<b>无法撤回</b>。`
    }</p></div>`,
    buttons: [
      { label: '取消', value: false, primary: true },
      { label: label(), value: true, danger: true },
    ],
  })
  const button = goOn()
  button.classList.add('countdown', 'num')
  const timer = setInterval(() => {
    left--
    button.textContent = label()
    button.disabled = left > 0
    if (!left) clearInterval(timer)
  }, 1000)
  const go = await answer
  // Whoever cancels early leaves the timer running, so it is stopped here as well.
  clearInterval(timer)
  // A yes counts only after the countdown has run out, whatever state the button was in.
  return go && left === 0
}

/** A dialog whose second button can't be used yet. */
function ask(options: DialogOptions): Promise<boolean> {
  // `goOn` looks the button up right after this call, so `appDialog` must have drawn its buttons
  // by the time it returns. The button that goes on has to be the second of `buttons`, as it is
  // found by its index 1.
  const answer = appDialog({ ...DANGER, ...options })
  goOn().disabled = true
  return answer.then(value => value === true)
}

// Ties the function to `data-input="delTyped"` on the field. Without it the button of the second
// gate would stay locked.
actions('input', { delTyped })
