/**
 * Who is signed in on this device. The stored text is the truth, so that all tabs agree; the page's head reads it too
 * (`token`), before anything else is there.
 */
import { asRecord, local, parseJson } from '../base/storage.ts'
import { _normUser, type CloudUser } from './user.ts'

export interface CloudSession {
  /** Goes with every request as it is. */
  token: string
  user: CloudUser | null
}

export const AUTH = 'qc_auth'

/** The session as text while the storage has no room for it. */
let unstored: string | null = null
let read: { text: string | null; session: CloudSession | null } = { text: null, session: null }

/** The session in force. Not to be changed: `patchUser` does that. */
export function session(): CloudSession | null {
  const text = unstored ?? local.read(AUTH)
  if (text !== read.text) read = { text, session: parse(text) }
  return read.session
}

function parse(text: string | null): CloudSession | null {
  const { token, user } = asRecord(parseJson(text))
  return typeof token === 'string' && token ? { token, user: _normUser(user) } : null
}

/** Puts a session in the place of the one in force, or ends it. */
export function writeSession(next: CloudSession | null): void {
  unstored = null
  if (!next) {
    local.remove(AUTH)
    return
  }
  if (local.writeJson(AUTH, next)) return
  // whoever was signed in before must not come back with the next start
  local.remove(AUTH)
  if (!local.writeJson(AUTH, next)) unstored = JSON.stringify(next)
}

/** Whether the session outlasts this page. */
export const isStored = () => unstored === null

/** Another tab has signed somebody in or out: what only this one remembers is over. */
export function forgetUnstored(): void {
  unstored = null
}
