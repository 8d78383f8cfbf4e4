/** The member ID: a short public name of the account. Everybody has one and may change it once. */
import { line } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { sql } from '../store/sql.ts'
import { isTaken } from './users.ts'

/** Names that would pass for the house's own. */
const RESERVED = /admin|root|system|official|support|service|kefu|qingwu|^0+$|^1234/i

/** Words that nobody should have to read beside a name. */
const RUDE = /fuck|shit|cunt|bitch|whore|nigg|nazi|porn|shabi|caoni|jiba/i

export const memberId: Route[] = [
  route('GET /acct/member-id/check', {
    by: 'user',
    limits: [{ times: 120, per: HOUR, by: 'user' }],
    async answer(call) {
      const reason = await fault(call, call.param('id').trim())
      return reason ? { available: false, reason } : { available: true }
    },
  }),

  route('POST /acct/member-id', {
    by: 'user',
    takes: { id: line(40) },
    limits: [{ times: 20, per: HOUR, by: 'user' }],
    async answer(call) {
      const { user, body, store } = call
      if (user.member_id_chg > user.member_id_extra) throw refused('used')
      const reason = await fault(call, body.id)
      if (reason) throw refused(reason)
      // looked at again where it is counted: calls may come side by side
      const changed = await store
        .one(sql`
          update users set member_id = ${body.id}, member_id_chg = member_id_chg + 1
          where id = ${user.id} and member_id_chg <= member_id_extra returning id`)
        .catch(error => {
          throw isTaken(error) ? refused('taken') : error
        })
      if (!changed) throw refused('used')
      return { ok: true, memberId: body.id }
    },
  }),
]

const refused = (reason: string) => refuse(400, reason, '这个 ID 不能用 · This ID cannot be used')

async function fault({ store, user }: Call<'user'>, id: string): Promise<string> {
  if (!/^(\d{4,16}|(?=.*\d)(?=.*[a-z])[a-z\d]{4,16})$/i.test(id)) return 'bad_format'
  if (id === user.member_id) return 'same'
  if (RESERVED.test(id)) return 'reserved'
  if (RUDE.test(id)) return 'sensitive'
  const holder = await store.one<{ id: string }>(sql`select id from users where lower(member_id) = ${id.toLowerCase()}`)
  return holder && holder.id !== user.id ? 'taken' : ''
}
