/** An answer while it is made: what leaves for the device, and what is kept of it in the end. */
import { setTimeout as wait } from 'node:timers/promises'
import { cut } from '../../src/base/text.ts'
import type { AiChartSummary, AiWholeAnswer } from '../../src/cloud/wire.ts'
import type { Model, Tools } from '../http/route.ts'
import { DAY, MINUTE, SECOND } from '../http/times.ts'
import { columns, sql } from '../store/sql.ts'
import { signature } from './history.ts'
import { ModelFault } from './model.ts'

/** A turn whose ticket was used. */
export interface Turn {
  id: string
  owner: string
  /** The conversation that keeps it; null for one that is kept on the device alone. */
  thread: string | null
}

export interface Answering extends Pick<Tools, 'store' | 'seal' | 'cipher' | 'now'> {
  turn: Turn
  question: string
  chart: AiChartSummary | null
  /** All that the model hears, the question among it. */
  told: Parameters<Model>[0]
  model: Model
  /** The turn of the conversation whose place this one takes; '' for none. */
  again: string
  /** There was no answer at all. */
  unanswered(): Promise<unknown>
}

export type TurnEvent =
  | ['meta', { usageId: string; thread: string }]
  | ['delta', { t: string }]
  | ['retract', { reason: 'content_risk' }]
  | ['done', { sig: string; finish: 'stop' | 'retract'; saved: { thread: string } | null }]
  | ['error', { code: string; retryable: boolean }]

/** How long a turn that no conversation keeps can be reported. */
export const REMEMBERED = 30 * DAY
/** Kept answers of one user: for more, the oldest go. */
const MOST_KEPT = 3000
/** No answer grows longer, whatever a model goes on to say. */
const LONGEST = 6000

/** An answer under way. */
export interface Answer {
  events: AsyncGenerator<TurnEvent, void, undefined>
  /** Stops it, unless it is over; settles once what was said by then is kept. */
  end(): Promise<void>
}

const answers = new Set<Answer>()

export function beginAnswer(call: Answering): Answer {
  const stop = new AbortController()
  const events = answerTo(call, stop.signal)
  const answer: Answer = {
    events,
    async end() {
      stop.abort()
      await events.return()
      answers.delete(answer)
    },
  }
  answers.add(answer)
  return answer
}

/** For a service that closes: gives the answers under way so many ms to end, then stops them. What was said is kept. */
export async function endAnswers(patience: number): Promise<void> {
  for (const until = Date.now() + patience; answers.size && Date.now() < until; ) await wait(50)
  await Promise.all(Array.from(answers, answer => answer.end()))
}

/**
 * How long a turn counts as running after it has last said so. A process that has died says nothing more, and its users can
 * ask again.
 */
export const SIGN_OF_LIFE = 6 * SECOND
/** Nor does one count for longer than this whose reader has gone without a word. */
const LONGEST_TURN = 5 * MINUTE

/** Ends with `done` or `error`; after `stop` with nothing more, and what was said by then is kept. */
async function* answerTo(call: Answering, stop: AbortSignal): AsyncGenerator<TurnEvent, void, undefined> {
  const { turn, told, model } = call
  let text = ''
  let state: 'answered' | 'cancelled' | 'retract' = 'cancelled'
  let fault: ModelFault | undefined
  let saved: { thread: string } | null = null
  const began = call.now()
  const alive = setInterval(() => {
    if (call.now() > began + LONGEST_TURN) return clearInterval(alive)
    const until = call.now() + SIGN_OF_LIFE
    call.store
      .all(sql`update ai_turns set until = ${until} where id = ${turn.id} and state = 'running'`)
      .catch(() => {})
  }, SIGN_OF_LIFE / 3)
  try {
    yield ['meta', { usageId: turn.id, thread: turn.thread ?? '' }]
    for await (const piece of model(told, stop)) {
      const room = LONGEST - text.length
      const t = piece.length > room ? cut(piece, room) : piece
      text += t
      if (t) yield ['delta', { t }]
      if (text.length >= LONGEST) break
    }
    if (!text.trim()) throw new ModelFault('provider_error', 'it has answered nothing')
    state = 'answered'
  } catch (error) {
    fault = error instanceof ModelFault ? error : new ModelFault('provider_error', String(error))
    if (fault.code === 'content_risk') state = 'retract'
    else if (!stop.aborted) console.error(fault.message)
  } finally {
    clearInterval(alive)
    // also when nobody listens any more
    saved = await keep(call, state, state === 'retract' ? '' : text)
  }
  if (stop.aborted) return
  if (state === 'retract') yield ['retract', { reason: 'content_risk' }]
  else if (fault) return yield ['error', { code: fault.code, retryable: fault.code !== 'unavailable' }]
  const finish = state === 'retract' ? 'retract' : 'stop'
  yield ['done', { sig: signature(call, turn.id, text), finish, saved }]
}

/** Ends the turn, and puts question and answer into its conversation, unless that was deleted meanwhile. */
async function keep(call: Answering, state: string, answer: string): Promise<{ thread: string } | null> {
  const { store, cipher, turn, question, chart, now } = call
  const said = answer.trim() !== '' || state === 'retract'
  if (!said) await call.unanswered()
  const words = said && turn.thread ? cipher.hide(JSON.stringify([question, answer])) : null
  const ended = {
    state: said ? state : 'released',
    until: 0,
    at: now(),
    words,
    expires: words ? null : now() + (said ? REMEMBERED : 0),
  }
  return store.together(async db => {
    const kept = await db.one(sql`update ai_turns set ${columns(ended).set} where id = ${turn.id} returning id`)
    if (!kept || !words) return null
    await db.all(sql`delete from ai_turns where id = ${call.again} and thread = ${turn.thread}`)
    await db.all(sql`
      update ai_threads set last_at = ${now()}, expires = null, chart = ${chart && cipher.hide(JSON.stringify(chart))},
        title = case when title = '' then ${cipher.hide(cut(question, 40))} else title end
      where id = ${turn.thread}`)
    await db.all(sql`
      delete from ai_turns where id in (
        select id from ai_turns where owner = ${turn.owner} and words is not null order by at desc offset ${MOST_KEPT})`)
    await db.all(sql`
      delete from ai_threads where owner = ${turn.owner} and last_at is not null
        and not exists (select 1 from ai_turns where thread = ai_threads.id)`)
    return { thread: turn.thread! }
  })
}

const BEAT = 15 * SECOND

/** The events as they come. Now and then an empty one keeps the connection open while the model thinks. */
export function streamed({ events, end }: Answer): Response {
  const encoder = new TextEncoder()
  let beat: NodeJS.Timeout
  const body = new ReadableStream<Uint8Array>({
    start(out) {
      beat = setInterval(() => out.enqueue(encoder.encode(':\n\n')), BEAT)
    },
    async pull(out) {
      const next = await events.next().catch(async error => {
        clearInterval(beat)
        await end()
        throw error
      })
      if (next.done) {
        clearInterval(beat)
        out.close()
        await end()
      } else {
        const [name, data] = next.value
        out.enqueue(encoder.encode(`event: ${name}\ndata: ${JSON.stringify(data)}\n\n`))
      }
    },
    async cancel() {
      clearInterval(beat)
      await end()
    },
  })
  const headers = {
    'Content-Type': 'text/event-stream',
    'Cache-Control': 'no-cache, no-transform',
    // else some proxies collect it first
    'X-Accel-Buffering': 'no',
  }
  return new Response(body, { headers })
}

/** The same in one piece, for devices that cannot read it as it comes. */
export async function whole({ events, end }: Answer, usageId: string): Promise<object> {
  let answer = ''
  try {
    for await (const [name, data] of events) {
      if (name === 'delta') answer += data.t
      if (name === 'error') return { ok: false, error: data.code }
      if (name !== 'done') continue
      const { sig, finish, saved } = data
      return { ok: true, usageId, answer, sig, finish, ...(saved && { saved }) } satisfies AiWholeAnswer
    }
    return { ok: false, error: 'provider_error' }
  } finally {
    await end()
  }
}
