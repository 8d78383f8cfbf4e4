/**
 * PostgreSQL's own engine, embedded, with its files in a folder. It has no processes of its own beside the one that
 * answers: what a server does in the background is done here, in pieces that callers hardly notice.
 */
import { statfsSync } from 'node:fs'
import { mkdir, readdir, rename, rm, rmdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { PGlite } from '@electric-sql/pglite'
import { flush, flushAll, lasting } from './lasting_files.ts'
import { DISK_FULL, reads, type Store } from './store.ts'
import { longWork } from './watchdog.ts'

const MB = 1024 * 1024

/**
 * What stays free on the disk. Where the log finds no room in the middle of a commit the engine never comes back, so
 * nothing is written by then. Short values go on a little longer than what people keep: with them somebody signs in.
 */
const FREE = { texts: 100 * MB, all: 64 * MB }
const SHORT = 300
/** After a crash the engine first writes the end of what it finds. */
const TO_START = 40 * MB

/** After so much was written the dead rows make room for new ones, and the log is cut. */
const TIDY_AFTER = 32 * MB
/** What a statement writes beside its values. */
const A_STATEMENT = 8 * 1024

/** A table of this size is written anew in a second or two; larger ones wait for the night. */
const SMALL = 48 * MB
/** The hour, by the clock of this machine, in which nearly everybody sleeps. */
const NIGHT = 4

function freeBytes(folder: string): number {
  const { bavail, bsize } = statfsSync(folder)
  return bavail * bsize
}

/** Without a folder the data is gone with the process. */
export async function embedded(folder?: string, free = () => freeBytes(folder!)): Promise<Store> {
  if (!folder) return storeOn(await PGlite.create())
  await mkdir(folder, { recursive: true, mode: 0o700 })
  if (free() < TO_START)
    throw Object.assign(new Error(`The disk is full: the database needs ${TO_START / MB} MB to start in ${folder}.`), {
      code: 'ENOSPC',
    })
  await makeFolder(folder)
  const db = await PGlite.create(lasting(folder))
  let written = 0
  const store = storeOn(db, (text, values) => {
    if (!/^\s*(insert|update|create|alter)\b/i.test(text)) return
    const lengths = values.map(value => (typeof value === 'string' ? Buffer.byteLength(value) : 0))
    if (free() < (Math.max(0, ...lengths) > SHORT ? FREE.texts : FREE.all))
      throw Object.assign(new Error('the disk is nearly full'), { code: DISK_FULL })
    written += lengths.reduce((sum, length) => sum + length, A_STATEMENT)
  })

  /** Dead rows make room for new ones; what the log holds beyond the last moments goes. */
  async function tidy(): Promise<void> {
    written = 0
    // looking at a page for the first time may write it to the log
    const { rows } = await db.query<{ size: number }>(
      `select coalesce(sum(greatest(pg_relation_size(oid) - relallvisible * 8192::bigint, 0)), 0)::float8 as size
      from pg_class where relkind in ('r', 't')`,
    )
    const { size } = rows[0]!
    if (free() > size + FREE.all) await longWork(size, () => db.exec('vacuum'))
    await db.exec('checkpoint')
  }

  /** Tables that this process has written anew: what was deleted before a crash is counted nowhere. */
  const renewed = new Set<string>()

  /** Deleted rows stay readable in the files until their table is written anew. */
  async function forget(now: Date): Promise<void> {
    const { rows } = await db.query<{ name: string; id: number; size: number; changed: boolean }>(
      `select relid::regclass::text as name, relid::int as id, pg_total_relation_size(relid)::float8 as size,
        coalesce(n_tup_upd + n_tup_del > 0, false) as changed
      from pg_stat_user_tables`,
    )
    const due = rows.filter(({ name, size, changed }) => {
      return (changed || !renewed.has(name)) && (size <= SMALL || now.getHours() === NIGHT)
    })
    for (const { name, id, size } of due) {
      // the copy stands beside the table, and in the log
      if (free() < 2 * size + FREE.texts) continue
      await longWork(size, () => db.exec(`vacuum full ${name}`))
      await db.query('select pg_stat_reset_single_table_counters($1)', [id])
      renewed.add(name)
    }
    if (due.length) await db.query('select pg_switch_wal()')
  }

  let tidying: Promise<void> | undefined
  /** Whoever has written waits: so nobody writes faster than room is made. */
  const inTime = async <T>(result: T): Promise<T> => {
    if (written > TIDY_AFTER)
      tidying ??= tidy()
        .catch(error => console.error('database:', error.message))
        .finally(() => (tidying = undefined))
    await tidying
    return result
  }
  return {
    all: async query => inTime(await store.all(query)),
    one: async query => inTime(await store.one(query)),
    together: async run => inTime(await store.together(run)),
    async tidy(now) {
      await forget(new Date(now))
      await tidy()
    },
    close: store.close,
  }
}

/** `before` hears of each statement, and may refuse it. */
function storeOn(db: PGlite, before = (_text: string, _values: unknown[]) => {}): Store {
  const readsOn = (to: Pick<PGlite, 'query'>) =>
    reads(async (text, values) => {
      before(text, values)
      return to.query(text, values)
    })
  return {
    ...readsOn(db),
    together: run =>
      db.transaction(tx => {
        const inner: Store = {
          ...readsOn(tx as unknown as PGlite),
          together: next => next(inner),
          close: async () => {},
        }
        return run(inner)
      }),
    close: () => db.close(),
  }
}

/**
 * Makes a new database beside its place and puts it there when it is complete: one that was left half made, when the
 * machine stopped or the disk was full, could never be opened again.
 */
async function makeFolder(folder: string): Promise<void> {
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
