// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { QC } from './client.ts'
import { refClaim, shareLink, shareLinkCached, shareResolve } from './share.ts'
import { present, service } from './test_service.ts'

test('a short link is asked for once, and known from then on', async () => {
  const asked = service(() => [200, { url: '/s/7KQ2MWAB' }])
  const link = 'https://cloud.example/s/7KQ2MWAB'
  expect(shareLinkCached('jq', { y: 2027, jq: 'dahan' })).toBeNull()
  const both = [shareLink('jq', { y: 2027, jq: 'dahan' }), shareLink('jq', { jq: 'dahan', y: 2027 })]
  expect(await Promise.all(both)).toEqual([link, link])
  expect(shareLinkCached('jq', { jq: 'dahan', y: 2027 })).toBe(link)
  expect(asked.map(({ path }) => path)).toEqual(['/share/link'])
  expect(asked[0]!.body).toMatchObject({ kind: 'jq', params: { jq: 'dahan', y: 2027 }, lang: 'zh', plat: 'web' })
})

test('a host of its own for shared pages carries the short links too', async () => {
  service(() => [200, { url: '/s/7KQ2MWAB' }])
  localStorage.setItem('qw_site', JSON.stringify({ share: { host: 'share.example' } }))
  expect(await shareLink('invite')).toBe('https://share.example/s/7KQ2MWAB')
  localStorage.clear()
})

test('a refusal holds for ten minutes, a lost answer for one, and neither is a failure', async () => {
  vi.useFakeTimers()
  const asked = service(({ body }) => ((body as { kind: string }).kind === 'lost' ? 'lost' : [429, { message: 'x' }]))
  const times = async (kind: string) => {
    expect(await shareLink(kind)).toBeNull()
    return asked.filter(({ body }) => (body as { kind: string }).kind === kind).length
  }
  expect([await times('refused'), await times('refused'), await times('lost')]).toEqual([1, 1, 1])
  vi.advanceTimersByTime(61_000)
  expect([await times('refused'), await times('lost')]).toEqual([1, 2])
  vi.advanceTimersByTime(600_000)
  expect(await times('refused')).toBe(2)
  vi.useRealTimers()
})

test('a link to somewhere that is neither https nor ours is none', async () => {
  service(() => [200, { url: 'http://other.example/s/7KQ2MWAB' }])
  expect(await shareLink('odd')).toBeNull()
})

test('a claimed referrer is the user’s from then on; codes are sent in their proper form', async () => {
  present('u1')
  const asked = service(() => [200, { ok: true, referrer: 'K7M2QD', referredBy: 'u2' }])
  await refClaim('k7m-2qd')
  expect(asked[0]!.body).toEqual({ ref: 'K7M2QD' })
  expect(QC.user()).toMatchObject({ referrer: 'K7M2QD', referredBy: 'u2' })
  present(null)
  await expect(refClaim('K7M2QD')).rejects.toMatchObject({ message: 'login_required' })
  await expect(shareResolve('a/b')).rejects.toMatchObject({ message: 'bad_code' })
  expect(asked).toHaveLength(1)
})
