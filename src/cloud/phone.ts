/** Phone numbers: codes by SMS, signing in with one, binding the number to an account. */
import { asRecord, local } from '../base/storage.ts'
import { chosenLang } from '../i18n/lang.ts'
import { QC } from './client.ts'
import { _refOf } from './referral.ts'
import { type ApiError, asApiError, ask } from './request.ts'
import { patchUser, signInMark } from './session_changes.ts'
import { _authOK } from './sign_in.ts'
import type { CloudUser } from './user.ts'

/** What the captcha said, as the service wants it. */
export const proof = (captcha?: string) => (captcha ? { captcha: { provider: 'aliyun', param: captcha } } : {})
const referrer = (ref?: string) => (ref && _refOf(ref) ? { ref: _refOf(ref) } : {})

interface CodeSent {
  /** Seconds until another code can be asked for; 60 when absent. */
  resendSec?: number
}

const NOT_THERE = ['not_configured', 'sms_not_configured', 'unavailable']

/** Whether a refusal says that the service sends no codes. */
export function sendsNone({ status, refusal }: ApiError): boolean {
  return status === 503 || status === 404 || NOT_THERE.includes(refusal)
}

/** The answer of who sends a code. Where none are sent any more, the page learns it, and offers something else. */
export async function codeSent(asking: Promise<unknown>): Promise<CodeSent> {
  try {
    return asRecord(await asking)
  } catch (error) {
    if (sendsNone(asApiError(error))) void loadSmsStatus()
    throw error
  }
}

/** Sends a code. A refusal with the status 428 or the code "challenge_required" wants a captcha first. */
export async function smsSend(phone: string, purpose: string, captcha?: string): Promise<CodeSent> {
  const known = purpose === 'bind' || purpose === 'verify' ? purpose : 'login'
  const body = { phone, purpose: known, lang: chosenLang(), ...proof(captcha) }
  return codeSent(ask('POST /sms/request', body, { once: true }))
}

/** Sends a code that `verifySmsCode` takes. */
export async function requestSmsCode(phone: string): Promise<CodeSent> {
  return codeSent(ask('POST /sms/request', { phone }, { once: true }))
}

/** Verifies the signed-in user's number; `refresh` brings the news here. */
export function verifySmsCode(phone: string, code: string): Promise<unknown> {
  return ask('POST /sms/verify', { phone, code })
}

/** Signs in; a number that nobody has makes an account. */
export async function loginSms(phone: string, code: string, ref?: string): Promise<CloudUser> {
  const asked = signInMark()
  const body = { phone, code, lang: chosenLang(), ...referrer(ref) }
  return _authOK(await ask('POST /auth/sms-login', body, { asGuest: true, once: true }), 'sms', asked)
}

interface Binding {
  phone: string
  code: string
  /** Completes a sign-in at another provider that waits for a number. */
  bindTicket?: string
  ref?: string
}

/** Binds a number: to the account that is being made, which signs in, or to the signed-in user's. */
export async function bindPhone({
  phone,
  code,
  bindTicket,
  ref,
}: Binding): Promise<{ user?: CloudUser; ok?: boolean }> {
  const asked = signInMark()
  if (bindTicket) {
    const body = { phone, code, bindTicket, lang: chosenLang(), ...referrer(ref) }
    return { user: _authOK(await ask('POST /auth/bind-phone', body, { asGuest: true, once: true }), 'sms', asked) }
  }
  const answer = asRecord(await ask('POST /auth/bind-phone', { phone, code }))
  if (answer.ok)
    patchUser(asked, { phone: String(answer.phone || phone), phoneVerified: answer.phoneVerified !== false })
  return answer
}

/** Sends a code to the bound phone, before a password is set or the phone changed. */
export async function pwsetSmsSend(captcha?: string): Promise<CodeSent> {
  return codeSent(ask('POST /acct/pwset/sms-send', { lang: chosenLang(), ...proof(captcha) }, { once: true }))
}

export function pwsetSmsVerify(code: string): Promise<unknown> {
  return ask('POST /acct/pwset/sms-verify', { code }, { once: true })
}

/** Whether the service sends codes by SMS; null while nobody has asked. */
export function smsAvail(): boolean | null {
  const { on } = asRecord(local.readJson('qw_sms_st'))
  return typeof on === 'boolean' ? on : null
}

/** Asks whether it does, and tells the page when that has changed. Never fails. */
export async function loadSmsStatus(): Promise<boolean | null> {
  const before = smsAvail()
  const answer = QC.base
    ? await ask('GET /sms/status', undefined, { asGuest: true, once: true }).catch(() => null)
    : null
  const { on } = asRecord(answer)
  if (typeof on !== 'boolean') return before
  local.writeJson('qw_sms_st', { on, t: Date.now() })
  if (on !== before) window.dispatchEvent(new CustomEvent('qw-sms-status'))
  return on
}
