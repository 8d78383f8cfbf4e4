import { sql } from './sql.ts'
import type { Store } from './store.ts'

const DAY = 24 * 3_600_000
/** So long the policy lets us keep what devices report of themselves, and who has looked for help. */
const KEPT = { log: 30 * DAY, leads: 90 * DAY }

/** Removes what has expired, and what is left of it in the files. */
export async function sweep(store: Store, now: number): Promise<void> {
  await store.all(sql`delete from sessions where expires <= ${now}`)
  await store.all(sql`delete from gone_sessions where expires <= ${now}`)
  await store.all(sql`delete from mail_links where expires <= ${now}`)
  await store.all(sql`delete from known_networks where until <= ${now}`)
  await store.all(sql`delete from tickets where expires <= ${now}`)
  await store.all(sql`delete from codes where expires <= ${now}`)
  await store.all(sql`delete from limits where until <= ${now}`)
  await store.all(sql`delete from sent where until <= ${now}`)
  await store.all(sql`delete from ai_turns where expires <= ${now}`)
  await store.all(sql`delete from ai_threads where expires <= ${now}`)
  await store.all(sql`delete from chart_log where at <= ${now - KEPT.log}`)
  await store.all(sql`delete from support_leads where at <= ${now - KEPT.leads}`)
  await store.tidy?.(now)
}
