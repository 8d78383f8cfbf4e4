/** Codes of six digits that prove who reads an e-mail or an SMS. One holds for each purpose and address at a time. */
import type { CodeSent } from '../../src/cloud/wire.ts'
import { countDown, countUp, tooOften } from '../http/limits.ts'
import { Refusal, refuse } from '../http/refusal.ts'
import type { Call, Tools } from '../http/route.ts'
import { DAY, HOUR, MINUTE, SECOND } from '../http/times.ts'
import type { Letter } from '../post/letters.ts'
import { newId, randomText } from '../store/seal.ts'
import { sql } from '../store/sql.ts'
import { knowsNetwork } from './known_networks.ts'

const LASTS = 10 * MINUTE
const PAUSE = 60 * SECOND
/** Wrong ones for one code from one network. */
const TRIES = 5
type Purpose = 'e-mail sign-in' | 'own mailbox' | 'phone' | 'phone again'

/**
 * Wrong codes for one address within a day. A month of guessing 50 times a day finds one in 700. Who shows that a mailbox is
 * their own is signed in, and may be the stranger who guesses.
 */
const TRIES_A_DAY: Record<Purpose, number> = { 'e-mail sign-in': 50, 'own mailbox': 10, phone: 50, 'phone again': 50 }

/** Networks that the account knows are counted by themselves: strangers use up nothing of its owner's. */
async function countedAs(call: Parameters<typeof knowsNetwork>[0], what: string, to: string): Promise<string> {
  return `${what} ${to}${(await knowsNetwork(call, to)) ? ' from known networks' : ''}`
}

/**
 * A new code, which the caller sends; none while the last one is less than a minute old. Once so many were sent in an hour
 * the last one is the one to use, as long as it holds: whoever reads it need not be who asked too often.
 */
export async function makeCode(
  call: Tools & Pick<Call, 'address'>,
  purpose: Purpose,
  to: string,
  perHour: number,
): Promise<CodeSent & { code?: string }> {
  const { store, seal, now } = call
  const time = now()
  const find = () =>
    store.one<{ id: string; sent: number; expires: number }>(
      sql`select id, sent, expires from codes where kind = ${purpose} and sent_to = ${to}`,
    )
  const reused = (id: string, next: number) => ({
    otpId: id,
    reused: true,
    retryAfter: Math.max(1, Math.ceil((next - time) / SECOND)),
  })
  const last = await find()
  if (last && last.sent + PAUSE > time) return reused(last.id, last.sent + PAUSE)
  const { times, until } = await countUp(store, await countedAs(call, 'codes to', to), HOUR, time)
  if (times > perHour) {
    if (last && last.expires > time) return reused(last.id, until)
    throw tooOften(Math.ceil((until - time) / SECOND))
  }

  const [id, code] = [newId(), randomText(6, '0123456789')]
  const made = await store.one(sql`
    insert into codes values (${id}, ${purpose}, ${to}, ${seal(`${id} ${code}`)}, 0, ${time}, ${time + LASTS})
    on conflict (kind, sent_to) do update set
      id = excluded.id, hash = excluded.hash, tries = 0, sent = excluded.sent, expires = excluded.expires
    where codes.sent <= ${time - PAUSE}
    returning id`)
  if (made) return { otpId: id, reused: false, retryAfter: PAUSE / SECOND, code }
  // another call has made one in the same moment
  return reused((await find())?.id ?? id, time + PAUSE)
}

/** Sends a new code; one that could not be sent counts for nothing, so that the next try may follow at once. */
export async function sendCode(
  call: Tools & Pick<Call, 'address'>,
  purpose: Purpose,
  to: string,
  perHour: number,
  letter: (code: string) => Letter,
): Promise<CodeSent> {
  const { code, ...sent } = await makeCode(call, purpose, to, perHour)
  try {
    if (code) await call.post.send(letter(code))
  } catch (error) {
    await call.store.all(sql`delete from codes where id = ${sent.otpId}`)
    await countDown(call.store, await countedAs(call, 'codes to', to))
    throw error
  }
  return sent
}

/**
 * Uses the code up and gives the address that it was sent to. `by`: its id, or the address itself. Wrong ones are counted
 * for each network: strangers who guess must not spoil the code for whoever has it in hand.
 */
export async function useCode(
  call: Tools & Pick<Call, 'address'>,
  purpose: Purpose,
  by: { id: string } | { to: string },
  code: string,
): Promise<string> {
  const { store, seal, now, address } = call
  const which = 'id' in by ? sql`id = ${by.id}` : sql`sent_to = ${by.to}`
  const row = await store.one<{ id: string; hash: string; sent_to: string }>(
    sql`select id, hash, sent_to from codes where kind = ${purpose} and ${which} and expires > ${now()}`,
  )
  if (!row) throw wrongCode()
  // counted before it is looked at, so that guesses sent side by side count as well
  const here = await countUp(store, `code ${row.id} from ${address}`, LASTS, now())
  if (here.times > TRIES) throw tooManyTries()
  const wrong = await countedAs(call, `wrong codes (${purpose}) for`, row.sent_to)
  const { times, until } = await countUp(store, wrong, DAY, now())
  if (times > TRIES_A_DAY[purpose]) throw noMoreToday(until - now())
  const right = row.hash === seal(`${row.id} ${code}`)
  if (!right || !(await store.one(sql`delete from codes where id = ${row.id} returning id`))) throw wrongCode()
  await countDown(store, wrong)
  return row.sent_to
}

const tooManyTries = () =>
  refuse(429, 'too_many_attempts', '试错太多次，请重新获取 · Too many attempts. Please request a new code')

/** Another code would not help: it is the account that was guessed at. */
function noMoreToday(ms: number): Refusal {
  const message =
    '今天试错太多次，请明天再试，或换一种方式登录 · Too many wrong codes today. Try tomorrow, or sign in another way'
  return new Refusal(429, { message, error: 'codes_locked' }, Math.ceil(ms / SECOND))
}

export const wrongCode = () => refuse(400, 'code_invalid', '验证码不对或已过期 · The code is wrong or has expired')
