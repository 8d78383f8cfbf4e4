/** Requests to the cloud service: how they are sent, sent again, and how they fail. */
import { pause } from '../base/pause.ts'
import { asRecord, asText, local, parseJson } from '../base/storage.ts'
import { QC } from './client.ts'
import { cfgBatchAnswer, RATE_LIMITED } from './config_batch.ts'
import { qwBiMsg } from './message.ts'
import { device, renewal } from './ports.ts'
import type { At, Into, OutOf } from './routes.ts'
import { session } from './session.ts'
import { logout, signInMark } from './session_changes.ts'

interface Failure {
  /** The status of the answer, when there was one. */
  status?: number
  /** The answer's parsed body: `error` is a code, `data` holds a code and a message for each refused field. */
  data?: unknown
  /** No answer: the request was not sent or got lost. */
  offline?: boolean
  /** The session has expired and could not be renewed. */
  auth?: boolean
  /** The user or the network address may not use the service. */
  blocked?: 'user' | 'ip'
  /** The configuration was refused because too much is asked of the service. */
  rl?: boolean
  /** What the client itself found. */
  code?: string
  cause?: unknown
}

/** What a failed call rejects with. Its message can be shown to the user, in the page's language. */
export class ApiError extends Error implements Failure {
  declare status?: number
  declare data: unknown
  declare offline?: boolean
  declare auth?: boolean
  declare blocked?: 'user' | 'ip'
  declare rl?: boolean
  declare code?: string
  declare cause?: unknown

  constructor(message: string, failure: Failure = {}) {
    super(message)
    Object.assign(this, { data: null }, failure)
  }

  /** The service's word for why it refused, such as `code_invalid`; empty without one. */
  get refusal(): string {
    return asText(asRecord(this.data).error)
  }
}

/** What was caught around a call. Whatever else was thrown there is a failure without an answer. */
export function asApiError(thrown: unknown): ApiError {
  if (thrown instanceof ApiError) return thrown
  return new ApiError(asText(asRecord(thrown).message), { ...asRecord(thrown), cause: thrown })
}

/** A failure that the client finds without asking the service; `code` is its message too. */
export function clientError(code: string, failure: Failure = {}): ApiError {
  return new ApiError(code, { code, ...failure })
}

const OFFLINE = '网络不可达，请检查网络后重试'
const BUSY = '当前使用的人较多，请稍候几秒再试'
const EXPIRED = '登录已过期，请重新登录'
const BROKEN = '服务暂时出了问题，请稍后再试'
const BLOCKED = {
  user: '该账号已被限制使用，如有疑问请联系我们',
  ip: '当前网络暂时受限，请稍后或换一个网络再试',
}

type Method = 'GET' | 'POST' | 'PATCH' | 'DELETE'

/** How a route is asked, where that differs from a call by whoever is signed in. */
export interface How {
  /** Without the session, also where there is one. */
  asGuest?: boolean
  /** Not a second time: a person waits, or the answer is none. */
  once?: boolean
  /** Goes on while the page is left. */
  keepalive?: boolean
  /** The longest time to wait for the answer, in ms. */
  patience?: number
  /** What stands behind the question mark beside a body. */
  query?: Record<string, string>
}

type Given<A extends At> = Into<A> extends undefined ? [sent?: undefined, how?: How] : [sent: Into<A>, how?: How]

/**
 * Asks a route of the service; `routes.ts` has them all, with what they take and answer. Rejects with an `ApiError`. The
 * answer comes from outside: what must be right is looked at before it is used.
 */
export async function ask<A extends At>(at: A, ...[sent, how = {}]: Given<A>): Promise<OutOf<A>> {
  const [method, route] = at.split(' ') as [Method, string]
  const rest: Record<string, unknown> = { ...sent }
  const path = route.replace(/:(\w+)/g, (_, name: string) => {
    const value = encodeURIComponent(String(rest[name]))
    delete rest[name]
    return value
  })
  const inPath = method === 'GET' || method === 'DELETE'
  const asked: Record<string, unknown> = inPath ? rest : (how.query ?? {})
  const query = Object.keys(asked)
    .filter(name => asked[name] !== undefined)
    .map(name => `${name}=${encodeURIComponent(String(asked[name]))}`)
  const address = query.length ? `${path}?${query.join('&')}` : path
  const { asGuest, once, keepalive, patience } = how
  return (await _req(method, address, inPath ? undefined : rest, asGuest, once, { keepalive, patience })) as OutOf<A>
}

/** Routes that get to know the device. */
const SIGNIN_RX =
  /(^\/api\/collections\/users\/auth-with-(password|otp)|^\/auth\/(sms-login|wechat|huawei|bind-phone|fusion\/(token|verify|register|reg-sms))|^\/fz\/diag)$/
/** Routes that are not asked again when they are busy: a person waits, and each call counts. */
const AUTH_NORETRY_RX =
  /^\/api\/collections\/users\/(auth-with-password|auth-with-otp|request-otp|request-verification|request-password-reset|request-email-change)$/

/**
 * Asks the service and answers the parsed body, or null when there is none; rejects with an `ApiError`. Reads of the
 * configuration are answered from the batch that is under way.
 *
 * The session's token goes along unless `noAuth`. A busy service is asked once more after a while, and an expired
 * session is renewed, unless `noRetry`. Neither happens for a user who has left meanwhile.
 */
export async function _req(
  method: Method,
  path: string,
  body?: unknown,
  noAuth = false,
  noRetry = false,
  options: Pick<How, 'keepalive' | 'patience'> = {},
): Promise<unknown> {
  const batch = method === 'GET' && noAuth && body === undefined && cfgBatchAnswer(path)
  const held = batch && (await batch)
  if (held === RATE_LIMITED) throw new ApiError(BUSY, { status: 429, rl: true })
  if (held) return held
  const asked = signInMark()
  const token = noAuth ? '' : (session()?.token ?? '')
  const send = (by: string) => exchange(method, path, body, by, options)
  const again = () => {
    // the answer to who has signed in since would be taken for theirs who asked
    if (!noAuth && asked !== signInMark()) throw new ApiError(EXPIRED, { status: 401, auth: true })
    return send(noAuth ? '' : (session()?.token ?? ''))
  }

  let answer = await send(token)
  if (answer.status === 429 && !noRetry && !isFinal(method, path, answer)) {
    await pause(answer.wait + 1000 + Math.floor(Math.random() * 2000))
    answer = await again()
  } else if (answer.status === 401 && token && !noRetry && !path.includes('/auth-refresh')) {
    // another call may have renewed it already
    const renewed = asked === signInMark() && (session()?.token !== token || (await renewal.refresh()))
    if (!renewed) throw new ApiError(EXPIRED, { status: 401, data: answer.data, auth: true })
    answer = await again()
  }
  if (answer.status >= 200 && answer.status < 300) return answer.data
  throw failureOf(answer)
}

function isFinal(method: Method, path: string, { data }: Answer): boolean {
  // a few seconds later there are as many
  if (['reexport_limit', 'log_limit', 'quota'].includes(asText(asRecord(data).error))) return true
  return AUTH_NORETRY_RX.test(path) || (method === 'POST' && path === '/api/collections/users/records')
}

interface Answer {
  status: number
  data: unknown
  /** How long the service wants to be left alone, in ms. */
  wait: number
  /** The token that the request carried. */
  token: string
}

async function exchange(
  method: Method,
  path: string,
  body: unknown,
  token: string,
  { keepalive = false, patience }: Pick<How, 'keepalive' | 'patience'>,
): Promise<Answer> {
  if (!QC.base) throw new ApiError(OFFLINE, { offline: true })
  const headers: Record<string, string> = {}
  if (method !== 'GET' || body !== undefined) headers['Content-Type'] = 'application/json'
  if (token) headers.Authorization = token
  if (SIGNIN_RX.test(path)) {
    const install = _installId()
    if (install) headers['X-QW-Install'] = install
    headers['X-QW-Plat'] = device._plat()
    headers['X-QW-TZ'] = String(-new Date().getTimezoneOffset())
  }
  const stop = patience === undefined ? undefined : new AbortController()
  const timer = stop && setTimeout(() => stop.abort(), patience)
  try {
    const sent = { method, headers, body: JSON.stringify(body), keepalive, signal: stop?.signal }
    const response = await fetch(QC.base + path, sent)
    // an answer that breaks off is none
    const text = await response.text()
    // a page in its place comes from something on the way, which has done nothing of what was asked
    if (response.ok && /^\s*</.test(text)) throw new Error('a page')
    const seconds = Number(response.headers.get('Retry-After'))
    return {
      status: response.status,
      data: parseJson(text) ?? null,
      wait: seconds > 0 ? Math.min(seconds, 10) * 1000 : 0,
      token,
    }
  } catch {
    throw new ApiError(OFFLINE, { offline: true })
  } finally {
    clearTimeout(timer)
  }
}

/** What the answer says went wrong. A blocked user is signed out. */
function failureOf({ status, data, token }: Answer): ApiError {
  const { message, data: fields, error, by } = asRecord(data)
  if (status === 429) return new ApiError(BUSY, { status, data })
  const says = typeof message === 'string' ? message : ''
  const named = /^blocked\b/i.test(says)
  if (status === 403 && (error === 'blocked' || named)) {
    const blocked = by === 'user' || (!by && named) ? 'user' : 'ip'
    if (blocked === 'user' && token && token === session()?.token) logout(true, BLOCKED.user)
    return new ApiError(BLOCKED[blocked], { status, data, blocked })
  }
  const first = asRecord(Object.values(asRecord(fields))[0]).message
  const said = qwBiMsg(says) || qwBiMsg(first) || (status >= 500 ? BROKEN : `HTTP ${status}`)
  return new ApiError(said, { status, data })
}

const pending = new Map<string, Promise<unknown>>()

/** Runs a call once at a time: whoever asks with the same key meanwhile gets the same outcome. */
export function _shared<T>(key: string, call: () => Promise<T>): Promise<T> {
  const running = pending.get(key) as Promise<T> | undefined
  if (running) return running
  const done = () => pending.get(key) === started && pending.delete(key)
  const started = call()
  pending.set(key, started)
  started.then(done, done)
  return started
}

/** A lasting random name for this installation; empty when it cannot be kept. */
export function _installId(): string {
  const kept = local.read('qw_iid') ?? ''
  if (/^[a-z0-9]{8,40}$/.test(kept)) return kept
  const logged = local.readJson('qw_clog_dev')
  const id = typeof logged === 'string' && /^[a-z0-9]{8,24}$/.test(logged) ? logged : randomText(16)
  return local.write('qw_iid', id) ? id : ''
}

/** Small letters and digits by chance. */
export function randomText(length: number): string {
  const signs = 'abcdefghijklmnopqrstuvwxyz0123456789'
  return Array.from(crypto.getRandomValues(new Uint32Array(length)), n => signs[n % signs.length]).join('')
}
