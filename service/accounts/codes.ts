/** Codes of six digits that prove who reads an e-mail or an SMS. One holds for each purpose and address at a time. */
import type { CodeSent } from '../../src/cloud/wire.ts'
import { refuse } from '../http/refusal.ts'
import type { Tools } from '../http/route.ts'
import { MINUTE, SECOND } from '../http/times.ts'
import { newId, randomText } from '../store/seal.ts'
import { sql } from '../store/sql.ts'

const LASTS = 10 * MINUTE
const PAUSE = 60 * SECOND
const TRIES = 5

type Purpose = 'e-mail sign-in' | 'phone' | 'phone again'

/** A new code, or none while the last one is less than a minute old. The caller sends it. */
export async function makeCode(
  { store, seal, now }: Tools,
  purpose: Purpose,
  to: string,
): Promise<CodeSent & { code?: string }> {
  const time = now()
  const [id, code] = [newId(), randomText(6, '0123456789')]
  const made = await store.one(sql`
    insert into codes values (${id}, ${purpose}, ${to}, ${seal(`${id} ${code}`)}, 0, ${time}, ${time + LASTS})
    on conflict (kind, sent_to) do update set
      id = excluded.id, hash = excluded.hash, tries = 0, sent = excluded.sent, expires = excluded.expires
    where codes.sent <= ${time - PAUSE}
    returning id`)
  if (made) return { otpId: id, reused: false, retryAfter: PAUSE / SECOND, code }
  const last = await store.one<{ id: string; sent: number }>(
    sql`select id, sent from codes where kind = ${purpose} and sent_to = ${to}`,
  )
  const retryAfter = Math.max(1, Math.ceil(((last?.sent ?? time) + PAUSE - time) / SECOND))
  return { otpId: last?.id ?? id, reused: true, retryAfter }
}

/** Uses the code up and gives the address that it was sent to. `by`: its id, or the address itself. */
export async function useCode(
  { store, seal, now }: Tools,
  purpose: Purpose,
  by: { id: string } | { to: string },
  code: string,
): Promise<string> {
  const which = 'id' in by ? sql`id = ${by.id}` : sql`sent_to = ${by.to}`
  const row = await store.one<{ id: string; hash: string; tries: number; sent_to: string }>(sql`
    update codes set tries = tries + 1 where kind = ${purpose} and ${which} and expires > ${now()} returning *`)
  if (row && row.tries > TRIES)
    throw refuse(429, 'too_many_attempts', '试错太多次，请重新获取 · Too many attempts. Please request a new code')
  const right = row?.hash === seal(`${row?.id} ${code}`)
  const used = right && (await store.one(sql`delete from codes where id = ${row?.id} returning id`))
  if (!row || !used) throw refuse(400, 'code_invalid', '验证码不对或已过期 · The code is wrong or has expired')
  return row.sent_to
}
