/**
 * Whose mailbox it is. Anybody may register any address; what opens such an account beside the mailbox holds for good only
 * once it is known that the one who has made the account reads its mail.
 */
import type { WayIn } from '../../src/cloud/wire.ts'
import { language, line } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { mail } from '../post/letters.ts'
import type { User } from '../store/rows.ts'
import { sendCode, useCode } from './codes.ts'
import { forgetNetworks } from './known_networks.ts'
import { endLinks } from './mail_links.ts'
import { endLogins } from './providers.ts'
import { endSessions } from './sessions.ts'
import { changeUser, userRecord } from './users.ts'

export const mailbox: Route[] = [
  route('POST /acct/mailbox/send', {
    by: 'user',
    may: { lang: language },
    limits: [{ times: 20, per: HOUR, by: 'user' }],
    async answer(call) {
      const { user, body } = call
      if (user.owner_proved || !user.email) throw refuse(409, 'not_needed', '不需要这一步 · This step is not needed')
      const letter = (code: string) => mail('own', user.email, body.lang ?? user.lang, { code })
      const { retryAfter } = await sendCode(call, 'own mailbox', user.email.toLowerCase(), 12, letter)
      return { resendSec: retryAfter }
    },
  }),

  route('POST /acct/mailbox/prove', {
    by: 'user',
    takes: { code: line(8) },
    async answer(call) {
      const { user, body } = call
      // else it was proved before, and the answer got lost
      if (!user.owner_proved) await useCode(call, 'own mailbox', { to: user.email.toLowerCase() }, body.code)
      return userRecord(await changeUser(call, user, { verified: true, owner_proved: true }))
    },
  }),
]

/**
 * A code or link proves who reads the mail of this address, not who has registered it: that may have been somebody who
 * waits for what its owner will keep there. So whatever else opens the account ends here, unless it is known to be the
 * same person's.
 */
export async function proveMailbox(call: Call, user: User): Promise<{ user: User; ended: WayIn[] }> {
  if (user.owner_proved) return { user, ended: [] }
  const others = { password: null, phone: '', phone_iso: '', phone_verified: false }
  return call.store.together(async store => {
    const inside = { ...call, store }
    const proved = await changeUser(inside, user, { verified: true, owner_proved: true, ...others })
    await endSessions(inside, user.id)
    await endLinks(inside, 'email', user.id)
    const ended: WayIn[] = await endLogins(inside, user.id)
    await forgetNetworks(inside, user.id)
    if (user.phone_verified) ended.unshift('phone')
    if (user.password !== null) ended.unshift('password')
    return { user: proved, ended }
  })
}
