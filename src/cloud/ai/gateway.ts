/** The way to the gateway where the assistant answers: which one may be asked, and how its answer is read as it arrives. */
import { readEvents } from '../../base/events.ts'
import { local } from '../../base/storage.ts'
import { QC } from '../client.ts'
import { AI_GW_OK } from '../shipped_config.ts'

export { readEvents as _aiSse }

const LAST = 'qw_ai_gw'

/** The origin that a reservation names. */
export function gatewayOrigin(named: unknown): string {
  if (typeof named !== 'string') return ''
  return named === '/' ? QC.base : named.replace(/\/+$/, '')
}

/** Whether questions may be sent to an origin: to the service itself, and to those that the app is shipped with. */
export function aiGwOk(origin: unknown): boolean {
  const known = typeof origin === 'string' ? origin.replace(/\/+$/, '') : ''
  return known !== '' && (known === QC.base || AI_GW_OK.includes(known))
}

export function rememberGateway(origin: string): void {
  local.write(LAST, origin)
}

/** Wakes the last gateway, so that the first question finds it ready. */
export function aiWarm(): void {
  const origin = local.read(LAST)
  if (origin && aiGwOk(origin)) fetch(`${origin}/healthz`).catch(() => {})
}

/** How this browser can read an answer: 1 as a stream, 2 piece by piece all the same, 3 whole. */
export function _aiLevel(): 1 | 2 | 3 {
  const streams = typeof Response === 'function' && 'body' in Response.prototype
  if (streams && typeof TextDecoder === 'function' && typeof AbortController === 'function') return 1
  return typeof XMLHttpRequest === 'function' && 'onprogress' in XMLHttpRequest.prototype ? 2 : 3
}

/** A request that can be cancelled. */
export interface Cancellable {
  cancel(): void
}

export interface GatewayAnswer {
  status: number
  /** The whole body; empty when it was handed on in pieces. */
  text: string
  streamed: boolean
}

interface GatewayCall {
  url: string
  headers: Record<string, string>
  body: string
  /** Gets what has arrived of an event stream. */
  piece?: (text: string) => void
  /** Gets the request, as soon as it can be cancelled. */
  open(request: Cancellable): void
}

const isStream = (type: string | null) => (type ?? '').includes('event-stream')

/** Reads the answer as a stream. */
export async function fetchAnswer({ url, headers, body, piece, open }: GatewayCall): Promise<GatewayAnswer> {
  const control = new AbortController()
  open({ cancel: () => control.abort() })
  const answer = await fetch(url, { method: 'POST', headers, body, signal: control.signal })
  const { status } = answer
  if (!answer.ok || !isStream(answer.headers.get('Content-Type')) || !answer.body || !piece)
    return { status, text: await answer.text(), streamed: false }
  const reader = answer.body.getReader()
  const decoder = new TextDecoder()
  for (;;) {
    const { done, value } = await reader.read()
    if (done) break
    piece(decoder.decode(value, { stream: true }))
  }
  piece(decoder.decode())
  return { status, text: '', streamed: true }
}

/** The same where no streams can be read: the request tells now and then what it has got. */
export function _aiXhr({ url, headers, body, piece, open }: GatewayCall): Promise<GatewayAnswer> {
  return new Promise((done, fail) => {
    const request = new XMLHttpRequest()
    open({ cancel: () => request.abort() })
    request.open('POST', url)
    for (const name of Object.keys(headers)) request.setRequestHeader(name, headers[name]!)
    let read = 0
    const streams = () =>
      !!piece && request.status >= 200 && request.status < 300 && isStream(request.getResponseHeader('Content-Type'))
    const handOn = () => {
      const text = request.responseText
      if (!streams() || text.length <= read) return
      const from = read
      read = text.length
      piece!(text.slice(from))
    }
    request.onprogress = handOn
    request.onload = () => {
      handOn()
      done({ status: request.status, text: request.responseText, streamed: streams() })
    }
    request.onerror = request.ontimeout = request.onabort = () => fail(new Error('no answer'))
    request.send(body)
  })
}
