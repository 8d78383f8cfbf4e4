import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { testService } from '../testing.ts'
import { openStore } from './open_store.ts'
import { sql } from './sql.ts'
import { takeAlong } from './take_along.ts'

const CHARTS = '/api/collections/charts/records'

test('a new server takes along accounts, records and keys, and what was deleted there stays deleted', async () => {
  const root = await mkdtemp(join(tmpdir(), 'along-'))
  onTestFinished(() => rm(root, { recursive: true }))
  const folder = join(root, 'database')
  const { store: server } = await testService()
  // nothing is there yet
  await takeAlong(folder, server)

  const old = await openStore({ folder })
  const before = await testService({ store: old })
  const people = [await before.person('ann@a.cn'), await before.person('bo@a.cn')]
  const data = { name: '李"四\\ 𠮷\u2028', z: 1, a: [null, 0.1] }
  for (const { token } of people)
    for (let i = 0; i < 120; i++)
      await before.call(`POST ${CHARTS}`, { cid: `c${i}`, data, cupd: i, rev: 1, deleted: false }, token)
  await old.all(sql`update app_config set pub = '{"wechatId": "ours"}' where key = 'support'`)
  // tables are copied in the order in which they were made, and no number that counts on goes with them
  expect(
    await old.all(sql`
      select conname as name from pg_constraint where contype = 'f' and confrelid >= conrelid
      union all select relname from pg_class where relkind = 'S' and relnamespace = 'public'::regnamespace`),
  ).toEqual([])
  await old.close()

  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  onTestFinished(() => log.mockRestore())
  await takeAlong(folder, server)
  const { call, signIn } = await testService({ store: server })
  for (const { token } of people) {
    const { body } = await call(`GET ${CHARTS}?perPage=200&sort=cupd`, undefined, token)
    expect(body.items).toHaveLength(120)
    expect(JSON.stringify(body.items[119].data)).toBe(JSON.stringify(data))
  }
  expect(await server.one(sql`select pub from app_config where key = 'support'`)).toEqual({
    pub: '{"wechatId": "ours"}',
  })

  for (const { token, record } of people) {
    await call(`DELETE /api/collections/users/records/${record.id}`, undefined, token)
    // each start looks again
    await takeAlong(folder, server)
    expect((await signIn(record.email)).status).toBe(400)
  }
}, 180_000)
