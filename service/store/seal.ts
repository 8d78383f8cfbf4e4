/** What stands in the database for a token or a code: a hash that only this service can make. */
import { createHmac, randomBytes, randomInt } from 'node:crypto'
import { sql } from './sql.ts'
import type { Store } from './store.ts'

export type Seal = (text: string) => string

/** The key is made when the first process starts on this database. */
export async function openSeal(store: Store): Promise<Seal> {
  const value = await secret(store, 'seal')
  return text => createHmac('sha256', value).update(text).digest('base64url')
}

/** A key that is made with the database and stays. */
export async function secret(store: Store, name: string): Promise<string> {
  const read = () => store.one<{ value: string }>(sql`select value from secrets where name = ${name}`)
  const kept = await read()
  if (kept) return kept.value
  await store.all(sql`insert into secrets values (${name}, ${randomToken()}) on conflict do nothing`)
  return (await read())!.value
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
