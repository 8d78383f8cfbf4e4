/** What somebody has deleted for good, and what is kept for a time only, is left in no table. */
import { expect, test } from 'vitest'
import { Sql, sql } from '../store/sql.ts'
import { sweep } from '../store/sweep.ts'
import { testService } from '../testing.ts'

/**
 * One service and one store serve all tests here, so what a test leaves behind can be found by the
 * next. Hence the separate addresses and names.
 */
const { store, call, person, pass } = await testService()

/** The tables in which a text stands. */
async function tablesWith(text: string): Promise<string[]> {
  // Asking the schema for its tables means that a new table is searched without being added here.
  const tables = await store.all<{ name: string }>(
    sql`select table_name as name from information_schema.tables where table_schema = current_schema()`,
  )
  const found: string[] = []
  for (const { name } of tables) {
    // A bound value cannot stand for a table's name, so the name goes into the statement itself,
    // in quotes.
    const rows = await store.all(new Sql([`select * from "${name}"`], []))
    // Whole rows are searched, whatever the column, and without regard to case, so a share code
    // that was kept in small letters is found as well.
    if (JSON.stringify(rows).toLowerCase().includes(text.toLowerCase())) found.push(name)
  }
  return found.sort()
}

test('a deleted account leaves nothing, neither with friends nor in links', async () => {
  const sender = await person('leaving@example.com')
  const { id, shareCode } = sender.record
  const friend = await person('friend@example.com')
  expect((await call('POST /ref/claim', { ref: shareCode }, friend.token)).body.ok).toBe(true)
  // A link can name its sender in three ways: by the code, by the code in small letters, and by
  // the id after `u_`. Deletion has to catch each.
  const links = [shareCode, shareCode.toLowerCase(), `u_${id}`].map(ref =>
    call('POST /share/link', { kind: 'jq', params: { jq: 'dahan', ref } }),
  )
  for (const { status } of await Promise.all(links)) expect(status).toBe(200)
  // The same link without a sender belongs to nobody and must outlive the account; it is resolved
  // at the end.
  const kept = await call('POST /share/link', { kind: 'jq', params: { jq: 'dahan' } })
  const chart = { cid: 'c1', data: { name: '上官梅' }, cupd: 1, rev: 1 }
  expect((await call('POST /api/collections/charts/records', chart, sender.token)).status).toBe(200)
  // Found before the deletion, the texts show that the search works; otherwise the empty lists
  // below would prove nothing.
  expect(await tablesWith('上官梅')).toEqual(['charts'])
  expect(await tablesWith(shareCode)).toEqual(['short_links', 'users'])

  await call(`DELETE /api/collections/users/records/${id}`, undefined, sender.token)
  // counts of what was asked end by themselves, and those that count nothing are not there
  expect(await store.all(sql`select what from limits where times = 0`)).toEqual([])
  // Names of counts can hold the user's id, as `exports ${user.id}` does, so they may outlast the
  // account until they end. 25 hours is past the end of a day's count; one that ran longer and
  // named the id would still fail the test.
  pass(25 * 3_600_000)
  await store.all(sql`delete from limits where until <= ${Date.now() + 25 * 3_600_000}`)
  for (const text of [id, shareCode, '上官梅', 'leaving@example.com']) expect(await tablesWith(text), text).toEqual([])
  expect((await call(`GET /share/resolve/${kept.body.url.slice(3)}`)).status).toBe(200)
  expect((await call('GET /ref/mine', undefined, friend.token)).status).toBe(200)
})

test('who deletes the backup deletes all of it, and nothing of anybody else', async () => {
  const [owner, other] = [await person('backup@example.com'), await person('neighbour@example.com')]
  const save = async (name: string, { token }: typeof owner) => {
    // Both people use the same `cid`, so clearing by that alone would take the neighbour's rows
    // too and show up below.
    const row = { cid: 'c1', data: { name }, cupd: 1, rev: 1 }
    expect((await call('POST /api/collections/charts/records', row, token)).status).toBe(200)
    expect((await call('POST /api/collections/combos/records', { ...row, kind: 'hepan' }, token)).status).toBe(200)
  }
  await save('令狐青', owner)
  await save('端木白', other)
  const clear = (body: object, token?: string) => call('POST /records/clear', body, token)
  // Without `confirm` it is 400, without a token 401. The next line shows that neither call
  // removed anything.
  expect([(await clear({}, owner.token)).status, (await clear({ confirm: 'ALL' })).status]).toEqual([400, 401])
  expect(await tablesWith('令狐青')).toEqual(['charts', 'combos'])
  expect((await clear({ confirm: 'ALL' }, owner.token)).status).toBe(204)
  expect([await tablesWith('令狐青'), await tablesWith('端木白')]).toEqual([[], ['charts', 'combos']])
  // whoever signs out on another device learns what is here
  const left = async ({ token }: typeof owner) => (await call('POST /auth/sign-out', {}, token)).body
  // The neighbour's 2 are one chart and one combo.
  expect([await left(owner), await left(other)]).toEqual([{ records: 0 }, { records: 2 }])
})

test('an entry of My Reports is deleted by whose it is', async () => {
  const [owner, other] = [await person('owner@example.com'), await person('other@example.com')]
  const about = { kind: 'export', reportType: 'manual', chartName: '上官梅', recId: 'c1', chartKey: 'k', input: null }
  await call('POST /report/log', { ...about, fileName: '', pillars: '' }, owner.token)
  const path = '/api/collections/report_log/records'
  const { items } = (await call(`GET ${path}`, undefined, owner.token)).body
  // To another account the entry is simply not there. The owner's 204 afterwards proves that this
  // call left it in place.
  expect((await call(`DELETE ${path}/${items[0].id}`, undefined, other.token)).status).toBe(404)
  expect((await call(`DELETE ${path}/${items[0].id}`, undefined, owner.token)).status).toBe(204)
  expect(await tablesWith('上官梅')).toEqual([])
})

test('logs end by themselves, also of who never comes back', async () => {
  const { token } = await person('away@example.com')
  const log = { dev: 'somedevice', plat: 'web', ver: '1', state: {}, items: [] }
  expect((await call('POST /chart-log', log, token)).status).toBe(200)
  const lead = { ctx: 'somewhere', act: 'open', plat: 'web', ver: '1' }
  expect((await call('POST /support/lead', lead, token)).status).toBe(200)
  // The sweep is given a later time instead of waiting for it. Rows it removes stay removed, so
  // the days have to be asked in rising order.
  const left = async (days: number) => {
    await sweep(store, Date.now() + days * 24 * 3_600_000)
    return [...(await tablesWith('somedevice')), ...(await tablesWith('somewhere'))]
  }
  // Chart logs must end between day 28 and day 32, support leads between day 32 and day 92.
  expect(await left(28)).toEqual(['chart_log', 'support_leads'])
  expect(await left(32)).toEqual(['support_leads'])
  expect(await left(92)).toEqual([])
})
