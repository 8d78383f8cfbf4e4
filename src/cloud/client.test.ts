// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { qwAnonId, qwUid } from './identity.ts'
import { qwNsKey } from './keys.ts'
import { QC } from './qc.ts'
import { session, writeSession } from './session.ts'
import { _normUser } from './user.ts'

beforeEach(() => localStorage.clear())

test('who is signed in, and whose storage keys hold', () => {
  // Each row has what is stored under `qc_auth`, the user id expected from it, and what the key
  // `k` becomes. Neither a missing id nor the number 7 makes a user, so the key stays the guest's.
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
    // A string goes in as it is; `JSON.stringify` would turn the damaged text into valid JSON.
    if (stored) localStorage.setItem('qc_auth', typeof stored === 'string' ? stored : JSON.stringify(stored))
    expect(QC.user()?.id, JSON.stringify(stored)).toBe(id)
    expect(qwNsKey('k'), JSON.stringify(stored)).toBe(key)
  }
})

test('a user record is cleaned, and stays as it is when it is cleaned again', () => {
  const user = _normUser({
    id: 'u1',
    email: null,
    phoneVerified: 1,
    referrer: `${'a'.repeat(79)}😀`,
    prefs: '{"tst":{"on":true}}',
    notePrefs: [],
    memberIdChg: '2',
    shareCode: 'ABCDEI',
  })
  // The referrer has 79 letters and an emoji of two UTF-16 units, 81 in all. The emoji goes as a
  // whole, since half of it would be a broken character.
  expect(user).toMatchObject({
    email: '',
    phoneVerified: false,
    referrer: 'a'.repeat(79),
    prefs: { tst: { on: true } },
    notePrefs: null,
    memberIdChg: 2,
    shareCode: '',
  })
  expect(_normUser(user)).toEqual(user)
})

test('a full storage keeps the new session for the page, and not the one before for the next start', () => {
  writeSession({ token: 'a', user: _normUser({ id: 'a' }) })
  const storage = localStorage
  const setItem = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  // Reading and removing still reach the real storage, so that only writing fails and the last
  // check can see whether the record of `a` was removed.
  const [getItem, removeItem] = [(key: string) => storage.getItem(key), (key: string) => storage.removeItem(key)]
  vi.stubGlobal('localStorage', { getItem, removeItem, setItem })
  writeSession({ token: 'b', user: _normUser({ id: 'b' }) })
  vi.unstubAllGlobals()
  expect(session()?.user?.id).toBe('b')
  expect(localStorage.getItem('qc_auth')).toBeNull()
  // The page's memory still holds `b`, which clearing the storage does not touch, and the next
  // test needs a guest.
  writeSession(null)
})

test('a guest is known by a lasting random id', () => {
  expect(qwAnonId()).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  expect(qwUid()).toBe(`a:${qwAnonId()}`)
  localStorage.setItem('qc_auth', '{"token":"t","user":{"id":"u1"}}')
  expect(qwUid()).toBe('u:u1')
})

test('without a service guests may use everything that exists', () => {
  expect(QC.siteCfg()).toBeNull()
  expect(QC.authCfg()).toMatchObject({ guestApp: true, guestWeb: true, splash: false, email: false })
  // With nothing stored and no draft, `layoutLive` falls through to `layout()`, so both give the
  // same object.
  expect(QC.layout()).toBe(QC.layoutLive())
})
