// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { present, service, waiting } from '../cloud/test_service.ts'
import { type NoteFieldItem, type NotePrefs, qnPrefsRaw, qwNotePrefs } from './fields.ts'
import { qnPrefsPack, qnPrefsSave, qnPrefsSync } from './fields_sync.ts'

const ids = (stored: object, group: 'ren' | 'cats' | 'jian' = 'ren') =>
  qwNotePrefs(stored as Record<string, unknown>)[group].map(({ id }) => id)

beforeEach(() => {
  // The device's copy would otherwise carry over from one test to the next.
  localStorage.clear()
  // The clock stands at 1000, so the time stamps of saves can be stated exactly.
  vi.useFakeTimers({ now: 1000 })
})

afterEach(() => {
  present(null)
  vi.useRealTimers()
})

test('stored settings order, name and hide what is built in; the rest follows, and what cannot be read is left out', () => {
  expect(ids({})).toEqual(['job', 'edu', 'wealth', 'marriage', 'health', 'family', 'traits'])
  // The second "family" and the null are dropped, and the first "family" keeps its place. "edu"
  // comes third as the first built-in field that was not stored.
  expect(ids({ ren: [{ id: 'family' }, null, { id: 'job' }, { id: 'family' }] }).slice(0, 3)).toEqual([
    'family',
    'job',
    'edu',
  ])
  // A valid custom field, in which each case below spoils one thing.
  const own = (more: object) => ({ id: 'f1', custom: true, label: '住址', ...more })
  // In turn: no custom mark, a space in the id, a blank label, an unknown type. The last is still
  // read, as a text field, so "f1" is the only one left.
  const odd = [{ id: 'f2', label: 'no mark' }, own({ id: 'a b' }), own({ id: 'f3', label: ' ' }), own({ type: 'tags' })]
  expect(ids({ ren: odd })).toEqual(['f1', ...ids({})])
  // The view group takes no custom items, not even a valid one.
  expect(ids({ jian: [own({})] }, 'jian')).toEqual(ids({}, 'jian'))

  // A stored label equal to the built-in one does not count as the user's own; a different one
  // does, once trimmed.
  const [first, second] = qwNotePrefs({
    ren: [
      { id: 'job', label: '职业' },
      { id: 'edu', label: ' 学校 ' },
    ],
  }).ren
  expect([first?.own, second?.label, second?.own]).toEqual([false, '学校', true])
})

test('settings come back as they were saved, and each save is later than the one before', () => {
  const { ren, ...more } = qwNotePrefs()
  const town = {
    id: 'f1',
    label: '住址',
    own: true,
    hidden: false,
    custom: true,
    type: 'choice',
    options: ['城', '乡'],
  }
  const prefs = { ...more, ren: [town, ...ren.map(item => ({ ...item, hidden: item.id === 'edu' }))] } as NotePrefs
  expect(qnPrefsSave(prefs)).toBe(true)
  expect(qwNotePrefs()).toEqual({ ...prefs, at: 1000 })
  qnPrefsSave(prefs)
  // The clock has not moved, so the second save must go one past the stored 1000.
  expect(qwNotePrefs().at).toBe(1001)
  expect(JSON.stringify(qnPrefsPack(qwNotePrefs())).length).toBeLessThan(600)

  // Two hundred fields with names of 15 characters are too much to save. The refusal must leave
  // the earlier settings in place, still stamped 1001.
  const many = Array.from({ length: 200 }, (_, i) => ({ ...town, id: `f${i}`, label: '很长的名字'.repeat(3) }))
  expect(qnPrefsSave({ ...prefs, ren: many } as NotePrefs)).toBe(false)
  expect(qwNotePrefs().at).toBe(1001)
})

/**
 * Writes the device's copy for user "u1" directly, so that a test can choose `at` and `u` itself;
 * `qnPrefsSave` would set a new time.
 */
const put = (prefs: object) => localStorage.setItem('qw_note_prefs@u1', JSON.stringify(prefs))

// The columns are the device's copy, the account's copy, what the device holds afterwards and what
// is sent. Without a last value no request may go out at all, not even a GET.
test.each([
  ['the account is newer', { at: 5 }, { at: 9 }, { at: 9, u: 'u1' }, undefined],
  ['the device is newer', { at: 9 }, { at: 5 }, { at: 9, u: 'u1' }, { at: 9 }],
  ['the account has none', { at: 9, u: 'u2' }, null, { at: 9, u: 'u1' }, { at: 9 }],
  ['another account has left newer ones here', { at: 9, u: 'u2' }, { at: 5 }, { at: 5, u: 'u1' }, undefined],
  ['both are the same', { at: 5 }, { at: 5 }, { at: 5, u: 'u1' }, undefined],
])('device and account: %s', async (_, here, there, after, sent) => {
  const log = service(({ method, body }) => [200, method === 'GET' ? { notePrefs: there } : body])
  present('u1', { notePrefs: there })
  put(here)
  await qnPrefsSync()
  expect(qnPrefsRaw()).toEqual(after)
  expect(log.map(({ method, body }) => [method, body])).toEqual(
    sent
      ? [
          ['GET', undefined],
          ['PATCH', { notePrefs: sent }],
        ]
      : [],
  )
})

test('what another device has sent a moment ago is read first, and nothing is sent without that', async () => {
  const own = (id: string) => ({ id, label: id, custom: true, type: 'text' })
  // The service is already at 8 with "f1", while the user who is signed in below still carries
  // settings from 5.
  let there = { at: 8, ren: [own('f1')] }
  let away = true
  service(({ method, body }) => {
    if (away) return 'lost'
    if (method === 'PATCH') there = (body as { notePrefs: typeof there }).notePrefs
    return [200, { notePrefs: there }]
  })
  present('u1', { notePrefs: { at: 5 } })
  put({ at: 5, u: 'u1' })
  const { ren, ...more } = qwNotePrefs()
  qnPrefsSave({ ...more, ren: [...ren, { ...own('f2'), own: true, hidden: false, options: [] } as NoteFieldItem] })
  // The service is out of reach here, so "f2" has to wait on the device for the second sync.
  await qnPrefsSync()
  away = false
  await qnPrefsSync()
  // Both fields must survive: "f1" from the other device and "f2" from this one.
  expect(ids(there)).toEqual(expect.arrayContaining(['f1', 'f2']))
  expect(qnPrefsRaw()).toEqual({ ...there, u: 'u1' })
})

test('what is changed while the settings are sent is sent after them', async () => {
  // `first` holds back the answer to the first PATCH and `sending` tells that it has arrived, so
  // the change below falls exactly between the two.
  const first = waiting<readonly [number, unknown]>()
  const sending = waiting<void>()
  const sent: unknown[] = []
  service(({ method, body }) => {
    if (method === 'GET') return [200, { notePrefs: sent[0] ?? null }]
    sent.push((body as { notePrefs: unknown }).notePrefs)
    sending.settle()
    return sent.length === 1 ? first.promise : [200, body]
  })
  present('u1')
  put({ at: 5 })
  const sync = qnPrefsSync()
  await sending.promise
  qnPrefsSave(qwNotePrefs())
  // Asks for a sync while one is still running. Only the first is awaited, and both sends are
  // expected once it ends.
  void qnPrefsSync()
  first.settle([200, { notePrefs: { at: 5 } }])
  await sync
  expect(sent).toMatchObject([{ at: 5 }, { at: 1000 }])
  expect(qnPrefsRaw()).toMatchObject({ at: 1000, u: 'u1' })
})
