/** The signed-in user as the service sends them, cleaned. Cleaning a clean record changes nothing. */
import { asRecord, asText, parseJson } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { USER_FIELDS, type UserRecord } from './user_fields.ts'

export type CloudUser = UserRecord

/** A share code: six of the digits and capitals that cannot be mistaken for one another. */
export const SC_RX = /^[2-9A-HJKMNP-Z]{6}$/

export function _normUser(record: unknown): CloudUser | null {
  const from = asRecord(record)
  if (typeof from.id !== 'string' || !from.id) return null
  const user = Object.fromEntries(
    Object.entries(USER_FIELDS).map(([field, none]) => [field, cleaned(from[field], none)]),
  ) as CloudUser
  return {
    ...user,
    referrer: userReferrer(user.referrer),
    shareCode: SC_RX.test(user.shareCode) ? user.shareCode : '',
    regAt: cut(user.regAt, 32),
    joinedAt: cut(user.joinedAt, 32),
    realName: cut(user.realName, 40),
  }
}

/** A value of the same kind as the one that stands for none. */
function cleaned(value: unknown, none: unknown): unknown {
  if (typeof none === 'boolean') return none ? value !== false : value === true
  if (typeof none === 'number') return Number(value) || none
  return typeof none === 'string' ? asText(value) : plainObject(value)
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
