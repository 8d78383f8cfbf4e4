/**
 * Signing in and out as something that happens while requests are under way: what was asked for one user is never filed
 * under another, and a late answer signs nobody in or out.
 */
import { onVisible } from '../base/visible.ts'
import { returnBrought } from './brought.ts'
import { nextGuest, ownerNow } from './keys.ts'
import { AUTH, type CloudSession, forgetUnstored, session, writeSession } from './session.ts'
import { clearSync } from './sync_switch.ts'
import type { CloudUser } from './user.ts'

const userId = () => session()?.user?.id ?? ''

let turn = 0
/** For whom the page was last brought up to date. */
let shown = ownerNow()

/**
 * Names the sign-in in force: another one after each sign-in, sign-out and change of user, the same through renewals.
 * Take it before a request, and compare it before the answer is used.
 */
export function signInMark(): string {
  return `${turn}@${userId()}`
}

/** Puts a session in force. `renewed`: the same sign-in goes on. */
export function enter(next: CloudSession, renewed: boolean): void {
  if (!renewed) turn++
  if (userId() && userId() !== next.user?.id) clearSync()
  writeSession(next)
  shown = ownerNow()
}

/**
 * Ends the session and says so to the page. What belongs to the user stays under their keys; the next one chooses anew
 * whether to sync. `refused`: the service has ended it, and the user does not know yet;
 * `why` is for them, where the session has not just expired.
 */
export function logout(refused = false, why = ''): void {
  turn++
  returnBrought()
  nextGuest()
  clearSync()
  writeSession(null)
  tell(refused, why)
}

/** Brings the page up to date with who is signed in. */
export function tell(refused = false, why = ''): void {
  shown = ownerNow()
  window.dispatchEvent(new CustomEvent('qw:auth', { detail: { logged: session() !== null, refused, why } }))
}

/** Changes the signed-in user's fields on this device, if `asked` is still the sign-in in force. */
export function patchUser(asked: string, fields: Partial<CloudUser>): void {
  const now = session()
  if (now?.user && asked === signInMark()) writeSession({ ...now, user: { ...now.user, ...fields } })
}

/**
 * Follows sign-ins and sign-outs in other tabs: the page hears `qw:auth` as after its own. A page that was frozen gets
 * no events, and looks when it is shown again.
 */
export function watchSession(changed: () => unknown): void {
  const look = () => {
    if (ownerNow() === shown) return
    turn++
    changed()
    tell()
  }
  window.addEventListener('storage', event => {
    if (event.storageArea !== window.localStorage || (event.key !== AUTH && event.key !== null)) return
    forgetUnstored()
    look()
  })
  window.addEventListener('pageshow', look)
  onVisible('signed-in user', look)
}
