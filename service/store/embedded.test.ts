import { randomBytes } from 'node:crypto'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { countUp } from '../http/limits.ts'
import { embedded } from './embedded.ts'
import { migrate } from './migrations.ts'
import { sql } from './sql.ts'
import { DISK_FULL } from './store.ts'

const MB = 1024 * 1024
const folder = await mkdtemp(join(tmpdir(), 'qingwu-'))
afterAll(() => rm(folder, { recursive: true, force: true }))

const files = () =>
  (readdirSync(folder, { recursive: true }) as string[])
    .map(name => join(folder, name))
    .filter(name => statSync(name).isFile())
const size = () => files().reduce((sum, name) => sum + statSync(name).size, 0)
/** A text that does not shrink when it is compressed. */
const noise = (length: number) => randomBytes(length).toString('base64').slice(0, length)

test('the folder keeps its size however often a record is saved, forgets what is deleted, and bears a full disk', async () => {
  let free = Number.POSITIVE_INFINITY
  const store = await embedded(folder, () => free)
  await migrate(store)
  await store.all(sql`insert into users (id, created, share_code, member_id) values ('u', 1, 'u', 'u')`)
  const add = (cid: string, data: string) =>
    store.all(
      sql`insert into charts (id, owner, cid, data, cupd, rev, deleted) values (${cid}, 'u', ${cid}, ${data}, 1, 1, false)`,
    )
  await add('a', 'x')
  const before = size()
  for (let i = 0; i < 400; i++) await store.all(sql`update charts set data = ${noise(100_000)} where id = 'a'`)
  expect(size() - before).toBeLessThan(70 * MB)

  const secret = 'a name that nobody shall find'
  await add('b', `${secret} ${noise(2000)}`)
  const holds = () => files().some(name => readFileSync(name).includes(secret))
  await store.tidy!(Date.now())
  expect(holds()).toBe(true)
  await store.all(sql`delete from charts where id = 'b'`)
  // the engine counts what has changed about once in a second
  const left = () => store.tidy!(Date.now()).then(holds)
  await expect.poll(left, { timeout: 10_000 }).toBe(false)
  expect(size() - before).toBeLessThan(2 * MB)

  free = 10 * MB
  await expect(add('c', 'x')).rejects.toMatchObject({ code: DISK_FULL })
  expect(await store.all(sql`select id from charts`)).toEqual([{ id: 'a' }])
  expect(await Promise.all([1, 2].map(now => countUp(store, 'tries', 1000, now)))).toEqual([
    { times: 1, until: 1001 },
    { times: 2, until: 1001 },
  ])
  free = 1000 * MB
  await add('c', 'x')
  await store.close()
}, 120_000)
