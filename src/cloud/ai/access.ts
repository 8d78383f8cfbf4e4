/** Whether the signed-in user may ask the assistant, and where their conversations are kept. */
import { asRecord, local } from '../../base/storage.ts'
import { QC } from '../client.ts'
import { _shared, ask, clientError } from '../request.ts'
import { signInMark } from '../session_changes.ts'
import type { AiAccessStatus } from '../wire.ts'

/** How long a status is not asked for again, in ms. */
const FRESH = 300_000

const userId = () => QC.user()?.id ?? ''

/** The status as last received for this user, or null. */
export function aiQuota2Cached(): AiAccessStatus | null {
  return QC._aiQ && QC._aiQ.uid === userId() ? QC._aiQ.v : null
}

/** The status; null for a guest and when it cannot be had. */
export async function aiQuota2(force = false): Promise<AiAccessStatus | null> {
  const uid = userId()
  if (!QC.token() || !uid) return null
  if (!force && aiQuota2Cached() && Date.now() - QC._aiQ!.at < FRESH) return aiQuota2Cached()
  const asked = signInMark()
  const load = () => ask('GET /ai/quota', { v: 2 })
  try {
    const v = asRecord(await (force ? load() : _shared(`ai quota ${asked}`, load))) as AiAccessStatus
    if (asked !== signInMark()) return null
    QC._aiQ = { at: Date.now(), uid, v }
    return v
  } catch {
    return null
  }
}

const RECORD = '/api/collections/users/records/:id'
const localKey = (uid: string) => `qw_ai_lo_${uid}`

/** Whether the user keeps their conversations on this device alone. */
export function aiLocalOnly(): boolean {
  return userId() !== '' && local.read(localKey(userId())) === '1'
}

/** Reads that choice from the account; null when it cannot be had. */
export async function aiPrefLoad(): Promise<boolean | null> {
  const uid = userId()
  if (!QC.token() || !uid) return null
  const asked = signInMark()
  try {
    const on = asRecord(await ask(`GET ${RECORD}`, { id: uid, fields: 'aiLocalOnly' })).aiLocalOnly === true
    if (asked !== signInMark()) return null
    local.write(localKey(uid), on ? '1' : '0')
    return on
  } catch {
    return null
  }
}

/** Changes that choice; rejects when the account has not taken it. */
export async function aiSetLocalOnly(on: boolean): Promise<boolean> {
  const uid = userId()
  if (!QC.token() || !uid) throw clientError('请先登录', { auth: true })
  const asked = signInMark()
  await ask(`PATCH ${RECORD}`, { id: uid, aiLocalOnly: on })
  if (asked === signInMark()) {
    local.write(localKey(uid), on ? '1' : '0')
    const { cloud } = aiQuota2Cached() ?? {}
    if (cloud) cloud.save = !on
  }
  return on
}
