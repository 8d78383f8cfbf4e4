/** The links that the app shares, and who brought a new user here. */
import { port } from '../../base/port.ts'
import { local } from '../../base/storage.ts'
import { QC } from '../../cloud/client.ts'
import { normRef } from '../../cloud/referral.ts'
import { shareOrigin } from '../../cloud/share_host.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { isOutsideLink } from '../links.ts'
import { linkIn, QW_SC_RX, referralCode, refOf, type ShareParams, shareParams } from './share_codes.ts'

/** What only the cloud service knows. */
export const shareService = port({
  /** A short link for a kind of content; it never fails, but there may be none. */
  shareLink: (_kind: string, _params: ShareParams): Promise<unknown> => Promise.resolve(null),
  /** The same when it is known already, without a request. */
  shareLinkCached: (_kind: string, _params: ShareParams): unknown => null,
  /** Counts what becomes of a picture, or that a code was copied. */
  shareLog: (_event: 'create' | 'save' | 'share' | 'link', _kind: string, _target: string): void => {},
})

/** Who brought this device here, or the empty text. */
export function qwRefCode(): string {
  return local.read('qw_ref') ?? ''
}

/** Keeps the referrer that the address names. The first one stays. */
export function qwCaptureRef(): void {
  const ref = refOf(window.location.search)
  if (ref && !qwRefCode()) local.write('qw_ref', ref)
}

/** The referrer for the registration form; nobody refers themselves. */
export function qwRefPre(): string {
  const ref = qwRefCode()
  return ref === qwMyRefCode() ? '' : ref.slice(0, 200)
}

/** A referrer in a pasted text: a link, a code, or the empty text. */
export function qwRefPick(text: unknown): string {
  const words = String(text ?? '')
    .trim()
    .slice(0, 400)
  const link = linkIn(words)
  if (link) return link
  const code = normRef(words)
  return /^u_[a-z0-9]{15}$/.test(code) || QW_SC_RX.test(code) ? code : ''
}

/** The signed-in user's share code, or the empty text. */
export function qwMyShareCode(): string {
  const code = QC.user()?.shareCode ?? ''
  return QW_SC_RX.test(code) ? code : ''
}

/** The code that names the signed-in user as a referrer, or the empty text. */
export function qwMyRefCode(): string {
  const user = QC.user()
  return user ? referralCode(user) : ''
}

/** The link to a user, or to the host's first page for no valid code; empty where there are no share pages. */
export function userLink(code: string): string {
  const origin = shareOrigin()
  return origin && `${origin}/${QW_SC_RX.test(code) ? `u/${code}` : ''}`
}

/** What is shared when there is no short link. */
export function qwShareFallback(): string {
  return userLink(qwMyShareCode())
}

/** "分享码 K7M2QD" for a code, by default the user's own; empty without one. */
export function qwShareCodeLabel(code = qwMyShareCode()): string {
  return code && qwL3('分享码 ', 'Share code ') + code
}

export function qwShareParams(extra?: Record<string, unknown>): ShareParams {
  return shareParams(qwMyRefCode(), extra)
}

/** A short link, or `fallback` when there is none. */
export async function qwShortUrl(kind: string, params: ShareParams, fallback: string): Promise<string> {
  const link = await shareService.shareLink(kind, params).catch(() => null)
  return isShareLink(link) ? link : fallback
}

/** The same at once, from what is known already. */
export function qwShortUrlNow(kind: string, params: ShareParams, fallback: string): string {
  const link = shareService.shareLinkCached(kind, params)
  return isShareLink(link) ? link : fallback
}

/** A service on one's own machine or network has no certificate, and its pages are ours all the same. */
export function isShareLink(link: unknown): link is string {
  return isOutsideLink(link) || (QC.base !== '' && typeof link === 'string' && link.startsWith(`${QC.base}/`))
}
