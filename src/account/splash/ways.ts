/**
 * What the splash offers: the ways of signing in that are open, and the way past it. The page shows it before its first
 * paint, so this file needs next to nothing.
 */
import { byId } from '../../base/dom.ts'
import { AUTH_DEF, type AuthBlock } from '../../cloud/site_config.ts'
import { signInRequired } from './wanted.ts'

/** `sms`: whether the service sends codes by SMS, if it has said so. */
export function showWays(app: boolean, given: AuthBlock, sms: boolean | null): void {
  const auth = { ...AUTH_DEF, ...given }
  const byPhone = auth.phone && smsOpen(auth, sms)
  byId('sp-phone')!.dataset.kind = byPhone ? 'phone' : 'email'
  for (const name of document.querySelectorAll<HTMLElement>('#sp-phone [data-way]'))
    name.hidden = (name.dataset.way === 'phone') !== byPhone
  hide('sp-phone', !auth.phone && !auth.email)
  hide('sp-email', !byPhone || !auth.email)
  hide('sp-skip', signInRequired(app, auth))
  hide('sp-net', navigator.onLine !== false)
}

export function smsOpen(auth: AuthBlock, sms: boolean | null): boolean {
  return sms ?? auth.phoneVerify === 'aliyun'
}

export function hide(id: string, hidden: boolean): void {
  byId(id)!.hidden = hidden
}
