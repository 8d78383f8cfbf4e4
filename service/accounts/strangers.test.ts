import { expect, test, vi } from 'vitest'
import type { Tools } from '../http/route.ts'
import type { User } from '../store/rows.ts'
import { sql } from '../store/sql.ts'
import { PASSWORD, testService } from '../testing.ts'
import { changeUser } from './users.ts'

const { app, call, register, person, signIn, letters, pass, store } = await testService()
const users = (what: string) => `POST /api/collections/users/${what}`
const token = () => letters.at(-1)!.link!.split('=')[1]!
const at = (network: string) => ({ 'X-Test-Address': network })
const renew = async (session: string) => (await call(users('auth-refresh'), {}, session)).status
async function codeFor(email: string) {
  const { otpId } = (await call(users('request-otp'), { email })).body
  const code = letters.at(-1)!.code
  return (password = code, network = 'here') => call(users('auth-with-otp'), { otpId, password }, '', at(network))
}

test('who has registered a foreign address is out as soon as its owner signs in', async () => {
  const { token: session, record } = await person('victim@a.cn')
  // a phone of the stranger's would open the account as well
  await store.all(sql`update users set phone = '+8613700137000', phone_verified = true where id = ${record.id}`)
  await call(users('request-verification'), { email: 'victim@a.cn' })
  expect((await call(users('confirm-verification'), { token: token() })).status).toBe(204)
  const owner = (await (await codeFor('victim@a.cn'))()).body
  expect(owner).toMatchObject({
    record: { verified: true, phone: '', hasPassword: false },
    meta: { ended: ['password', 'phone'] },
  })
  expect(await renew(session)).toBe(401)
  expect((await signIn('victim@a.cn')).status).toBe(400)
  // the owner stays, also when they sign in once more
  pass(60_000)
  await (await codeFor('victim@a.cn'))()
  expect(await renew(owner.token)).toBe(200)
})

test('whoever sets a new password by mail learns what else has ended', async () => {
  const { record } = await person('reset@a.cn')
  await store.all(sql`update users set phone = '+8613700137005', phone_verified = true where id = ${record.id}`)
  await store.all(sql`insert into logins values ('wechat', 'someone', ${record.id})`)
  const password = { password: 'battery staple', passwordConfirm: 'battery staple' }
  const reset = async () => {
    await call(users('request-password-reset'), { email: 'reset@a.cn' })
    return call(users('confirm-password-reset'), { token: token(), ...password })
  }
  expect((await reset()).body).toEqual({ ended: ['phone', 'wechat'] })
  expect((await reset()).status).toBe(204)
})

test('whose mailbox was proved where they are signed in keeps password and sessions', async () => {
  const { token: session } = await person('self@a.cn')
  await call(users('request-verification'), { email: 'self@a.cn' })
  // the letter was opened in another browser, before they have signed in there
  await call(users('confirm-verification'), { token: token() })
  await call(users('confirm-verification'), { token: token() }, session)
  await (await codeFor('self@a.cn'))()
  expect([await renew(session), (await signIn('self@a.cn')).status]).toEqual([200, 200])
})

test('who has made the account and reads its mail keeps every way in', async () => {
  const { token: session, record } = await person('mine@a.cn')
  // the link was opened in the phone's browser, which knows nothing of the app's session
  await call(users('request-verification'), { email: 'mine@a.cn' })
  await call(users('confirm-verification'), { token: token() })
  expect(record.ownerProved).toBe(false)
  const prove = (code = letters.findLast(({ code }) => code)!.code, by = session) =>
    call('POST /acct/mailbox/prove', { code }, by)
  expect((await call('POST /acct/mailbox/send', {}, session)).body).toEqual({ resendSec: 60 })
  // the code is for the account that has asked for it
  const { token: stranger } = await person('other@a.cn')
  expect((await prove(undefined, stranger)).status).toBe(400)
  expect((await prove('000000')).status).toBe(400)
  expect((await prove()).body).toMatchObject({ verified: true, ownerProved: true })
  expect((await call('POST /acct/mailbox/send', {}, session)).status).toBe(409)

  await store.all(sql`update users set phone = '+8613700137001', phone_verified = true where id = ${record.id}`)
  const again = (await (await codeFor('mine@a.cn'))()).body
  expect([again.record.phone, again.meta]).toEqual(['+8613700137001', undefined])
  expect([await renew(session), (await signIn('mine@a.cn')).status]).toEqual([200, 200])
})

test('what a stranger has begun before the owner came opens nothing afterwards', async () => {
  const { record } = await person('slow@a.cn')
  const found = (await store.one<User>(sql`select * from users where id = ${record.id}`))!
  await (await codeFor('slow@a.cn'))()
  const tools = { store } as Tools
  for (const key of [{ phone: '+8613700137009', phone_verified: true }, { password: 'theirs' }])
    await expect(changeUser(tools, found, key)).rejects.toMatchObject({ status: 409 })
})

test('a stranger proves no mailbox with a code for signing in, nor by guessing', async () => {
  const { token: session } = await person('theirs@a.cn')
  await call(users('request-otp'), { email: 'theirs@a.cn' })
  const prove = (code: string, from = 'here') => call('POST /acct/mailbox/prove', { code }, session, at(from))
  expect((await prove(letters.at(-1)!.code!)).status).toBe(400)
  let refused = 0
  for (let i = 0; i < 15; i++) {
    pass(10 * 60_000)
    await call('POST /acct/mailbox/send', {}, session)
    for (let j = 0; j < 5; j++) if ((await prove('wrong', `network ${j}`)).body.error === 'codes_locked') refused++
  }
  expect(refused).toBeGreaterThan(20)
})

test('strangers who guess do not keep out who has signed in from here before', async () => {
  await register('known@a.cn')
  await signIn('known@a.cn', PASSWORD, 'home')
  for (let i = 0; i < 45; i++) await signIn('known@a.cn', 'wrong', `stranger ${i % 9}`)
  expect((await signIn('known@a.cn', PASSWORD, 'elsewhere')).status).toBe(429)
  expect((await signIn('known@a.cn', PASSWORD, 'home')).status).toBe(200)

  // nor when they guess codes: new ones give them no more tries on that day
  let use = await codeFor('known@a.cn')
  for (let i = 0; i < 51; i++) await use('wrong', `stranger ${i % 11}`)
  expect((await use(undefined, 'elsewhere')).body.error).toBe('codes_locked')
  pass(61_000)
  use = await codeFor('known@a.cn')
  expect((await use(undefined, 'elsewhere')).status).toBe(429)
  expect((await use(undefined, 'home')).status).toBe(200)

  // nor do those who ask for codes until there are no more
  const ask = (network: string) => call(users('request-otp'), { email: 'known@a.cn' }, '', at(network))
  for (let i = 0; i < 13; i++) {
    pass(61_000)
    await ask('stranger')
  }
  pass(10 * 60_000)
  expect((await ask('stranger')).status).toBe(429)
  expect((await ask('home')).body.reused).toBe(false)
})

test('a stranger who registers an address again and again fills no mailbox, and its owner gets a letter', async () => {
  const before = letters.length
  for (let i = 0; i < 10; i++) {
    const { token: session, record } = await person(i % 2 ? 'full@a.cn' : 'Full@a.cn')
    await call(`DELETE /api/collections/users/records/${record.id}`, undefined, session)
  }
  expect(letters.length - before).toBe(6)
  await register('full@a.cn')
  pass(10_000)
  await call(users('request-verification'), { email: 'full@a.cn' })
  expect(letters.length - before).toBe(7)
  expect((await call(users('confirm-verification'), { token: token() })).status).toBe(204)
})

test('a new password ends the links to set another one', async () => {
  const { token: session, record } = await person('read@a.cn')
  await call(users('request-password-reset'), { email: 'read@a.cn' })
  const password = { password: 'battery staple', passwordConfirm: 'battery staple' }
  const account = `PATCH /api/collections/users/records/${record.id}`
  expect((await call(account, { oldPassword: PASSWORD, ...password }, session)).status).toBe(200)
  expect((await call(users('confirm-password-reset'), { token: token(), ...password })).body.error).toBe('bad_token')
})

test('who knows the old password sets no other one with a call that was begun before it changed', async () => {
  const { token: owner, record } = await person('thief@a.cn')
  const { token: thief } = (await signIn('thief@a.cn')).body
  const path = `/api/collections/users/records/${record.id}`
  const toPassword = (password: string) =>
    JSON.stringify({ oldPassword: PASSWORD, password, passwordConfirm: password })
  const sent = new TextEncoder().encode(toPassword('set by the thief'))
  let finish = () => {}
  const body = new ReadableStream({
    start(out) {
      finish = () => {
        out.enqueue(sent)
        out.close()
      }
    },
  })
  const headers = { Authorization: thief, 'Content-Length': String(sent.length) }
  const slow = app.request(path, { method: 'PATCH', headers, body, duplex: 'half' } as RequestInit)
  expect((await call(`PATCH ${path}`, JSON.parse(toPassword('battery staple')), owner)).status).toBe(200)
  finish()
  expect((await slow).status).toBe(401)
  expect((await signIn('thief@a.cn', 'battery staple')).status).toBe(200)

  // nor with one that was a moment away from its end
  const found = (await store.one<User>(sql`select * from users where id = ${record.id}`))!
  const theirs = { password: 'theirs' }
  const cases: [before: Partial<User>, key: Partial<User>][] = [
    [{ password: 'the old one' }, theirs],
    [{ password: 'the old one' }, { email: 'theirs@b.cn' }],
    // they read the mailbox that the owner has just left
    [{ email: 'left@a.cn' }, theirs],
    // a number that is only named would count as the one that was just proved
    [{ phone_verified: !found.phone_verified }, { phone: '+8613700137010' }],
  ]
  for (const [before, key] of cases)
    await expect(changeUser({ store } as Tools, { ...found, ...before }, key)).rejects.toMatchObject({ status: 409 })
})

test('a key changes only together with the end of what the former one has opened', async () => {
  const { token: session, record } = await person('half@a.cn')
  const own = await codeFor('half@a.cn')
  await store.all(
    sql`create function fail() returns trigger language plpgsql as 'begin raise exception ''the disk is gone''; end'`,
  )
  await store.all(sql`create trigger fail before delete on sessions for each row execute function fail()`)
  const change = { oldPassword: PASSWORD, password: 'battery staple', passwordConfirm: 'battery staple' }
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect((await call(`PATCH /api/collections/users/records/${record.id}`, change, session)).status).toBe(500)
  expect((await own()).status).toBe(500)
  log.mockRestore()
  await store.all(sql`drop trigger fail on sessions`)
  const { body } = await signIn('half@a.cn')
  expect(body.record).toMatchObject({ hasPassword: true, ownerProved: false })
})

test('signing out ends the session, and no other', async () => {
  const { token: one } = await person('out@a.cn')
  const { token: other } = (await signIn('out@a.cn')).body
  expect((await call('POST /auth/sign-out', {}, one)).status).toBe(200)
  expect([await renew(one), await renew(other)]).toEqual([401, 200])
  const { token: third } = (await signIn('out@a.cn')).body
  expect((await call('POST /auth/sign-out-others', {}, third)).status).toBe(204)
  expect([await renew(other), await renew(third)]).toEqual([401, 200])
})
