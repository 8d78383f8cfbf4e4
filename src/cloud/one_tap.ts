/** The phone's own number, proved by its carrier: what the native plugin has found out goes to the service here. */
import { asRecord, asText } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { chosenLang } from '../i18n/lang.ts'
import { codeSent, proof } from './phone.ts'
import { setRealName } from './profile.ts'
import { _refOf } from './referral.ts'
import { ask } from './request.ts'
import { session } from './session.ts'
import { patchUser, signInMark } from './session_changes.ts'
import { _authOK } from './sign_in.ts'
import type { CloudUser } from './user.ts'
import type { OneTapPurpose } from './wire.ts'

const ONCE = { asGuest: true, once: true }
const referrer = (ref = '') => (_refOf(ref) ? { ref: _refOf(ref) } : {})

/** Whether the service offers it to this app. */
export async function fusionStatus(pkg: string): Promise<boolean> {
  return asRecord(await ask('GET /auth/fusion/status', { pkg }, { once: true })).on === true
}

/** What the plugin needs to begin. */
export interface FusionParameters {
  token: string
  scheme: string
  /** The template of each purpose. */
  tpl: Record<string, unknown>
  /** How long it holds, in seconds. */
  ttl: number
}

export async function fusionToken(
  pkg: string,
  { purpose = 'login', regTicket = '' }: { purpose?: OneTapPurpose; regTicket?: string } = {},
): Promise<FusionParameters> {
  const sent = { platform: 'android', pkg, purpose, ...(regTicket && { regTicket }) }
  const { token, scheme, tpl, ttl } = asRecord(await ask('POST /auth/fusion/token', sent, ONCE))
  return { token: asText(token), scheme: asText(scheme), tpl: asRecord(tpl), ttl: Number(ttl) || 900 }
}

/** Wakes the service before the first verification. Never fails. */
export function fusionPing(): void {
  void ask('POST /auth/fusion/verify', { purpose: 'ping' }, ONCE).catch(() => {})
}

/** A number that has no account yet. */
export interface Unregistered {
  ticket: string
  /** The number as it may be shown. */
  mask: string
  phone: string
  /** "sms": registering takes a code by SMS, else another verification. */
  via: string
}

export interface FusionAnswer {
  /** Signed in. */
  user?: CloudUser
  meta?: Record<string, unknown>
  need?: 'register'
  reg?: Unregistered
  /** A new password may be set. */
  reset?: { ticket: string; email: string }
  /** The number was bound to the signed-in user. */
  ok?: boolean
}

interface Verification {
  node?: string
  ref?: string
  bindTicket?: string
}

export async function fusionVerify(
  verifyToken: string,
  purpose: 'login' | 'bind' | 'reset',
  { node = '', ref, bindTicket = '' }: Verification = {},
): Promise<FusionAnswer> {
  const asked = signInMark()
  const sent = {
    verifyToken,
    purpose,
    lang: chosenLang(),
    ...referrer(ref),
    ...(bindTicket && { bindTicket }),
    ...(node && { node: cut(node, 60) }),
  }
  const toUser = purpose === 'bind' && !bindTicket
  const answer = asRecord(await ask('POST /auth/fusion/verify', sent, { asGuest: !toUser, once: true }))
  if (answer.token && answer.record) return entered(answer, asked)
  if (toUser && answer.ok && session())
    patchUser(asked, { phone: asText(answer.phone), phoneVerified: answer.phoneVerified !== false })
  return answer
}

function entered(answer: Record<string, unknown>, asked: string): { user: CloudUser; meta: Record<string, unknown> } {
  return { user: _authOK(answer, 'fusion', asked), meta: asRecord(answer.meta) }
}

/** Sends the code with which a number without an account registers. */
export function fusionRegSms(regTicket: string, captcha?: string): Promise<unknown> {
  return codeSent(ask('POST /auth/fusion/reg-sms', { regTicket, lang: chosenLang(), ...proof(captcha) }, ONCE))
}

interface Registration {
  /** The code by SMS, in place of a verification. */
  code?: string
  ref?: string
  node?: string
  realName?: string
}

export async function fusionRegister(
  regTicket: string,
  verifyToken: string,
  { code, ref, node = '', realName = '' }: Registration = {},
): Promise<FusionAnswer> {
  const asked = signInMark()
  const sent = {
    regTicket,
    agree: true,
    lang: chosenLang(),
    ...referrer(ref),
    ...(code ? { code } : { verifyToken }),
    ...(node && { node: cut(node, 60) }),
  }
  const answer = asRecord(await ask('POST /auth/fusion/register', sent, ONCE))
  if (!answer.token || !answer.record) return answer
  const { user, meta } = entered(answer, asked)
  const kept = realName.trim() && (await setRealName(realName).catch(() => ''))
  return { user: kept ? { ...user, realName: kept } : user, meta }
}

export function fusionReset(ticket: string, password: string): Promise<unknown> {
  return ask('POST /auth/fusion/reset', { ticket, password }, ONCE)
}

/** How a verification went, for whoever looks into those that fail. Never fails itself. */
export function fusionDiag(info: Record<string, unknown>): void {
  const told: Record<string, string | number> = {}
  for (const key of ['pkg', 'purpose', 'outcome', 'step', 'code', 'node', 'trace', 'v']) {
    if (info[key] != null) told[key] = cut(String(info[key]), key === 'trace' ? 240 : 40)
  }
  told.ms = Math.min(600_000, Math.max(0, Math.round(Number(info.ms)) || 0))
  void ask('POST /fz/diag', told, ONCE).catch(() => {})
}
