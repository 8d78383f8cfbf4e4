import { expect, test, vi } from 'vitest'
import { PASSWORD, testService } from '../testing.ts'

const { call, register, person, signIn, pass, store } = await testService()

test('who registers can sign in, and the session can be renewed until the password changes', async () => {
  const { body: made } = await register('Ann@a.cn', { lang: 'en', realName: ' 李  四 ' })
  expect(made).toMatchObject({ email: 'Ann@a.cn', verified: false, lang: 'en', realName: '李 四' })
  expect((await register('ann@A.cn')).body.data.email.code).toBe('validation_not_unique')
  const { body: session } = await signIn('ann@a.cn')
  expect(session.record).toEqual(made)
  const renew = () => call('POST /api/collections/users/auth-refresh', {}, session.token)
  expect((await renew()).body.record.id).toBe(made.id)

  const change = (oldPassword: string) =>
    call(
      `PATCH /api/collections/users/records/${made.id}`,
      { oldPassword, password: 'new password', passwordConfirm: 'new password' },
      session.token,
    )
  expect((await change('wrong')).body.data.oldPassword.code).toBe('wrong')
  expect((await renew()).status).toBe(200)
  expect((await change('correct horse')).status).toBe(200)
  expect((await renew()).status).toBe(401)
  expect((await signIn('ann@a.cn')).status).toBe(400)
  expect((await signIn('ann@a.cn', 'new password')).status).toBe(200)
})

test('the form is refused when a program fills it in', async () => {
  const { body } = await call('GET /acct/reg-token')
  const form = { email: 'bot@a.cn', password: 'correct horse', passwordConfirm: 'correct horse', ftok: body.t }
  const send = async (more = {}) =>
    (await call('POST /api/collections/users/records', { ...form, ...more })).body.data?.ftok.code
  expect(await send()).toBe('too_fast')
  pass(4000)
  expect(await send({ hp: 'http://spam' })).toBe('bot_check')
  expect(await send({ ftok: body.t.replace(/^\d/, '0') })).toBe('bot_check')
  expect(await send()).toBeUndefined()
  expect(await send({ email: 'bot2@a.cn' })).toBe('expired')
})

test('who signs in with the old password while it is changed is out again', async () => {
  const { token, record } = await person('race@a.cn')
  const { body: early } = await signIn('race@a.cn')
  const change = { oldPassword: PASSWORD, password: 'new password', passwordConfirm: 'new password' }
  // another one has shown the old password, and the new one is there before their session is
  const { one } = store
  const ask = vi.spyOn(store, 'one').mockImplementation(async query => {
    if (query.text.includes('insert into sessions')) {
      ask.mockRestore()
      expect((await call(`PATCH /api/collections/users/records/${record.id}`, change, token)).status).toBe(200)
    }
    return one(query)
  })
  expect((await signIn('race@a.cn')).status).toBe(409)
  expect((await call('POST /api/collections/users/auth-refresh', {}, early.token)).status).toBe(401)
  expect((await signIn('race@a.cn', 'new password')).status).toBe(200)
})

test('wrong passwords lock the account for a while, also one that does not exist', async () => {
  await register('cy@a.cn')
  for (const email of ['cy@a.cn', 'nobody@a.cn']) {
    const answers = []
    for (let i = 0; i < 9; i++) answers.push((await signIn(email, 'wrong')).status)
    expect(answers).toEqual([400, 400, 400, 400, 400, 400, 400, 400, 429])
  }
  const locked = await signIn('cy@a.cn')
  expect(locked.body.data.reason).toBe('locked')
  expect(Number(locked.headers.get('Retry-After'))).toBeGreaterThan(800)
  // nobody locks out somebody elsewhere, and one network does not become many by its own addresses
  expect((await signIn('cy@a.cn', PASSWORD, '2001:db8::1')).status).toBe(200)
  for (let i = 0; i < 9; i++) await signIn('cy@a.cn', 'wrong', `2001:db8:0:0:${i}::1`)
  expect((await signIn('cy@a.cn', PASSWORD, '2001:db8::1')).status).toBe(429)
  pass(15 * 60_000)
  expect((await signIn('cy@a.cn')).status).toBe(200)

  // one guess for each of many accounts, all at once
  const guesses = await Promise.all(Array.from({ length: 70 }, (_, i) => signIn(`${i}@a.cn`, 'wrong', 'one place')))
  expect(guesses.filter(({ status }) => status === 400).length).toBe(60)
  expect(guesses.find(({ status }) => status === 429)!.body.data.reason).toBe('ip_locked')
})
