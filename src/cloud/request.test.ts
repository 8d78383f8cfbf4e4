// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { QC } from './qc.ts'
import type { ApiError } from './request.ts'
import { present, service, signedIn, waiting } from './test_service.ts'

// All tests here use one localStorage, so an installation name made in one would still be there in
// the next.
beforeEach(() => {
  localStorage.clear()
  present(null)
})

/**
 * Swaps the outcomes: a rejection becomes the value to look at. The error for a call that succeeds
 * is thrown in the first handler, which the second one beside it does not catch, so it fails the
 * test and is never taken for the service's answer.
 */
const failure = (call: Promise<unknown>): Promise<ApiError> =>
  call.then(
    () => {
      throw new Error('it did not fail')
    },
    error => error,
  )

test('failures tell the user what happened', async () => {
  const busy = '当前使用的人较多，请稍候几秒再试'
  const byUser = '该账号已被限制使用，如有疑问请联系我们'
  const byIp = '当前网络暂时受限，请稍后或换一个网络再试'
  // The last four rows settle who is blocked. `by` decides when it is given. Without it, a message
  // that begins with "blocked" in any case means the user, and the code `blocked` alone means the
  // network address.
  const cases: [answer: unknown, Partial<ApiError>][] = [
    ['lost', { message: '网络不可达，请检查网络后重试', offline: true }],
    [[502], { message: '服务暂时出了问题，请稍后再试', status: 502, data: null }],
    [[404], { message: 'HTTP 404', status: 404 }],
    [[400, { message: '太大了 · Too large', data: {} }], { message: '太大了', status: 400 }],
    [[400, { data: { email: { code: 'x', message: 'taken' } } }], { message: 'taken' }],
    [[429, { message: 'slow' }], { message: busy, status: 429 }],
    [[403, { message: 'not yours' }], { message: 'not yours', status: 403 }],
    [[403, { error: 'blocked', by: 'user' }], { message: byUser, blocked: 'user' }],
    [[403, { message: 'Blocked.' }], { message: byUser, blocked: 'user' }],
    [[403, { error: 'blocked', message: 'no' }], { message: byIp, blocked: 'ip' }],
    [[403, { message: 'blocked', by: 'ip' }], { message: byIp, blocked: 'ip' }],
  ]
  for (const [answer, error] of cases) {
    service(() => answer as 'lost')
    // With `noRetry` the 429 row fails at once; otherwise it would wait for a second or more on
    // the real clock.
    expect(await failure(QC._req('GET', '/x', undefined, false, true)), JSON.stringify(answer)).toMatchObject(error)
  }
  service(() => [204])
  expect(await QC._req('POST', '/x', {})).toBeNull()
})

test('an answer that breaks off is none, nor is a page that something on the way sends', async () => {
  service(() => [200])
  const broken = { ok: true, status: 200, headers: new Headers(), text: () => Promise.reject(new Error()) }
  // Both have status 200 and still count as no answer: the first breaks off while its text is
  // read, the second starts with `<` after a line break.
  for (const answer of [broken, new Response('\n<!doctype html><title>Wi-Fi</title>')]) {
    vi.stubGlobal('fetch', async () => answer)
    expect(await failure(QC._req('DELETE', '/x'))).toMatchObject({ offline: true })
  }
})

test('a busy service is asked once more, after the time that it wants', async () => {
  vi.useFakeTimers()
  // The wait is Retry-After, at most 10 s, plus 1000 to 2999 ms by chance: 3 gives 4000 to 5999,
  // 120 gives 11000 to 12999. A date is not a number and adds nothing. Rows with 0 and 0 are not
  // asked again.
  const cases: [path: string, headers: Record<string, string>, body: object, least: number, most: number][] = [
    ['/x', { 'Retry-After': '3' }, {}, 4000, 6000],
    ['/x', { 'Retry-After': '120' }, {}, 11_000, 13_000],
    ['/x', { 'Retry-After': 'Wed, 21 Oct' }, {}, 1000, 3000],
    ['/x', {}, { error: 'log_limit' }, 0, 0],
    ['/api/collections/users/records', {}, {}, 0, 0],
    ['/api/collections/users/request-otp', {}, {}, 0, 0],
  ]
  for (const [path, headers, body, least, most] of cases) {
    const log = service(() => [429, body, headers])
    // The rejection is handled from the start, since it may come while the clock is still being
    // moved.
    const call = failure(QC._req('POST', path, { a: 1 }))
    // Stops 1 ms before the earliest repeat; the next step ends exactly at `most`, for the first
    // row 3999 + 2001 = 6000.
    await vi.advanceTimersByTimeAsync(Math.max(least - 1, 0))
    expect(log.length, path).toBe(1)
    await vi.advanceTimersByTimeAsync(most - least + 1)
    expect(log.length, path).toBe(most ? 2 : 1)
    expect(log[log.length - 1]).toEqual(log[0])
    expect((await call).status).toBe(429)
  }
  vi.useRealTimers()
})

test('an expired session is renewed and the request repeated, once', async () => {
  present('a')
  const fresh = [200, signedIn('a', 'new')] as const
  const log = service(({ path, headers }) => {
    if (path.endsWith('auth-refresh')) return fresh
    // `/never` is refused even with the new token, so its repeat ends in a plain 401 without
    // `auth`, and the session stays.
    return headers.Authorization === 'new' && path !== '/never' ? [200, { ok: 1 }] : [401]
  })
  expect(await QC._req('GET', '/x')).toEqual({ ok: 1 })
  expect(log.map(({ path }) => path)).toEqual(['/x', '/api/collections/users/auth-refresh', '/x'])
  const refused = await failure(QC._req('GET', '/never'))
  expect(refused.auth).toBeUndefined()
  expect(QC.token()).toBe('new')

  // A renewal that gets lost proves nothing about the session, so the user stays signed in; only a
  // refused one, as below, signs them out.
  service(({ path }) => (path.endsWith('auth-refresh') ? 'lost' : [401]))
  expect(await failure(QC._req('GET', '/x'))).toMatchObject({ auth: true, message: '登录已过期，请重新登录' })
  expect(QC.loggedIn()).toBe(true)
  service(() => [401])
  expect(await failure(QC._req('GET', '/x'))).toMatchObject({ auth: true })
  expect(QC.loggedIn()).toBe(false)
})

test('what waits for one user is not sent for the next', async () => {
  vi.useFakeTimers()
  present('a')
  const log = service(() => [429])
  const call = failure(QC._req('PATCH', '/chart', { of: 'a' }))
  // Long enough for the first 429 to arrive, far short of the 1000 ms that the pause lasts at
  // least.
  await vi.advanceTimersByTimeAsync(10)
  QC.logout()
  present('b')
  await vi.advanceTimersByTimeAsync(5000)
  // The change of user is noticed after the pause and before sending, so the chart of `a` never
  // goes out with the token of `b`.
  expect((await call).auth).toBe(true)
  expect(log.length).toBe(1)
  vi.useRealTimers()
})

test('sign-in routes get to know the device, others do not', async () => {
  const log = service(() => [200, {}])
  await QC._req('POST', '/auth/sms-login', {}, true)
  await QC._req('POST', '/acct/real-name', {}, true)
  expect(log[0]!.headers).toMatchObject({ 'X-QW-Install': localStorage.getItem('qw_iid'), 'X-QW-Plat': 'web' })
  // Compared as a whole, so any further header, such as a token, would fail here.
  expect(log[1]!.headers).toEqual({ 'Content-Type': 'application/json' })
})

test('the same sign-in is asked for once at a time', async () => {
  const answer = waiting<readonly [number, unknown]>()
  const log = service(({ path }) => (path.includes('auth-with') ? answer.promise : [200, {}]))
  const calls = [QC.login('A@b.c', 'pw'), QC.login('a@B.c', 'pw'), QC.login('a@b.c', 'other')]
  // The first two differ only in the case of the address and share one request; another password
  // asks for itself. Nothing is awaited before this check, so the requests must go out while
  // `login` is being called.
  expect(log.length).toBe(2)
  answer.settle([200, signedIn('a')])
  await Promise.allSettled(calls)
  expect(QC.user()?.id).toBe('a')
})
