import type { Sql } from './sql.ts'

/** The database, as the service works with it. */
export interface Store {
  all<T>(query: Sql): Promise<T[]>
  one<T>(query: Sql): Promise<T | undefined>
  /** All of the statements take effect or none does. They must use the store that they are given. */
  together<T>(run: (store: Store) => Promise<T>): Promise<T>
  close(): Promise<void>
}
