/** The token with which an e-mailed link opens the page. */

export interface MailLink {
  kind: 'reset' | 'verify'
  token: string
}

/** The link in the address, which then forgets it: a reload must not use it again. */
export function takeMailLink(): MailLink | null {
  const { hash, pathname, search } = window.location
  const [, kind, token] = /^#qw-(reset|verify)=([\w.-]{20,2048})$/.exec(hash) ?? []
  if (!token) return null
  history.replaceState(history.state, '', pathname + search)
  return { kind: kind as MailLink['kind'], token }
}

/** The address that the link was sent to, as its token says; for the page alone, the service goes by its own notes. */
export function addressOf({ token }: MailLink): string {
  try {
    const claims = atob((token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/'))
    return String(JSON.parse(claims).email ?? '')
  } catch {
    return ''
  }
}
