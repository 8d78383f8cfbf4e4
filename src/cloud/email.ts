/** Accounts by e-mail: registering, signing in with a password or a mailed code, new passwords and addresses. */
import { asRecord, local } from '../base/storage.ts'
import { cut, oneLine } from '../base/text.ts'
import { chosenLang } from '../i18n/lang.ts'
import { QC } from './client.ts'
import { normRef } from './referral.ts'
import { _shared, ApiError, asApiError, ask, clientError } from './request.ts'
import { session } from './session.ts'
import { patchUser, signInMark } from './session_changes.ts'
import { _authOK, _autoSyncCheck, _setSession, endedBy, signInBy, whilePasswordChanges } from './sign_in.ts'
import type { CloudUser } from './user.ts'
import type { WayIn } from './wire.ts'

/** These routes are for who has no session, or another one. */
const GUEST = { asGuest: true }

export interface RegisterOptions {
  name?: string
  phone?: string
  referrer?: string
  /** The region of the phone, as two capitals. */
  phoneIso?: string
  /** The form's token (`regToken`). */
  ftok?: string
  /** The form's trap, which no person fills. */
  hp?: string
  realName?: string
}

/** Makes an account and signs in. When only the sign-in fails, the error's `code` is "registered": the account exists. */
export function register(email: string, password: string, options?: RegisterOptions): Promise<CloudUser>
export function register(
  email: string,
  password: string,
  name?: string,
  phone?: string,
  referrer?: string,
  options?: RegisterOptions,
): Promise<CloudUser>
export function register(
  email: string,
  password: string,
  name: string | RegisterOptions = '',
  phone = '',
  referrer = '',
  options: RegisterOptions = {},
): Promise<CloudUser> {
  const given = typeof name === 'object' ? name : { ...options, name, phone, referrer }
  return _shared(`reg:${email.toLowerCase()}`, async () => {
    await ask('POST /api/collections/users/records', signUpBody(email, password, given), GUEST)
    void requestVerify(email).catch(() => {})
    try {
      return await login(email, password, true)
    } catch (error) {
      throw Object.assign(asApiError(error), { code: 'registered' })
    }
  })
}

function signUpBody(email: string, password: string, options: RegisterOptions): Record<string, unknown> {
  const { name = '', phone = '', referrer = '', phoneIso = '', ftok = '', hp = '', realName = '' } = options
  const number = /^\+[1-9]\d{6,14}$/.test(phone.trim()) ? phone.trim() : normPhone(phone)
  const person = oneLine(realName, 40)
  const ref = normRef(referrer)
  return {
    email,
    password,
    passwordConfirm: password,
    name,
    lang: chosenLang(),
    emailVisibility: false,
    ...(number && { phone: number }),
    ...(/^[A-Z]{2}$/.test(phoneIso) && { phoneIso }),
    regv: 2,
    ftok: cut(ftok, 512),
    hp: cut(hp, 200),
    ...(person && { realName: person }),
    ...(ref && { referrer: ref }),
  }
}

/** The number without its usual separators, '' for an empty text, null when it is none. */
export function normPhone(text: string): string | null {
  const number = text.replace(/[\s()-]/g, '')
  return !text.trim() || /^\+?\d{6,20}$/.test(number) ? number : null
}

/** `isNew`: the account was made here just now. */
export function login(email: string, password: string, isNew = false): Promise<CloudUser> {
  return _shared(`login:${email.toLowerCase()}:${_pwKey(password)}`, async () => {
    const sent = { identity: email, password, regv: 2 }
    const answer = ask('POST /api/collections/users/auth-with-password', sent, GUEST)
    const user = await signInBy(isNew ? answer.then(said => ({ ...said, meta: { ...said.meta, isNew } })) : answer)
    // who has opened the letter here and knows the password has made the account
    const token = local.read(OPENED)
    local.remove(OPENED)
    if (token) void confirmVerification(token).catch(() => {})
    return user
  })
}

/** Tells passwords apart without keeping them. */
export function _pwKey(password: string): string {
  let hash = 0
  for (let i = 0; i < password.length; i++) hash = (hash * 31 + password.charCodeAt(i)) | 0
  return `${password.length}.${hash}`
}

/** The token that the registration form has to carry, the time in ms that it must be open, and how long the token lasts in s. */
export async function regToken(): Promise<{ t: string; minMs: number; ttlSec: number }> {
  const { t, minMs, ttlSec } = asRecord(await ask('GET /acct/reg-token', undefined, { asGuest: true, once: true }))
  if (typeof t !== 'string' || !t) throw new ApiError('no token')
  return { t, minMs: Number(minMs) || 3000, ttlSec: Number(ttlSec) || 1800 }
}

/** Has the verification mail sent. */
export function requestVerify(email: string): Promise<void> {
  return _shared(`verify:${email.toLowerCase()}`, async () => {
    await ask('POST /api/collections/users/request-verification', { email, lang: chosenLang() }, GUEST)
  })
}

/** Has a code mailed, and answers its id. `QC.lastOtp` says more. */
export function requestOTP(email: string): Promise<string> {
  return _shared(`otp:${email.toLowerCase()}`, async () => {
    const answer = asRecord(await ask('POST /api/collections/users/request-otp', { email, lang: chosenLang() }, GUEST))
    const otpId = String(answer.otpId ?? '')
    QC.lastOtp = { otpId, reused: answer.reused === true, retryAfter: Number(answer.retryAfter) || 0 }
    return otpId
  })
}

export function loginOTP(otpId: string, code: string): Promise<CloudUser> {
  return _shared(`otplogin:${otpId}:${code}`, () =>
    signInBy(ask('POST /api/collections/users/auth-with-otp', { otpId, password: code }, GUEST)),
  )
}

/** The token of a link that was opened here by a guest. */
const OPENED = 'qc_verify_opened'

/**
 * Where the user is signed in, the service learns that the mailbox belongs to who has made the account. A guest who signs
 * in with the password later is known then: else the first sign-in by code would end that password and all sessions.
 */
export async function confirmVerification(token: string): Promise<void> {
  const confirm = async (asGuest: boolean) => {
    await ask('POST /api/collections/users/confirm-verification', { token }, { asGuest })
    if (asGuest) local.write(OPENED, token)
    else local.remove(OPENED)
  }
  try {
    await confirm(!session())
  } catch (error) {
    // the link holds, also where a session has expired
    if (!asApiError(error).auth) throw error
    await confirm(true)
  }
}

/** Has a code mailed to the user's own address, for `proveMailbox`. */
export async function sendMailboxCode(): Promise<{ resendSec?: number }> {
  return asRecord(await ask('POST /acct/mailbox/send', { lang: chosenLang() }, { once: true }))
}

/** The user reads that mailbox: no code from it will end what else opens the account. */
export async function proveMailbox(code: string): Promise<void> {
  const asked = signInMark()
  await ask('POST /acct/mailbox/prove', { code })
  patchUser(asked, { verified: true, ownerProved: true })
  _autoSyncCheck()
}

export function requestPasswordReset(email: string): Promise<unknown> {
  return ask('POST /api/collections/users/request-password-reset', { email: email.trim(), lang: chosenLang() }, GUEST)
}

/** Answers what else has opened the account and does so no longer. */
export async function confirmPasswordReset(token: string, password: string): Promise<WayIn[]> {
  const sent = { token, password, passwordConfirm: password }
  return endedBy(await ask('POST /api/collections/users/confirm-password-reset', sent, GUEST))
}

/**
 * Changes the password. The service ends all sessions with the old one, so this device signs in anew; where that fails, the
 * error's `code` is "pw_changed_relogin". Any other failure is told only where the new password does not sign in: the
 * answer to the change may have got lost, and the session with it.
 */
export async function changePassword(oldPassword: string, password: string): Promise<CloudUser> {
  const { id, email } = QC.user() ?? {}
  if (!id || !email) throw clientError('no_email')
  const asked = signInMark()
  const body = { oldPassword, password, passwordConfirm: password }
  return whilePasswordChanges(async () => {
    const failure = await ask('PATCH /api/collections/users/records/:id', { id, ...body }, { once: true }).then(
      () => undefined,
      asApiError,
    )
    const { offline, status = 0 } = failure ?? {}
    if (failure && !offline && status !== 401 && status < 500) throw failure
    try {
      const sent = { identity: email, password }
      const answer = await ask('POST /api/collections/users/auth-with-password', sent, { asGuest: true, once: true })
      return _setSession(answer, asked, true)
    } catch (cause) {
      throw failure ?? clientError('pw_changed_relogin', { cause })
    }
  })
}

export function requestEmailChange(newEmail: string): Promise<unknown> {
  return ask('POST /api/collections/users/request-email-change', { newEmail: newEmail.trim() })
}

/** Confirms a new address by the token from its mail. The answer may sign in. */
export async function confirmEmail(token: string, password?: string, newPassword?: string): Promise<unknown> {
  const asked = signInMark()
  const body = { token, ...(password && { password }), ...(newPassword && { newPassword }) }
  const answer = await ask('POST /auth/email-confirm', body, { once: true })
  const { token: session, record } = asRecord(answer)
  if (session && record) _authOK(answer, 'email', asked)
  return answer
}
