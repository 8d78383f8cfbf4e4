/** Who has brought the user here. Whoever signed up without naming somebody can do so for a week, once. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { asRecord, asText, local } from '../base/storage.ts'
import { QC } from '../cloud/qc.ts'
import { asApiError } from '../cloud/request.ts'
import { serviceTime } from '../cloud/service_time.ts'
import type { CloudUser } from '../cloud/user.ts'
import { qnT } from '../i18n/lang.ts'
import { qwTrack } from '../shell/ports.ts'
import { QW_SC_RX } from '../shell/sharing/share_codes.ts'
import { qwMyRefCode, qwRefPick, qwRefPre } from '../shell/sharing/share_links.ts'
import { appToast } from '../shell/toast.ts'
import { edit, saved } from './edit_dialog.ts'
import { askField, qcVal, REFERRER_SEES } from './fields.ts'

const DAY = 86_400_000

/** When the user signed up, in ms; 0 when that is not known. */
function qwRegAtMs({ regAt, created }: Pick<CloudUser, 'regAt' | 'created'>): number {
  // The 0 for an unknown time puts the sign-up in 1970, far more than 7 days back, so
  // qwRefClaimOpen then says no.
  return serviceTime(regAt || created) || 0
}

/** Whether a referrer can still be added. */
export function qwRefClaimOpen(user: Pick<CloudUser, 'regAt' | 'created' | 'referredBy'>, now = Date.now()): boolean {
  const since = now - qwRegAtMs(user)
  // The week ends sharply: exactly 7 days after signing up it is over. A sign-up up to one day in
  // the future still counts, which allows for clocks that disagree: 8 hours ahead is open, 56
  // hours ahead is not.
  return !user.referredBy && since >= -DAY && since < 7 * DAY
}

const MESSAGES: Readonly<Record<string, readonly [zh: string, en: string]>> = {
  ref_not_found: [
    '分享码无效：没有找到这位推荐人，请核对后再填',
    'Invalid share code — no referrer found. Please check it.',
  ],
  ref_self: ['不能填写自己的分享码', "You can't enter your own share code"],
  ref_window_closed: [
    '注册已超过 7 天，不能再补填推荐人',
    "It's been over 7 days since you signed up — the referrer can no longer be added",
  ],
  ref_already: ['你已经绑定过推荐人，不能修改', "You already have a referrer; it can't be changed"],
  rate_limited: ['操作太频繁，请稍后再试', 'Too many tries — please wait a moment'],
  offline: ['网络不可达，请检查网络后重试', 'Network unreachable — check your connection and retry'],
}
const FAILED = ['出错了，请稍后再试', 'Something went wrong — please try again later'] as const

function qwRefClaimMsg(code: string): string {
  // Codes without an entry, the empty one among them, get the general words.
  return qnT(...(MESSAGES[code] ?? FAILED))
}

/** Why a claim was refused. */
function refusal(error: unknown): string {
  const { data, status, offline } = asApiError(error)
  const body = asRecord(data)
  const { ref, referrer } = asRecord(body.data)
  // The code may stand in three places, tried in this order: error, code, then the refused field
  // inside data, which is called ref or referrer.
  const code = asText(body.error) || asText(body.code) || asText(asRecord(ref ?? referrer).code)
  // Status 429 outranks whatever code the body holds. Being offline counts only when no code was
  // found.
  if (status === 429) return 'rate_limited'
  return code || (offline ? 'offline' : '')
}

function no(code: string): false {
  appToast(qwRefClaimMsg(code), 3200)
  return false
}

function qwRefClaim(): unknown {
  const more = html`type="text" maxlength="200" autocomplete="off" autocapitalize="characters" autocorrect="off" spellcheck="false" value="${qwRefPre()}"`
  return edit({
    title: '补填推荐人',
    fields: html`${askField('ad-input', '推荐人分享码（6 位）', more)}<p class="hint">注册后 7 天内可补填一次，填好后不能修改；不能填自己的分享码。也可以粘贴朋友发来的分享链接。</p>${REFERRER_SEES}`,
    label: '确定',
    async save() {
      const typed = qcVal('ad-input')
      if (!typed) {
        appToast(qnT('请填写推荐人的分享码', "Please enter your referrer's share code"))
        return false
      }
      const ref = qwRefPick(typed)
      if (!ref) return no('ref_not_found')
      // Both ways of naming oneself are caught before a request is made: the own share code, and
      // "u_" followed by the user's id.
      if (ref === qwMyRefCode() || ref === `u_${QC.user()?.id}`) return no('ref_self')
      try {
        return linked((await QC.refClaim(ref)).referrer)
      } catch (error) {
        const code = refusal(error)
        no(code)
        // it stays so: the row then shows what the service knows
        const final = code === 'ref_window_closed' || code === 'ref_already'
        if (final) void QC.refresh()
        // true for the two refusals that another code cannot change; false for the others, so that
        // the user can correct the text or try again.
        return final
      }
    },
  })
}

function linked(referrer: string): true {
  // Only a referrer that has the form of a share code is shown in the message; anything else is
  // left out of it.
  const code = QW_SC_RX.test(referrer) ? ` ${referrer}` : ''
  // This runs after the service has accepted the claim, so a refused one leaves the stored entry
  // in place.
  local.remove('qw_ref')
  qwTrack.feature('ref_claim_ok')
  void QC.refresh()
  return saved(qnT(`已绑定推荐人${code}`, `Referrer${code} linked`))
}

actions('tap', { qwRefClaim })
