/** Storage keys of which every signed-in user has their own. */
import { session } from './session.ts'

/** The key as it is for a guest, with "@" and the user's id for who is signed in. */
export function qwNsKey(key: string): string {
  const id = session()?.user?.id
  return id ? `${key}@${id}` : key
}
