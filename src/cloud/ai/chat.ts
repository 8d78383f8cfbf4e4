/**
 * One question to the assistant. The service first reserves a turn, then the gateway answers it, or the service itself. All
 * that happens is told to one callback; `done`, `error` or `aborted` comes last, and exactly once.
 */
import { guard } from '../../base/guard.ts'
import { asRecord, asText, parseJson } from '../../base/storage.ts'
import { QC } from '../client.ts'
import { asApiError, ask } from '../request.ts'
import type { AiChartSummary, AiMessageSent, AiReservation, AiReserveRequest, AiWholeAnswer } from '../wire.ts'
import {
  _aiLevel,
  _aiSse,
  _aiXhr,
  aiGwOk,
  type Cancellable,
  fetchAnswer,
  type GatewayAnswer,
  gatewayOrigin,
  rememberGateway,
} from './gateway.ts'

export interface AiChatRequest {
  kind?: 'chart' | 'chat'
  entry?: string
  /** The last one is the question. */
  messages: readonly AiMessageSent[]
  chart?: AiChartSummary | null
  /** As in `AiReserveRequest`. */
  thread?: string
  lang?: string
  client?: string
  appVersion?: string
  channel?: string
}

/** What a turn tells, in this order. */
export type AiChatEvent =
  | 'reserve'
  | 'meta'
  | 'delta'
  | 'fallback'
  | 'retract'
  // one of these ends it
  | 'done'
  | 'error'
  | 'aborted'

type Data = Record<string, unknown>
type Emit = (kind: AiChatEvent, data?: object) => void

export interface AiChatHandle {
  aborted: boolean
  /** The last event has been told. */
  end: boolean
  /** Stops the turn, which then tells `aborted`. An answer that comes in one piece cannot be stopped. */
  abort(): void
  /** Settles when all work of the turn is over; never rejects. */
  promise: Promise<void>
}

/** A turn that goes on. */
interface Turn {
  handle: AiChatHandle
  request: AiChatRequest
  /** What was reserved with; names the conversation once the service has opened one. */
  booking: AiReserveRequest
  emit: Emit
  open(running: Cancellable): void
}

export function aiReserve(booking: AiReserveRequest): Promise<AiReservation> {
  return ask('POST /ai/reserve', booking, { once: true })
}

/** Gives back a turn that has got no answer. Never fails. */
export async function aiRelease(usageId: unknown): Promise<unknown> {
  if (!usageId || !QC.token()) return null
  return ask('POST /ai/release', { usageId: String(usageId) }, { once: true }).catch(() => null)
}

/** What a failed call of the service means for the assistant. */
export function _aiErr(error: unknown): { code: string; status?: number; data?: Data } {
  const { offline, auth, status, data, refusal } = asApiError(error)
  if (offline) return { code: 'offline' }
  if (auth) return { code: 'login_required' }
  return { code: refusal || (status === 401 ? 'login_required' : 'server_error'), status, data: asRecord(data) }
}

export function aiChat(request: AiChatRequest, tell: (kind: AiChatEvent, data: Data) => unknown): AiChatHandle {
  let running: Cancellable | undefined
  let stopped = () => {}
  const stop = new Promise<'stop'>(done => {
    stopped = () => done('stop')
  })
  const handle: AiChatHandle = {
    aborted: false,
    end: false,
    abort() {
      if (handle.end) return
      handle.aborted = true
      running?.cancel()
      stopped()
    },
    promise: Promise.resolve(),
  }
  const emit: Emit = (kind, data = {}) => {
    if (handle.end) return
    handle.end = kind === 'done' || kind === 'error' || kind === 'aborted'
    guard(`assistant: ${kind}`, () => tell(kind, data as Data))
  }
  const open = (next: Cancellable) => {
    running = next
  }
  const fault = () => emit('error', { code: 'interrupted', retryable: true })
  handle.promise = Promise.resolve()
    .then(() => takeTurn({ handle, request, booking: bookingOf(request), emit, open }, stop))
    .catch(fault)
  return handle
}

function bookingOf({ kind, entry, messages, chart, thread, lang, ...about }: AiChatRequest): AiReserveRequest {
  const sent = Array.isArray(messages) ? messages : []
  return {
    kind: kind === 'chart' ? 'chart' : 'chat',
    entry: entry || 'fab',
    inChars: sent[sent.length - 1]?.content.length ?? 0,
    turns: Math.max(0, sent.filter(({ role }) => role === 'user').length - 1),
    hasChart: !!chart,
    lang: lang || 'zh',
    client: about.client || 'web',
    appVersion: String(about.appVersion ?? ''),
    channel: about.channel || 'web',
    ...(thread && { thread }),
  }
}

async function takeTurn(turn: Turn, stop: Promise<'stop'>): Promise<void> {
  const { handle, request, booking, emit } = turn
  const { messages } = request
  if (!QC.token()) return emit('error', { code: 'login_required' })
  if (!Array.isArray(messages) || messages[messages.length - 1]?.role !== 'user')
    return emit('error', { code: 'bad_request' })

  // a ticket may have run out on its way: one more is tried
  for (let attempt = 0; attempt < 2; attempt++) {
    const asked = aiReserve(booking)
    let reserved: AiReservation
    try {
      // whoever stops need not wait for a slow network
      const first = await Promise.race([asked, stop])
      if (first === 'stop' || handle.aborted) {
        asked.then(
          late => aiRelease(late.usageId),
          () => {},
        )
        return emit('aborted', { usageId: first === 'stop' ? '' : first.usageId, pre: true })
      }
      reserved = first
    } catch (error) {
      return emit('error', _aiErr(error))
    }
    emit('reserve', reserved)
    if (reserved.thread?.id) booking.thread = reserved.thread.id
    if ((await _aiRun(turn, reserved)) !== 'retry_ticket') return
    await aiRelease(reserved.usageId)
  }
  emit('error', { code: 'interrupted', retryable: true })
}

/** Passes on what an answer tells until that has ended. */
class Relay {
  /** The answer has begun. */
  begun = false
  finished = false

  constructor(private readonly emit: Emit) {}

  take = (name: string, sent: unknown): void => {
    if (this.finished) return
    const data = asRecord(sent)
    if (name === 'meta') this.begun = true
    if (name === 'meta' || name === 'delta' || name === 'fallback' || name === 'retract') this.emit(name, data)
    if (name !== 'done' && name !== 'error') return
    this.finished = true
    if (name === 'done') this.emit('done', data)
    else
      this.emit('error', {
        ...data,
        code: asText(data.code) || 'provider_error',
        retryable: data.retryable !== false,
        stream: true,
      })
  }

  /** An answer that has come in one piece. */
  whole(answer: AiWholeAnswer, { usageId, thread }: AiReservation): void {
    const { saved = null, finish = 'stop' } = answer
    this.take('meta', {
      usageId: answer.usageId || usageId,
      modelId: answer.modelId,
      aiLabel: answer.label,
      thread: saved?.thread || thread?.id || '',
    })
    if (finish === 'retract') this.take('retract', { reason: 'content_risk' })
    else this.take('delta', { t: String(answer.answer ?? ''), whole: true })
    this.take('done', { finish, sig: answer.sig ?? '', saved, settled: !!saved })
  }
}

/** Gets the answer to a reserved turn; 'retry_ticket' when the gateway has refused the ticket. */
export async function _aiRun(turn: Turn, reserved: AiReservation): Promise<'retry_ticket' | undefined> {
  const relay = new Relay(turn.emit)
  if (reserved.mode === 'direct') return askDirect(turn, reserved, relay)
  const { usageId, ticket } = reserved
  const origin = gatewayOrigin(reserved.gw)
  if (!aiGwOk(origin) || !ticket) {
    await aiRelease(usageId)
    turn.emit('error', { code: 'unavailable', retryable: false })
    return
  }
  rememberGateway(origin)
  let answer: GatewayAnswer
  try {
    answer = await askGateway(turn, origin, ticket, relay)
  } catch {
    return broken(turn, usageId, relay.begun)
  }
  if (relay.finished) return
  if (!answer.streamed) return wholeAnswer(turn, reserved, answer, relay)
  if (turn.handle.aborted) turn.emit('aborted', { usageId, pre: !relay.begun })
  else turn.emit('error', { code: 'interrupted', retryable: true, stream: relay.begun })
}

/** The service itself answers, in one piece. */
async function askDirect({ request, booking, emit }: Turn, reserved: AiReservation, relay: Relay): Promise<undefined> {
  const { messages, chart } = request
  const body = { ...booking, messages, ...(chart && { chart }) }
  try {
    relay.whole(asRecord(await ask('POST /ai/chat-direct', body, { once: true })), reserved)
  } catch (error) {
    emit('error', _aiErr(error))
  }
}

/** Asks the gateway, and passes on what it tells piece by piece. */
async function askGateway(
  { request, open }: Turn,
  origin: string,
  ticket: string,
  relay: Relay,
): Promise<GatewayAnswer> {
  const { messages, chart, lang } = request
  const level = _aiLevel()
  const stream = level < 3
  const events = { tail: '' }
  const piece = (text: string) => _aiSse(events, text, relay.take)
  const answer = await (level === 1 ? fetchAnswer : _aiXhr)({
    url: `${origin}/v1/chat`,
    headers: {
      'Content-Type': 'application/json',
      Authorization: `QWAI ${ticket}`,
      Accept: stream ? 'text/event-stream' : 'application/json',
    },
    body: JSON.stringify({ messages, lang: lang || 'zh', ...(chart && { chart }), stream }),
    piece: stream ? piece : undefined,
    open,
  })
  // the last event may lack the empty line behind it
  if (answer.streamed) piece('\n\n')
  return answer
}

/** The connection has broken off, or the user has stopped it. A turn of which nothing has come is given back. */
async function broken({ handle, emit }: Turn, usageId: string, begun: boolean): Promise<undefined> {
  if (handle.aborted) {
    if (!begun) void aiRelease(usageId)
    emit('aborted', { usageId, pre: !begun })
  } else if (begun) {
    emit('error', { code: 'interrupted', retryable: true, stream: true })
  } else {
    await aiRelease(usageId)
    emit('error', { code: navigator.onLine === false ? 'offline' : 'interrupted', retryable: true })
  }
}

/** The gateway has answered in one piece, or has refused. */
async function wholeAnswer(
  { emit }: Turn,
  reserved: AiReservation,
  { status, text }: GatewayAnswer,
  relay: Relay,
): Promise<'retry_ticket' | undefined> {
  const body = asRecord(parseJson(text))
  if (status >= 200 && status < 300 && body.ok === true) {
    relay.whole(body as AiWholeAnswer, reserved)
    return
  }
  const code = asText(body.error) || (status >= 500 ? 'provider_error' : 'bad_messages')
  if (status === 401 && code.startsWith('ticket_')) return 'retry_ticket'
  await aiRelease(reserved.usageId)
  emit('error', {
    code: code === 'model_not_allowed' ? 'unavailable' : code,
    status,
    retryAfter: body.retryAfter,
    retryable: ['provider_error', 'timeout', 'pb_unreachable'].includes(code),
  })
}
