/** Which messages the user wants: a part of the account screen. */
import { actions } from '../base/actions.ts'
import { all } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { asRecord, asText } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { asApiError } from '../cloud/request.ts'
import type { NotifyPrefs } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { QW_APP } from '../shell/mode.ts'
import { appToast } from '../shell/toast.ts'
import { qwNtcFetch, useKept } from './inbox_data.ts'
import { countSlot } from './marks.ts'
import { qwNtcOn } from './on.ts'

/**
 * Builds the message rows and the three preference switches of the account screen, and keeps the
 * switches in step with the service. The section is returned at once from what is known; a read
 * started behind it then corrects the buttons already in the page. A tap turns its button first,
 * sends the choice, and either takes over the answer or turns the button back. Reads and taps both
 * store through `take`, which also stamps the time that limits reading. What is stored carries a
 * user id and counts for that user alone.
 */
type Key = 'news' | 'mkt' | 'event'

let prefs: (NotifyPrefs & { uid: string }) | null = null
let at = 0
let busy = false

/**
 * These match what an empty record gives in `qwNtcPrefsLoad`, so a new user sees no switch jump
 * after the read.
 */
const DEFAULT = { news: true, mkt: false, event: true }
const mine = () => (prefs?.uid === QC.user()?.id ? prefs : null)

export function qwAcctNotifySec(): Markup | null {
  const user = QC.user()
  if (!user || !qwNtcOn()) return null
  useKept()
  // Put off until the running code is done, since `paint` can correct just the buttons that are in
  // the page by then.
  setTimeout(() => void qwNtcPrefsLoad())
  const inbox =
    !QW_APP &&
    html`<button class="row" data-tap="qwInboxOpen">${icon('bell')}<span>${qnT('消息', 'Messages')}<small>${qnT('新功能、活动与系统通知', 'Features, events and system notices')}</small></span>${countSlot()}${icon('go', 'go')}</button>`
  const mail = user.email && user.verified
  const usable = !!mail && QC.emailOn()
  const why = mail
    ? qnT('已关闭全部系统邮件', 'All system emails are off')
    : user.email
      ? qnT('验证邮箱后可接收', 'Verify your email to receive these')
      : qnT('补充邮箱后可接收', 'Add an email to receive these')
  const notYet = qnT(
    '现在还没有这类邮件，以后有了按这里的选择发',
    'None are sent yet. Once there are, this choice counts',
  )
  const known = mine() ?? DEFAULT
  const row = (key: Key, title: string, about: string, can: boolean) => {
    // A row that cannot be used shows off, whatever was chosen; `paint` skips disabled buttons, so
    // it stays that way.
    const on = can && known[key]
    return html`<div class="row${!can && ' pale'}"><span>${title}<small>${can ? about : why}</small></span><button class="switch${on && ' on'}" data-ntc="${key}" data-tap="qwNtcPrefTap" role="switch" aria-checked="${String(on)}" aria-label="${title}"${!can && html` disabled`}></button></div>`
  }
  return html`<h2 class="cap">${qnT('消息与通知', 'Messages & notifications')}</h2><div class="card">${inbox}
${row('news', qnT('新功能与系统通知邮件', 'Feature & system emails'), notYet, usable)}
${row('mkt', qnT('活动与优惠邮件', 'Event & offer emails'), notYet, usable)}
${row('event', qnT('接收活动消息（站内）', 'Event messages (in app)'), qnT('关闭后消息中心不再显示活动类消息', 'When off, events are hidden from Messages'), true)}
</div>`
}

/** Reads them once a minute at most, and shows them. */
async function qwNtcPrefsLoad(): Promise<void> {
  const uid = QC.user()?.id
  if (!uid || busy || !qwNtcOn()) return
  // With a read at 0 ms, a call at 59,999 paints from memory and one at 60,000 asks again. Another
  // user's stored answer makes `mine()` null and is replaced at once.
  if (!mine() || Date.now() - at >= 60_000) {
    busy = true
    const fields = 'mailNoNews,mailMkt,ntcNoEvent,mailMktAt'
    const record = await QC.ask('GET /api/collections/users/records/:id', { id: uid, fields }).catch(() => null)
    busy = false
    // After a failure neither `prefs` nor `at` has moved, so the next call may ask again without
    // waiting out the minute.
    if (!record) return
    const { mailNoNews, mailMkt, ntcNoEvent, mailMktAt } = asRecord(record)
    // Two of the fields are refusals and are turned round here: a missing `mailNoNews` means news
    // is on, a missing `mailMkt` means offers are off.
    take(uid, { news: !mailNoNews, mkt: !!mailMkt, event: !ntcNoEvent, mailMktAt: asText(mailMktAt) })
  }
  paint()
}

function take(uid: string, { news, mkt, event, mailMktAt }: NotifyPrefs): void {
  prefs = { uid, news: news === true, mkt: mkt === true, event: event === true, mailMktAt: mailMktAt ?? '' }
  at = Date.now()
}

function paint(): void {
  const known = mine()
  if (known) for (const button of all('[data-ntc]:not(:disabled)')) turn(button, known[button.dataset.ntc as Key])
}

function turn(button: HTMLElement, on: boolean): void {
  button.classList.toggle('on', on)
  button.setAttribute('aria-checked', String(on))
}

async function qwNtcPrefTap(button: HTMLElement): Promise<void> {
  const uid = QC.user()?.id
  const key = button.dataset.ntc as Key
  if (!uid || button.hasAttribute('aria-busy')) return
  const on = !button.classList.contains('on')
  // Locks this one button until the answer is in; the other switches can still be tapped.
  button.setAttribute('aria-busy', 'true')
  turn(button, on)
  try {
    take(uid, await QC.ask('POST /notify/prefs', { [key]: on }))
    paint()
    const wanted = key === 'mkt' && on
    appToast(wanted ? qnT('已开启，可随时在这里关闭', 'On. You can turn it off here anytime') : qnT('已保存', 'Saved'))
    // The event switch changes what the list holds, so the list is fetched again. Its failure is
    // swallowed here, or the `catch` below would turn back a switch that has been saved.
    if (key === 'event') await qwNtcFetch().catch(() => {})
  } catch (error) {
    turn(button, !on)
    appToast(asApiError(error).offline ? '网络不可达' : '保存失败，请稍后再试')
  } finally {
    button.removeAttribute('aria-busy')
  }
}

actions('tap', { qwNtcPrefTap })
