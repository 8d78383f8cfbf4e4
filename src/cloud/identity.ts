/** Who a device or user is where only sameness counts: rollout shares, pseudonymous ids. */
import { qwHash } from '../base/hash.ts'
import { local } from '../base/storage.ts'
import { QC } from './client.ts'
import { USAGE_SALT } from './shipped_config.ts'

/** The device's random id, made on first use; "anon" when it cannot be kept. */
export function qwAnonId(): string {
  const stored = local.read('qw_anon_id')
  if (stored) return stored
  const id = randomId()
  return local.write('qw_anon_id', id) ? id : 'anon'
}

/** "u:" and the user's id, or "a:" and the device's. */
export function qwUid(): string {
  const user = QC.user()
  return user ? `u:${user.id}` : `a:${qwAnonId()}`
}

let hashed = { uid: '', idh: '' }

/** The hash that stands for the user in statistics; the service, which knows the salt, can relate it to an account. */
export function usageHash(): string {
  const uid = qwUid()
  if (uid !== hashed.uid) {
    const hex = (text: string) => qwHash(text).toString(16)
    hashed = { uid, idh: hex(`${USAGE_SALT[0]}·${uid}`) + hex(`${uid}·${USAGE_SALT[1]}`) }
  }
  return hashed.idh
}

/** A random UUID (version 4); old web views have no function for it. */
export function randomId(): string {
  const bytes = Array.from(crypto.getRandomValues(new Uint8Array(16)))
  bytes[6] = (bytes[6]! & 15) | 64
  bytes[8] = (bytes[8]! & 63) | 128
  const hex = bytes.map(byte => (byte + 256).toString(16).slice(1)).join('')
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** Whether this user belongs to the share of users who get something. The same user always gets the same answer. */
export function qwInBucket(key: string, pct: unknown): boolean {
  return inShare(pct, () => qwHash(`${qwUid()}\u00b7${key}`) % 100)
}

/** Whether a user is among so many percent; `bucket` is their place from 0 to 99. */
export function inShare(pct: unknown, bucket: () => number): boolean {
  const share = pct === undefined || pct === null || pct === '' ? 100 : Number(pct)
  return share >= 100 || (share > 0 && bucket() < share)
}
