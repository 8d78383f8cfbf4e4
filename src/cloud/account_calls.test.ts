// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { takeFromDeleted } from './delete_account.ts'
import { QC } from './qc.ts'
import { ApiError } from './request.ts'
import { present, service, signedIn, waiting } from './test_service.ts'

beforeEach(() => {
  localStorage.clear()
  present(null)
})

test('registering sends the form, signs in, and tells an account that was made from one that was not', async () => {
  const log = service(({ path }) => (path.includes('auth-with') ? [200, signedIn('a')] : [200, {}]))
  const form = {
    name: '',
    phone: '138 0013 8000',
    referrer: 'ab-c 23x',
    ftok: 't',
    phoneIso: 'CN',
    realName: ' 李  明 ',
  }
  await QC.register('a@b.c', 'password', form)
  expect(log[0]).toMatchObject({ method: 'POST', path: '/api/collections/users/records' })
  expect(JSON.stringify(log[0]!.body)).toBe(
    '{"email":"a@b.c","password":"password","passwordConfirm":"password","name":"","lang":"zh","emailVisibility":false,"phone":"13800138000","phoneIso":"CN","regv":2,"ftok":"t","hp":"","realName":"李 明","referrer":"ABC23X"}',
  )
  expect(QC.user()?.id).toBe('a')

  for (const [refused, code] of [
    ['records', undefined],
    ['auth-with-password', 'registered'],
  ] as const) {
    service(({ path }) => (path.endsWith(refused) ? [400, { message: 'no' }] : [200, {}]))
    const error = await QC.register('a@b.c', 'password').catch((error: ApiError) => error)
    expect([error instanceof ApiError, (error as ApiError).code]).toEqual([true, code])
  }
})

test('a refused password changes nothing; a new one signs this device in anew', async () => {
  const cases: [change: number | 'lost', signIn: number, outcome: object, token: string][] = [
    [400, 200, { status: 400 }, 'token-a'],
    [401, 400, { status: 401 }, 'token-a'],
    ['lost', 400, { offline: true }, 'token-a'],
    [200, 400, { code: 'pw_changed_relogin', cause: { status: 400 } }, 'token-a'],
    [200, 200, { id: 'a' }, 'new'],
    // it has been changed, and the answer got lost; so it had when the user tries again with the session of before
    ['lost', 200, { id: 'a' }, 'new'],
    [401, 200, { id: 'a' }, 'new'],
  ]
  for (const [change, signIn, outcome, token] of cases) {
    present('a')
    service(({ method }) => {
      if (method !== 'PATCH') return [signIn, signedIn('a', 'new')]
      return change === 'lost' ? change : [change, {}]
    })
    expect(await QC.changePassword('old', 'new').catch((error: ApiError) => error)).toMatchObject(outcome)
    expect(QC.token()).toBe(token)
  }
  present('a', { email: '' })
  await expect(QC.changePassword('old', 'new')).rejects.toMatchObject({ code: 'no_email' })
})

test.each([
  ['refused', 401],
  ['answered late', 200],
])('a renewal that is %s while the password changes leaves the new session alone', async (_, status) => {
  present('a')
  const [changed, renewed] = [waiting<void>(), waiting<void>()]
  service(async ({ method, path }) => {
    if (method === 'PATCH') await changed.promise
    if (!path.endsWith('auth-refresh')) return [200, signedIn('a', 'new')]
    await renewed.promise
    return [status, status === 200 ? signedIn('a') : {}]
  })
  const change = QC.changePassword('old', 'new')
  const renewal = QC.refresh()
  if (status === 401) renewed.settle()
  changed.settle()
  await change
  renewed.settle()
  expect([await renewal, QC.token()]).toMatchObject([{ id: 'a' }, 'new'])
})

test('who signs in with the password where a guest has opened the letter proves that the mailbox is theirs', async () => {
  const log = service(({ path }) => (path.includes('auth-with') ? [200, signedIn('a')] : [204]))
  const proofs = () =>
    log.filter(({ path }) => path.endsWith('confirm-verification')).map(({ headers }) => headers.Authorization)
  await QC.confirmVerification('verify.x.y')
  expect(proofs()).toEqual([undefined])
  await QC.login('a@b.c', 'password')
  await expect.poll(proofs).toEqual([undefined, 'token-a'])
  QC.logout()
  await QC.login('a@b.c', 'password')
  expect(proofs()).toHaveLength(2)
})

test('what the service has not taken is not kept, and the caller learns it', async () => {
  const setters = {
    nickname: () => QC.setNickname('new'),
    profile: () => QC.setProfile('new'),
    realName: () => QC.setRealName('new'),
    phone: () => QC.setPhone('13800138000'),
    emailOptOut: () => QC.setEmailOn(false),
  }
  for (const [field, set] of Object.entries(setters)) {
    present('a')
    const before = QC.user()
    service(() => 'lost')
    await expect(set(), field).rejects.toMatchObject({ offline: true })
    expect(QC.user()).toEqual(before)
    service(({ body }) => [200, body])
    await set()
    expect(QC.user()).not.toEqual(before)
  }
  // a field that the service does not know is in none of its answers; what it has made of one is what counts
  present('a')
  service(() => [200, { id: 'a', nickname: '青' }])
  await expect(QC.setProfile('new')).rejects.toMatchObject({ code: 'not_known' })
  expect([await QC.setPrefs({ a: 1 }), QC.profile()]).toEqual([false, ''])
  await QC.setNickname('青青')
  expect(QC.user()!.nickname).toBe('青')
})

test('a phone number for contact', async () => {
  const cases: [number: string, status: number, outcome: unknown, phone: string][] = [
    ['138-0013-8000', 200, '13800138000', '13800138000'],
    ['', 200, '', ''],
    ['1234', 200, false, '+86139'],
    ['13800138000', 403, null, '+86139'],
    ['13800138000', 400, { error: expect.objectContaining({ status: 400 }) }, '+86139'],
  ]
  for (const [number, status, outcome, phone] of cases) {
    present('a', { phone: '+86139', phoneVerified: true })
    service(({ body }) => [status, status === 200 ? body : {}])
    expect(await QC.setPhone(number)).toEqual(outcome)
    expect([QC.phone(), QC.phoneVerified()]).toEqual([phone, phone === '+86139'])
  }
})

test('an account is deleted in one step; one that is there still keeps its user', async () => {
  const start = () => {
    localStorage.clear()
    present('a')
    localStorage.setItem('qw_note_prefs@a', 'mine')
  }
  const left = () => [QC.loggedIn(), localStorage.getItem('qw_note_prefs')]
  start()
  const log = service(() => [204])
  await QC.deleteAccount()
  expect(log).toMatchObject([{ method: 'DELETE', path: '/api/collections/users/records/a' }])
  expect(left()).toEqual([false, 'mine'])

  for (const [answer, failure] of [
    [[500], { status: 500 }],
    ['lost', { offline: true }],
  ] as const) {
    start()
    service(() => answer)
    await expect(QC.deleteAccount()).rejects.toMatchObject(failure)
    expect(left()).toEqual([true, null])
  }
  // it was deleted, and only the answer got lost
  service(() => [401, { error: 'account_deleted' }])
  await QC.deleteAccount()
  expect(left()).toEqual([false, 'mine'])
})

test.each([
  ['a deleted account', [200, { gone: true }], true],
  ['a living account', [200, { gone: false }], false],
  ['an account of which nobody answers', 'lost', false],
] as const)('at a start the guest gets what is kept for %s', async (_, answer, taken) => {
  localStorage.setItem('qw_note_draft@a', '{"id":"c1"}')
  const log = service(() => answer)
  await takeFromDeleted()
  expect(log[0]).toMatchObject({ path: '/auth/gone', body: { id: 'a' } })
  const kept = ['qw_note_draft@a', 'qw_note_draft'].map(key => localStorage.getItem(key) !== null)
  expect(kept).toEqual([!taken, taken])
})

test('codes by e-mail, and referrers as people type them', async () => {
  service(() => [200, { otpId: 'o1', reused: true }])
  expect(await QC.requestOTP('a@b.c')).toBe('o1')
  expect(QC.lastOtp).toEqual({ otpId: 'o1', reused: true, retryAfter: 0 })
  const cases = [
    ['https://x.cn/?ref=U_ABCDEFGHIJ12345', 'u_abcdefghij12345', true],
    ['abcdefghij12345', 'u_abcdefghij12345', true],
    ['ab-c 23x', 'ABC23X', true],
    ['#ref=abc23x&y', 'ABC23X', true],
    ['https://go.example.cn/s/Ab12', 'https://go.example.cn/s/Ab12', true],
    ['abcdefghij123456', 'abcdefghij123456', false],
    ['abcdei', 'abcdei', false],
  ] as const
  for (const [text, ref, names] of cases) expect([QC.normRef(text), QC._refOf(text)]).toEqual([ref, names ? ref : ''])
})
