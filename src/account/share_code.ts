/** The user's share code: a text to hand on. */
import { actions } from '../base/actions.ts'
import { guard } from '../base/guard.ts'
import { qnT } from '../i18n/lang.ts'
import { qwCopyText } from '../shell/copy.ts'
import { qwMyShareCode, shareService } from '../shell/sharing/share_links.ts'
import { appToast } from '../shell/toast.ts'

/**
 * Without a share code the tap ends silently: nothing is copied, shown or logged.
 */
export function qwCopyShareCode(): void {
  const code = qwMyShareCode()
  if (!code) return
  const words = qnT(
    `已复制分享码 ${code}：朋友注册时填它，就会和你关联`,
    `Share code ${code} copied — friends who enter it when signing up are linked to you`,
  )
  // The toast is handed over as a callback, so it appears only when `qwCopyText` calls it; the log
  // below doesn't wait for that.
  qwCopyText(code, () => appToast(words, 3200))
  guard('share log', () => shareService.shareLog('link', 'invite', 'sc'))
}

actions('tap', { qwCopyShareCode })
