/*
 * Puts two files into a temporary folder, starts a service on it and asks for them over the file
 * route, before and after the `support` record names one. The folder is removed when the tests are
 * done.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { sql } from '../store/sql.ts'
import { testService } from '../testing.ts'

const folder = await mkdtemp(join(tmpdir(), 'qw-files-'))
afterAll(() => rm(folder, { recursive: true }))

test('a picture can be had once its record names it, and nothing else that lies there', async () => {
  const { call, store } = await testService({ files: folder })
  await writeFile(join(folder, 'support.png'), 'a picture')
  await writeFile(join(folder, 'other.png'), 'not for everybody')
  const { id } = (await store.one<{ id: string }>(sql`select id from app_config where key = 'support'`))!
  const get = (name: string) => call(`GET /api/files/app_config/${id}/${name}?thumb=0x600`)
  // The file lies there already, but no record names it yet.
  expect((await get('support.png')).status).toBe(404)
  await store.all(sql`update app_config set enabled = true, more = '{"img": "support.png"}' where key = 'support'`)
  const picture = await get('support.png')
  expect([picture.body, picture.headers.get('Content-Type')]).toEqual(['a picture', 'image/png'])
  // In turn: a file no record names, an encoded step out of the folder, and the right name in
  // other case.
  for (const name of ['other.png', '..%2Fsupport.png', 'support.PNG']) expect((await get(name)).status).toBe(404)
})
