/** Conversations that are kept in the cloud. What was said in them lies hidden in the database. */
import { asRecord, parseJson } from '../../src/base/storage.ts'
import type { AiChartSummary, AiThreadContent, AiThreadList, AiThreadMessage } from '../../src/cloud/wire.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route, type Tools } from '../http/route.ts'
import { DAY, timeText } from '../http/times.ts'
import { newId } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import { signature } from './history.ts'

const gone = () => refuse(404, 'thread_not_found', '这段对话已不存在 · This conversation no longer exists')

/** Where nothing was answered yet. */
const EMPTY_FOR = 90 * DAY

/** The conversation that a question belongs to; null when it is not to be kept here. */
export async function openThread(
  { store, user, now }: Pick<Call<'user'>, 'store' | 'user' | 'now'>,
  asked: string | undefined,
): Promise<string | null> {
  if (!asked || (asked === 'new' && user.ai_local_only)) return null
  if (asked === 'new') {
    const id = newId()
    await store.all(sql`insert into ai_threads (id, owner, expires) values (${id}, ${user.id}, ${now() + EMPTY_FOR})`)
    return id
  }
  const found = await store.one(sql`select id from ai_threads where id = ${asked} and owner = ${user.id}`)
  if (!found) throw gone()
  return asked
}

interface KeptTurn {
  id: string
  state: string
  words: string
}

/** Question and answer of a kept turn; undefined when they cannot be read any more. */
export function wordsOf(
  { cipher }: Pick<Tools, 'cipher'>,
  hidden: string,
): [question: string, answer: string] | undefined {
  return parseJson(cipher.show(hidden) ?? null) as [string, string] | undefined
}

const latest = ({ store }: Pick<Tools, 'store'>, thread: string, count: number) =>
  store.all<KeptTurn>(
    sql`select id, state, words from ai_turns where thread = ${thread} and words is not null order by at desc limit ${count}`,
  )

function messagesOf(call: Pick<Tools, 'cipher' | 'seal'>, { id, state, words }: KeptTurn): AiThreadMessage[] {
  const said = wordsOf(call, words)
  const [question = '', answer = ''] = said ?? []
  const broken = !said
  return [
    { role: 'user', text: question, usageId: '', sig: '', state: '', broken },
    { role: 'assistant', text: answer, usageId: id, sig: signature(call, id, answer), state, broken },
  ]
}

const whole = (text: string, otherwise: number, most: number) => {
  const n = Number(text || otherwise)
  return Number.isInteger(n) && n > 0 ? Math.min(n, most) : otherwise
}

export const threads: Route[] = [
  route('GET /ai/threads', {
    by: 'user',
    async answer({ store, cipher, user, param }): Promise<AiThreadList> {
      const perPage = whole(param('perPage'), 20, 50)
      const before = (whole(param('page'), 1, 1e6) - 1) * perPage
      const mine = sql`from ai_threads where owner = ${user.id} and last_at is not null`
      const rows = await store.all<{ id: string; title: string; last_at: number }>(
        sql`select id, title, last_at ${mine} order by last_at desc, id limit ${perPage} offset ${before}`,
      )
      const { total } = (await store.one<{ total: number }>(sql`select count(*)::int as total ${mine}`))!
      const items = rows.map(({ id, title, last_at }) => ({
        id,
        title: cipher.show(title) ?? '',
        lastAt: timeText(last_at),
      }))
      return { items, total }
    },
  }),

  route('GET /ai/threads/:id', {
    by: 'user',
    async answer(call): Promise<AiThreadContent> {
      const { store, cipher, user, param } = call
      const thread = await store.one<{ chart: string | null }>(
        sql`select chart from ai_threads where id = ${param('id')} and owner = ${user.id}`,
      )
      if (!thread) throw gone()
      const turns = await latest(call, param('id'), Math.ceil(whole(param('limit'), 40, 100) / 2))
      const chart = thread.chart && parseJson(cipher.show(thread.chart) ?? null)
      return {
        msgs: turns.reverse().flatMap(turn => messagesOf(call, turn)),
        chart: chart ? (asRecord(chart) as unknown as AiChartSummary) : null,
      }
    },
  }),

  route('DELETE /ai/threads/:id', {
    by: 'user',
    async answer({ store, user, param }) {
      const found = await store.one(
        sql`delete from ai_threads where id = ${param('id')} and owner = ${user.id} returning id`,
      )
      if (!found) throw gone()
    },
  }),

  route('POST /ai/threads/clear', {
    by: 'user',
    takes: {
      confirm(value) {
        if (value !== 'ALL') throw refuse(400, 'not_confirmed', '没有确认 · Not confirmed')
        return value
      },
    },
    async answer({ store, user }) {
      const kept = await store.all<{ last_at: number | null }>(
        sql`delete from ai_threads where owner = ${user.id} returning last_at`,
      )
      return { deleted: kept.filter(({ last_at }) => last_at !== null).length }
    },
  }),
]
