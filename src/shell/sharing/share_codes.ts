/** Share codes, referral codes and the links that carry them. */
import { SC_RX as QW_SC_RX } from '../../cloud/user.ts'

export { QW_SC_RX }

/** The code by which a user is named as somebody's referrer. */
export function referralCode(user: { id: string; shareCode: string }): string {
  return QW_SC_RX.test(user.shareCode) ? user.shareCode : `u_${user.id}`
}

const REF = /[?&]ref=([\w-]{1,40})(?:&|$)/

/** The referrer that an address names, or the empty text. */
export function refOf(search: string): string {
  return REF.exec(search)?.[1] ?? ''
}

const LINK = /https:\/\/[a-z0-9.-]+\/[su]\/[a-z0-9]{4,20}(?![a-z0-9])/i

/** The first short link or user link in a text, or the empty text. */
export function linkIn(text: string): string {
  return LINK.exec(text)?.[0] ?? ''
}

export type ShareParams = Record<string, string | number>

/** The parameters of a share link: the sender's code, then every further field that holds something. */
export function shareParams(ref: string, extra: Record<string, unknown> = {}): ShareParams {
  const params: ShareParams = ref ? { ref } : {}
  for (const key of Object.keys(extra)) {
    const value = extra[key]
    if ((typeof value === 'string' && value !== '') || typeof value === 'number') params[key] = value
  }
  return params
}
