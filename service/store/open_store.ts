/**
 * The database: PostgreSQL's own, embedded in a folder, or a server when one machine is not enough. Everything that
 * matters is in it, so that several processes can serve one database.
 */
import { setTimeout as wait } from 'node:timers/promises'
import pg from 'pg'
import { embedded } from './embedded.ts'
import { migrate } from './migrations.ts'
import { reads, type Store } from './store.ts'

/** `at`: the address of a PostgreSQL server, or else a folder; without either the data is gone with the process. */
export async function openStore(at: { server?: string; folder?: string } = {}): Promise<Store> {
  const store = at.server ? await onServer(at.server) : await embedded(at.folder)
  await migrate(store)
  return store
}

/** A server that is not there yet, as after a reboot, or that is still starting. */
const AWAY = /^(ECONNREFUSED|ENOTFOUND|EAI_AGAIN|ETIMEDOUT|EHOSTUNREACH|ENETUNREACH|ENOENT|57P03)$/

async function reached(pool: pg.Pool): Promise<void> {
  for (let tries = 0; ; tries++) {
    const fault = await pool.query('select 1').then(
      () => undefined,
      error => error,
    )
    if (!fault) return
    if (!AWAY.test(fault.code)) throw fault
    if (tries % 30 === 0) console.error(`Waiting for the database: ${fault.message || fault.code}`)
    await wait(2000)
  }
}

const BIGINT = 20

async function onServer(connectionString: string): Promise<Store> {
  const types = {
    // milliseconds fit into a number
    getTypeParser: (id: number, format?: 'text') => (id === BIGINT ? Number : pg.types.getTypeParser(id, format)),
  } as pg.CustomTypesConfig
  const pool = new pg.Pool({ connectionString, types, max: 20, connectionTimeoutMillis: 10_000 })
  // a connection that breaks while it rests is replaced by the next query
  pool.on('error', error => console.error('database:', error.message))
  await reached(pool)
  return {
    ...reads((text, values) => pool.query(text, values)),
    async together(run) {
      const client = await pool.connect()
      let broken = false
      // a connection that breaks fails the statements; unheard, it would end this process as well
      const heard = () => {}
      client.on('error', heard)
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
        client.off('error', heard)
        client.release(broken)
      }
    },
    close: () => pool.end(),
  }
}
