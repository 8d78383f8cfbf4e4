/** Storage keys of which every signed-in user has their own. */
import { asRecord, local } from '../base/storage.ts'

/** The key as it is for a guest, with "@" and the user's id for who is signed in. */
export function qwNsKey(key: string): string {
  const id = asRecord(asRecord(local.readJson('qc_auth')).user).id
  return typeof id === 'string' && id ? `${key}@${id}` : key
}
