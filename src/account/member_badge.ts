/** The member ID where it is copied from: on Me, and on the account screen. */
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { qwL3 } from '../i18n/lang.ts'
import { qwCopyText } from '../shell/copy.ts'
import { icon } from '../shell/icons.ts'

/** With a button to copy it; null when there is none. */
export function qwMeMidHtml(): Markup | null {
  const id = QC.memberId()
  if (!id) return null
  return html`ID: <span class="qw-raw">${id}</span><button class="copy-id" data-tap="qwCopyMid" aria-label="复制会员 ID">${icon('copy')}</button>`
}

function qwCopyMid(): void {
  if (QC.memberId()) qwCopyText(QC.memberId(), qwL3('会员 ID 已复制', 'Member ID copied'))
}

actions('tap', { qwCopyMid })
