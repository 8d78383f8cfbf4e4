// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { QC } from './client.ts'
import { qwAnonId, qwUid } from './identity.ts'
import { qwNsKey } from './keys.ts'
import { received } from './ports.ts'

afterEach(() => {
  localStorage.clear()
  vi.unstubAllGlobals()
  QC.base = ''
})

test('who is signed in, and whose storage keys hold', () => {
  const cases: [unknown, string | undefined, string][] = [
    [undefined, undefined, 'k'],
    ['{damaged', undefined, 'k'],
    [{ token: 't', user: { id: 'u1', nickname: '小青' } }, 'u1', 'k@u1'],
    [{ token: 't', user: {} }, undefined, 'k'],
    [{ token: 't', user: { id: 7 } }, undefined, 'k'],
    [[], undefined, 'k'],
  ]
  for (const [stored, id, key] of cases) {
    localStorage.clear()
    if (stored) localStorage.setItem('qc_auth', typeof stored === 'string' ? stored : JSON.stringify(stored))
    expect(QC.user()?.id, JSON.stringify(stored)).toBe(id)
    expect(qwNsKey('k'), JSON.stringify(stored)).toBe(key)
  }
})

test('a guest is known by a lasting random id', () => {
  expect(qwAnonId()).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  expect(qwUid()).toBe(`a:${qwAnonId()}`)
  localStorage.setItem('qc_auth', '{"token":"t","user":{"id":"u1"}}')
  expect(qwUid()).toBe('u:u1')
})

test('without a service guests may use everything that exists', async () => {
  expect(QC.siteCfg()).toBeNull()
  expect(QC.authCfg()).toMatchObject({ guestApp: true, guestWeb: true, splash: false })
  await QC.loadLayout()
  expect(QC.layout()).toBe(QC.layoutLive())
})

test('the configuration of a service is cleaned, kept and announced; a failure changes nothing', async () => {
  QC.base = 'https://cloud.example'
  const site = vi.fn()
  const layout = vi.fn()
  received.provide({ site, layout })
  const records = [
    { key: 'auth', enabled: true, pub: { guestApp: false } },
    { key: 'shell', enabled: false, pub: { rotate: true } },
  ]
  const answer = (items: unknown[]) => async () => ({ ok: true, json: async () => ({ items }) })
  const fetched = vi.fn(answer(records))
  vi.stubGlobal('fetch', fetched)
  await QC.loadSiteCfg()
  expect(QC.siteCfg()).toEqual({ auth: { guestApp: false } })
  expect(QC.authCfg().guestApp).toBe(false)
  expect(site).toHaveBeenCalledOnce()

  fetched.mockImplementation(answer([{ pub: { live: { modules: [{ id: 'paipan' }] } } }]))
  await QC.loadLayout()
  expect(QC.layout()).toEqual({ modules: [{ id: 'paipan' }] })
  expect(layout).toHaveBeenCalledOnce()

  fetched.mockRejectedValue(new Error('offline'))
  await QC.loadSiteCfg()
  await QC.loadLayout()
  expect(QC.siteCfg()).toEqual({ auth: { guestApp: false } })
  expect(QC.layout()).toEqual({ modules: [{ id: 'paipan' }] })
  expect([site.mock.calls.length, layout.mock.calls.length]).toEqual([1, 1])
})
