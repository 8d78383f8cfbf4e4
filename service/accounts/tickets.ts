/** Tickets hold what a first step of signing in has proved until the second is done. Each can be used up once. */
import { refuse } from '../http/refusal.ts'
import type { Tools } from '../http/route.ts'
import { MINUTE } from '../http/times.ts'
import { randomToken } from '../store/seal.ts'
import { sql } from '../store/sql.ts'

/** What each ticket has proved. */
interface Proved {
  /** An account elsewhere that waits for a phone number. */
  bind: { provider: string; subject: string; nick: string }
  /** A number without an account. */
  reg: { phone: string }
  /** A number whose owner may set a new password, as long as it belongs to their account. */
  reset: { phone: string }
}

export const TICKET = 15 * MINUTE

export async function makeTicket<K extends keyof Proved>({ store, seal, now }: Tools, kind: K, proved: Proved[K]) {
  const ticket = randomToken()
  await store.all(
    sql`insert into tickets values (${seal(ticket)}, ${kind}, ${JSON.stringify(proved)}, ${now() + TICKET})`,
  )
  return ticket
}

export async function readTicket<K extends keyof Proved>(
  { store, seal, now }: Tools,
  kind: K,
  ticket: string,
): Promise<Proved[K]> {
  const row = await store.one<{ proved: string }>(
    sql`select proved from tickets where hash = ${seal(ticket)} and kind = ${kind} and expires > ${now()}`,
  )
  if (!row) throw ticketGone(kind)
  return JSON.parse(row.proved)
}

/** Fails when another call has used it up. */
export async function endTicket({ store, seal }: Tools, kind: keyof Proved, ticket: string): Promise<void> {
  const used = await store.one(sql`delete from tickets where hash = ${seal(ticket)} returning hash`)
  if (!used) throw ticketGone(kind)
}

export const ticketGone = (kind: keyof Proved) =>
  refuse(400, `${kind}_ticket_invalid`, '验证已过期，请重新开始 · This step has expired. Please start again')
