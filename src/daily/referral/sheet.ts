/** The user's share code, what it is for, and who has come by it. */
import { qwCopyShareCode } from '../../account/share_code.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import type { InvitedFriends } from '../../cloud/wire.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { appDialog } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { qwMyRefCode, qwMyShareCode } from '../../shell/sharing/share_links.ts'
import { inviteLinkSoon, qwRefPoster, qwRefShare } from './invite.ts'
import './sheet.css'

/**
 * Opens a dialog with the user's code and, once it is answered, goes on to share the invitation or
 * show its picture; any other answer ends here. The link is requested first, so that it may be
 * there by the time of the choice. The answer is awaited only after `fillList` has started, so the
 * list of friends loads while the dialog is open. That list goes into the box `qw-ref-box`, which
 * is part of the dialog's message, so the dialog has to be opened before it.
 */
export async function qwRefSheet(): Promise<void> {
  void inviteLinkSoon()
  const code = qwMyShareCode()
  // a code is read as one word
  const shown = code
    ? html`<span class="gz num qw-raw" role="img" aria-label="${code}">${Array.from(code, char => html`<span>${char}</span>`)}</span><button class="btn low" data-tap="qwCopyShareCode">复制</button>`
    : html`<b class="num qw-raw">${qwMyRefCode()}</b>`
  const answer = appDialog({
    type: 'neutral',
    icon: false,
    title: '我的分享码',
    message: html`<div class="rf-code">${shown}</div>
<p class="note">朋友扫海报上的二维码注册，会自动填上你为推荐人；也可以在注册时填你的分享码。</p>
<div class="rf-list" id="qw-ref-box"><p class="note">正在读取邀请记录…</p></div>`,
    buttons: [
      { label: '海报', value: 'poster' },
      { label: '分享', value: 'share', primary: true },
    ],
  })
  void fillList()
  const chosen = await answer
  if (chosen === 'share') await qwRefShare()
  if (chosen === 'poster') await qwRefPoster()
}

async function fillList(): Promise<void> {
  // Nobody waits for this function, so a failed request is turned into null here; an answer
  // without `ok` ends in the same note.
  const friends = await QC.refMine().catch(() => null)
  setHtml(byId('qw-ref-box'), qwRefListHtml(friends?.ok ? friends : null))
}

function qwRefListHtml(friends: InvitedFriends | null): Markup {
  if (!friends) return html`<p class="note">暂时取不到邀请记录，稍后再试</p>`
  // A missing or unreadable count becomes 0 and shows the empty note, whatever the list holds.
  const count = Number(friends.count) || 0
  const list = Array.isArray(friends.list) ? friends.list : []
  if (!count) return html`<p class="note">还没有邀请记录。朋友用你的链接或海报注册后，会出现在这里。</p>`
  const rows = list.map(
    ({ name, at }) =>
      html`<li><b>${name ? qnRaw(name) : qnT('一位朋友', 'A friend')}</b><span class="soft num">${at}</span></li>`,
  )
  // The list may be shorter than the count: with 25 invited and 20 listed, a last row says that
  // only the latest 20 are shown.
  const more = qnT(`只显示最近 ${list.length} 位`, `Showing the latest ${list.length}`)
  return html`<button class="rf-fold" data-tap="qwRefFold" aria-expanded="false" aria-controls="qw-ref-list">${qnT(`已邀请 ${count} 位朋友`, `Invited ${count} friend${count > 1 ? 's' : ''}`)}${icon('down', 'go')}</button><ul id="qw-ref-list" hidden>${rows}${count > list.length && html`<li class="soft">${more}</li>`}</ul>`
}

actions('tap', {
  qwCopyShareCode,
  // The list starts hidden, and its state is read from the element itself; `aria-expanded` and the
  // class follow it, so the three must change together.
  qwRefFold(button) {
    const list = byId('qw-ref-list')!
    list.hidden = !list.hidden
    button.setAttribute('aria-expanded', String(!list.hidden))
    button.classList.toggle('on', !list.hidden)
  },
})
