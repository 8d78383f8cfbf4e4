/** Who is signed in. A session is a random token; it lasts for 90 days from its last renewal. */
import type { SignIn, SignInMeta } from '../../src/cloud/wire.ts'
import { blocked } from '../http/refusal.ts'
import type { Call, Tools } from '../http/route.ts'
import { DAY } from '../http/times.ts'
import type { User } from '../store/rows.ts'
import { randomToken } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import { rememberNetwork } from './known_networks.ts'
import { asFound, changedHands, userRecord } from './users.ts'

const LASTS = 90 * DAY

export async function sessionUser({ store, seal, now }: Tools, token: string): Promise<User | undefined> {
  return store.one<User>(sql`
    select users.* from sessions join users on users.id = sessions.user_id
    where sessions.hash = ${seal(token)} and sessions.expires > ${now()}`)
}

/** Whether this is the id of an account that has been deleted, or a token that was one of its sessions. */
export async function isOfDeleted({ store, seal }: Tools, text: string): Promise<boolean> {
  return !!(await store.one(sql`select 1 as found from gone_sessions where hash = ${seal(text)}`))
}

export async function signIn(call: Tools & Pick<Call, 'address'>, user: User, meta?: SignInMeta): Promise<SignIn> {
  const { store, seal, now } = call
  if (user.blocked) throw blocked()
  const token = randomToken()
  await store.all(sql`delete from sessions where user_id = ${user.id} and expires <= ${now()}`)
  // a password that is changed in this very moment ends all sessions, and this one must not come after
  const made = await store.one(sql`
    insert into sessions select ${seal(token)}::text, id, ${now() + LASTS}::bigint from users
    where ${asFound(user)} for share returning user_id`)
  if (!made) throw changedHands()
  await rememberNetwork(call, user.id)
  return { token, record: userRecord(user), ...(meta && { meta }) }
}

/** The token stays the same, so that nothing is lost when the answer to a renewal does not arrive. */
export async function renew({ store, seal, now }: Tools, token: string): Promise<void> {
  await store.all(sql`update sessions set expires = ${now() + LASTS} where hash = ${seal(token)}`)
}

export async function endSession({ store, seal }: Tools, token: string): Promise<void> {
  await store.all(sql`delete from sessions where hash = ${seal(token)}`)
}

/** All sessions of the user, but for the one that is kept. */
export async function endSessions({ store, seal }: Tools, userId: string, kept = ''): Promise<void> {
  await store.all(sql`delete from sessions where user_id = ${userId} and hash <> ${seal(kept)}`)
}
