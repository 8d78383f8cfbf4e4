/**
 * The database: PostgreSQL's own, embedded in a folder, or a server when one machine is not enough. Everything that
 * matters is in it, so that several processes can serve one database.
 */
import pg from 'pg'
import { embedded } from './embedded.ts'
import { migrate } from './migrations.ts'
import { reads, type Store } from './store.ts'

/** `at`: the address of a PostgreSQL server, or else a folder; without either the data is gone with the process. */
export async function openStore(at: { server?: string; folder?: string } = {}): Promise<Store> {
  const store = at.server ? onServer(at.server) : await embedded(at.folder)
  await migrate(store)
  return store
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
