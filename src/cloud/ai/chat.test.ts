// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { present, waiting } from '../test_service.ts'
import { QC } from './qc.ts'

const RESERVED = { usageId: 'u1', gw: '/', ticket: 't1', mode: 'gateway', thread: { id: 'th1', save: true } }
/**
 * Shared by the tests. The turn writes the opened conversation's id into its own booking, so 'new'
 * stays as it is here.
 */
const ASKED = { messages: [{ role: 'user' as const, content: '你好' }], thread: 'new' }
const SSE = { 'Content-Type': 'text/event-stream' }

/**
 * The second `end` makes the empty line that closes an event; passing '\r\n' tests the other line
 * ending.
 */
const event = (name: string, data: object, end = '\n') =>
  `event: ${name}${end}data: ${JSON.stringify(data)}${end}${end}`
const META = event('meta', { usageId: 'u1' })
const json = (status: number, data: object) => new Response(JSON.stringify(data), { status })
const sse = (...pieces: string[]) =>
  new Response(streamOf(pieces.map(piece => new TextEncoder().encode(piece))), { headers: SSE })

/**
 * Hands out all pieces at once, then stays open until `then` settles. If `then` rejects, `start`
 * rejects with it and the reader gets an error instead of an end.
 */
function streamOf(pieces: Uint8Array[], then?: Promise<unknown>): ReadableStream<Uint8Array> {
  return new ReadableStream({
    async start(out) {
      for (const piece of pieces) out.enqueue(piece)
      await then
      out.close()
    },
  })
}

/**
 * `n` counts the calls of that route from 1, the present one included, and `signal` is the one
 * given to `fetch`.
 */
type Answers = Record<string, (n: number, signal?: AbortSignal | null) => Response | Promise<Response>>

/** Asks a question of a service that answers by its routes; `heard` are the events, `calls` the routes that were called. */
function ask(answers: Answers, asked: Parameters<typeof QC.aiChat>[0] = ASKED) {
  // Somebody has to be signed in before the question is asked, or the turn ends with
  // `login_required` and calls nothing.
  present('li')
  QC.base = 'https://cloud.example'
  const calls: string[] = []
  vi.stubGlobal('fetch', async (url: string, options: RequestInit = {}) => {
    const path = url.replace(QC.base, '')
    calls.push(path)
    // A route without an answer of its own succeeds, so a case names just the step that goes
    // wrong.
    const known = answers[path] ?? (() => json(200, path === '/ai/reserve' ? RESERVED : { ok: true }))
    return known(calls.filter(call => call === path).length, options.signal)
  })
  const heard: [string, Record<string, unknown>][] = []
  // The turn starts in a microtask, so `handle` is there before the first event is heard.
  const handle = QC.aiChat(asked, (kind, data) => heard.push([kind, data]))
  return { handle, heard, calls, done: handle.promise, kinds: () => heard.map(([kind]) => kind).join(' ') }
}

// The session, the base address and the stubbed `fetch` are global and would leak into the next
// test.
afterEach(() => {
  vi.unstubAllGlobals()
  QC.base = ''
  present(null)
})

test('an answer arrives as it is written, however the network cuts it', async () => {
  const text =
    META +
    event('delta', { t: '戊土像一座山🏔️' }, '\r\n') +
    ':\n\n' +
    event('done', { sig: 's', finish: 'stop' }).trimEnd()
  const bytes = new TextEncoder().encode(text)
  // One byte per chunk splits the Chinese characters, the emoji and the '\r\n', so decoder and
  // event parser must both carry their rest over. The text also holds a comment line, which must
  // tell nothing, and lacks its last empty line, which the caller adds once the stream has ended.
  const single = Array.from(bytes, byte => Uint8Array.of(byte))
  const { heard, done, calls } = ask({ '/v1/chat': () => new Response(streamOf(single), { headers: SSE }) })
  await done
  expect(heard).toEqual([
    ['reserve', RESERVED],
    ['meta', { usageId: 'u1' }],
    ['delta', { t: '戊土像一座山🏔️' }],
    ['done', { sig: 's', finish: 'stop' }],
  ])
  // An answered turn is used up, so no release may follow.
  expect(calls).toEqual(['/ai/reserve', '/v1/chat'])
})

const fail = () => Promise.reject(new TypeError('Failed to fetch'))

// Each row gives the answers, the kinds of events in order, part of the last event's data and the
// number of releases. A reservation is given back when the gateway cannot be reached, is not
// accepted or refuses, but not once a stream has opened, even an empty one. Without a reservation
// there is nothing to release. A refused ticket is released and a second one tried; when that
// fails too, two releases have been made.
test.each<[string, Answers, string, object, number]>([
  [
    'a stream without an end',
    { '/v1/chat': () => sse(META) },
    'reserve meta error',
    { code: 'interrupted', retryable: true, stream: true },
    0,
  ],
  [
    'a stream without anything',
    { '/v1/chat': () => sse(':\n\n') },
    'reserve error',
    { code: 'interrupted', stream: false },
    0,
  ],
  [
    'an end, and more after it',
    { '/v1/chat': () => sse(META, event('done', {}), event('delta', { t: 'x' }), event('done', {})) },
    'reserve meta done',
    {},
    0,
  ],
  ['no connection', { '/v1/chat': fail }, 'reserve error', { code: 'interrupted', retryable: true }, 1],
  ['no network', { '/ai/reserve': fail }, 'error', { code: 'offline' }, 0],
  [
    'a refused reservation',
    { '/ai/reserve': () => json(403, { error: 'suspended', until: 'x' }) },
    'error',
    { code: 'suspended', data: { error: 'suspended', until: 'x' } },
    0,
  ],
  [
    'a gateway that is not known',
    { '/ai/reserve': () => json(200, { ...RESERVED, gw: 'https://evil.example' }) },
    'reserve error',
    { code: 'unavailable', retryable: false },
    1,
  ],
  [
    'a server error without a code',
    { '/v1/chat': () => json(502, {}) },
    'reserve error',
    { code: 'provider_error', retryable: true },
    1,
  ],
  [
    'messages that are refused',
    { '/v1/chat': () => json(400, {}) },
    'reserve error',
    { code: 'bad_messages', retryable: false },
    1,
  ],
  [
    'tickets that are refused',
    { '/v1/chat': () => json(401, { error: 'ticket_expired' }) },
    'reserve reserve error',
    { code: 'interrupted', retryable: true },
    2,
  ],
  [
    'an answer in one piece',
    { '/v1/chat': () => json(200, { ok: true, answer: '好', finish: 'stop' }) },
    'reserve meta delta done',
    { finish: 'stop', saved: null },
    0,
  ],
  [
    'one that is withdrawn',
    { '/v1/chat': () => json(200, { ok: true, answer: '好', finish: 'retract' }) },
    'reserve meta retract done',
    { finish: 'retract' },
    0,
  ],
])('%s', async (_, answers, kinds, last, releases) => {
  const turn = ask(answers)
  await turn.done
  expect(turn.kinds()).toBe(kinds)
  expect(turn.heard[turn.heard.length - 1]![1]).toMatchObject(last)
  expect(turn.calls.filter(path => path === '/ai/release')).toHaveLength(releases)
  // Set by the last event, after which the turn drops whatever else would be told.
  expect(turn.handle.end).toBe(true)
})

test('nothing is reserved for what is no question', async () => {
  // The last message must come from the user; this is checked before the reservation, so `calls`
  // stays empty.
  const turn = ask({}, { messages: [{ role: 'assistant', content: '你好' }] })
  await turn.done
  expect([turn.heard, turn.calls]).toEqual([[['error', { code: 'bad_request' }]], []])
})

test('stopping: before there is a reservation, before the answer, within it', async () => {
  const late = waiting<Response>()
  const early = ask({ '/ai/reserve': () => late.promise })
  // The reservation is still pending, so the stop wins the race and the turn ends with an empty
  // `usageId`.
  early.handle.abort()
  await early.done
  expect(early.heard).toEqual([['aborted', { usageId: '', pre: true }]])
  // The reservation arrives after the turn is over and must still be released, or it would stay
  // taken with no answer to come.
  late.settle(json(200, RESERVED))
  await vi.waitFor(() => expect(early.calls).toEqual(['/ai/reserve', '/ai/release']))

  // `begun` decides whether `meta` has arrived before the stop, and with it the value of `pre` and
  // whether the turn is given back.
  for (const begun of [false, true]) {
    const open = (_: number, signal?: AbortSignal | null) => {
      // The stubbed `fetch` does not heed the signal by itself; this rejection breaks the open
      // stream as a real abort would.
      const stopped = new Promise((_, no) => signal!.addEventListener('abort', () => no(new Error('stopped'))))
      const pieces = begun ? [new TextEncoder().encode(META)] : []
      return new Response(streamOf(pieces, stopped), { headers: SSE })
    }
    const turn = ask({ '/v1/chat': open })
    await vi.waitFor(() => expect(turn.kinds()).toBe(begun ? 'reserve meta' : 'reserve'))
    // `reserve` is told before the gateway is asked. Waiting for the call makes sure that the stop
    // meets an open request.
    if (!begun) await vi.waitFor(() => expect(turn.calls).toContain('/v1/chat'))
    turn.handle.abort()
    await turn.done
    expect(turn.heard[turn.heard.length - 1]).toEqual(['aborted', { usageId: 'u1', pre: !begun }])
    // Only a turn without `meta` is released; once the answer has begun, it counts as used.
    expect(turn.calls.includes('/ai/release')).toBe(!begun)
  }
})

test('whether a user may ask is known for five minutes, and never said of another one', async () => {
  // Used here for its signed-in user and its record of calls; the question it asks runs alongside.
  const { calls } = ask({ '/ai/quota?v=2': () => json(200, { enabled: true }) })
  // Filters by route because that question adds calls of its own.
  const asked = () => calls.filter(path => path === '/ai/quota?v=2').length
  await QC.aiQuota2()
  await QC.aiQuota2()
  expect(asked()).toBe(1)
  // Forcing skips the age check, so a fresh status is asked for again.
  await QC.aiQuota2(true)
  expect(asked()).toBe(2)
  expect(QC.aiQuota2Cached()).toEqual({ enabled: true })
  // The kept status carries the id of its user. It is still fresh here, yet must not be shown to
  // somebody else.
  present('wang')
  expect(QC.aiQuota2Cached()).toBeNull()
})
