/** Signing in with an account elsewhere, and which of those belong to the user's account here. */
import { asRecord, asText } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { chosenLang } from '../i18n/lang.ts'
import { _refOf } from './referral.ts'
import { ask } from './request.ts'
import { signInMark } from './session_changes.ts'
import { _authOK, _linksSet } from './sign_in.ts'
import type { CloudUser } from './user.ts'
import type { Provider } from './wire.ts'

/** Signed in, or the account waits for a phone number: `bindPhone` completes it with the ticket. */
export type SocialSignIn =
  | { user: CloudUser; need?: undefined }
  | { need: 'phone'; bindTicket: string; exp: number; nick: string; provider: Provider }

/** `code` and `state` come from the provider's own sign-in. */
export async function loginSocial(
  provider: Provider,
  code: string,
  state: string,
  referrer = '',
): Promise<SocialSignIn> {
  const asked = signInMark()
  const ref = _refOf(referrer)
  const sent = { code, lang: chosenLang(), ...(provider === 'wechat' && { state }), ...(ref && { ref }) }
  const answer = asRecord(await ask(`POST /auth/${provider}`, sent, { asGuest: true, once: true }))
  if (answer.need !== 'phone') return { user: _authOK(answer, provider, asked) }
  const { bindTicket, exp, nick } = answer
  return { need: 'phone', bindTicket: asText(bindTicket), exp: Number(exp) || 0, nick: cut(asText(nick), 30), provider }
}

/** The providers whose accounts are linked. */
export async function authLinks(): Promise<Provider[]> {
  const asked = signInMark()
  const { items } = asRecord(await ask('GET /auth/links'))
  const linked = (Array.isArray(items) ? items : []).map(item => asRecord(item).provider as Provider)
  if (asked === signInMark()) _linksSet(linked.length)
  return linked
}

export function linkProvider(provider: Provider, code: string): Promise<unknown> {
  return ask('POST /auth/link/:provider', { provider, code })
}

export async function unlinkProvider(provider: Provider): Promise<void> {
  await ask('DELETE /auth/links/:provider', { provider })
  await authLinks().catch(() => {})
}
