/** The accounts: how they are found, changed, and shown to their owners. */
import { USER_FIELDS, type UserRecord } from '../../src/cloud/user_fields.ts'
import type { SignInMeta } from '../../src/cloud/wire.ts'
import { notFound, type Refusal, refuse } from '../http/refusal.ts'
import type { Tools } from '../http/route.ts'
import { timeText } from '../http/times.ts'
import { columnOf, type User } from '../store/rows.ts'
import { newId, randomText } from '../store/seal.ts'
import { columns, type Sql, sql } from '../store/sql.ts'
import { referredBy } from './referrers.ts'

/** The account as its owner may see it. */
export function userRecord(user: User): UserRecord {
  const row: Partial<Record<string, unknown>> = user
  const fields = Object.entries(USER_FIELDS).map(([field, none]) => {
    const value = row[columnOf(field)]
    return [field, none === null && typeof value === 'string' ? JSON.parse(value) : value]
  })
  const created = timeText(user.created)
  return {
    ...(Object.fromEntries(fields) as UserRecord),
    hasPassword: user.password !== null,
    created,
    regAt: created,
    joinedAt: created,
    mailMktAt: timeText(user.mail_mkt_at),
  }
}

export async function userByEmail({ store }: Tools, email: string): Promise<User | undefined> {
  // the index holds what is not empty, and is used only where the condition says so
  return store.one<User>(sql`select * from users where lower(email) = ${email.toLowerCase()} and email <> ''`)
}

/** The account of a number that is proved. */
export async function userByPhone({ store }: Tools, number: string): Promise<User | undefined> {
  return store.one<User>(sql`select * from users where phone = ${number} and phone_verified`)
}

/** The account, or undefined when its e-mail address or verified number has one already. */
export async function makeUser({ store, now }: Tools, given: Partial<User>): Promise<User | undefined> {
  for (;;) {
    const row = {
      id: newId(),
      created: now(),
      share_code: randomText(6, '23456789ABCDEFGHJKMNPQRSTUVWXYZ'),
      member_id: `${1 + Math.floor(Math.random() * 9)}${randomText(7, '0123456789')}`,
      ...given,
    }
    const { names, values } = columns(row)
    const user = await store.one<User>(
      sql`insert into users (${names}) values (${values}) on conflict do nothing returning *`,
    )
    if (user) return user
    const met = await store.one<{ own: boolean }>(sql`
      select true as own from users
      where (email <> '' and lower(email) = ${(given.email ?? '').toLowerCase()})
        or (phone_verified and ${given.phone_verified ?? false} and phone = ${given.phone ?? ''})`)
    // else it was the share code or member number that somebody has
    if (met) return undefined
  }
}

/** The account of a number that has just been proved, which is made if there is none, and what its sign-in has to say. */
export async function userWithNumber(
  call: Tools,
  phone: string,
  ref: string,
  given: Partial<User>,
): Promise<{ user: User; said?: SignInMeta }> {
  const known = await userByPhone(call, phone)
  if (known) return { user: known }
  const { referrer, meta } = await referredBy(call.store, ref)
  const made = await makeUser(call, { ...given, phone, phone_verified: true, ...referrer })
  if (made) return { user: made, said: { ...meta, isNew: true } }
  // made by another call in the same moment
  const user = await userByPhone(call, phone)
  if (!user) throw refuse(409, 'phone_taken', '请重试 · Please try again')
  return { user }
}

/**
 * The account as the call has found it, with the same owner, password, address and proved number: else the call of somebody
 * who is put out in this very moment would hold, and a number that is only named would count as the one that was proved.
 */
export const asFound = (user: User): Sql => sql`id = ${user.id}
  and owner_proved = ${user.owner_proved} and password is not distinct from ${user.password} and email = ${user.email}
  and phone_verified = ${user.phone_verified} and (phone = ${user.phone} or not phone_verified)`
export const changedHands = () => refuse(409, 'changed', '账号刚刚有变动，请重新登录 · Please sign in again')

/** Changes the columns that are not undefined. Fails with `taken` when another account has the address or number. */
export async function changeUser({ store }: Tools, user: User, change: Partial<User>, taken?: Refusal): Promise<User> {
  const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined))
  if (!Object.keys(given).length) return user
  const opens = ['password', 'phone', 'email'].some(way => way in given)
  const query = sql`update users set ${columns(given).set} where ${opens ? asFound(user) : sql`id = ${user.id}`} returning *`
  const changed = await store.one<User>(query).catch(error => {
    throw taken && isTaken(error) ? taken : error
  })
  if (!changed) throw opens ? changedHands() : notFound()
  return changed
}

/** Whether the database has refused a value because another row has it. */
export function isTaken(error: { code?: string }): boolean {
  return error.code === '23505'
}
