// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TelemetryEvent } from './telemetry.ts'

type Client = typeof import('./telemetry.ts')
let client: Client
let sent: TelemetryEvent[][]
let requests: RequestInit[]

/** A fresh client; `record` is what the service says on usage events, null when it does not answer. */
async function start(record: object | null): Promise<void> {
  // The client keeps its queue, timer, session and screen in module variables, so each test needs
  // newly loaded modules. The imports below must come after this line to share the same new
  // instances.
  vi.resetModules()
  sent = []
  requests = []
  // The address decides the answer: anything but /ingest gets the configuration, while a batch is
  // recorded and then refused. The client does not send a refused batch again, so each one appears
  // in sent once.
  vi.stubGlobal('fetch', async (url: string, options?: RequestInit) => {
    if (!url.endsWith('/ingest')) {
      if (!record) throw new Error('offline')
      return Response.json({ items: [record] })
    }
    requests.push(options!)
    sent.push(JSON.parse(String(options!.body)).events)
    throw new Error('offline')
  })
  ;(await import('../cloud/client.ts')).QC.base = 'https://cloud.test'
  ;(await import('../cloud/ports.ts')).gates.provide({ accepted: () => true })
  client = await import('./telemetry.ts')
  // Logged before the configuration is loaded, this event must be dropped; if it were kept, the
  // first batch of 24 below would hold 25.
  client.feature('before')
  await (await import('../cloud/config.ts')).loadTelemetryCfg()
}

beforeEach(() => {
  // Date is faked along with the timers, so advancing them also moves the durations and the
  // half-hour limit.
  vi.useFakeTimers()
  localStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Hiding ends the session and flushes; showing starts a new one only if more than 30 minutes have
 * passed.
 */
const away = (ms: number) => {
  const state = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  vi.advanceTimersByTime(ms)
  state.mockReturnValue('visible')
  document.dispatchEvent(new Event('visibilitychange'))
  state.mockRestore()
}

test.each([null, { enabled: false }])(
  'nothing is kept or sent while the service has not asked for it (%j)',
  async record => {
    await start(record)
    // Sixty events exceed the batch limit of 25, and the minute after them exceeds the 30 s wait,
    // so every way of sending gets its chance.
    for (let i = 0; i < 60; i++) client.page('screen-me')
    vi.advanceTimersByTime(60_000)
    client.flush()
    expect(sent).toEqual([])
  },
)

test('events go out 30 s after the first, or when there are 25', async () => {
  await start({})
  for (let i = 0; i < 24; i++) {
    client.feature(`f${i}`)
    vi.advanceTimersByTime(1000)
  }
  expect(sent).toEqual([])
  // The loop has used 24 s, and later events do not restart the timer, so 6 s more reach the 30 s
  // counted from the first event.
  vi.advanceTimersByTime(6000)
  expect(sent.map(batch => batch.length)).toEqual([24])
  expect(sent[0]![0]).toMatchObject({ typ: 'feature_use', scr: 'f0', authed: false, plat: 'local', lang: 'zh' })
  for (let i = 0; i < 25; i++) client.feature('x')
  expect(sent.map(batch => batch.length)).toEqual([24, 25])
  expect(requests[0]).toMatchObject({ credentials: 'omit', keepalive: true })
  expect(JSON.stringify(requests[0]!.headers)).not.toMatch(/authorization/i)
})

test('screens are counted with the time they were shown; half an hour away begins a new session', async () => {
  await start({})
  client.qwTrackInit()
  // a page that was opened in the background comes to the front
  document.dispatchEvent(new Event('visibilitychange'))
  client.page('screen-me')
  vi.advanceTimersByTime(2000)
  client.page('screen-me')
  // The first absence logs a leave after 0 ms and a session end at 2000 ms, but keeps the session
  // id. The second is over the limit, so only the last of the nine events has a new id.
  away(29 * 60_000)
  away(31 * 60_000)
  client.flush()
  const events = sent.flat().map(({ typ, scr, dur }) => [typ, scr, dur])
  expect(events).toEqual([
    ['session_start', 'home', 0],
    ['page_view', 'me', 0],
    ['page_leave', 'me', 2000],
    ['page_view', 'me', 0],
    ['page_leave', 'me', 0],
    ['session_end', '', 2000],
    ['page_leave', 'me', 0],
    ['session_end', '', 2000 + 29 * 60_000],
    ['session_start', 'me', 0],
  ])
  const sessions = sent.flat().map(event => event.sess)
  expect(new Set(sessions.slice(0, -1)).size).toBe(1)
  expect(sessions[0]).toMatch(/^[0-9a-f-]{32}$/)
  expect(sessions[8]).not.toBe(sessions[0])
})

test('the user is a hash that the service can work out again', async () => {
  await start({})
  localStorage.setItem('qw_anon_id', 'x')
  const { usageHash } = await import('../cloud/identity.ts')
  const guest = usageHash()
  localStorage.setItem('qc_auth', '{"token":"t","user":{"id":"u1"}}')
  const hash = (text: string) => {
    let n = 2166136261n
    // BigInt keeps the product exact: 32 bits times 25 bits can pass what a plain number holds.
    // The mask cuts it back to 32 bits.
    for (const char of text) n = ((n ^ BigInt(char.charCodeAt(0))) * 16777619n) & 0xffffffffn
    return n.toString(16)
  }
  expect(guest).toBe(hash('vkr5·a:x') + hash('a:x·vkr8'))
  // The same client now answers for the signed-in user, so the identity is read at each call.
  expect(usageHash()).toBe(hash('vkr5·u:u1') + hash('u:u1·vkr8'))
})

test('content cards are counted by their id', async () => {
  await start({})
  client.content('content_open', { ck: 'word' })
  client.content('page_view', { cid: 'a' })
  client.content('content_dwell', {
    cid: 'c'.repeat(50),
    tags: ['1', '2', '3', '4'],
    src: 'home',
    dur: 1500,
    bkt: 'b0',
  })
  client.flush()
  // The first use has no cid and page_view is no content type, so only the third is logged, with
  // its id cut from 50 to 40 characters and its tags from four to three.
  expect(sent.flat()).toHaveLength(1)
  expect(sent[0]![0]).toMatchObject({
    typ: 'content_dwell',
    scr: 'cread',
    dur: 1500,
    ck: 'read',
    cid: 'c'.repeat(40),
    tags: ['1', '2', '3'],
    src: 'home',
    bkt: 'b0',
  })
})

test('nobody is counted before the privacy policy is accepted', async () => {
  await start({})
  const { gates } = await import('../cloud/ports.ts')
  let accepted = false
  gates.provide({ accepted: () => accepted })
  client.page('screen-me')
  client.flush()
  expect(sent).toEqual([])
  accepted = true
  client.page('screen-cover')
  client.flush()
  // The refused page view was not queued, but page still remembered its screen, hence the leave
  // that comes before the new view.
  expect(sent.flat().map(({ typ }) => typ)).toEqual(['page_leave', 'page_view'])
})
