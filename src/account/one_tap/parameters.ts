/** What the plugin needs to begin. It is fetched ahead, for a person waits after the tap. */
import type { FusionParameters } from '../../cloud/one_tap.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import type { OneTapPurpose } from '../../cloud/wire.ts'
import { qwNativeHas } from '../../shell/bridge.ts'
import { pkg, qwFzPlug } from './available.ts'

export interface Request {
  purpose: OneTapPurpose
  regTicket?: string
}

/** The number cannot be verified in this way now: there are others. */
export class Fallback extends Error {
  constructor(
    readonly code: string,
    readonly sdk?: unknown,
  ) {
    super(code)
  }
}

let kept: { parameters: FusionParameters; pkg: string; exp: number } | null = null
let pending: Promise<FusionParameters> | null = null

const valid = (more = 0) => (kept && kept.pkg === pkg && kept.exp > Date.now() + more ? kept.parameters : null)

export function dropParameters(): void {
  kept = null
}

/** `fresh`: not those that were kept. Registering takes its own, which are never kept. */
export async function qwFzToken(
  request: Request,
  fresh = false,
): Promise<{ parameters: FusionParameters; cached: boolean }> {
  const own = request.purpose === 'register'
  if (!fresh && !own) {
    if (!valid() && pending) await pending.catch(() => {})
    const known = valid()
    if (known) return { parameters: known, cached: true }
  }
  const start = Date.now()
  const asked = QC.fusionToken(pkg, request)
  if (!own) pending = asked
  try {
    const parameters = await asked
    const lasts = Math.min(600, Math.max(0, parameters.ttl - 120)) * 1000
    if (!own && parameters.token) kept = { parameters, pkg, exp: start + lasts }
    return { parameters, cached: false }
  } catch (error) {
    const { status } = asApiError(error)
    throw status === 429 || (own && status === 400) ? error : new Fallback('token')
  } finally {
    if (pending === asked) pending = null
  }
}

let warmed = 0
let pinged = false

/** Gets ready while somebody looks at the splash. */
export function qwFzWarm(): void {
  if (!pkg) return
  if (!pinged) QC.fusionPing()
  pinged = true
  if (pending || valid(60_000) || Date.now() - warmed < 60_000) return
  warmed = Date.now()
  void qwFzToken({ purpose: 'login' }).catch(() => {})
}

/** The plugin may have got ready as well. */
export function qwFzUnwarm(): void {
  if (qwNativeHas('QwFusion', 'unwarm')) void (async () => qwFzPlug()?.unwarm?.())().catch(() => {})
}
