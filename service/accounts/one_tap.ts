/** The phone's own number, which its carrier verifies: signing in, registering, binding it, and a new password. */
import type { OneTapAnswer, OneTapParameters, SignIn } from '../../src/cloud/wire.ts'
import { flag, language, line, oneOf, text } from '../http/fields.ts'
import { countUp } from '../http/limits.ts'
import { askPartner, notConfigured } from '../http/partners.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { DAY, HOUR } from '../http/times.ts'
import { smsOn } from '../records/config.ts'
import { checkPassword } from './checks.ts'
import { useCode } from './codes.ts'
import { setPassword } from './new_password.ts'
import { bindNumber, isBound, phoneAgain, textCode } from './phone.ts'
import { phoneNumber } from './phone_numbers.ts'
import { signInWithNumber } from './providers.ts'
import { signIn } from './sessions.ts'
import { endTicket, makeTicket, readTicket, ticketGone } from './tickets.ts'
import { userByPhone, userWithNumber } from './users.ts'

const purpose = oneOf('login', 'register', 'bind', 'reset')
const verified = oneOf('login', 'bind', 'reset', 'ping')
const PER_ADDRESS = { times: 60, per: HOUR, by: 'address' } as const

export const oneTap: Route[] = [
  route('GET /auth/fusion/status', { answer: async call => ({ on: await offered(call) }) }),

  route('POST /auth/fusion/token', {
    takes: { pkg: line(100), purpose, regTicket: text(200) },
    limits: [PER_ADDRESS],
    async answer(call): Promise<OneTapParameters> {
      const { partners, body } = call
      if (!(await offered(call)) || !partners?.parameters) throw notConfigured()
      if (body.purpose === 'register') await readTicket(call, 'reg', body.regTicket)
      return askPartner(partners.parameters(body.pkg))
    },
  }),

  route('POST /auth/fusion/verify', {
    by: 'guest',
    takes: { purpose: verified, verifyToken: text(4096), bindTicket: text(200), ref: line(200), node: line(60) },
    may: { lang: language },
    limits: [PER_ADDRESS],
    async answer(call): Promise<OneTapAnswer | { ok: true }> {
      const { verifyToken, bindTicket, ref, lang = 'zh' } = call.body
      if (call.body.purpose === 'ping') return { ok: true }
      const phone = await provedNumber(call, verifyToken)
      if (call.body.purpose === 'bind') {
        if (bindTicket) return signInWithNumber(call, bindTicket, phone, ref, lang)
        const { user } = call
        if (!user) throw refuse(401, 'login_required', '请先登录 · Please sign in')
        if (!isBound(user, phone)) await phoneAgain(call, user)
        return bindNumber({ ...call, user }, phone)
      }
      const user = await userByPhone(call, phone)
      if (call.body.purpose === 'login') {
        if (user) return signIn(call, user, { via: 'fusion' })
        const ticket = await makeTicket(call, 'reg', { phone })
        const via = (await smsOn(call)) ? 'sms' : 'sdk'
        return { need: 'register', reg: { ticket, mask: masked(phone), phone, via } }
      }
      if (!user) throw refuse(404, 'no_account', '这个号码还没有注册 · This number has no account')
      if (!user.email) return signIn(call, user, { via: 'fusion' })
      return { reset: { ticket: await makeTicket(call, 'reset', { phone }), email: user.email } }
    },
  }),

  route('POST /auth/fusion/reg-sms', {
    takes: { regTicket: text(200) },
    may: { lang: language },
    limits: [{ times: 20, per: HOUR, by: 'address' }],
    async answer(call) {
      const { phone } = await readTicket(call, 'reg', call.body.regTicket)
      return textCode(call, 'phone', phone, call.body.lang ?? 'zh')
    },
  }),

  route('POST /auth/fusion/register', {
    takes: {
      regTicket: text(200),
      agree: flag,
      verifyToken: text(4096),
      code: line(8),
      ref: line(200),
      node: line(60),
    },
    may: { lang: language },
    limits: [PER_ADDRESS],
    async answer(call): Promise<SignIn> {
      const { regTicket, agree, verifyToken, code, ref, lang = 'zh' } = call.body
      if (!agree) throw refuse(400, 'agree_required', '请先勾选同意条款 · Please agree to the terms first')
      const { phone } = await readTicket(call, 'reg', regTicket)
      if (code) await useCode(call, 'phone', { to: phone }, code)
      else if ((await provedNumber(call, verifyToken)) !== phone)
        throw refuse(400, 'phone_mismatch', '验证的号码不一致 · Another number was verified')
      await endTicket(call, 'reg', regTicket)
      const { user, said } = await userWithNumber(call, phone, ref, { lang })
      return signIn(call, user, { ...said, via: 'fusion' })
    },
  }),

  route('POST /auth/fusion/reset', {
    takes: { ticket: text(200), password: text(200) },
    limits: [PER_ADDRESS],
    async answer(call) {
      const { ticket, password } = call.body
      const { phone } = await readTicket(call, 'reset', ticket)
      try {
        checkPassword(password, password)
      } catch {
        throw refuse(400, 'bad_password', '密码至少 8 位 · At least 8 characters')
      }
      await endTicket(call, 'reset', ticket)
      // looked up now: whoever has proved the mailbox meanwhile may have taken a stranger's number off
      const user = await userByPhone(call, phone)
      if (!user) throw ticketGone('reset')
      await setPassword(call, user, password)
      return { ok: true }
    },
  }),

  // How verifications went on devices; nobody reads it yet.
  route('POST /fz/diag', { answer: async () => {} }),
]

async function offered({ partners, config }: Pick<Call, 'partners' | 'config'>): Promise<boolean> {
  return !!partners?.number && (await config('auth')).fusion === true
}

/** The number that a token proves, once. */
async function provedNumber(call: Call, token: string): Promise<string> {
  const { partners, store, seal, now } = call
  if (!(await offered(call)) || !partners?.number) throw notConfigured()
  const { times } = await countUp(store, `one-tap ${seal(token)}`, DAY, now())
  if (times > 1) throw refuse(400, 'replay', '验证已失效，请重新验证 · This verification was used already')
  const number = phoneNumber((await askPartner(partners.number(token))) ?? '')
  if (!number) throw refuse(400, 'not_pass', '本机号码验证没通过 · The number was not verified')
  return number
}

const masked = (phone: string) => `${phone.slice(0, -8)}****${phone.slice(-4)}`
