/** Questions and their answers: a turn is reserved, its ticket opens the gateway once, and the answer leaves as it is made. */
import type { AiReservation } from '../../src/cloud/wire.ts'
import { count, flag, language, line } from '../http/fields.ts'
import { countDown } from '../http/limits.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR, MINUTE } from '../http/times.ts'
import { newId, randomToken } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import type { Store } from '../store/store.ts'
import { LIMITS, mayAsk, nameOf } from './access.ts'
import { beginAnswer, REMEMBERED, SIGN_OF_LIFE, streamed, type Turn, whole } from './answer.ts'
import { chartSummary } from './chart.ts'
import { history, messages } from './history.ts'
import { openThread } from './threads.ts'
import { told } from './told.ts'

/** Questions of one user within an hour; those that get no answer don't count. */
const AN_HOUR = 60
/** As many as a person reads at a time, in two tabs. */
const AT_A_TIME = 2
const TICKET = 2 * MINUTE

const counter = (owner: string) => `questions ${owner}`

export const turns: Route[] = [
  route('POST /ai/reserve', {
    by: 'user',
    takes: { entry: line(20), inChars: count, lang: language },
    may: { thread: line(40) },
    // also those that are given back
    limits: [{ times: 5 * AN_HOUR, per: HOUR, by: 'user' }],
    async answer(call): Promise<AiReservation> {
      const { store, seal, user, body, now, limit } = call
      await mayAsk(call)
      if (body.inChars > LIMITS.maxInChars) throw refuse(400, 'too_long', '问题太长了 · Too long')
      await limit(counter(user.id), AN_HOUR, HOUR)
      const [usageId, ticket] = [newId(), randomToken()]
      const reserve = async (db: Store) => {
        // one after the other: of questions that come side by side, each would find a place free
        await db.all(sql`select id from users where id = ${user.id} for no key update`)
        const thread = await openThread({ ...call, store: db }, body.thread)
        const open = await db.all<{ id: string; state: string }>(
          sql`select id, state from ai_turns where owner = ${user.id} and until > ${now()} order by at`,
        )
        if (open.length >= AT_A_TIME) {
          // whoever has heard nothing of a reservation asks once more, and nobody will use the first
          const unused = open.find(({ state }) => state === 'reserved')
          if (!unused || !(await release({ ...call, store: db }, unused.id)))
            throw refuse(409, 'busy', '上一个回答还没结束 · The previous answer is not finished')
        }
        await db.all(sql`
          insert into ai_turns (id, owner, thread, ticket, state, at, until, expires) values
            (${usageId}, ${user.id}, ${thread}, ${seal(ticket)}, 'reserved', ${now()}, ${now() + TICKET}, ${now() + TICKET})`)
        return thread
      }
      const thread = await store.together(reserve).catch(async error => {
        await countDown(store, counter(user.id))
        throw error
      })
      return {
        usageId,
        ticket,
        gw: '/',
        mode: 'gateway',
        limits: LIMITS,
        ...(thread && { thread: { id: thread, save: true } }),
      }
    },
  }),

  route('POST /ai/release', {
    by: 'user',
    takes: { usageId: line(40) },
    async answer(call) {
      await release(call, call.body.usageId)
      return { ok: true }
    },
  }),

  route('POST /v1/chat', {
    takes: { messages, lang: language, chart: chartSummary, stream: flag },
    async answer(call) {
      const { body, store, model } = call
      if (!model) throw refuse(503, 'unavailable', '小助理在休息 · The assistant is resting')
      const turn = await begin(call)
      const { lang, chart } = body
      const { content: question, rid: again = '' } = body.messages[body.messages.length - 1]!
      const system = told({ lang, name: await nameOf(call, lang), chart, now: call.now() })
      const answer = beginAnswer({
        ...call,
        model,
        turn,
        question,
        chart,
        told: [{ role: 'system', content: system }, ...history(call, body.messages)],
        again,
        unanswered: () => countDown(store, counter(turn.owner)),
      })
      return body.stream ? streamed(answer) : whole(answer, turn.id)
    },
  }),

  // Wakes a gateway that sleeps while nobody asks, and tells a proxy whether calls can be answered.
  route('GET /healthz', {
    async answer({ store }) {
      await store.one(sql`select 1 as there`).catch(() => {
        throw refuse(503, 'unavailable', '数据库没连上 · The database is away')
      })
      return { ok: true }
    },
  }),
]

/** Ends a reservation; false when it was used, or is none. */
async function release({ store, user, now }: Pick<Call<'user'>, 'store' | 'user' | 'now'>, id: string) {
  const freed = await store.one<{ at: number }>(sql`
    update ai_turns set state = 'released', ticket = '', until = 0
    where id = ${id} and owner = ${user.id} and state = 'reserved' returning at`)
  // what was counted in an hour that is over gives no question back
  if (freed && freed.at > now() - HOUR) await countDown(store, counter(user.id))
  return !!freed
}

/** Takes the ticket, which opens one turn once. */
async function begin({ store, seal, header, now }: Pick<Call, 'store' | 'seal' | 'header' | 'now'>): Promise<Turn> {
  const [, ticket = ''] = /^QWAI (.+)$/.exec(header('Authorization')) ?? []
  const turn =
    ticket &&
    (await store.one<Turn>(sql`
      update ai_turns set state = 'running', ticket = '', until = ${now() + SIGN_OF_LIFE}, expires = ${now() + REMEMBERED}
      where ticket = ${seal(ticket)} and until > ${now()} returning id, owner, thread`))
  if (!turn) throw refuse(401, 'ticket_expired', '请再试一次 · Please try again')
  return turn
}
