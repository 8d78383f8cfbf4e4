/** E-mail: signing in by code, proving and changing the address, and a way back for who has forgotten the password. */
import type { CodeSent, SignIn } from '../../src/cloud/wire.ts'
import { language, line, text } from '../http/fields.ts'
import { forget } from '../http/limits.ts'
import { refuse } from '../http/refusal.ts'
import { type Route, route, type Tools } from '../http/route.ts'
import { HOUR, MINUTE, SECOND } from '../http/times.ts'
import { mail } from '../post/letters.ts'
import { drop } from '../post/post.ts'
import type { User } from '../store/rows.ts'
import { checkEmail, checkPassword, emailTaken } from './checks.ts'
import { makeCode, useCode, wrongCode } from './codes.ts'
import { badLink, endLinks, makeLink, newAddress, readLink } from './mail_links.ts'
import { proveMailbox } from './mailbox.ts'
import { setPassword } from './new_password.ts'
import { tryPassword } from './password_sign_in.ts'
import { hashPassword } from './passwords.ts'
import { phoneAgain } from './phone.ts'
import { signIn } from './sessions.ts'
import { changeUser, userByEmail } from './users.ts'

const JUST_MADE = 10 * SECOND

/** Sends the link that proves the user's address. */
export async function askToVerify(call: Tools, user: User, lang = user.lang): Promise<void> {
  const link = await makeLink(call, 'verify', user, user.email, lang)
  drop(call.post, mail('verify', user.email, lang, { link }))
}

// Letters to an address that has no account are not written, and nothing in the answer tells.
export const email: Route[] = [
  route('POST /api/collections/users/request-otp', {
    takes: { email: line(254) },
    may: { lang: language },
    limits: [{ times: 30, per: HOUR, by: 'address' }],
    async answer(call): Promise<CodeSent> {
      const { body, post } = call
      checkEmail(body.email)
      const to = body.email.toLowerCase()
      const user = await userByEmail(call, to)
      const { code, ...sent } = await makeCode(call, 'e-mail sign-in', to, 12)
      if (code && user) drop(post, mail('code', user.email, body.lang ?? user.lang, { code }))
      return sent
    },
  }),

  route('POST /api/collections/users/auth-with-otp', {
    takes: { otpId: text(15), password: line(10) },
    limits: [{ times: 60, per: HOUR, by: 'address' }],
    async answer(call): Promise<SignIn> {
      const to = await useCode(call, 'e-mail sign-in', { id: call.body.otpId }, call.body.password)
      const user = await userByEmail(call, to)
      if (!user) throw wrongCode()
      const { user: proved, ended } = await proveMailbox(call, user)
      return signIn(call, proved, ended.length ? { ended } : undefined)
    },
  }),

  route('POST /api/collections/users/request-verification', {
    takes: { email: line(254) },
    may: { lang: language },
    limits: [{ times: 30, per: HOUR, by: 'address' }],
    async answer(call) {
      const { body, limit } = call
      await limit(`verification of ${body.email.toLowerCase()}`, 6, HOUR)
      const user = await userByEmail(call, body.email)
      // the app asks as soon as it has registered somebody, to whom the letter has just gone out
      if (!user || user.verified || call.now() - user.created < JUST_MADE) return
      await askToVerify(call, user, body.lang)
    },
  }),

  // The link may be opened again: mail programs and impatient people do. It proves who reads the mailbox; that they are
  // the one who has registered it is certain only where they are signed in.
  route('POST /api/collections/users/confirm-verification', {
    by: 'guest',
    takes: { token: text(2048) },
    async answer(call) {
      const { user, email } = await readLink(call, 'verify', call.body.token)
      if (user.email !== email) throw badLink()
      await changeUser(call, user, { verified: true, ...(call.user?.id === user.id && { owner_proved: true }) })
    },
  }),

  route('POST /api/collections/users/request-password-reset', {
    takes: { email: line(254) },
    may: { lang: language },
    limits: [{ times: 30, per: HOUR, by: 'address' }],
    async answer(call) {
      const { body, post, limit } = call
      checkEmail(body.email)
      await limit(`password of ${body.email.toLowerCase()}`, 5, HOUR)
      const user = await userByEmail(call, body.email)
      if (!user) return
      const lang = body.lang ?? user.lang
      const link = await makeLink(call, 'reset', user, user.email, lang)
      drop(post, mail('reset', user.email, lang, { link }))
    },
  }),

  route('POST /api/collections/users/confirm-password-reset', {
    takes: { token: text(2048), password: text(200), passwordConfirm: text(200) },
    async answer(call) {
      const { token, password, passwordConfirm } = call.body
      const { user, email } = await readLink(call, 'reset', token)
      if (user.email !== email) throw badLink()
      checkPassword(password, passwordConfirm)
      const { user: proved, ended } = await proveMailbox(call, user)
      await setPassword(call, proved, password)
      // the password has another one in its place
      const others = ended.filter(way => way !== 'password')
      if (others.length) return { ended: others }
    },
  }),

  route('POST /api/collections/users/request-email-change', {
    by: 'user',
    takes: { newEmail: line(254) },
    // each answer tells whether somebody has the address
    limits: [{ times: 10, per: HOUR, by: 'user' }],
    async answer(call) {
      const { user, body, post, store, limit } = call
      checkEmail(body.newEmail, 'newEmail')
      if (await userByEmail(call, body.newEmail)) throw emailTaken('newEmail')
      const letters = `letters for a new address of ${user.id}`
      await limit(letters, 1, MINUTE)
      const link = await makeLink(call, 'email', user, body.newEmail, user.lang)
      await post.send(mail('email', body.newEmail, user.lang, { link })).catch(async error => {
        await forget(store, letters)
        throw error
      })
    },
  }),

  // An account with an address proves itself by its password, one without sets its first password.
  route('POST /auth/email-confirm', {
    by: 'guest',
    takes: { token: text(2048), password: text(200), newPassword: text(200) },
    async answer(call): Promise<SignIn | { ok: true }> {
      const { body } = call
      if (call.user?.email && call.user.email === newAddress(body.token)) {
        // the link was used: its answer got lost, or the letter was opened again
        if (body.newPassword) await tryPassword(call, call.user.email, call.user, body.newPassword)
        return { ok: true }
      }
      const { user, email } = await readLink(call, 'email', body.token)
      const here = call.user?.id === user.id
      if (!here && (!user.email || user.phone_verified))
        throw refuse(403, 'login_required', '请先在本设备登录该账号 · Please sign in to this account first')
      if (here) await phoneAgain(call, user)
      const change: Partial<User> = { email, verified: true, owner_proved: true }
      if (user.email) {
        await tryPassword(call, user.email, user, body.password)
      } else {
        checkPassword(body.newPassword, body.newPassword)
        change.password = await hashPassword(body.newPassword)
      }
      const taken = refuse(400, 'email_taken', '这个邮箱已被其他账号使用 · This email is taken')
      const changed = await changeUser(call, user, change, taken)
      await endLinks(call, 'email', user.id)
      return here ? { ok: true } : signIn(call, changed)
    },
  }),
]
