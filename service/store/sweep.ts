import { sql } from './sql.ts'
import type { Store } from './store.ts'

/** Removes what has expired, and what is left of it in the files. */
export async function sweep(store: Store, now: number): Promise<void> {
  await store.all(sql`delete from sessions where expires <= ${now}`)
  await store.all(sql`delete from gone_sessions where expires <= ${now}`)
  await store.all(sql`delete from mail_links where expires <= ${now}`)
  await store.all(sql`delete from known_networks where until <= ${now}`)
  await store.all(sql`delete from tickets where expires <= ${now}`)
  await store.all(sql`delete from codes where expires <= ${now}`)
  await store.all(sql`delete from limits where until <= ${now}`)
  await store.all(sql`delete from ai_turns where expires <= ${now}`)
  await store.all(sql`delete from ai_threads where expires <= ${now}`)
  await store.tidy?.(now)
}
