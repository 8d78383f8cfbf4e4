/** Who was invited by a user, and naming one's own referrer after signing up. */
import type { InvitedFriends, ReferrerClaimed } from '../../src/cloud/wire.ts'
import { findReferrer } from '../accounts/referrers.ts'
import { line } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { DAY, HOUR, timeText } from '../http/times.ts'
import { sql } from '../store/sql.ts'

/** So long after signing up a referrer can be added. */
const WINDOW = 7 * DAY
const LATEST = 10

export const referrals: Route[] = [
  route('GET /ref/mine', {
    by: 'user',
    async answer({ store, user }): Promise<InvitedFriends> {
      const rows = await store.all<{ nickname: string; created: number; count: number }>(sql`
        select nickname, created, count(*) over ()::integer as count from users
        where referred_by = ${user.id} order by created desc limit ${LATEST}`)
      const list = rows.map(({ nickname, created }) => ({ name: nickname, at: timeText(created).slice(0, 10) }))
      return { ok: true, count: rows[0]?.count ?? 0, list }
    },
  }),

  // Once, and only with an account that is new.
  route('POST /ref/claim', {
    by: 'user',
    takes: { ref: line(200) },
    limits: [{ times: 20, per: HOUR, by: 'user' }],
    async answer({ store, user, body, now }): Promise<ReferrerClaimed> {
      if (user.referred_by) throw refuse(409, 'ref_already', '已经绑定过推荐人 · You already have a referrer')
      if (now() - user.created >= WINDOW)
        throw refuse(403, 'ref_window_closed', '注册已超过 7 天 · It has been over 7 days since you signed up')
      const referrer = await findReferrer(store, body.ref)
      if (!referrer) throw refuse(404, 'ref_not_found', '分享码无效 · This code was not found')
      if (referrer.id === user.id) throw refuse(400, 'ref_self', '不能填写自己的分享码 · This is your own code')
      const taken = await store.one(sql`
        update users set referrer = ${referrer.share_code}, referred_by = ${referrer.id}
        where id = ${user.id} and referred_by = '' returning id`)
      if (!taken) throw refuse(409, 'ref_already', '已经绑定过推荐人 · You already have a referrer')
      return { ok: true, referrer: referrer.share_code, referredBy: referrer.id }
    },
  }),
]
