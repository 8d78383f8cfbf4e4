/** What an e-mail address and a password must be like. */
import { type Refusal, wrong } from '../http/refusal.ts'

/**
 * One part of a domain: 1 to 63 characters (1 + 61 + 1), with no hyphen first or last.
 */
const LABEL = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?'
const EMAIL = new RegExp(`^[a-z0-9._%+-]{1,64}@(?:${LABEL}\\.)+[a-z]{2,24}$`, 'i')

/**
 * The pattern sets no limit to the number of parts, so the whole length is capped here.
 */
export const isEmail = (text: string) => text.length <= 254 && EMAIL.test(text)

/**
 * `field` is the input that the refusal is shown at, such as `newEmail`.
 */
export function checkEmail(email: string, field = 'email'): void {
  if (!isEmail(email)) throw wrong(field, 'email_invalid', '邮箱格式不对，请检查 · Please check the email address')
}

/** 8 to 71 characters, typed twice the same. */
export function checkPassword(password: string, again: string): void {
  if (password.length < 8) throw wrong('password', 'too_short', '密码至少 8 位 · At least 8 characters')
  if (password.length > 71) throw wrong('password', 'too_long', '密码太长了 · The password is too long')
  if (password !== again) throw wrong('passwordConfirm', 'differs', '两次输入的密码不一致 · Passwords do not match')
}

/**
 * Gives the refusal back without throwing it; the caller has to throw.
 */
export function emailTaken(field: string): Refusal {
  return wrong(field, 'validation_not_unique', '该邮箱已注册 · This email address is already in use')
}
