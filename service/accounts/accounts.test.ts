/*
 * Plays through the ways into an account and out of it by sending requests to a test service and
 * comparing the answers. All tests but the one with the failing sender share one service with its
 * store, clock and list of letters, and nothing is reset between them. That is why each test uses
 * addresses of its own. `pass` moves the clock on instead of waiting, which later tests feel too.
 * Codes and links are read from the newest letter, so a helper that calls `letters.at(-1)` depends
 * on what was sent last.
 */
import { expect, test, vi } from 'vitest'
import { USER_FIELDS } from '../../src/cloud/user_fields.ts'
import { sql } from '../store/sql.ts'
import { PASSWORD, testService } from '../testing.ts'

const { call, register, person, signIn, letters, pass, store } = await testService()
const users = (what: string) => `POST /api/collections/users/${what}`
const token = () => letters.at(-1)!.link!.split('=')[1]!
/**
 * Replaces the whole `pub` value of the row, not just this one setting, and stays in force for the
 * tests that follow.
 */
const sms = (on: boolean) =>
  store.all(
    sql`update app_config set pub = ${JSON.stringify({ phoneVerify: on ? 'aliyun' : 'none' })} where key = 'auth'`,
  )

test('a mailed code signs in once, and not after five wrong tries', async () => {
  await register('code@a.cn')
  const ask = async (email: string) => (await call(users('request-otp'), { email, lang: 'en' })).body
  const first = await ask('Code@a.cn')
  expect(first).toMatchObject({ reused: false, retryAfter: 60 })
  const { code, subject } = letters.at(-1)!
  expect(subject).toContain(`${code} · Your sign-in code`)
  pass(20_000)
  // The other spelling finds the same code, since the route lowers the address first. Of the 60
  // seconds' pause 20 are over, which leaves 40, and no second letter goes out.
  expect(await ask('code@a.cn')).toEqual({ otpId: first.otpId, reused: true, retryAfter: 40 })

  const use = (otpId: string, password: string) => call(users('auth-with-otp'), { otpId, password })
  const signedIn = await use(first.otpId, code!)
  expect(signedIn.body.record).toMatchObject({ email: 'code@a.cn', verified: true })
  expect((await use(first.otpId, code!)).body.error).toBe('code_invalid')

  pass(60_000)
  const { otpId } = await ask('code@a.cn')
  // Each try is counted before the code is compared. The five wrong ones use up the five allowed,
  // so the sixth is refused with 429 although its code is right.
  for (let i = 0; i < 5; i++) expect((await use(otpId, 'wrong')).status).toBe(400)
  expect((await use(otpId, letters.at(-1)!.code!)).status).toBe(429)

  // nothing tells that this address has no account
  const sent = letters.length
  // A code is made and stored for this address as well, which gives the same answer as for a real
  // account. Only the letter is left out.
  expect(await ask('nobody@a.cn')).toMatchObject({ reused: false, retryAfter: 60 })
  expect(letters.length).toBe(sent)
})

test('who asks for codes without end does not keep the owner out', async () => {
  await register('flood@a.cn')
  const ask = async (from: string) =>
    (await call(users('request-otp'), { email: 'flood@a.cn' }, '', { 'X-Test-Address': from })).body
  // Only the first of the 20 makes a code. The others come within its minute, get the same one
  // back and do not count towards the 12 an hour for this address. A second and a third sender
  // keep each below the route's own 30 an hour.
  for (let i = 0; i < 20; i++) await ask('flooder')
  // One code is counted already, so eleven rounds bring the count to 12 and still send. The
  // twelfth round is number 13 and gets the last code back, by then a minute old.
  for (let i = 0; i < 12; i++) {
    pass(60_000)
    await ask('another flooder')
  }
  const sent = letters.length
  // Number 14 in the hour is over the limit too, but the last code holds for ten minutes and about
  // nine are left. The owner is given its id instead of a refusal.
  const { otpId, reused } = await ask('owner')
  expect([letters.length, reused]).toEqual([sent, true])
  expect((await call(users('auth-with-otp'), { otpId, password: letters.at(-1)!.code })).status).toBe(200)
})

test('who registered an address long before its owner came is out with the first code', async () => {
  const { token: session } = await person('owner@a.cn')
  pass(2 * 86_400_000)
  const { otpId } = (await call(users('request-otp'), { email: 'owner@a.cn' })).body
  const code = letters.at(-1)!.code
  expect((await call(users('auth-with-otp'), { otpId, password: code })).body.record.verified).toBe(true)
  // Signing in by code has ended what the first person had: their session here, and the password
  // in the next line.
  expect((await call(users('auth-refresh'), {}, session)).status).toBe(401)
  expect((await signIn('owner@a.cn')).status).toBe(400)
})

test('the verification link works until it expires, also twice', async () => {
  await register('v@a.cn')
  expect(letters.at(-1)!.link).toMatch(/^https:\/\/app\.example\/#qw-verify=[\w.-]{20,2048}$/)
  // the app asks for it right afterwards, if it has heard of the account
  const sent = letters.length
  await call(users('request-verification'), { email: 'v@a.cn' })
  expect(letters.length).toBe(sent)
  // Ten seconds after the registration a request is no longer taken for the app's automatic one,
  // as the route skips only what is younger than that.
  pass(10_000)
  await call(users('request-password-reset'), { email: 'v@a.cn', lang: 'en' })
  expect(letters.at(-1)!.link).toContain('https://app.example/?lang=en#qw-reset=')
  // Asked without a language, so that the link carries none and `token()` can read it. It also
  // makes this the newest letter, after the one for the password.
  await call(users('request-verification'), { email: 'v@a.cn' })
  const claims = JSON.parse(Buffer.from(token().split('.')[1]!, 'base64url').toString())
  expect(claims).toMatchObject({ email: 'v@a.cn' })
  const confirm = () => call(users('confirm-verification'), { token: token() })
  expect([(await confirm()).status, (await confirm()).status]).toEqual([204, 204])
  expect((await signIn('v@a.cn')).body.record.verified).toBe(true)
  // A link for verifying lasts three days and must expire later than now, so at exactly three days
  // it is already over.
  pass(3 * 86_400_000)
  expect((await confirm()).body.error).toBe('bad_token')
})

test('a forgotten password is set anew once, unlocks the account and ends its sessions', async () => {
  const { token: session } = await person('f@a.cn')
  for (let i = 0; i < 9; i++) await signIn('f@a.cn', 'wrong')
  expect((await signIn('f@a.cn')).status).toBe(429)
  await call(users('request-password-reset'), { email: 'f@a.cn' })
  const reset = (password: string) =>
    call(users('confirm-password-reset'), { token: token(), password, passwordConfirm: password })
  // The password is checked after the link is read but before anything is changed, so the same
  // link still serves for the next try.
  expect((await reset('short')).body.data.password.code).toBe('too_short')
  // 204 means an empty answer: no way of signing in other than the old password was ended, and
  // that one is left out of the list because a new one replaces it.
  expect((await reset('another one')).status).toBe(204)
  expect((await reset('a third one')).body.error).toBe('bad_token')
  expect((await signIn('f@a.cn', 'another one')).status).toBe(200)
  expect((await call(users('auth-refresh'), {}, session)).status).toBe(401)
})

test('a new address is confirmed from its own mailbox, with the password', async () => {
  await register('taken@a.cn')
  const { token: session, record } = await person('old@a.cn')
  const ask = (newEmail: string) => call(users('request-email-change'), { newEmail }, session)
  expect((await ask('Taken@a.cn')).body.data.newEmail.code).toBe('validation_not_unique')
  expect((await ask('new@a.cn')).status).toBe(204)
  // One letter a minute is allowed. The refused address above did not count, since that check
  // comes before the limit.
  expect((await ask('new@a.cn')).status).toBe(429)
  const confirm = (password: string, by = '') => call('POST /auth/email-confirm', { token: token(), password }, by)
  // A wrong password stops the route before the address is changed and the link deleted, so the
  // link can be used below.
  expect((await confirm('wrong', session)).status).toBe(400)
  // on a device that is not signed in the link signs in
  const there = await confirm(PASSWORD)
  expect(there.body.record).toMatchObject({ id: record.id, email: 'new@a.cn', verified: true })
  // opened once more, it has nothing left to do for its user, and is of no use to anybody else
  expect((await confirm(PASSWORD, session)).body).toEqual({ ok: true })
  // The link was deleted when it was used. The signed-in user gets an answer without it, because
  // their address already equals the one in the token, while a guest needs the stored link.
  expect((await confirm(PASSWORD)).body.error).toBe('bad_token')
  expect((await signIn('old@a.cn')).status).toBe(400)
})

test('a phone number signs in, and guards the keys of its account', async () => {
  await sms(false)
  const phone = '+8613800138000'
  const send = (to = phone) => call('POST /sms/request', { phone: to, purpose: 'login' })
  expect((await send()).body.error).toBe('sms_not_configured')
  await sms(true)
  expect((await send('123')).body.error).toBe('bad_phone')
  expect((await send()).body).toEqual({ resendSec: 60 })
  expect((await send()).status).toBe(429)
  const code = () => letters.at(-1)!.code
  const login = () => call('POST /auth/sms-login', { phone, code: code(), ref: 'NOBODY' })
  const made = (await login()).body
  expect(made).toMatchObject({ record: { phone, phoneVerified: true }, meta: { isNew: true, ref: 'ref_not_found' } })
  pass(60_000)
  await send()
  expect((await login()).body.record.id).toBe(made.record.id)

  // its first e-mail address and another number both want the present number proved again
  const session = made.token
  await call(users('request-email-change'), { newEmail: 'phone@a.cn' }, session)
  // Kept now, because the SMS sent below becomes the newest letter and has no link.
  const link = token()
  const setEmail = () => call('POST /auth/email-confirm', { token: link, newPassword: PASSWORD }, session)
  expect((await setEmail()).body.error).toBe('need_sms')
  expect((await call('POST /acct/pwset/sms-send', {}, session)).body).toEqual({ resendSec: 60 })
  expect((await call('POST /acct/pwset/sms-verify', { code: code() }, session)).status).toBe(200)
  expect((await call('POST /acct/pwset/sms-send', {}, session)).status).toBe(409)
  expect((await setEmail()).body).toEqual({ ok: true })
  // The link is gone by now. The answer comes from comparing addresses, and a password sent along
  // is still tried, which is why another one fails below.
  expect((await setEmail()).body).toEqual({ ok: true })
  const another = { token: link, newPassword: 'another password' }
  expect((await call('POST /auth/email-confirm', another, session)).body.error).toBe('bad_credentials')
  expect((await signIn('phone@a.cn')).body.record.id).toBe(made.record.id)

  // After a quarter of an hour the proof of the present number given above no longer counts, so
  // binding another asks for it again.
  pass(15 * 60_000)
  const other = '+8613900139000'
  await send(other)
  const bind = () => call('POST /auth/bind-phone', { phone: other, code: code() }, session)
  expect((await bind()).body.error).toBe('need_sms')
  await sms(false)
  const bound = { ok: true, phone: other, phoneVerified: true }
  expect((await bind()).body).toEqual(bound)
  // who has heard nothing of it proves no number that was never theirs
  await sms(true)
  expect((await bind()).body).toEqual(bound)
})

test('a code that could not be sent keeps nobody waiting for the next', async () => {
  const sent: string[] = []
  let down = true
  const send = async ({ code = '' }) => {
    if (down) throw new Error('no gateway')
    sent.push(code)
  }
  const service = await testService({ post: { sms: true, desk: 'desk', send } })
  await service.store.all(sql`update app_config set pub = '{"phoneVerify":"aliyun"}' where key = 'auth'`)
  const ask = () => service.call('POST /sms/request', { phone: '+8613800138555' })
  // The failed request writes to the console, which is silenced for this one call.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect((await ask()).status).toBe(500)
  log.mockRestore()
  down = false
  // No time is passed on: the failed sending has deleted its code and taken back its count, or the
  // pause of a minute would refuse this. The array is filled from left to right, so `sent.length`
  // is read after the answer has come.
  expect([(await ask()).body, sent.length]).toEqual([{ resendSec: 60 }, 1])
})

test('the profile, the member ID, and the end of an account with all that belongs to it', async () => {
  const { token: session, record } = await person('p@a.cn')
  // a field without a column of its name would be missing
  expect(Object.keys(record).sort()).toEqual(Object.keys(USER_FIELDS).sort())
  const me = `/api/collections/users/records/${record.id}`
  const prefs = { z: 1, a: { tst: { on: true, at: 5 } } }
  const changed = await call(`PATCH ${me}`, { prefs, nickname: ' 小 青 ', emailOptOut: true }, session)
  expect(changed.body).toMatchObject({ nickname: '小 青', emailOptOut: true })
  // Compared as text, because `toEqual` ignores the order of keys and `z` must stay before `a`.
  expect(JSON.stringify(changed.body.prefs)).toBe(JSON.stringify(prefs))
  expect((await call(`GET ${me}?fields=aiLocalOnly`, undefined, session)).body).toEqual({ aiLocalOnly: false })

  const check = async (id: string) => (await call(`GET /acct/member-id/check?id=${id}`, undefined, session)).body
  for (const [id, reason] of [
    ['abcd', 'bad_format'],
    ['admin1', 'reserved'],
    ['Fuck1', 'sensitive'],
    [record.memberId, 'same'],
  ] as const)
    expect(await check(id)).toEqual({ available: false, reason })
  const rename = (id: string) => call('POST /acct/member-id', { id }, session)
  const renamed = await Promise.all(['qing88', 'qing99'].map(rename))
  // Both ask side by side and either may win. Sorting compares as text, which puts `true` before
  // `used` whoever it was.
  expect(renamed.map(({ body }) => body.ok ?? body.error).sort()).toEqual([true, 'used'])

  const { token: other } = await person('q@a.cn')
  expect((await call(`DELETE ${me}`, undefined, other)).status).toBe(404)
  await call('POST /api/collections/charts/records', { cid: 'c1', data: {}, cupd: 1, rev: 1 }, session)
  expect((await call(`DELETE ${me}`, undefined, session)).status).toBe(204)
  expect((await call(`GET ${me}`, undefined, session)).status).toBe(401)
  // Looks at the charts of everybody, which works only as long as no other test leaves one behind.
  expect(await store.all(sql`select id from charts`)).toEqual([])
  expect((await register('p@a.cn')).status).toBe(200)
})
