/** What stands in the database for a token or a code: a hash that only this service can make. */
import { createHmac, randomBytes, randomInt } from 'node:crypto'
import { sql } from './sql.ts'
import type { Store } from './store.ts'

export type Seal = (text: string) => string

/** The key is made when the first process starts on this database. */
export async function openSeal(store: Store): Promise<Seal> {
  const made = randomBytes(32).toString('base64url')
  await store.all(sql`insert into secrets values ('seal', ${made}) on conflict do nothing`)
  const { value } = (await store.one<{ value: string }>(sql`select value from secrets where name = 'seal'`))!
  return text => createHmac('sha256', value).update(text).digest('base64url')
}

/** A secret that cannot be guessed. */
export function randomToken(): string {
  return randomBytes(32).toString('base64url')
}

export function randomText(length: number, letters: string): string {
  return Array.from({ length }, () => letters[randomInt(letters.length)]).join('')
}

/** The id of a record: 15 small letters and digits. */
export function newId(): string {
  return randomText(15, 'abcdefghijklmnopqrstuvwxyz0123456789')
}
