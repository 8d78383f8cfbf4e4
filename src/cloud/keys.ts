/** Storage keys of which every signed-in user has their own, and names for whoever uses the app now. */
import { local } from '../base/storage.ts'
import { session } from './session.ts'

/** The key as it is for a guest, with "@" and the user's id for who is signed in. */
export function qwNsKey(key: string): string {
  const id = session()?.user?.id
  return id ? `${key}@${id}` : key
}

const GUEST = 'qw_guest'

/** Tells one guest of this device from the next. */
const guest = () => local.read(GUEST) ?? ''

/** Whoever uses the app next without signing in is somebody else. */
export function nextGuest(): void {
  local.write(GUEST, `#${Date.now()}`)
}

/**
 * Names who uses the app now, the user or this very guest: for what a tab keeps until it is closed, and for the browser's
 * history, which also knows what others have seen.
 */
export const ownerNow = (): string => qwNsKey('') || guest()

/** The names of who uses the app now, the last first: who has signed in goes on with what they began as a guest. */
export const ownersNow = (): string[] => [guest(), ownerNow()]
