/**
 * Links in e-mails. They open the page with a token behind the "#", whose middle part tells the page what it is about;
 * the service believes only what it has noted itself.
 */
import { asRecord, asText, parseJson } from '../../src/base/storage.ts'
import { refuse } from '../http/refusal.ts'
import type { Tools } from '../http/route.ts'
import { DAY, HOUR } from '../http/times.ts'
import type { User } from '../store/rows.ts'
import { randomToken } from '../store/seal.ts'
import { sql } from '../store/sql.ts'

type Kind = 'verify' | 'reset' | 'email'
const LASTS: Record<Kind, number> = { verify: 3 * DAY, reset: HOUR, email: HOUR }

export async function makeLink(
  { store, seal, now, page }: Tools,
  kind: Kind,
  user: User,
  email: string,
  /** Of the letter: the page may be opened where nobody has chosen one yet. */
  lang: string,
): Promise<string> {
  const claims = { id: user.id, email: user.email, ...(kind === 'email' && { newEmail: email }) }
  const token = [kind, Buffer.from(JSON.stringify(claims)).toString('base64url'), randomToken()].join('.')
  await store.all(sql`delete from mail_links where user_id = ${user.id} and expires <= ${now()}`)
  await store.all(
    sql`insert into mail_links values (${seal(token)}, ${kind}, ${user.id}, ${email}, ${now() + LASTS[kind]})`,
  )
  const inLang = lang === 'tw' || lang === 'en' ? `?lang=${lang}` : ''
  return `${page.replace(/\/$/, '')}/${inLang}#qw-${kind}=${token}`
}

/** Whose link it is, and for which address. Fails when it has expired or was used. */
export async function readLink(
  { store, seal, now }: Tools,
  kind: Kind,
  token: string,
): Promise<{ user: User; email: string }> {
  const link = await store.one<User & { link_email: string }>(sql`
    select users.*, mail_links.email as link_email from mail_links join users on users.id = mail_links.user_id
    where hash = ${seal(token)} and kind = ${kind} and expires > ${now()}`)
  if (!link) throw badLink()
  const { link_email, ...user } = link
  return { user, email: link_email }
}

/** What the token says of the address that it is to set; for who has that address already. */
export function newAddress(token: string): string {
  const claims = parseJson(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString())
  return asText(asRecord(claims).newEmail)
}

export const badLink = () =>
  refuse(400, 'bad_token', '链接已失效，请重新发起 · This link has expired. Please start again')

/** Every link of this kind that the user has. */
export async function endLinks({ store }: Tools, kind: Kind, userId: string): Promise<void> {
  await store.all(sql`delete from mail_links where user_id = ${userId} and kind = ${kind}`)
}
