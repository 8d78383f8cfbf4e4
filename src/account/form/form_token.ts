/** The token that a registration has to carry. The service takes it no sooner than some seconds after it gave it. */
import { pause } from '../../base/pause.ts'
import { QC } from '../../cloud/qc.ts'
import { type ApiError, asApiError } from '../../cloud/request.ts'
import { OFFLINE } from '../refusals.ts'

interface FormToken {
  t: string
  /** When it came, the age in ms that it needs, and how long it lasts in s. */
  at: number
  min: number
  ttl: number
}

let token: FormToken | null = null
let fetching: Promise<FormToken | null> | null = null
/** Why there is none. */
let failure: ApiError | null = null
/** When the service was found to give out no tokens. */
let absentAt = 0

const absent = () => failure?.status === 404 || failure?.status === 405

/** The token at hand, else a new one; null when there is none to be had. `force` asks for a new one in any case. */
export function qcRegTokGet(force = false): Promise<FormToken | null> {
  // it ages while the phone sleeps, too; after the clock was put back nobody knows how old it is
  const age = token ? Date.now() - token.at : -1
  if (!force && token && age >= 0 && age < Math.min(20 * 60_000, token.ttl * 1000 - 60_000)) {
    return Promise.resolve(token)
  }
  if (fetching) return fetching
  if (!force && absent() && Date.now() - absentAt < 60_000) return Promise.resolve(null)
  fetching = fetchToken()
  return fetching
}

async function fetchToken(): Promise<FormToken | null> {
  try {
    const { t, minMs, ttlSec } = await QC.regToken()
    failure = null
    token = { t, at: Date.now(), min: minMs, ttl: ttlSec }
  } catch (error) {
    failure = asApiError(error)
    token = null
    if (absent()) absentAt = Date.now()
  }
  fetching = null
  return token
}

/** A token that is old enough; empty when the service gives out none, null when it could not be had. */
export async function qcRegTokReady(force: boolean): Promise<string | null> {
  const ready = await qcRegTokGet(force)
  if (!ready) return absent() ? '' : null
  const wait = ready.at + Math.max(3200, ready.min + 200) - Date.now()
  if (wait > 0) await pause(wait)
  return ready.t
}

/** Each token is good for one attempt. */
export function forgetToken(): void {
  token = null
}

export const MANY_SIGN_UPS = '当前网络注册较频繁（可能同一 WiFi 下多人注册），请稍等一会儿再试，或换用手机流量'

/** Why no token could be had. */
export function qcRegTokMsg(): string {
  if (failure?.status === 429) return MANY_SIGN_UPS
  if (failure?.offline) return OFFLINE
  return (failure?.blocked && failure.message) || '出错了，请稍后再试'
}
