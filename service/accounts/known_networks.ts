/**
 * The networks from which somebody has signed in to an account. What strangers try elsewhere does not lock it there: else
 * anybody could lock out anybody. Kept as hashes, for half a year after the last sign-in.
 */
import type { Call } from '../http/route.ts'
import { DAY } from '../http/times.ts'
import { sql } from '../store/sql.ts'

const KEPT = 180 * DAY

type Here = Pick<Call, 'store' | 'seal' | 'address' | 'now'>

const network = ({ seal, address }: Here) => seal(`network ${address}`)

export async function rememberNetwork(call: Here, userId: string): Promise<void> {
  const until = call.now() + KEPT
  await call.store.all(sql`
    insert into known_networks values (${userId}, ${network(call)}, ${until})
    on conflict (user_id, network) do update set until = excluded.until`)
}

/** `account`: the id of the user, or the e-mail address or proved number. */
export async function knowsNetwork(call: Here, account: string): Promise<boolean> {
  // the account is looked up first, for which there are indexes; a plain join may read the networks of everybody
  const known = await call.store.one(sql`
    select 1 as known from known_networks
    where network = ${network(call)} and until > ${call.now()} and user_id = any(array(
      select id from users where id = ${account} or (lower(email) = ${account.toLowerCase()} and email <> '')
      or (phone = ${account} and phone_verified)))`)
  return known !== undefined
}

export async function forgetNetworks({ store }: Pick<Call, 'store'>, userId: string): Promise<void> {
  await store.all(sql`delete from known_networks where user_id = ${userId}`)
}
