/** The signed-in user as the service sends them, cleaned. Cleaning a clean record changes nothing. */
import { asRecord, asText, parseJson } from '../base/storage.ts'
import { cut } from '../base/text.ts'

export interface CloudUser {
  id: string
  /** Empty for accounts that were made with a phone or at another provider. */
  email: string
  /** The e-mail address is verified. */
  verified: boolean
  /** There is a password to sign in with. */
  hasPassword: boolean
  name: string
  nickname: string
  /** When the record was made; there is a blank between date and time. */
  created: string
  /** The user does not want system e-mails. */
  emailOptOut: boolean
  /** The language that the service writes in: zh, tw, en or ''. */
  lang: string
  phone: string
  phoneVerified: boolean
  /** A few words about themselves. */
  profile: string
  /** Who referred them, as they gave it. */
  referrer: string
  /** Not empty once the service has bound a referrer. */
  referredBy: string
  /** The settings of the note fields. */
  notePrefs: Record<string, unknown> | null
  /** Settings that follow the user to every device. */
  prefs: Record<string, unknown> | null
  memberId: string
  /** How often the member ID was changed, and how many changes the service has granted beyond the first. */
  memberIdChg: number
  memberIdExtra: number
  shareCode: string
  regAt: string
  joinedAt: string
  realName: string
}

/** A share code: six of the digits and capitals that cannot be mistaken for one another. */
export const SHARE_CODE = '[2-9A-HJKMNP-Z]{6}'
export const SC_RX = new RegExp(`^${SHARE_CODE}$`)

export function _normUser(record: unknown): CloudUser | null {
  const from = asRecord(record)
  if (typeof from.id !== 'string' || !from.id) return null
  return {
    id: from.id,
    email: asText(from.email),
    verified: from.verified === true,
    hasPassword: from.hasPassword !== false,
    name: asText(from.name),
    nickname: asText(from.nickname),
    created: asText(from.created),
    emailOptOut: from.emailOptOut === true,
    lang: asText(from.lang),
    phone: asText(from.phone),
    phoneVerified: from.phoneVerified === true,
    profile: asText(from.profile),
    referrer: userReferrer(from.referrer),
    referredBy: asText(from.referredBy),
    notePrefs: plainObject(from.notePrefs),
    prefs: plainObject(from.prefs),
    memberId: asText(from.memberId),
    memberIdChg: Number(from.memberIdChg) || 0,
    memberIdExtra: Number(from.memberIdExtra) || 0,
    shareCode: SC_RX.test(asText(from.shareCode)) ? asText(from.shareCode) : '',
    regAt: cut(asText(from.regAt), 32),
    joinedAt: cut(asText(from.joinedAt), 32),
    realName: cut(asText(from.realName), 40),
  }
}

/** A referrer as the service names them. */
export function userReferrer(value: unknown): string {
  return cut(asText(value), 80)
}

/** An object that is no list, also when it comes as JSON text; else null. */
export function plainObject(value: unknown): Record<string, unknown> | null {
  if (typeof value === 'string') return plainObject(parseJson(value))
  return typeof value === 'object' && !Array.isArray(value) ? (value as Record<string, unknown> | null) : null
}
