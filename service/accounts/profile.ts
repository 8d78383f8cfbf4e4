/** What people change in their account, and the end of it. */
import type { UserChange } from '../../src/cloud/user_fields.ts'
import { type Field, flag, json, language, line, text } from '../http/fields.ts'
import { notFound, refuse, wrong } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { HOUR } from '../http/times.ts'
import { columnOf, type User } from '../store/rows.ts'
import { sql } from '../store/sql.ts'
import { checkPassword } from './checks.ts'
import { setPassword } from './new_password.ts'
import { tryPassword } from './password_sign_in.ts'
import { phoneNumber, phoneTaken } from './phone_numbers.ts'
import { isOfDeleted } from './sessions.ts'
import { changeUser, userRecord } from './users.ts'

const SETTINGS = 64 * 1024

/** What may be changed, and what is kept as it is sent. */
const KEPT = {
  lang: language,
  nickname: line(30),
  profile: text(500),
  emailOptOut: flag,
  aiLocalOnly: flag,
  notePrefs: json(SETTINGS),
  prefs: json(SETTINGS),
} satisfies Record<Exclude<keyof UserChange, 'phone' | 'phoneIso'>, Field<unknown>>

export const profile: Route[] = [
  route('GET /api/collections/users/records/:id', {
    by: 'user',
    async answer(call) {
      own(call)
      const record = userRecord(call.user)
      const asked = call.param('fields')
      if (!asked) return record
      return Object.fromEntries(Object.entries(record).filter(([key]) => asked.split(',').includes(key)))
    },
  }),

  route('PATCH /api/collections/users/records/:id', {
    by: 'user',
    may: {
      ...KEPT,
      phone: line(30),
      phoneIso: line(2),
      oldPassword: text(200),
      password: text(200),
      passwordConfirm: text(200),
    },
    async answer(call) {
      own(call)
      const { body } = call
      if (body.password !== undefined) return userRecord(await changePassword(call))
      const sent: Partial<Record<string, unknown>> = body
      const kept = Object.keys(KEPT).map(field => [columnOf(field), sent[field]])
      const phone = body.phone === undefined ? {} : await changedPhone(call, body.phone, body.phoneIso)
      return userRecord(await changeUser(call, call.user, { ...Object.fromEntries(kept), ...phone }))
    },
  }),

  // Everything that belongs to the account goes with it.
  route('DELETE /api/collections/users/records/:id', {
    by: 'user',
    async answer(call) {
      own(call)
      const { id, share_code: code } = call.user
      await call.store.together(async store => {
        // friends keep neither who has invited them nor links that say so
        await store.all(sql`update users set referrer = '', referred_by = '' where referred_by = ${id}`)
        await store.all(
          sql`delete from short_links where upper(params::json ->> 'ref') in (${code}, ${`U_${id.toUpperCase()}`})`,
        )
        await store.all(
          sql`insert into gone_sessions select hash, expires from sessions where user_id = ${id} on conflict do nothing`,
        )
        // devices where nobody is signed in ask for the account itself, perhaps years later
        await store.all(
          sql`insert into gone_sessions values (${call.seal(id)}, ${Number.MAX_SAFE_INTEGER}) on conflict do nothing`,
        )
        await store.all(sql`delete from users where id = ${id}`)
      })
    },
  }),

  // ids are random: whoever has one knows already that there was such an account
  route('POST /auth/gone', {
    takes: { id: line(40) },
    limits: [{ times: 120, per: HOUR, by: 'address' }],
    async answer(call) {
      const { id } = call.body
      const known = !!(await call.store.one(sql`select 1 as found from users where id = ${id}`))
      return { gone: await isOfDeleted(call, id), known }
    },
  }),

  route('POST /acct/real-name', {
    by: 'user',
    takes: { name: line(40) },
    limits: [{ times: 30, per: HOUR, by: 'user' }],
    async answer(call) {
      const user = await changeUser(call, call.user, { real_name: call.body.name })
      return { realName: user.real_name }
    },
  }),
]

async function changePassword(
  call: Call<'user', { oldPassword?: string; password?: string; passwordConfirm?: string }>,
): Promise<User> {
  const { user, body } = call
  const { oldPassword = '', password = '', passwordConfirm = '' } = body
  checkPassword(password, passwordConfirm)
  await tryPassword(call, user.email || user.id, user, oldPassword).catch(error => {
    if (error.status !== 400) throw error
    throw wrong('oldPassword', 'wrong', '当前密码不对 · Current password is incorrect')
  })
  return setPassword(call, user, password)
}

async function changedPhone(call: Call<'user'>, typed: string, iso = ''): Promise<Partial<User>> {
  const { store, user, limit } = call
  // each answer tells whether somebody has the number
  await limit(`phone number of ${user.id}`, 20, HOUR)
  if (user.phone_verified)
    throw refuse(403, 'phone_verified', '已验证的手机号需通过验证码更换 · A verified number is changed by code')
  const phone = phoneNumber(typed, iso)
  if (typed && !phone) throw wrong('phone', 'phone_invalid', '手机号格式不对 · Check the country/region and the number')
  if (phone && (await phoneTaken(store, phone, user.id)))
    throw wrong('phone', 'phone_taken', '这个号码已绑定其他账号 · Linked to another account. Sign in by phone')
  return { phone, phone_iso: phone && iso }
}

function own({ user, param }: Call<'user'>): void {
  if (param('id') !== user.id) throw notFound()
}
