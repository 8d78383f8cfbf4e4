/** The token with which an e-mailed link opens the page. */
import { asRecord, asText, parseJson } from '../../base/storage.ts'

export interface MailLink {
  /** `freset`: no mail, but the phone's own number has brought the ticket. */
  kind: 'reset' | 'verify' | 'email' | 'freset'
  token: string
}

/** The link in the address, which then forgets it: a reload must not use it again. */
export function takeMailLink(): MailLink | null {
  const { hash, pathname, search } = window.location
  const [, kind, token] = /^#qw-(reset|verify|email)=([\w.-]{20,2048})$/.exec(hash) ?? []
  if (!token) return null
  history.replaceState(history.state, '', pathname + search)
  return { kind: kind as MailLink['kind'], token }
}

interface Claims {
  /** The account, its address, and the one that it is to get. */
  id: string
  email: string
  newEmail: string
}

/** What its token says; for the page alone, the service goes by its own notes. Empty where it can't be read. */
export function claimsOf({ token }: MailLink): Claims {
  const { id, email, newEmail } = asRecord(parseJson(decoded(token.split('.')[1] ?? '')))
  return { id: asText(id), email: asText(email).trim(), newEmail: asText(newEmail) }
}

function decoded(part: string): string {
  try {
    const bytes = atob(part.replace(/-/g, '+').replace(/_/g, '/'))
    return new TextDecoder().decode(Uint8Array.from(bytes, sign => sign.charCodeAt(0)))
  } catch {
    return ''
  }
}
