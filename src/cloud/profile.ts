/** What the signed-in user tells about themselves. Each call says whether the service has taken it, and only then keeps it. */
import { asRecord, local } from '../base/storage.ts'
import { cut, oneLine } from '../base/text.ts'
import { QC } from './client.ts'
import { normPhone } from './email.ts'
import { ApiError, asApiError, ask, clientError } from './request.ts'
import { patchUser, signInMark } from './session_changes.ts'
import { _normUser, type CloudUser, plainObject } from './user.ts'
import type { UserChange } from './user_fields.ts'

/**
 * Changes fields of the user's record, there and then here, where they become what the service answers. Does nothing for a
 * guest; rejects when a field was refused, or is not among those that the service knows. `follows`: what may change with them.
 */
async function change(fields: UserChange, follows: (keyof CloudUser)[] = [], keepalive = false): Promise<void> {
  const user = QC.user()
  if (!user) return
  const asked = signInMark()
  const answer = asRecord(
    await ask('PATCH /api/collections/users/records/:id', { ...fields, id: user.id }, { keepalive }),
  )
  const sent = Object.keys(fields) as (keyof UserChange)[]
  if (sent.some(field => !(field in answer))) throw clientError(NOT_KNOWN)
  const taken = _normUser({ ...answer, id: user.id })!
  patchUser(asked, Object.fromEntries([...sent, ...follows].map(field => [field, taken[field]])))
}

const NOT_KNOWN = 'not_known'

/** Tells the account which language was chosen; the page may be reloading. Never fails. */
export async function setLang(lang: string): Promise<string> {
  const known = ['tw', 'en'].includes(lang) ? lang : 'zh'
  await change({ lang: known }, [], true).catch(() => {})
  return known
}

/** A guest's nickname stays on the device. */
export async function setNickname(name: string): Promise<string> {
  const nickname = cut(name.trim(), 30)
  if (QC.user()) await change({ nickname })
  else local.write('qc_nick', nickname)
  return nickname
}

export async function setRealName(name: string): Promise<string> {
  if (!QC.loggedIn()) throw clientError('login_required', { status: 401 })
  const asked = signInMark()
  const sent = oneLine(name, 40)
  const { realName } = asRecord(await ask('POST /acct/real-name', { name: sent }, { once: true }))
  const kept = typeof realName === 'string' ? realName : sent
  patchUser(asked, { realName: kept })
  return kept
}

/**
 * A number for contact; '' clears it. False when it is no phone number, null when the stored one is verified and may not
 * be changed here, an error when the service refuses the new one.
 */
export async function setPhone(phone: string, iso = ''): Promise<string | false | null | { error: ApiError }> {
  const number = normPhone(phone)
  if (number === null) return false
  try {
    await change({ phone: number, ...(/^[A-Z]{2}$/.test(iso) && { phoneIso: iso }) }, ['phoneVerified'])
    return number
  } catch (error) {
    if (!(error instanceof ApiError)) throw error
    if (error.status === 403 && !error.blocked) return null
    if (error.status === 400) return { error }
    throw error
  }
}

/** The user's words about themselves. */
export async function setProfile(text: string): Promise<string> {
  const profile = cut(text.trim(), 500)
  await change({ profile })
  return profile
}

/** Whether the user wants system e-mails. */
export async function setEmailOn(on: boolean): Promise<boolean> {
  await change({ emailOptOut: !on })
  return on
}

/** Brings the settings of the note fields here as the account has them now. Rejects without an answer. */
export async function fetchNotePrefs(): Promise<void> {
  const id = QC.user()?.id
  if (!id) return
  const asked = signInMark()
  const record = await ask('GET /api/collections/users/records/:id', { id, fields: 'notePrefs' })
  patchUser(asked, { notePrefs: plainObject(asRecord(record).notePrefs) })
}

/** The settings of the note fields; false when they did not reach the service. */
export async function setNotePrefs(notePrefs: Record<string, unknown>): Promise<boolean> {
  if (!QC.user()) return false
  try {
    await change({ notePrefs })
    return true
  } catch {
    return false
  }
}

let _prefsNo = false

/** Lays fields over the preferences that follow the user; false when they did not reach the service. */
export async function setPrefs(fields: Record<string, unknown>): Promise<boolean> {
  const user = QC.user()
  if (!user || _prefsNo) return false
  try {
    await change({ prefs: { ...user.prefs, ...fields } })
    return true
  } catch (error) {
    _prefsNo = asApiError(error).code === NOT_KNOWN
    return false
  }
}

interface MemberIdAnswer {
  available?: boolean
  /** Why not: reserved, sensitive, taken, same. */
  reason?: string
}

export async function memberIdCheck(id: string): Promise<MemberIdAnswer> {
  return asRecord(await ask('GET /acct/member-id/check', { id: id.trim() }))
}

export async function memberIdSet(id: string): Promise<{ ok?: boolean; memberId?: string }> {
  const asked = signInMark()
  const answer = asRecord(await ask('POST /acct/member-id', { id: id.trim() }, { once: true }))
  const { memberIdChg = 0 } = QC.user() ?? {}
  if (answer.ok) patchUser(asked, { memberId: String(answer.memberId ?? ''), memberIdChg: memberIdChg + 1 })
  return answer
}

const field = (key: 'realName' | 'phone' | 'profile' | 'memberId') => () => QC.user()?.[key] ?? ''
export const realName = field('realName')
export const phone = field('phone')
export const profile = field('profile')
export const memberId = field('memberId')

export function hasEmail(): boolean {
  return !!QC.user()?.email.trim()
}

/** How often the member ID may still be changed. */
export function memberIdLeft(): number {
  const user = QC.user()
  return user ? Math.max(0, 1 + user.memberIdExtra - user.memberIdChg) : 0
}

export function notePrefs(): Record<string, unknown> | null {
  return QC.user()?.notePrefs ?? null
}

export function prefs(): Record<string, unknown> | null {
  return QC.user()?.prefs ?? null
}

export function emailOn(): boolean {
  return !QC.user()?.emailOptOut
}
