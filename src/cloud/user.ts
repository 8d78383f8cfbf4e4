/** The signed-in user as the service sends them, cleaned. Cleaning a clean record changes nothing. */
import { asRecord, asText, parseJson } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import type { UserRecord } from './wire.ts'

/** What the app goes by; settings of mail and notices are asked for where they are changed. */
export type CloudUser = Omit<
  UserRecord,
  'phoneIso' | 'aiLocalOnly' | 'mailNoNews' | 'mailMkt' | 'mailMktAt' | 'ntcNoEvent'
>

/** A share code: six of the digits and capitals that cannot be mistaken for one another. */
export const SC_RX = /^[2-9A-HJKMNP-Z]{6}$/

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
