import type { Sql } from './sql.ts'

/** The database, as the service works with it. */
export interface Store {
  all<T>(query: Sql): Promise<T[]>
  one<T>(query: Sql): Promise<T | undefined>
  /** All of the statements take effect or none does. They must use the store that they are given. */
  together<T>(run: (store: Store) => Promise<T>): Promise<T>
  /** Gives room back and leaves nothing readable of what was deleted; a PostgreSQL server sees to that itself. */
  tidy?(now: number): Promise<void>
  close(): Promise<void>
}

/** `code` of an error: nothing more can be stored, and all that is there can be read. */
export const DISK_FULL = '53100'

/** The reading half of a store, on what runs a statement. */
export function reads(
  run: (text: string, values: unknown[]) => Promise<{ rows: unknown[] }>,
): Pick<Store, 'all' | 'one'> {
  const all = async <T>(query: Sql) => (await run(query.text, [...query.values])).rows as T[]
  return { all, one: async <T>(query: Sql) => (await all<T>(query))[0] }
}
