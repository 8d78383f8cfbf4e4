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
  const changed = await changeUser(call, user, { password: await hashPassword(password) })
  await endLinks(call, 'reset', user.id)
  await endSessions(call, user.id)
  await forgetWrongPasswords(call.store, user.email)
  return changed
}
