/** Sends a file to an e-mail address: a reading as PDF, or saved charts as CSV. One dialog asks, makes, sends and tells. */
import './mail.css'
import { askField } from '../account/fields.ts'
import { openAccount } from '../account/start.ts'
import { writes } from '../archive/ports.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppRecordsCsv } from '../archive/records_csv.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { asRecord } from '../base/storage.ts'
import { ppDateStamp } from '../calendar/date_text.ts'
import { QC } from '../cloud/qc.ts'
import { mailExport } from '../cloud/reports.ts'
import { asApiError } from '../cloud/request.ts'
import { qwBN } from '../i18n/brand.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { qwTrack } from '../shell/ports.ts'
import { paperOf, pdfOf, qwRqLogExport, type Reading, readingOnScreen } from './export.ts'

const MB = 1024 * 1024
/**
 * In bytes, by kind of file. pdfOf is handed its limit while making the PDF; qwMxSend checks every
 * finished file against the same table.
 */
const QW_MX_MAX = { report_pdf: 6 * MB, records_csv: 3 * MB }

/**
 * What differs between the two exports. The dialog and the sending know a file only through this,
 * so another kind needs a new job and a limit in QW_MX_MAX.
 */
interface MailJob {
  kind: keyof typeof QW_MX_MAX
  /** The file's name. */
  name: string
  /** What the dialog calls it. */
  what: string | Markup
  /**
   * Null, like a rejection, means that no file came about; 'tooLarge' gets its own message, which
   * points to the download.
   */
  make(): Promise<Blob | 'tooLarge' | null>
  /**
   * Runs only after the service has taken the mail, so nothing is logged as exported for a failed
   * try.
   */
  sent(): void
}

/** That of the dialog that was opened last; a sending that ends later than its dialog must not write into the next one. */
let _qwMx: MailJob | null = null
/**
 * Belongs to the dialog opened last, like _qwMx. It keeps a second tap or Enter from sending the
 * file twice.
 */
let _qwMxBusy = false

export async function baojieMail(): Promise<void> {
  const reading = readingOnScreen()
  if (reading) await mailReading(reading)
}

/**
 * The paper is settled when the dialog opens, so the attachment, the PDF and the export log share
 * one file name.
 */
export function mailReading(reading: Reading): Promise<void> {
  const paper = paperOf(reading)
  const { about } = reading
  const name = qnRaw(about.chartName)
  return qwMxOpen({
    kind: 'report_pdf',
    name: paper.file,
    what: qnT(html`${name} · 时间局深度解读 PDF`, html`Deep Reading PDF of ${name}`),
    // Called on sending, not on opening: closing the dialog costs no PDF, and each retry makes a
    // new one.
    make: () => pdfOf(paper, QW_MX_MAX.report_pdf),
    sent: () => qwRqLogExport(paper.file, about),
  })
}

export function qwMxRecords(records: readonly ChartRecord[]): Promise<void> {
  // The ids are taken at once, so the export is logged for the charts that were chosen when the
  // dialog opened.
  const ids = records.map(({ id }) => id)
  return qwMxOpen({
    kind: 'records_csv',
    name: qwBN(`qingwu-charts-${ppDateStamp()}.csv`),
    what: qnT('时间局记录 CSV', 'Records CSV'),
    // Being async turns an exception from ppRecordsCsv into a rejection, which the catch in
    // qwMxSend can handle.
    make: async () => new Blob([ppRecordsCsv(records)], { type: 'text/csv' }),
    sent() {
      qwTrack.feature('export_mail')
      writes.actMany('export', ids, { sub: 'mail' })
    },
  })
}

/**
 * Resolves when the dialog is closed, not when the mail is sent; a sending under way goes on
 * regardless.
 */
async function qwMxOpen(job: MailJob): Promise<void> {
  const title = qnT('发送到邮箱', 'Send to email')
  if (!QC.loggedIn()) {
    const answer = await appDialog({
      type: 'info',
      title,
      cancelValue: false,
      message: qnT('登录后可以把导出的文件直接发到邮箱。', 'Sign in to send exported files straight to an inbox.'),
      buttons: [
        { label: qnT('登录 / 注册', 'Sign in / Sign up'), value: true, primary: true },
        { label: qnT('取消', 'Cancel'), value: false },
      ],
    })
    // The job is dropped here. After signing in, the person has to start the export again.
    if (answer) openAccount()
    return
  }
  // From here on an earlier sending finds that its job is no longer the current one and leaves the
  // dialog alone. It will not clear the busy flag either, so the flag must be reset here, or the
  // new dialog could not send.
  _qwMx = job
  _qwMxBusy = false
  // Set directly, since the elements that qwMxState writes to do not exist yet.
  state = ''
  const address = askField(
    'mx-to',
    qnT('收件邮箱', 'Email address'),
    html`type="email" inputmode="email" autocomplete="email" autocapitalize="off" spellcheck="false" maxlength="254" data-input="qwMxEdit" value="${QC.user()?.email}"`,
    undefined,
    'name@example.com',
  )
  // The promise is kept and awaited only at the end, because the listeners below have to be
  // attached while the dialog is open.
  const closed = appDialog({
    type: 'neutral',
    icon: false,
    title,
    cancelValue: '',
    dock: true,
    message: html`<div class="mx-host"><p class="mx-lead">${qnT('「', 'Email the ')}${job.what}${qnT('」发到这个邮箱：', ' to:')}</p>
${address}
<button class="btn primary" id="mx-go" data-tap="qwMxSend">${icon('mail')}<span id="mx-go-tx">${qnT('发送', 'Send')}</span></button>
<p class="mx-st" id="mx-st" role="status"></p>
<p class="note">${qnT('附件里可能有出生信息与笔记，请确认邮箱无误。每天可发送的次数有上限。', 'The file may include birth details and notes, so double-check the address. Daily sending is limited.')}</p></div>`,
    buttons: [{ label: qnT('关闭', 'Close'), value: '' }],
  })
  document.querySelector('#ad-btns .btn')?.classList.add('cancel')
  byId('mx-to')?.addEventListener('keydown', event => {
    // While an input method is composing, Enter confirms the candidate and must not send.
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    void qwMxSend()
  })
  // The button is looked up after the delay, as the dialog may be closed by then. With 'nearest' a
  // button already in view does not move.
  byId('mx-to')?.addEventListener('focus', () =>
    setTimeout(() => byId('mx-go')?.scrollIntoView({ block: 'nearest' }), 320),
  )
  await closed
}

type MailState = '' | 'busy' | 'ok' | 'err'

const LABELS: Readonly<Record<MailState, readonly [string, string]>> = {
  '': ['发送', 'Send'],
  busy: ['发送中…', 'Sending…'],
  ok: ['已发送', 'Sent'],
  err: ['重试', 'Retry'],
}

let state: MailState = ''

function qwMxState(next: MailState, text = ''): void {
  // The state is stored before the elements are looked up, so it stays right even when the dialog
  // has gone.
  state = next
  const [status, button, label] = [byId('mx-st'), byId<HTMLButtonElement>('mx-go'), byId('mx-go-tx')]
  if (!status || !button || !label) return
  status.className = `mx-st ${next}`
  status.textContent = text
  // After an error the button stays usable for a retry. After success it is locked until qwMxEdit
  // sees a change to the address.
  button.disabled = next === 'busy' || next === 'ok'
  button.classList.toggle('busy', next === 'busy')
  label.textContent = qnT(...LABELS[next])
}

/**
 * Requires exactly one @ and a dot in the part after it. Spaces, commas and semicolons are
 * excluded, so a list of several addresses fails.
 */
const FORM = /^[^\s@<>"',;:()[\]\\]+@[^\s@<>"',;:()[\]\\]+\.[^\s@<>"',;:()[\]\\]+$/

/** What went wrong before the service was asked. */
class NotMade extends Error {
  /**
   * Lets failures of making the file travel the same catch as failures of the request, while
   * qwMxErr can still tell them apart.
   */
  constructor(readonly reason: 'make' | 'tooLarge') {
    super(reason)
  }
}

/**
 * Checks the address, makes the file, sends it and shows the outcome. Every await may outlast the
 * dialog, so each later write to it first compares the captured job with _qwMx.
 */
async function qwMxSend(): Promise<void> {
  const [job, field] = [_qwMx, byId<HTMLInputElement>('mx-to')]
  if (!job || !field || _qwMxBusy || state === 'ok') return
  const to = field.value.trim()
  if (to.length > 254 || !FORM.test(to)) {
    qwMxState('err', messageFor('bad_to'))
    field.focus()
    return
  }
  // Set before the first await, so no second call can slip in while the file is being made.
  _qwMxBusy = true
  const sending = qnT('正在发送…', 'Sending…')
  qwMxState('busy', job.kind === 'report_pdf' ? qnT('正在生成 PDF…', 'Creating the PDF…') : sending)
  try {
    // A rejection is turned into null, so both ways of failing end in the same message.
    const file = await job.make().catch(() => null)
    if (!file) throw new NotMade('make')
    // This is the only size check for a CSV. Its limit is 3 × 1024 × 1024 = 3145728 bytes, and a
    // file of exactly that size still passes.
    if (file === 'tooLarge' || file.size > QW_MX_MAX[job.kind]) throw new NotMade('tooLarge')
    if (job === _qwMx) qwMxState('busy', sending)
    const answer = await mailExport({ kind: job.kind, name: job.name, to, file, fileName: job.name })
    // Not tied to the current dialog: the mail has gone out, so it is logged even if another
    // dialog is open by now.
    guard('after mail', job.sent)
    guard('usage', () => qwTrack.feature(`export_mail_${job.kind}`))
    const at = answer.to || to
    if (job === _qwMx) qwMxState('ok', qnT(`已发送到 ${at}，请查收`, `Sent to ${at}. Check your inbox`))
  } catch (error) {
    if (job === _qwMx) qwMxState('err', qwMxErr(error))
  } finally {
    // Only the current job may clear the flag; an older sending would otherwise unlock a newer one
    // that is still running.
    if (job === _qwMx) _qwMxBusy = false
  }
}

/** The address is being changed: it may be sent again. */
function qwMxEdit(): void {
  // Clears an old error or success and frees the button. During a sending nothing changes, as the
  // address was already read.
  if (!_qwMxBusy && state !== '') qwMxState('')
}

const MESSAGES: Readonly<Record<string, readonly [string, string]>> = {
  offline: ['网络不通，请检查网络后重试', 'No connection. Check your network and try again'],
  too_large: ['文件太大，邮件发不了，请改用下载', 'The file is too large to email. Please download it instead'],
  make: ['PDF 没生成出来，请稍后再试或改用下载', 'Could not create the PDF. Try again later or download it instead'],
  bad_to: ['邮箱格式不对，请检查', 'That email address looks wrong. Please check it'],
  need_verify: ['请先验证邮箱或绑定手机号，再用邮件发送', 'Verify your email or link a phone number first'],
  suppressed: [
    '这个邮箱已退订或收不到信，请换一个邮箱',
    'This address has unsubscribed or cannot receive mail. Try another one',
  ],
  address_full: [
    '这个邮箱今天收到的已达上限，请换一个邮箱或明天再试',
    'This address has reached today’s limit. Try another one or try tomorrow',
  ],
  all_full: ['今天发送的人较多，请稍后再试', 'Too many emails today. Please try again later'],
  often: ['操作太频繁，请稍等一分钟再试', 'Too many tries. Please wait a minute'],
  expired: ['登录已过期，请重新登录', 'Your session has expired. Please sign in again'],
  bad_file: ['文件没通过检查，请重新导出后再试', 'The file did not pass checks. Export it again and retry'],
  closed: ['邮件发送暂不可用，请先下载到本机', 'Email is unavailable right now. Please download the file instead'],
  other: ['发送失败，请稍后再试', 'Sending failed. Please try again later'],
}
/**
 * The key must be in MESSAGES: spreading undefined would throw. Codes from the service are
 * therefore matched against known names before they get here.
 */
const messageFor = (why: string) => qnT(...MESSAGES[why]!)

const BY_STATUS: Readonly<Record<number, string>> = { 429: 'often', 401: 'expired', 503: 'closed' }

/**
 * Goes from the specific to the general, and the order decides: the service's own codes are tried
 * before the bare status, and whatever is left becomes 'other'.
 */
function qwMxErr(error: unknown): string {
  if (error instanceof NotMade) return messageFor(error.reason === 'make' ? 'make' : 'too_large')
  const { offline, status = 0, data, refusal: code } = asApiError(error)
  if (offline) return messageFor('offline')
  if (status === 413 || code === 'too_large') return messageFor('too_large')
  if (['bad_to', 'need_verify', 'suppressed'].includes(code)) return messageFor(code)
  if (code === 'limit') {
    // Three kinds of limit share this code. The sender's own cap tells when to try again, a cap on
    // the receiving address suggests another one, and any other reason counts as a general rush.
    const { reason, retryAfter } = asRecord(data)
    if (reason === 'export_user_cap') return tomorrow(Number(retryAfter))
    return messageFor(reason === 'export_rcpt_cap' || reason === 'tx_day_cap' ? 'address_full' : 'all_full')
  }
  // A 503 is kept out, so that it reaches BY_STATUS and reads as closed whatever code came with
  // it.
  if (status !== 503 && (code === 'bad_file' || code === 'empty')) return messageFor('bad_file')
  return messageFor(BY_STATUS[status] ?? 'other')
}

function tomorrow(seconds: number): string {
  // Rounded up, so the wait is not understated: 5400 seconds give 2 hours. A missing, zero or
  // unreadable value counts as 3600 seconds, hence 1 hour.
  const hours = Math.ceil((seconds > 0 ? seconds : 3600) / 3600)
  return qnT(
    `今天的发送次数已用完，请约 ${hours} 小时后再试`,
    `You have reached today’s sending limit. Try again in about ${hours} h`,
  )
}

// The names must match data-tap and data-input in the dialog's markup, which is how the button and
// the field reach these functions.
actions('tap', { qwMxSend })
actions('input', { qwMxEdit })
