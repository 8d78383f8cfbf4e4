/** The accounts: how they are found, changed, and shown to their owners. */
import type { UserRecord } from '../../src/cloud/wire.ts'
import { notFound, type Refusal } from '../http/refusal.ts'
import type { Tools } from '../http/route.ts'
import { timeText } from '../http/times.ts'
import type { User } from '../store/rows.ts'
import { newId, randomText } from '../store/seal.ts'
import { columns, sql } from '../store/sql.ts'

/** The account as its owner may see it. */
export function userRecord(user: User): UserRecord {
  const created = timeText(user.created)
  return {
    id: user.id,
    email: user.email,
    verified: user.verified,
    hasPassword: user.password !== null,
    name: user.name,
    nickname: user.nickname,
    realName: user.real_name,
    lang: user.lang,
    created,
    regAt: created,
    joinedAt: created,
    phone: user.phone,
    phoneIso: user.phone_iso,
    phoneVerified: user.phone_verified,
    profile: user.profile,
    referrer: user.referrer,
    referredBy: user.referred_by,
    shareCode: user.share_code,
    memberId: user.member_id,
    memberIdChg: user.member_id_chg,
    memberIdExtra: user.member_id_extra,
    notePrefs: user.note_prefs ? JSON.parse(user.note_prefs) : null,
    prefs: user.prefs ? JSON.parse(user.prefs) : null,
    emailOptOut: user.email_opt_out,
    aiLocalOnly: user.ai_local_only,
    mailNoNews: user.mail_no_news,
    mailMkt: user.mail_mkt,
    mailMktAt: timeText(user.mail_mkt_at),
    ntcNoEvent: user.ntc_no_event,
  }
}

export async function userByEmail({ store }: Tools, email: string): Promise<User | undefined> {
  // the index holds what is not empty, and is used only where the condition says so
  return store.one<User>(sql`select * from users where lower(email) = ${email.toLowerCase()} and email <> ''`)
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

/** Changes the columns that are not undefined. Fails with `taken` when another account has the address or number. */
export async function changeUser({ store }: Tools, user: User, change: Partial<User>, taken?: Refusal): Promise<User> {
  const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined))
  if (!Object.keys(given).length) return user
  const query = sql`update users set ${columns(given).set} where id = ${user.id} returning *`
  const changed = await store.one<User>(query).catch(error => {
    throw taken && isTaken(error) ? taken : error
  })
  if (!changed) throw notFound()
  return changed
}

/** Whether the database has refused a value because another row has it. */
export function isTaken(error: { code?: string }): boolean {
  return error.code === '23505'
}
