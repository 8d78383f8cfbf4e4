/** Short links, who was invited, and what becomes of pictures: what the service knows of sharing. */
import { asRecord, asText, session as tab } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { QC } from './client.ts'
import { telemetryEnabled } from './config.ts'
import { usageHash } from './identity.ts'
import { device } from './ports.ts'
import { normRef } from './referral.ts'
import { _shared, ApiError, ask, clientError } from './request.ts'
import { session } from './session.ts'
import { patchUser, signInMark } from './session_changes.ts'
import { shareOrigin } from './share_host.ts'
import { userReferrer } from './user.ts'
import type { InvitedFriends, ReferrerClaimed, ShareEvent, ShareTarget } from './wire.ts'

type Params = Readonly<Record<string, string | number>>

// ---- Short links ----

const PATIENCE = 1500
/** For so long no other link is asked for after a refusal, and after no answer. */
const REFUSED = 600_000
const LOST = 60_000

/** Links by what they lead to; null with the time until which it stays so. */
const known = new Map<string, { url: string } | { url: null; exp: number }>()

export function _slKey(kind: string, params?: Params): string {
  const named = Object.entries(params ?? {}).map(([name, value]) => `${name}=${value}`)
  return `${kind}|${named.sort().join('&')}`
}

function remembered(key: string): { url: string | null } | undefined {
  const entry = known.get(key)
  if (entry) return entry.url !== null || entry.exp > Date.now() ? entry : undefined
  const { url } = asRecord(tab.readJson(`qc_sl:${key}`))
  if (typeof url !== 'string') return undefined
  known.set(key, { url })
  return { url }
}

/** The short link for something, when it is known already. */
export function shareLinkCached(kind: string, params?: Params): string | null {
  return remembered(_slKey(kind, params))?.url ?? null
}

/** The short link for something, or null: then there is none, or the service takes too long. Never fails. */
export async function shareLink(kind: string, params: Params = {}): Promise<string | null> {
  const key = _slKey(kind, params)
  const before = remembered(key)
  if (before || !QC.base) return before?.url ?? null
  return _shared(`link ${key}`, () => askForLink(key, { kind, params }))
}

async function askForLink(key: string, target: Partial<ShareTarget>): Promise<string | null> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), PATIENCE)
  const headers: Record<string, string> = { 'Content-Type': 'application/json' }
  if (session()) headers.Authorization = session()!.token
  let wait = LOST
  try {
    const body = JSON.stringify({ ...target, lang: APP_LANG, plat: device._plat() })
    const answer = await fetch(`${QC.base}/share/link`, { method: 'POST', headers, body, signal: patience.signal })
    const { url } = asRecord(await answer.json())
    wait = REFUSED
    // the service names its pages by their path alone, for they may have a host of their own
    const link = typeof url === 'string' && answer.ok ? new URL(url, shareOrigin()).href : ''
    if (/^https:/.test(link) || link.startsWith(`${QC.base}/`)) {
      known.set(key, { url: link })
      tab.writeJson(`qc_sl:${key}`, { url: link })
      return link
    }
  } catch {
    // without an answer, or with one that cannot be read
  } finally {
    clearTimeout(timer)
  }
  known.set(key, { url: null, exp: Date.now() + wait })
  return null
}

/** What a short link stands for. */
export async function shareResolve(code: string): Promise<ShareTarget> {
  const plain = code.replace(/[^a-z0-9]/gi, '').slice(0, 12)
  if (plain.length < 6) throw clientError('bad_code')
  return ask('GET /share/resolve/:code', { code: plain, sc: 1 }, { asGuest: true, once: true })
}

// ---- Referrers ----

/** The friends who have signed up with the user's code. */
export async function refMine(): Promise<InvitedFriends> {
  if (!QC.loggedIn()) throw signInFirst()
  return ask('GET /ref/mine')
}

/** Names the person who has brought the user here. */
export async function refClaim(ref: string): Promise<ReferrerClaimed> {
  if (!QC.loggedIn()) throw signInFirst()
  const asked = signInMark()
  const answer = asRecord(await ask('POST /ref/claim', { ref: normRef(cut(ref, 200)) }, { once: true }))
  if (answer.ok !== true) throw new ApiError(asText(answer.error) || 'ref_claim_failed', { data: answer })
  const referredBy = QC.user()?.referredBy || asText(answer.referredBy) || '1'
  patchUser(asked, { referrer: userReferrer(answer.referrer), referredBy })
  return answer as unknown as ReferrerClaimed
}

const signInFirst = () => new ApiError('login_required', { data: { error: 'login_required' } })

// ---- What becomes of pictures ----

/** Counts it, where usage is counted at all. */
export function shareLog(ev: ShareEvent['ev'], kind: string, target = '', meta: Record<string, unknown> = {}): void {
  const body: ShareEvent = {
    ev,
    kind,
    target: cut(target, 60),
    ref: cut(asText(meta.ref), 40),
    idh: usageHash(),
    meta,
    ver: device.version(),
    lang: APP_LANG,
    plat: /^(ios|android)$/.test(device._plat()) ? 'app' : 'web',
  }
  const send = async () => {
    await QC._telemetryP
    if (telemetryEnabled()) await ask('POST /share/log', body, { asGuest: !QC.loggedIn(), once: true })
  }
  void send().catch(() => {})
}
