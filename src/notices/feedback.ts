/** Writing to the people behind the app: a ruled sheet, a ticket number for an answer. */
import { pause } from '../base/pause.ts'
import '../account/fields.css'
import './feedback.css'
import { accountScreen } from '../account/ports.ts'
import { setAuthMode } from '../account/state.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { asRecord, asText } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { type ApiError, asApiError } from '../cloud/request.ts'
import { APP_LANG, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { appDialog, appDialogIdle, dialogCloser } from '../shell/dialog.ts'
import { _plat, APP_VERSION } from '../shell/mode.ts'
import { qwTrack } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'
import { qwContact } from './contact.ts'

/**
 * The limit also feeds the field's maxlength and the counter; it counts UTF-16 units, so an emoji
 * usually takes two or more.
 */
const MOST = 500
/**
 * Compared with the trimmed text, so ten spaces are still too short although the counter shows 10.
 */
const LEAST = 10
/** A form that is sent sooner is taken for a program's. */
const RIPE = 3500
/**
 * In milliseconds: 1,200,000.
 */
const KEPT = 20 * 60_000

/** What the service wants to see with a letter; good for one. */
let qwFbTok: { tok: string; at: number } | null = null

/**
 * Resolves only when the token is at least RIPE old, so a caller may wait up to 3.5 s on top of
 * the request. The sheet calls it on opening so that this wait passes while the user writes;
 * `send` calls it again and usually gets the kept token at once.
 */
async function token(): Promise<string> {
  // it ages while the phone sleeps, too; after the clock was put back nobody knows how old it is
  const age = qwFbTok ? Date.now() - qwFbTok.at : -1
  // A negative age stands for both no token and a clock that was put back. With a token fetched at
  // 0, a call at 1,200,000 still uses it and one a millisecond later asks for another.
  if (!qwFbTok || age < 0 || age > KEPT) {
    const { tok, off } = asRecord(await QC.ask('GET /feedback/token'))
    // The message serves as a code: `send` falls back to it when the error carries no refusal, and
    // `refused` picks its text by it.
    if (typeof tok !== 'string' || !tok) throw Object.assign(new Error(off ? 'off' : 'no_token'), { data: null })
    qwFbTok = { tok, at: Date.now() }
  }
  // Copied out before the pause, because a change of account or a finished sending may set
  // `qwFbTok` to null meanwhile.
  const { tok, at } = qwFbTok
  // Fetched at 10,000 and wanted at 11,000, the token is held for 2,500 ms; wanted at 20,000, it
  // goes out at once.
  await pause(Math.max(0, at + RIPE - Date.now()))
  return tok
}

/** What was written stays until it was sent. */
let draft = ''

export async function qwFeedbackDialog(): Promise<void> {
  if (!QC.loggedIn()) return askToSignIn()
  // Only warms up the token. A failure is dropped here because `send` asks again and reports it
  // then.
  void token().catch(() => {})
  // Remembered to notice a change of account while the sheet is open: the ticket must not be shown
  // to somebody else.
  const uid = QC.user()?.id
  let ticket: { ticket: string; mailed: boolean } | null = null
  const sent = await appDialog({
    type: 'neutral',
    title: '意见与建议',
    message: html`<div class="fb"><textarea data-kept id="fb-text" rows="6" maxlength="${MOST}" aria-label="意见与建议" placeholder="${qnT('请写下你的问题或建议（10–500 字）', 'Your question or suggestion (10–500 characters)')}" data-input="fbCount">${draft}</textarea>
<p><span>${qnT('回复发到你的注册邮箱', 'Replies go to your account email')}</span><span class="num" id="fb-cnt">${draft.length} / ${MOST}</span></p>
<p>${qnT('不会附带你的时间局或出生信息。', 'Your charts and birth data are never attached.')}</p>
<input class="ac-hp" id="fb-hp" name="qw_extra_note" tabindex="-1" autocomplete="off" aria-hidden="true"></div>`,
    cancelValue: false,
    buttons: [
      { label: '取消', value: false },
      {
        label: '发送',
        value: true,
        primary: true,
        async act() {
          // The dialog answers only true or false, so the ticket travels through the outer
          // variable. A null turns into false here, which counts as not sent.
          ticket = await send()
          return ticket !== null
        },
      },
    ],
  })
  // Leaving here keeps `draft`, so a cancelled letter is back in the field when the sheet is next
  // opened.
  if (sent !== true || !ticket || uid !== QC.user()?.id) return
  draft = ''
  await appDialogIdle()
  await receipt(ticket)
}

async function askToSignIn(): Promise<void> {
  const go = await appDialog({
    type: 'warn',
    title: '意见反馈 · 需要登录',
    message: qnT(
      '登录后再提交：工单回执与回复会发到你的注册邮箱。注册免费。',
      'Sign in first: the ticket number and our reply go to your account email. Registration is free.',
    ),
    cancelValue: false,
    buttons: [
      { label: '再看看', value: false },
      { label: '免费注册 / 登录', value: true, primary: true },
    ],
  })
  // Only the explicit choice goes on; cancelling gives false.
  if (go !== true) return
  setAuthMode('register')
  accountScreen.openAccount()
}

type Sent = { ticket: string; mailed: boolean }

/** Sends what the sheet holds; null when that failed, and then the user has been told and the sheet stays. */
async function send(): Promise<Sent | null> {
  // Read from the field and trimmed; a missing field counts as empty and ends at the length check.
  const text = byId<HTMLTextAreaElement>('fb-text')?.value.trim() ?? ''
  if (text.length < LEAST) {
    appToast(qnT('内容太短，请多写几句', 'A little more detail, please (10+ characters)'))
    return null
  }
  // Taken before the first await, while this sheet is the open dialog; `refused` needs it when the
  // session has expired.
  const close = dialogCloser()
  appToast(qnT('发送中…', 'Sending…'))
  // Built once before the loop, so a second attempt sends the same text even if the field was
  // edited meanwhile. `page` is the screen's name without its prefix: 'screen-me' becomes 'me'.
  const letter = {
    text,
    hp: byId<HTMLInputElement>('fb-hp')?.value ?? '',
    page: activeScreen().replace('screen-', '').slice(0, 40),
    ver: APP_VERSION,
    lang: APP_LANG,
    plat: _plat(),
  }
  // Two attempts at most. Only a complaint about the token on the first one leads to a second,
  // which fetches a new token and so waits for it to ripen again.
  for (let attempt = 0; ; attempt++) {
    try {
      const answer = asRecord(await QC.ask('POST /feedback', { ...letter, tok: await token() }))
      return { ticket: asText(answer.ticket), mailed: answer.mailed_user === true }
    } catch (error) {
      const failure = asApiError(error)
      // A refusal named by the service goes before the message, which is where 'off' and
      // 'no_token' from `token` arrive.
      const code = failure.refusal || failure.message
      if (attempt === 0 && (code === 'too_fast' || code === 'bad_token')) continue
      refused(failure, code, close)
      return null
    } finally {
      // Runs after success, before the retry and before a failed return alike, so no later attempt
      // picks up a token that was already sent.
      qwFbTok = null
    }
  }
}

/**
 * The order decides when several things hold: a closed service is told first, then a block, and
 * only then the separate codes. An unknown code ends in the general text.
 */
function refused({ blocked, auth }: ApiError, code: string, close: (value: unknown) => void): void {
  const say = (zh: string, en: string) => appToast(qnT(zh, en), 3200)
  if (code === 'off') say('反馈功能暂时关闭，请稍后再来', 'Feedback is temporarily closed — please try again later')
  else if (blocked === 'user') {
    say(
      '提交被拦截，该账号已受限；如有疑问请联系我们',
      'Submission blocked — this account has been restricted. Contact us if you think this is a mistake.',
    )
    // The explanation comes first; chat or e-mail follows 900 ms later.
    setTimeout(() => qwContact('账号受限'), 900)
  } else if (blocked)
    say(
      '当前网络暂时受限，请稍后或换一个网络再试',
      'This network is temporarily restricted — please try again later or switch networks',
    )
  else if (code === 'quota')
    say('今天提交得有点多了，请稍后再试', 'Too many submissions for now — please try again later')
  else if (code === 'too_long') say('最多 500 字', 'Up to 500 characters')
  else if (code === 'too_short') say('内容太短，请多写几句', 'A little more detail, please')
  else if (['bad_token', 'too_fast', 'no_token'].includes(code)) say('请再发送一次', 'Please send once more')
  else if (auth || code === 'login_required') {
    say('登录已过期，请重新登录', 'Session expired, please sign in again')
    // False is the sheet's cancel value, so `qwFeedbackDialog` ends without a receipt and without
    // clearing the draft itself.
    close(false)
  } else say('发送失败，请稍后再试', 'Could not send — please try again later')
}

/**
 * Says where the answer will arrive: a mailed confirmation wins, then `unsent` explains its
 * absence for an account with an address, and an account without one is told how to add it.
 */
function receipt({ ticket, mailed }: Sent): Promise<unknown> {
  const number = html`<b class="num">${qnRaw(ticket)}</b>`
  const more = mailed
    ? qnT(
        '确认邮件已发到你的注册邮箱，我们会在 3 个工作日内回复。',
        'A confirmation has been sent to your account email. We reply within 3 working days.',
      )
    : QC.hasEmail()
      ? unsent()
      : qnT(
          '已记录。你的账号还没有绑定邮箱，所以没有邮件回执；回复会以站内消息通知。想收邮件回执可到「我的 → 账号」绑定邮箱。',
          'Recorded. Your account has no email yet, so no receipt was mailed; replies come as in-app messages. Add an email under Me → Account to get mail receipts.',
        )
  qwTrack.feature('feedback_sent')
  return appDialog({
    type: 'ok',
    title: '已收到',
    message: html`${qnT(html`工单号 ${number}`, html`Ticket ${number}`)}<br>${more}`,
    cancelValue: true,
  })
}

/** Why there is no receipt in the mail of who has an address. */
function unsent(): string {
  // An unverified address is named before switched-off mails, so a user with both hears of the
  // verification first. The last text remains for when neither explains the missing mail.
  if (!QC.verified())
    return qnT(
      '已记录。邮箱还没验证，所以没有邮件回执；回复会以站内消息通知。',
      'Recorded. Your email is not verified yet, so no receipt was mailed; replies come as in-app messages.',
    )
  if (!QC.emailOn())
    return qnT(
      '已记录。你关掉了系统邮件，所以没有邮件回执；回复会以站内消息通知。',
      'Recorded. System emails are off, so no receipt was mailed; replies come as in-app messages.',
    )
  return qnT(
    '已记录；确认邮件暂时没能发出，但工单已在处理队列里。',
    'Recorded. The confirmation email could not be sent right now, but your ticket is on file.',
  )
}

actions('input', {
  fbCount(field) {
    // Kept untrimmed at each input, as the sheet is rebuilt from it. It lives in memory only and
    // is gone after a reload.
    draft = (field as HTMLTextAreaElement).value
    byId('fb-cnt')!.textContent = `${draft.length} / ${MOST}`
  },
})
// a letter that somebody has begun is not the next one's
window.addEventListener('qw:auth', () => {
  draft = ''
  qwFbTok = null
})
