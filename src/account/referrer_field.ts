/**
 * The field for a share code where an account is made by phone. It begins with the one that has led here, and can be changed or
 * emptied: a referrer is for good, and sees who comes.
 */
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qwRefPick, qwRefPre } from '../shell/sharing/share_links.ts'
import { appToast } from '../shell/toast.ts'
import { askField, qcVal, REFERRER_SEES } from './fields.ts'

const WRONG = '分享码无效，请核对或留空'

export function askReferrer(id: string): Markup {
  const more = html`type="text" autocomplete="off" autocapitalize="characters" spellcheck="false" maxlength="200" value="${qwRefPre()}"`
  return html`${askField(id, '推荐人分享码（选填）', more)}${REFERRER_SEES}<p class="hint err" id="${id}-e" role="alert" hidden>${WRONG}</p>`
}

/** The referrer in it, empty for none; null for a text that names nobody, and then the user has been told. */
export function typedReferrer(id: string): string | null {
  const typed = qcVal(id)
  const found = typed ? qwRefPick(typed) : ''
  const wrong = typed !== '' && !found
  byId(`${id}-e`)!.hidden = !wrong
  if (!wrong) return found
  appToast(WRONG)
  byId(id)?.focus()
  return null
}
