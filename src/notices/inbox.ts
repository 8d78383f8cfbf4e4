/** The screen of notices, and the dialog in which one is read. */
import './inbox.css'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import type { ApiError } from '../cloud/request.ts'
import type { Notice } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog, type DialogType } from '../shell/dialog.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { keep, QW_NTC, qwNtcFetch, qwNtcItems, qwNtcMark, readAll } from './inbox_data.ts'
import { isLink, qwDeepGo } from './links.ts'
import { app } from './ports.ts'
import { qwNtcBody, qwNtcDate, qwNtcF, qwNtcPlain, qwNtcRich } from './texts.ts'

/**
 * Typed over every kind in `Notice`, so a kind added there does not compile until it has an entry
 * here. Kinds unknown at run time go through `kindOf`.
 */
const QW_NTC_KIND: Readonly<Record<Notice['kind'], { type: DialogType; icon: IconName }>> = {
  feature: { type: 'ok', icon: 'spark' },
  event: { type: 'neutral', icon: 'gift' },
  system: { type: 'info', icon: 'bell' },
  maint: { type: 'warn', icon: 'warn' },
}

/** An unknown kind is shown as the system's. */
const kindOf = ({ kind }: Notice) => (Object.keys(QW_NTC_KIND).includes(kind) ? kind : 'system')
/**
 * Both the row's summary and the dialog take the body from here, so they leave out the same lines.
 */
const bodyOf = (notice: Notice) => qwNtcBody(notice, app.aiPublic())

/** Why there is no list; empty while there is none yet. */
let fault = ''
const again = () => html`<button class="btn" data-tap="qwInboxFill">${qnT('重试', 'Retry')}</button>`

/** Draws the list. */
function qwInboxRender(): void {
  const list = byId('ntc-list')
  const notices = qwNtcItems()
  const button = byId<HTMLButtonElement>('ntc-readall')
  // `every` is true for an empty list, so the button is also disabled when there are no notices.
  if (button) button.disabled = notices.every(({ read }) => read)
  // Known notices come before any fault: after a failed refresh the old list stays, and the error
  // with its retry button shows only when nothing was ever loaded.
  if (notices.length) setHtml(list, html`${notices.map(row)}`)
  else if (QW_NTC.d) setHtml(list, html`<div class="ntc-none">${icon('bell')}<b>暂无消息</b></div>`)
  else if (fault) setHtml(list, html`<div class="ntc-none"><b>${fault}</b>${again()}</div>`)
  else setHtml(list, html`<p class="ntc-wait">加载中…</p>`)
}

function row(notice: Notice): Markup {
  const kind = kindOf(notice)
  const unread = !notice.read
  // Spreading splits by code points, so the cut at 120 cannot halve a surrogate pair such as an
  // emoji.
  const summary = [...qwNtcPlain(bodyOf(notice))].slice(0, 120).join('')
  return html`<button class="ntc${unread && ' new'}" data-kind="${kind}" data-tap="qwNoticeOpen" data-id="${notice.id}">${unread && html`<i class="dot" role="img" aria-label="未读"></i>`}${icon(QW_NTC_KIND[kind].icon)}<span><span class="ntc-t"><b class="qw-raw">${qwNtcF(notice, 'title')}</b><small class="num qw-raw">${qwNtcDate(notice)}</small></span><span class="ntc-s qw-raw">${summary}</span></span></button>`
}

/** Fetches the list while what is known of it is shown. */
export async function qwInboxFill(): Promise<void> {
  // Cleared before the first drawing, so that a retry with nothing loaded shows the waiting text
  // instead of the old error.
  fault = ''
  qwInboxRender()
  // A rejection fills `fault`. Null can also come without one, when notices are off or the answer
  // was not usable; either way nothing is reported as seen.
  const fetched = await qwNtcFetch().catch((error: ApiError) => {
    fault = error.message
    return null
  })
  qwInboxRender()
  if (!fetched) return
  // Only what `qwNtcItems` lets through counts as seen; notices hidden because the assistant is
  // not open are not reported.
  const shown = new Set(qwNtcItems().map(({ id }) => id))
  const fresh = fetched.items.map(({ id }) => id).filter(id => shown.has(id) && !QW_NTC.seen.has(id))
  // `qwNtcMark` sends no more than 50 ids, so only those are remembered as told. Of 70 fresh ones,
  // 50 go now and 20 with the next filling.
  const told = fresh.slice(0, 50)
  for (const id of told) QW_NTC.seen.add(id)
  qwNtcMark(told, 'seen')
}

/** Opens a notice; `popup`: by itself. */
export async function qwNoticeOpen(id: string, popup = false): Promise<void> {
  const notice = qwNtcItems().find(known => known.id === id)
  if (!notice) return
  // False for a link to a part that is taken down, too; then OK is the only button and becomes the
  // primary one.
  const follow = isLink(notice.link)
  const label = html`<span class="qw-raw">${qwNtcF(notice, 'linkLabel') || qnT('去看看', 'View')}</span>`
  const { type, icon: picture } = QW_NTC_KIND[kindOf(notice)]
  // Not awaited yet: the marks below are set while the dialog is open, not when it is closed.
  const answered = appDialog({
    type,
    icon: picture,
    title: html`<span class="qw-raw">${qwNtcF(notice, 'title')}</span>`,
    message: html`<div class="ntc-body qw-raw" tabindex="0">${qwNtcRich(bodyOf(notice))}</div>`,
    cancelValue: false,
    buttons: [
      ...(follow ? [{ label, value: 'go', primary: true }] : []),
      { label: qnT('知道了', 'OK'), value: false, primary: !follow },
    ],
  })
  // the row is drawn anew once the dialog knows it: the focus comes back to it
  if (!notice.read) {
    // This is the object held in `QW_NTC.d`, not a copy, so `keep` stores the change and the
    // redrawn row shows it.
    notice.read = true
    keep()
    qwInboxRender()
    qwNtcMark([id], 'read')
  }
  // The start routine passes over notices marked as popped, so this one does not open by itself
  // again.
  if (popup) {
    notice.popped = true
    keep()
    qwNtcMark([id], 'pop')
  }
  const answer = await answered
  // OK and cancelling both give false; only the link's button counts as a click.
  if (answer !== 'go') return
  qwNtcMark([id], 'click')
  qwDeepGo(notice.link)
}

function qwInboxReadAll(): void {
  if (qwNtcItems().every(({ read }) => read)) return
  readAll()
  // `readAll` repaints the signs elsewhere through `keep`, but the list has to be drawn here.
  qwInboxRender()
}

actions('tap', { qwInboxFill, qwInboxReadAll, qwNoticeOpen: el => qwNoticeOpen(el.dataset.id ?? '') })
