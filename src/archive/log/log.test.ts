// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { present, service } from '../../cloud/test_service.ts'
import { CHARTS, keyOf, TRASH } from '../list_store.ts'
import { cloud, writes } from '../ports.ts'
import type { ChartRecord } from '../record.ts'
import { ppRestore } from '../trash_sheet.ts'
import { changes } from './changes.ts'
import { qwClog } from './log.ts'

const chart = (id: string, more: Partial<ChartRecord> = {}): ChartRecord => ({
  id,
  name: '王小明',
  cal: 'solar',
  y: 1990,
  m: 3,
  d: 7,
  h: 9,
  rev: 1,
  updatedAt: 5,
  ...more,
})
const next = { rev: 2, updatedAt: 6 }
const store = (...records: ChartRecord[]) => localStorage.setItem(keyOf(CHARTS), JSON.stringify(records))

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: 1_800_000_000_000 })
})

test.each<[string, ChartRecord[], ChartRecord[], string]>([
  ['a new chart', [], [chart('a', { src: 'now' })], 'new now '],
  ['one from the trash', [], [chart('gone')], 'restore form trash'],
  ['another name', [chart('a')], [chart('a', { ...next, name: '李四' })], 'edit form rename'],
  ['a name given by the app', [chart('a')], [chart('a', { ...next, name: '李四', tidied: 6 })], 'edit form tidy'],
  ['tags', [chart('a')], [chart('a', { ...next, rel: '朋友', rels: ['朋友', '同事'] })], 'edit form tag'],
  ['tags and a star', [chart('a')], [chart('a', { ...next, rel: '朋友', fav: true })], 'edit form '],
  ['an upkeep', [chart('a')], [chart('a', { rv: 'zi23-v1' })], 'fix form zi23-v1'],
  ['an upkeep taken back', [chart('a', { rv: 'zi23-v1' })], [chart('a')], 'restore form unfix'],
  ['into the trash', [chart('gone')], [], 'delete form trash'],
  ['nothing', [chart('a')], [chart('a')], ''],
])('%s', (_, before, after, logged) => {
  localStorage.setItem(keyOf(TRASH), JSON.stringify([chart('gone', { deletedAt: 9 })]))
  expect(
    changes(before, after)
      .map(({ act, src, sub }) => [act, src, sub].join(' '))
      .join(),
  ).toBe(logged)
})

test('of many charts the first have entries of their own', () => {
  const made = changes(
    [],
    Array.from({ length: 25 }, (_, i) => chart(`c${i}`)),
    { act: 'import', src: 'import', sub: 'csv' },
  )
  expect(made).toHaveLength(21)
  expect(made[20]).toMatchObject({ cid: '*', act: 'import', sub: 'csv', n: 5 })
})

test('the service learns whether a change reached the cloud, and nothing of the chart', async () => {
  const log = service(() => [200, { ok: true }])
  present('u1')
  const held = new Set<string>()
  cloud.provide({ syncOn: () => true, holds: ({ id }) => held.has(id) })
  store(chart('a'), chart('b'))
  qwClog.diff(
    () => [],
    () => [chart('a'), chart('b')],
  )
  await vi.advanceTimersByTimeAsync(3000)
  expect(qwClog.queue()).toMatchObject([
    { cid: 'a', pend: 1 },
    { cid: 'b', pend: 1 },
  ])
  held.add('a')
  await qwClog.flush()
  const sent = () => log.map(({ body }) => (body as { items: { cid: string }[] }).items)
  expect(sent()).toMatchObject([[{ cid: 'a', act: 'new', synced: true, why: '' }]])
  expect(JSON.stringify(log[0]!.body)).not.toMatch(/王小明|1990/)
  qwClog.res('b', false, { status: 400, data: { code: 'size_limit' } })
  await vi.advanceTimersByTimeAsync(61_000)
  expect(sent()[1]).toMatchObject([{ cid: 'b', synced: false, why: 'big' }])
  expect(qwClog.queue()).toEqual([])
  expect(qwClog.state()).toMatchObject({ localN: 2, pendN: 1, lastErr: 'big' })
})

test('what a guest has done is told by nobody who signs in later', async () => {
  const log = service(() => [200, { ok: true }])
  localStorage.removeItem('qc_auth')
  qwClog.act('share', 'a', { sub: 'poster' })
  present('u1')
  qwClog.act('share', 'b', { sub: 'poster' })
  await vi.advanceTimersByTimeAsync(61_000)
  await qwClog.flush(true)
  expect(log.flatMap(({ body }) => (body as { items: { cid: string }[] }).items.map(({ cid }) => cid))).toEqual(['b'])
  expect(qwClog.queue()).toEqual([])
})

test('a chart that is restored is told as that, also once it has left the trash', async () => {
  writes.provide({ diff: qwClog.diff, ctx: qwClog.ctx })
  localStorage.setItem(keyOf(TRASH), JSON.stringify([chart('gone', { deletedAt: 9 })]))
  await ppRestore('gone')
  await vi.advanceTimersByTimeAsync(3000)
  expect(qwClog.queue()).toMatchObject([{ cid: 'gone', act: 'restore', src: 'form', sub: 'trash' }])
})
