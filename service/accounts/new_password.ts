/** Whoever sets a new password may do so because somebody else knows the old one: what that one has opened ends. */
import type { Tools } from '../http/route.ts'
import type { User } from '../store/rows.ts'
import { endLinks } from './mail_links.ts'
import { forgetWrongPasswords } from './password_sign_in.ts'
import { hashPassword } from './passwords.ts'
import { endSessions } from './sessions.ts'
import { changeUser } from './users.ts'

/** All devices have to sign in again, and links to set another one hold no longer. */
export async function setPassword(call: Tools, user: User, password: string): Promise<User> {
  const change = { password: await hashPassword(password) }
  return call.store.together(async store => {
    const inside = { ...call, store }
    const changed = await changeUser(inside, user, change)
    await endLinks(inside, 'reset', user.id)
    await endSessions(inside, user.id)
    await forgetWrongPasswords(store, user.email)
    return changed
  })
}
