/** Signing in with an account at another provider, and linking such accounts. */
import type { PhoneNeeded, Provider, SignIn } from '../../src/cloud/wire.ts'
import { language, line, oneOf, text } from '../http/fields.ts'
import { askPartner, notConfigured } from '../http/partners.ts'
import { refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { smsOn } from '../records/config.ts'
import type { User } from '../store/rows.ts'
import { sql } from '../store/sql.ts'
import { referredBy } from './referrers.ts'
import { signIn } from './sessions.ts'
import { endTicket, makeTicket, readTicket, TICKET } from './tickets.ts'
import { asFound, changedHands, isTaken, makeUser, userByPhone, userWithNumber } from './users.ts'

const PROVIDERS = ['wechat', 'huawei'] as const
const provider = oneOf(...PROVIDERS)
const A_FEW = [{ times: 60, per: HOUR, by: 'address' }] as const

export const providers: Route[] = [
  ...PROVIDERS.map(name =>
    route(`POST /auth/${name}`, {
      takes: { code: text(2048), ref: line(200) },
      may: { lang: language },
      limits: [...A_FEW],
      async answer(call): Promise<SignIn | PhoneNeeded> {
        const { code, ref, lang = 'zh' } = call.body
        const person = await vouched(call, name, code)
        const known = await linkedUser(call, name, person.id)
        if (known) return signIn(call, known)
        if ((await smsOn(call)) && (await call.config('auth')).requirePhone !== false) {
          const proved = { provider: name, subject: person.id, nick: person.nick }
          const bindTicket = await makeTicket(call, 'bind', proved)
          return { need: 'phone', bindTicket, exp: call.now() + TICKET, nick: person.nick }
        }
        const { referrer, meta } = await referredBy(call.store, ref)
        const user = (await makeUser(call, { nickname: person.nick, lang, ...referrer }))!
        await link(call, user, name, person.id)
        return signIn(call, user, { ...meta, isNew: true, via: name, linked: true })
      },
    }),
  ),

  route('GET /auth/links', {
    by: 'user',
    answer: async ({ store, user }) => ({
      items: await store.all<{ provider: Provider }>(
        sql`select provider from logins where user_id = ${user.id} order by provider desc`,
      ),
    }),
  }),

  route('POST /auth/link/:provider', {
    by: 'user',
    takes: { code: text(2048) },
    limits: [{ times: 20, per: HOUR, by: 'user' }],
    async answer(call) {
      const name = provider(call.param('provider'), 'provider')
      const person = await vouched(call, name, call.body.code)
      await link(call, call.user, name, person.id)
      return { ok: true }
    },
  }),

  route('DELETE /auth/links/:provider', {
    by: 'user',
    async answer({ store, user, param }) {
      const name = provider(param('provider'), 'provider')
      // whoever has neither a mailbox nor a number that are proved would have no way back; looked at where it is done
      const ways = sql`(${user.phone_verified} or ${user.verified} or
        (select count(*) from logins where user_id = ${user.id}) > 1)`
      const gone = await store.together(async db => {
        // one after the other: of two that go side by side, each would find the other still there
        await db.all(sql`select id from users where id = ${user.id} for no key update`)
        return db.one(
          sql`delete from logins where user_id = ${user.id} and provider = ${name} and ${ways} returning provider`,
        )
      })
      if (!gone && (await store.one(sql`select 1 as is from logins where user_id = ${user.id} and provider = ${name}`)))
        throw refuse(400, 'last_method', '至少要保留一种登录方式 · Keep at least one way to sign in')
      return { ok: true }
    },
  }),
]

async function vouched(call: Call, name: Provider, code: string): Promise<{ id: string; nick: string }> {
  const ask = call.partners?.person
  if (!ask || (await call.config('auth'))[name] !== true) throw notConfigured()
  const person = await askPartner(ask(name, code))
  if (!person) throw refuse(400, 'bad_code', '授权已失效，请重试 · This authorisation has expired')
  return { id: person.id, nick: [...person.nick].slice(0, 30).join('') }
}

function linkedUser({ store }: Call, name: string, subject: string): Promise<User | undefined> {
  return store.one<User>(sql`
    select users.* from logins join users on users.id = user_id where provider = ${name} and subject = ${subject}`)
}

/** Each account has one of each provider, and each account there belongs to one here. */
async function link({ store }: Call, user: User, name: string, subject: string): Promise<void> {
  const made = await store
    .one(sql`
      insert into logins select ${name}::text, ${subject}::text, id from users where ${asFound(user)} for share
      on conflict (user_id, provider) do update set subject = excluded.subject returning subject`)
    .catch(error => {
      throw isTaken(error) ? refuse(400, 'provider_taken', '已绑定其他账号 · Linked to another account already') : error
    })
  if (!made) throw changedHands()
}

/** The second step of a first sign-in: the number has just been proved, and leads to its account or makes one. */
export async function signInWithNumber(call: Call, ticket: string, phone: string, ref: string, lang: string) {
  const proved = await readTicket(call, 'bind', ticket)
  const known = await userByPhone(call, phone)
  if (known) {
    const other = await call.store.one<{ subject: string }>(
      sql`select subject from logins where user_id = ${known.id} and provider = ${proved.provider}`,
    )
    if (other && other.subject !== proved.subject)
      throw refuse(400, 'provider_taken', '这个手机号已绑定其他账号 · This number is linked to another account')
  }
  await endTicket(call, 'bind', ticket)
  const { user, said } = await userWithNumber(call, phone, ref, { nickname: proved.nick, lang })
  await link(call, user, proved.provider, proved.subject)
  return signIn(call, user, { ...said, via: proved.provider, linked: true })
}

/** Nothing else opens the account any more: for a mailbox that has just been proved by somebody else. */
export async function endLogins({ store }: Pick<Call, 'store'>, userId: string): Promise<Provider[]> {
  const ended = await store.all<{ provider: Provider }>(
    sql`delete from logins where user_id = ${userId} returning provider`,
  )
  return ended.map(({ provider }) => provider)
}
