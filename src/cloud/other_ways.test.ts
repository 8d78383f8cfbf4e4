// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { QC } from './qc.ts'
import { present, service, signedIn } from './test_service.ts'

beforeEach(() => {
  localStorage.clear()
  present(null)
})

test('a first sign-in elsewhere that needs a number signs nobody in', async () => {
  const log = service(() => [200, { need: 'phone', nick: '李'.repeat(40) }])
  const answer = await QC.loginSocial('huawei', 'code', 'state')
  // The answer had neither ticket nor expiry, so they come out as '' and 0; the nickname is cut
  // from 40 characters to 30.
  expect(answer).toEqual({ need: 'phone', bindTicket: '', exp: 0, nick: '李'.repeat(30), provider: 'huawei' })
  expect([log[0]!.path, log[0]!.body]).toEqual(['/auth/huawei', { code: 'code', lang: 'zh' }])
  expect(QC.loggedIn()).toBe(false)
})

test('a verified number is sent with the session only where it is bound to its user', async () => {
  present('a')
  const log = service(({ body }) =>
    (body as { bindTicket?: string }).bindTicket ? [200, signedIn('b')] : [200, { ok: true, phone: '+8613800138000' }],
  )
  await QC.fusionVerify('proof', 'bind')
  // The answer leaves out `phoneVerified`, and `fusionVerify` takes anything but false as
  // verified.
  expect(QC.user()).toMatchObject({ id: 'a', phone: '+8613800138000', phoneVerified: true })
  await QC.fusionVerify('proof', 'bind', { bindTicket: 't' })
  expect(QC.user()?.id).toBe('b')
  // Without a ticket the call is made as the user; with one it goes as a guest, since its answer
  // signs somebody in, here 'b' in place of 'a'.
  expect(log.map(({ headers }) => headers.Authorization)).toEqual(['token-a', undefined])
})

test('reports of verifications keep within their measure', () => {
  const log = service(() => [204, null])
  QC.fusionDiag({ pkg: 'p'.repeat(50), ms: 1_200_000, code: null })
  QC.fusionDiag({})
  // 1,200,000 ms is held to 600,000, a null `code` is left out, and a missing `ms` turns from NaN
  // into 0.
  expect(log.map(({ body }) => body)).toEqual([{ pkg: 'p'.repeat(40), ms: 600_000 }, { ms: 0 }])
})
