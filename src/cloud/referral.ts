/** Share codes and the other ways in which a user is named as somebody's referrer. */
import { cut } from '../base/text.ts'
import { SC_RX } from './user.ts'

export { SC_RX }

const USER = /^u_[a-z0-9]{15}$/

/** A share code as it was typed, in its proper form; '' when it is none. */
export function normShareCode(text: string): string {
  const code = text.replace(/[\s\u00a0\u3000-]/g, '').toUpperCase()
  return SC_RX.test(code) ? code : ''
}

/** A referrer as it was typed or pasted: a user reference, a share code, else the text itself. */
export function normRef(text: string): string {
  const given = text.trim()
  const user = /[?&#]ref=(?:u_)?([a-z0-9]{15})(?![a-z0-9])/i.exec(given) ?? /^(?:u_)?([a-z0-9]{15})$/i.exec(given)
  if (user) return `u_${user[1]!.toLowerCase()}`
  const code = /[?&#]ref=([2-9A-HJKMNP-Z]{6})(?![a-z0-9])/i.exec(given)?.[1]
  return normShareCode(given) || code?.toUpperCase() || cut(given, 80)
}

/** Whether a text is a short link or a link to a user. */
export function _shareLinkRef(text: string): boolean {
  return /^https:\/\/[a-z0-9.-]+\/[su]\/[a-z0-9]{4,20}\/?$/i.test(text)
}

/** The referrer to send with a sign-in; '' when the text names none. */
export function _refOf(text: string): string {
  const ref = normRef(text)
  return USER.test(ref) || SC_RX.test(ref) || _shareLinkRef(ref) ? ref : ''
}
