/** What is said when a call about a report fails, or when one has left the app. */
import { retryAfter } from '../account/refusals.ts'
import { howLong } from '../cloud/message.ts'
import { asApiError } from '../cloud/request.ts'
import type { PrintOutcome } from '../documents/print/print.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'

/**
 * The order of the tests matters: a lost sign-in comes first, and the refusal `reexport_limit` is
 * tested before the plain 429, so that it keeps its own text whatever status came with it. `what`
 * only picks the wording once no earlier branch has matched.
 */
export function qwRqFail(error: unknown, what: 'gen' | 'open'): void {
  const { auth, status = 0, blocked, message, refusal } = asApiError(error)
  if (auth || status === 401)
    appToast(qnT('登录已过期，请重新登录', 'Your sign-in has expired — please sign in again'), 2600)
  else if (refusal === 'reexport_limit')
    appToast(
      qnT(
        '这张盘近 24 小时内导出次数已达上限，请稍后再试',
        'This chart has reached its export limit for the last 24 hours — please try again later',
      ),
      3600,
    )
  else if (status === 429) {
    // With a wait of 61 the text names the time from `howLong`; with 60 or less it says a minute,
    // and `long` goes unused.
    const wait = retryAfter(error)
    const long = howLong(wait)
    appToast(
      wait > 60
        ? qnT(`操作太频繁，请 ${long}后再试`, `Too many requests — please try again in ${long}`)
        : qnT('操作太频繁，请稍候一分钟再试', 'Too many requests — please try again in a minute'),
      2600,
    )
  } else if (blocked || status >= 500) appToast(message, 2600)
  else if (what === 'open')
    appToast(
      qnT('打开存档的报告需要联网，请稍后再试', 'Opening a saved report needs a connection — please try again later'),
      3000,
    )
  else
    appToast(
      qnT('深度解读要联网才能写，连上网再点一次', 'A deep reading needs a connection. Once you are online, tap again.'),
      3000,
    )
}

/**
 * `end` is tested before `ok`, so a print that was replaced or stopped shows no failure message
 * either.
 */
export function qwRqDoneToast({ ok, via, image, cancelled, end }: PrintOutcome): void {
  // nothing has left the app: a newer print will say so, or the user knows
  if (end === 'again' || end === 'stopped') return
  if (!ok) appToast(qnT('没能打开打印，请稍后再试', 'Could not open printing — please try again'), 3000)
  else appToast(doneText(via, image, cancelled), 2600)
}

/**
 * Reached only when `ok` is set, so a cancelled share or print has its text here. `image` counts
 * for `file` alone, where `cancelled` is ignored; whatever is neither `file` nor `pdf` gets the
 * printing texts.
 */
function doneText(via: PrintOutcome['via'], image?: boolean, cancelled?: boolean): string {
  if (via === 'file') return image ? qnT('已保存长图', 'Saved as a long image') : qnT('已下载 PDF', 'PDF downloaded')
  if (via === 'pdf') return cancelled ? qnT('已取消分享', 'Sharing cancelled') : qnT('已生成 PDF', 'PDF created')
  return cancelled ? qnT('已取消打印', 'Printing cancelled') : qnT('已导出', 'Exported')
}
