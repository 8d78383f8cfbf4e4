/** Phone numbers: signing in by SMS, binding a number, and proving it again before the account's keys change. */
import type { PhoneBound, SignIn } from '../../src/cloud/wire.ts'
import { language, line, text } from '../http/fields.ts'
import { counted, countUp, tooOften } from '../http/limits.ts'
import { refuse, signInFirst } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR, MINUTE } from '../http/times.ts'
import { sms } from '../post/letters.ts'
import { smsOn } from '../records/config.ts'
import type { User } from '../store/rows.ts'
import { sendCode, useCode } from './codes.ts'
import { phoneNumber } from './phone_numbers.ts'
import { signInWithNumber } from './providers.ts'
import { signIn } from './sessions.ts'
import { readTicket } from './tickets.ts'
import { changeUser, userWithNumber } from './users.ts'

/** How long a number that was proved again opens what it guards. */
const PROVED_FOR = 15 * MINUTE

export const phone: Route[] = [
  route('GET /sms/status', {
    answer: async call => ({ on: await smsOn(call) }),
  }),

  route('POST /sms/request', {
    by: 'guest',
    takes: { phone: line(30) },
    may: { lang: language },
    limits: [{ times: 20, per: HOUR, by: 'address' }],
    async answer(call) {
      return textCode(call, 'phone', readPhone(call.body.phone), call.body.lang ?? 'zh')
    },
  }),

  route('POST /sms/verify', {
    by: 'user',
    takes: { phone: line(30), code: line(8) },
    answer: call => bindByCode(call, call.body),
  }),

  // A number that nobody has proved yet makes a new account.
  route('POST /auth/sms-login', {
    takes: { phone: line(30), code: line(8), ref: line(200) },
    may: { lang: language },
    limits: [{ times: 60, per: HOUR, by: 'address' }],
    async answer(call): Promise<SignIn> {
      const { code, ref, lang = 'zh' } = call.body
      const number = readPhone(call.body.phone)
      await useCode(call, 'phone', { to: number }, code)
      const { user, said } = await userWithNumber(call, number, ref, { lang })
      return signIn(call, user, said)
    },
  }),

  route('POST /auth/bind-phone', {
    by: 'guest',
    takes: { phone: line(30), code: line(8), bindTicket: text(200), ref: line(200) },
    may: { lang: language },
    limits: [{ times: 60, per: HOUR, by: 'address' }],
    async answer(call): Promise<SignIn | PhoneBound> {
      const { bindTicket, code, ref, lang = 'zh' } = call.body
      const number = readPhone(call.body.phone)
      if (bindTicket) {
        await readTicket(call, 'bind', bindTicket)
        await useCode(call, 'phone', { to: number }, code)
        return signInWithNumber(call, bindTicket, number, ref, lang)
      }
      if (!call.user) throw signInFirst()
      return bindByCode({ ...call, user: call.user }, call.body)
    },
  }),

  route('POST /acct/pwset/sms-send', {
    by: 'user',
    may: { lang: language },
    limits: [{ times: 10, per: HOUR, by: 'user' }],
    async answer(call) {
      if (!(await stepNeeded(call, call.user))) throw noStep()
      return textCode(call, 'phone again', call.user.phone, call.body.lang ?? call.user.lang)
    },
  }),

  route('POST /acct/pwset/sms-verify', {
    by: 'user',
    takes: { code: line(8) },
    async answer(call) {
      if (!(await stepNeeded(call, call.user))) throw noStep()
      await useCode(call, 'phone again', { to: call.user.phone }, call.body.code)
      await countUp(call.store, proved(call), PROVED_FOR, call.now())
      return { ok: true }
    },
  }),
]

/** Fails when the account has a proved number and this session has not proved it again a short while ago. */
export async function phoneAgain(call: Call, user: User): Promise<void> {
  if (await stepNeeded(call, user))
    throw refuse(403, 'need_sms', '请先验证绑定的手机号 · Please verify your current phone first')
}

async function stepNeeded(call: Call, user: User): Promise<boolean> {
  if (!user.phone_verified || !(await smsOn(call))) return false
  return (await counted(call.store, proved(call), call.now())).times === 0
}

const proved = ({ seal, token }: Call) => `phone proved by ${seal(token)}`
const noStep = () => refuse(409, 'not_needed', '不需要这一步 · This step is not needed')

export async function textCode(call: Call, purpose: 'phone' | 'phone again', to: string, lang: string) {
  if (!(await smsOn(call))) throw refuse(503, 'sms_not_configured', '短信暂时用不了 · Text messages are not available')
  const { reused, retryAfter } = await sendCode(call, purpose, to, 8, code => sms(to, lang, code))
  if (reused) throw tooOften(retryAfter)
  return { resendSec: retryAfter }
}

function readPhone(typed: string): string {
  const number = phoneNumber(typed)
  if (!number) throw refuse(400, 'bad_phone', '请填写正确的手机号 · Please check the phone number')
  return number
}

async function bindByCode(call: Call<'user'>, { phone, code }: { phone: string; code: string }): Promise<PhoneBound> {
  const number = readPhone(phone)
  if (!isBound(call.user, number)) {
    await phoneAgain(call, call.user)
    await useCode(call, 'phone', { to: number }, code)
  }
  return bindNumber(call, number)
}

/** It was proved before: whoever got no answer to that has nothing more to prove. */
export const isBound = ({ phone, phone_verified }: User, number: string) => phone_verified && phone === number

/** The number was proved: it belongs to the user now. */
export async function bindNumber(call: Call<'user'>, number: string): Promise<PhoneBound> {
  const taken = refuse(400, 'phone_taken', '这个号码已绑定其他账号 · Linked to another account. Sign in by phone')
  const { phone, phone_verified } = await changeUser(call, call.user, { phone: number, phone_verified: true }, taken)
  return { ok: true, phone, phoneVerified: phone_verified }
}
