import { expect, test } from 'vitest'
import { sql } from '../store/sql.ts'
import { PASSWORD, testService } from '../testing.ts'

const { call, person, letters, pass, store } = await testService()
const AUTH = { wechat: true, huawei: true, fusion: true, phoneVerify: 'aliyun' }
const auth = (more: object = {}) =>
  store.all(sql`update app_config set pub = ${JSON.stringify({ ...AUTH, ...more })} where key = 'auth'`)
await auth()
const code = () => letters.at(-1)!.code
const wechat = (name: string) => call('POST /auth/wechat', { code: name, state: 'x' })

test('a first sign-in from elsewhere waits for a number, which makes the account or finds it', async () => {
  expect((await wechat('?')).body.error).toBe('bad_code')
  const { need, bindTicket } = (await wechat('li')).body
  expect(need).toBe('phone')
  const phone = '+8613800138001'
  const bind = (ticket: string, to = phone, by = code()) =>
    call('POST /auth/bind-phone', { phone: to, code: by, bindTicket: ticket })
  await call('POST /sms/request', { phone, purpose: 'bind' })
  expect((await bind('made up')).body.error).toBe('bind_ticket_invalid')
  expect((await bind(bindTicket, phone, '000000')).status).toBe(400)
  // a code for one number opens no other
  expect((await bind(bindTicket, '+8613800138002')).status).toBe(400)
  const made = (await bind(bindTicket)).body
  expect(made).toMatchObject({ record: { phone, phoneVerified: true }, meta: { isNew: true, linked: true } })
  expect((await wechat('li')).body.record.id).toBe(made.record.id)

  // somebody else's account there does not replace it
  const other = (await wechat('wang')).body
  pass(60_000)
  await call('POST /sms/request', { phone, purpose: 'bind' })
  expect((await bind(other.bindTicket)).body.error).toBe('provider_taken')
})

test('accounts elsewhere are linked once, and the last way in stays', async () => {
  await auth({ requirePhone: false })
  const { token, record } = (await wechat('zhao')).body
  const unlink = () => call('DELETE /auth/links/wechat', undefined, token)
  expect((await unlink()).body.error).toBe('last_method')
  expect((await call('POST /auth/link/huawei', { code: 'zhao' }, token)).body).toEqual({ ok: true })
  const links = async () => (await call('GET /auth/links', undefined, token)).body.items
  expect(await links()).toEqual([{ provider: 'wechat' }, { provider: 'huawei' }])
  const { token: ann } = await person('ann@a.cn')
  expect((await call('POST /auth/link/wechat', { code: 'zhao' }, ann)).body.error).toBe('provider_taken')
  expect((await unlink()).status).toBe(200)
  expect(await links()).toEqual([{ provider: 'huawei' }])
  expect((await wechat('zhao')).body.record.id).not.toBe(record.id)
  // nor do both go that are taken off side by side
  await store.all(sql`insert into logins values ('wechat', 'second', ${record.id})`)
  const both = await Promise.all([unlink(), call('DELETE /auth/links/huawei', undefined, token)])
  expect(both.map(({ status }) => status).sort()).toEqual([200, 400])
  await auth()
})

test('the phone’s own number signs in, registers, and sets a new password, each proof once', async () => {
  const phone = '+8613900139001'
  let proofs = 0
  const proof = () => `${phone} ${proofs++}`
  const verify = (purpose: string, verifyToken = proof(), by = '') =>
    call('POST /auth/fusion/verify', { purpose, verifyToken }, by)
  expect((await call('GET /auth/fusion/status?pkg=cn.app')).body).toEqual({ on: true })
  expect((await verify('login', 'nothing')).body.error).toBe('not_pass')
  expect((await verify('reset')).body.error).toBe('no_account')
  const used = proof()
  const { reg } = (await verify('login', used)).body
  expect(reg).toMatchObject({ mask: '+86139****9001', via: 'sms' })
  expect((await verify('login', used)).body.error).toBe('replay')

  const register = (more: object) => call('POST /auth/fusion/register', { regTicket: reg.ticket, agree: true, ...more })
  expect((await register({ agree: false })).body.error).toBe('agree_required')
  expect((await register({ verifyToken: '+8613900139002' })).body.error).toBe('phone_mismatch')
  await call('POST /auth/fusion/reg-sms', { regTicket: reg.ticket })
  const made = (await register({ code: code() })).body
  expect(made).toMatchObject({ record: { phone }, meta: { isNew: true } })
  expect((await register({ verifyToken: proof() })).body.error).toBe('reg_ticket_invalid')
  // without a mailbox there is no password to set
  expect((await verify('reset')).body.record.id).toBe(made.record.id)

  await store.all(sql`update users set email = 'own@a.cn', verified = true where id = ${made.record.id}`)
  const { ticket } = (await verify('reset')).body.reset
  const reset = (password: string) => call('POST /auth/fusion/reset', { ticket, password })
  expect((await reset('short')).body.error).toBe('bad_password')
  expect((await reset(PASSWORD)).status).toBe(200)
  expect((await reset(PASSWORD)).body.error).toBe('reset_ticket_invalid')
  expect((await call('POST /api/collections/users/auth-refresh', {}, made.token)).status).toBe(401)

  // whoever proves the mailbox takes a stranger's number off, and with it what that number has begun
  const begun = (await verify('reset')).body.reset.ticket
  await store.all(sql`update users set phone = '', phone_verified = false where id = ${made.record.id}`)
  const late = await call('POST /auth/fusion/reset', { ticket: begun, password: PASSWORD })
  expect(late.body.error).toBe('reset_ticket_invalid')
})
