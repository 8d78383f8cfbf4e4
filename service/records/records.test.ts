import { expect, test } from 'vitest'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'
import { seedConfig } from './config.ts'

const { call, person, store } = await testService()
const CHARTS = '/api/collections/charts/records'
const where = (filter: string) => `filter=${encodeURIComponent(filter)}`

test('a chart comes back exactly as it was sent, and only to its owner', async () => {
  const [ann, bo] = [await person('ann@a.cn'), await person('bo@a.cn')]
  const data = { z: 1, a: { y: [1, { d: 1, c: 2 }], b: '“案主”\u2028 \u0000 \ud83c' }, '10': 'x', n: -0.5 }
  const chart = { owner: ann.record.id, cid: 'c1', data, cupd: 1_700_000_000_000, rev: 3, deleted: false }
  const { body: made, status } = await call(`POST ${CHARTS}`, chart, ann.token)
  expect(status).toBe(200)
  expect(JSON.stringify(made)).toBe(JSON.stringify({ id: made.id, ...chart, past: '' }))

  const mine = `owner="${ann.record.id}" && cid="c1"`
  const { body: list } = await call(`GET ${CHARTS}?perPage=1&${where(mine)}`, undefined, ann.token)
  expect(JSON.stringify(list.items[0])).toBe(JSON.stringify(made))
  expect((await call(`GET ${CHARTS}?${where(mine)}`, undefined, bo.token)).body.totalItems).toBe(0)
  expect((await call(`PATCH ${CHARTS}/${made.id}`, { deleted: true }, bo.token)).status).toBe(404)
  expect((await call(`DELETE ${CHARTS}/${made.id}`, undefined, bo.token)).status).toBe(404)
  // a push that was begun by one user and sent for the next
  expect((await call(`POST ${CHARTS}`, { ...chart, cid: 'c2' }, bo.token)).body.data.owner.code).toBe('not_owner')
  expect((await call(`POST ${CHARTS}`, chart, ann.token)).body.data.cid.code).toBe('validation_not_unique')
  expect((await call(`GET ${CHARTS}`)).status).toBe(401)
})

test('a change may name the version that it replaces', async () => {
  const { token, record } = await person('cy@a.cn')
  const { body: row } = await call(`POST ${CHARTS}`, { owner: record.id, cid: 'c1', data: {}, cupd: 10, rev: 1 }, token)
  const change = (was: string, rev: number) => call(`PATCH ${CHARTS}/${row.id}?was=${was}`, { rev, cupd: 20 }, token)
  expect(await change('1,10', 2)).toMatchObject({ status: 200, body: { rev: 2, cupd: 20, data: {} } })
  expect(await change('1,10', 3)).toMatchObject({ status: 409, body: { error: 'changed', data: { rev: 2, cupd: 20 } } })
  expect((await change('2,20', 3)).body.past).toBe('2,20 1,10 ')
})

test('lists: pages, sorting, filters and fields', async () => {
  const { token } = await person('di@a.cn')
  for (let i = 0; i < 5; i++)
    await call(`POST ${CHARTS}`, { cid: `c${i}`, data: {}, cupd: 100 - i, rev: 1, deleted: i % 2 > 0 }, token)
  const list = async (query: string) => (await call(`GET ${CHARTS}?${query}`, undefined, token)).body
  const ids = (answer: { items: { cid: string }[] }) => answer.items.map(({ cid }) => cid).join(' ')

  const page = await list('page=2&perPage=2&sort=cupd')
  expect([ids(page), page.page, page.totalPages, page.totalItems]).toEqual(['c2 c1', 2, 3, 5])
  expect(await list('page=9&perPage=2')).toMatchObject({ items: [], totalItems: 5, totalPages: 3 })
  expect((await list('fields=cid,rev&perPage=1&sort=-cupd')).items).toEqual([{ cid: 'c0', rev: 1 }])
  const cases: [string, string][] = [
    ['deleted=true', 'c3 c1'],
    [`deleted = false && (cid='c2' || cid="c0")`, 'c2 c0'],
    [`cid!="c0" && deleted=false || rev = 7`, 'c4 c2'],
    [`cid="\\" or true --"`, ''],
  ]
  for (const [filter, found] of cases) expect(ids(await list(`sort=cupd&${where(filter)}`)), filter).toBe(found)
  const refused = [
    'cid',
    'cid="c0" or 1=1',
    'secret="x"',
    'cid=1',
    '(cid="c0"',
    `${'('.repeat(5000)}cid="c0"`,
    'data="x"',
  ]
  for (const filter of refused) expect((await list(where(filter))).error, filter).toBe('bad_filter')
  expect((await list('sort=cupd;drop')).error).toBe('bad_sort')
})

test('a long list is read in portions and arrives as a short one does', async () => {
  const { token } = await person('jo@a.cn')
  const data = { text: '梧'.repeat(40_000) }
  for (let i = 0; i < 12; i++) await call(`POST ${CHARTS}`, { cid: `c${i}`, data, cupd: 100 - i, rev: 1 }, token)
  const read = async (query: string) => (await call(`GET ${CHARTS}?sort=cupd&${query}`, undefined, token)).body
  const long = await read('perPage=11&fields=cid,data')
  const short = await read('perPage=11&fields=cid')
  expect(long).toEqual({ ...short, items: short.items.map((row: object) => ({ ...row, data })) })
})

test('a list is sent again only when it has changed', async () => {
  const { token } = await person('gu@a.cn')
  const add = (cid: string) => call(`POST ${CHARTS}`, { cid, data: {}, cupd: 1, rev: 1 }, token)
  await add('c1')
  const read = (known = '') => call(`GET ${CHARTS}?fields=cid`, undefined, token, { 'If-None-Match': known })
  const tag = (await read()).headers.get('ETag')!
  expect(await read(tag)).toMatchObject({ status: 304, body: null })
  await add('c2')
  expect(await read(tag)).toMatchObject({ status: 200, body: { totalItems: 2 } })
})

test('what the database cannot take is refused, not a fault of the service', async () => {
  const { token } = await person('fy@a.cn')
  // writing what is nested thousands of times over fails
  const deep = Array.from({ length: 60 }).reduce(inner => ({ inner }), {})
  const cases: [string, unknown?][] = [
    [`GET ${CHARTS}?${where('cid="\0"')}`],
    [`GET ${CHARTS}?${where('rev=1.5')}`],
    [`GET ${CHARTS}?${where(`rev=${'9'.repeat(30)}`)}`],
    [`DELETE ${CHARTS}/%00`],
    [`POST ${CHARTS}`, { cid: 'deep', cupd: 1, rev: 1, data: deep }],
  ]
  for (const [at, body] of cases) expect((await call(at, body, token)).status, at).toBe(400)
})

test('an account has its measure, and a field that is asked for often is read once', async () => {
  const { token, record } = await person('ho@a.cn')
  const add = (cid: string, size: number) =>
    call(`POST ${CHARTS}`, { cid, data: { text: 'x'.repeat(size) }, cupd: 1, rev: 1 }, token)
  const { id } = (await add('c0', 10)).body
  expect((await call(`GET ${CHARTS}?fields=${'cid,'.repeat(1600)}`, undefined, token)).body.items).toEqual([
    { cid: 'c0' },
  ])
  await store.all(sql`update charts set data = repeat('x', 64 * 1024 * 1024 - 1000) where id = ${id}`)
  expect((await add('c1', 2000)).body.error).toBe('account_full')
  expect((await add('c2', 100)).status).toBe(200)
  // each reading of it all costs the service as much memory again
  const read = async (query: string) => (await call(`GET ${CHARTS}?${query}`, undefined, token)).status
  await store.all(sql`insert into limits values (${`kilobytes read by ${record.id}`}, ${3.5 * 64 * 1024}, 1e15)`)
  expect([await read(where('cid="c2"')), await read(''), await read('fields=cid')]).toEqual([200, 429, 200])
})

test('where phone numbers are required, nothing is stored before the number is proved', async () => {
  const { token } = await person('el@a.cn')
  const add = async (cid: string) => (await call(`POST ${CHARTS}`, { cid, data: {}, cupd: 1, rev: 1 }, token)).body
  const { id } = await add('c1')
  await store.all(sql`update app_config set pub = '{"phoneVerify":"aliyun"}' where key = 'auth'`)
  expect((await add('c2')).error).toBe('phone_required')
  expect((await call(`PATCH ${CHARTS}/${id}`, { deleted: true }, token)).status).toBe(200)
})

test('a start keeps what was configured, and ships anew what nobody can read', async () => {
  const pub = async (key: string) =>
    (await store.one<{ pub: string }>(sql`select pub from app_config where key = ${key}`))!.pub
  const shipped = await pub('notify')
  // as it was before the database looked at it
  await store.all(sql`alter table app_config drop constraint app_config_is_json`)
  for (const [written, kept] of [
    ['{"on": false, "hosts": ["a.example"]}', '{"on": false, "hosts": ["a.example"]}'],
    ['null', 'null'],
    ['{"on": true,}', shipped],
    ['["a.example"]', shipped],
  ]) {
    await store.all(sql`update app_config set pub = ${written} where key = 'notify'`)
    await seedConfig(store)
    expect(await pub('notify')).toBe(kept)
  }
})
