/**
 * The database: PostgreSQL's own, embedded in a folder, or a server when one machine is not enough. Everything that
 * matters is in it, so that several processes can serve one database.
 */
import { mkdir, readdir, rename, rm, rmdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { PGlite } from '@electric-sql/pglite'
import pg from 'pg'
import { flush, flushAll, lasting } from './lasting_files.ts'
import { migrate } from './migrations.ts'
import type { Sql } from './sql.ts'
import type { Store } from './store.ts'

/** `at`: the address of a PostgreSQL server, or else a folder; without either the data is gone with the process. */
export async function openStore(at: { server?: string; folder?: string } = {}): Promise<Store> {
  const store = at.server ? onServer(at.server) : await embedded(at.folder)
  await migrate(store)
  return store
}

type Run = (text: string, values: unknown[]) => Promise<{ rows: unknown[] }>

function reads(run: Run): Pick<Store, 'all' | 'one'> {
  const all = async <T>(query: Sql) => (await run(query.text, [...query.values])).rows as T[]
  return { all, one: async <T>(query: Sql) => (await all<T>(query))[0] }
}

/**
 * Makes a new database beside its place and puts it there when it is complete: one that was left half made, when the
 * machine stopped or the disk was full, could never be opened again.
 */
async function makeFolder(folder: string): Promise<void> {
  await mkdir(folder, { recursive: true, mode: 0o700 })
  if ((await readdir(folder)).length) return
  const made = `${folder}.new`
  await rm(made, { recursive: true, force: true })
  await mkdir(made, { mode: 0o700 })
  const db = await PGlite.create(made)
  await db.close()
  flushAll(made)
  await rmdir(folder)
  await rename(made, folder)
  flush(dirname(folder))
}

async function embedded(folder?: string): Promise<Store> {
  if (folder) await makeFolder(folder)
  const db = await PGlite.create(folder ? lasting(folder) : {})
  return {
    ...reads((text, values) => db.query(text, values)),
    together: run =>
      db.transaction(tx => {
        const inner: Store = {
          ...reads((text, values) => tx.query(text, values)),
          together: next => next(inner),
          close: async () => {},
        }
        return run(inner)
      }),
    close: () => db.close(),
  }
}

const BIGINT = 20

function onServer(connectionString: string): Store {
  const types = {
    // milliseconds fit into a number
    getTypeParser: (id: number, format?: 'text') => (id === BIGINT ? Number : pg.types.getTypeParser(id, format)),
  } as pg.CustomTypesConfig
  const pool = new pg.Pool({ connectionString, types, max: 20 })
  // a connection that breaks while it rests is replaced by the next query
  pool.on('error', error => console.error('database:', error.message))
  return {
    ...reads((text, values) => pool.query(text, values)),
    async together(run) {
      const client = await pool.connect()
      let broken = false
      try {
        const inner: Store = {
          ...reads((text, values) => client.query(text, values)),
          together: next => next(inner),
          close: async () => {},
        }
        await client.query('begin')
        const result = await run(inner)
        await client.query('commit')
        return result
      } catch (error) {
        await client.query('rollback').catch(() => (broken = true))
        throw error
      } finally {
        client.release(broken)
      }
    },
    close: () => pool.end(),
  }
}
