/**
 * Notices, which whoever runs the service writes as rows of a table, and what each user has done with them. The texts are
 * theirs: the app shows them as text, and follows only links that it knows.
 */
import type { Inbox, Notice, NotifyPrefs } from '../../src/cloud/wire.ts'
import { changeUser } from '../accounts/users.ts'
import { flag, line, oneOf } from '../http/fields.ts'
import { wrong } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { DAY, HOUR, timeText } from '../http/times.ts'
import type { User } from '../store/rows.ts'
import { name, type Sql, sql } from '../store/sql.ts'

/** Those that are for this user now, and none from before they were here. */
const forUser = (user: User, now: number): Sql => sql`
  start_at between to_timestamp(${(user.created - DAY) / 1000}) and to_timestamp(${now / 1000}) and (end_at is null or end_at > to_timestamp(${now / 1000}))
    and (notices.user_id is null or notices.user_id = ${user.id})
    and not (${user.ntc_no_event} and kind = 'event')`

const MOST = 200
const FLAGS = { seen: 'seen', read: 'read', pop: 'popped', click: 'clicked' } as const
const event = oneOf('seen', 'read', 'pop', 'click')
const context = { p: line(12), v: line(24), lang: line(8) }

function ids(value: unknown): string[] {
  if (!Array.isArray(value) || value.length > 50 || !value.every(id => /^\w{1,30}$/.test(String(id))))
    throw wrong('ids', 'invalid', 'ids')
  return value.map(String)
}

export const notices: Route[] = [
  route('GET /notice/inbox', {
    by: 'user',
    async answer({ store, user, now }): Promise<Inbox> {
      const rows = await store.all<Omit<Notice, 'startAt'> & { start: number }>(sql`
        select id, kind, title, title_tw as "titleTw", title_en as "titleEn",
          body, body_tw as "bodyTw", body_en as "bodyEn", link,
          link_label as "linkLabel", link_label_tw as "linkLabelTw", link_label_en as "linkLabelEn",
          popup, coalesce(read, false) as read, coalesce(popped, false) as popped, prio,
          (extract(epoch from start_at) * 1000)::float8 as start
        from notices left join notice_marks on notice_id = id and notice_marks.user_id = ${user.id}
        where ${forUser(user, now())} order by prio desc, start_at desc, id limit ${MOST}`)
      return { ok: true, items: rows.map(({ start, ...notice }) => ({ ...notice, startAt: timeText(start) })) }
    },
  }),

  route('POST /notice/mark', {
    by: 'user',
    takes: { ...context, ids, ev: event },
    limits: [{ times: 600, per: HOUR, by: 'user' }],
    async answer({ store, user, body, now }) {
      const mark = name(FLAGS[body.ev])
      await store.all(sql`
        insert into notice_marks (user_id, notice_id, ${mark})
        select ${user.id}, id, true from notices where id = any(${body.ids}) and ${forUser(user, now())}
        on conflict (user_id, notice_id) do update set ${mark} = true`)
      return { ok: true }
    },
  }),

  route('POST /notice/read-all', {
    by: 'user',
    takes: context,
    async answer({ store, user, now }) {
      await store.all(sql`
        insert into notice_marks (user_id, notice_id, read)
        select ${user.id}, id, true from notices where ${forUser(user, now())}
        on conflict (user_id, notice_id) do update set read = true`)
      return { ok: true }
    },
  }),

  route('POST /notify/prefs', {
    by: 'user',
    may: { news: flag, mkt: flag, event: flag },
    limits: [{ times: 120, per: HOUR, by: 'user' }],
    async answer(call): Promise<NotifyPrefs> {
      const { news, mkt, event } = call.body
      const turned = mkt !== undefined && mkt !== call.user.mail_mkt
      const user = await changeUser(call, call.user, {
        mail_no_news: news === undefined ? undefined : !news,
        mail_mkt: mkt,
        mail_mkt_at: turned ? (mkt ? call.now() : null) : undefined,
        ntc_no_event: event === undefined ? undefined : !event,
      })
      return {
        news: !user.mail_no_news,
        mkt: user.mail_mkt,
        mailMktAt: timeText(user.mail_mkt_at),
        event: !user.ntc_no_event,
      }
    },
  }),
]
