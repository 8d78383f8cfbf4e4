/** How often something may be done. Counts are rows, so that they hold for all processes together. */
import { sql } from '../store/sql.ts'
import { DISK_FULL, type Store } from '../store/store.ts'
import { Refusal } from './refusal.ts'

interface Count {
  times: number
  until: number
}

/** Counts that a full disk does not take: people read on meanwhile, and nobody guesses passwords without a limit. */
const unstored = new Map<string, Count>()

/** Counts one more, or as many as `by` says; gives the count in the running period and when that ends. */
export async function countUp(store: Store, what: string, per: number, now: number, by = 1): Promise<Count> {
  const row = store.one<Count>(sql`
    insert into limits values (${what}, ${by}, ${now + per})
    on conflict (what) do update set
      times = case when limits.until <= ${now} then excluded.times else limits.times + excluded.times end,
      until = case when limits.until <= ${now} then excluded.until else limits.until end
    returning times, until`)
  return row.then(
    count => count!,
    async error => {
      if (error.code !== DISK_FULL) throw error
      const stored = await counted(store, what, now)
      const before = unstored.get(what)
      const { times, until } = before && before.until > now ? before : stored
      const count = { times: times + by, until: until > now ? until : now + per }
      unstored.set(what, count)
      return count
    },
  )
}

/** The count without counting. */
export async function counted(store: Store, what: string, now: number) {
  const row = await store.one<Count>(sql`select times, until from limits where what = ${what} and until > ${now}`)
  return row ?? { times: 0, until: now }
}

/** Takes one back that shall not count. Whoever has none left is not named here any more. */
export async function countDown(store: Store, what: string): Promise<void> {
  await store.all(sql`update limits set times = times - 1 where what = ${what}`)
  await store.all(sql`delete from limits where what = ${what} and times <= 0`)
}

export async function forget(store: Store, what: string): Promise<void> {
  await store.all(sql`delete from limits where what = ${what}`)
}

/** The network that a caller belongs to. Whoever has an IPv6 address has at least 2^64 of them, which count as one. */
export function networkOf(address: string): string {
  // some proxies name the port too, which is another one for each connection
  const host = /^\[(.+)\](?::\d+)?$/.exec(address)?.[1] ?? address.replace(/^([\d.]+):\d+$/, '$1')
  const plain = host.replace(/^::ffff:(?=[\d.]+$)/i, '')
  if (!plain.includes(':')) return plain
  const [before = '', after] = plain.toLowerCase().split('::')
  const groups = (text = '') => text.split(':').filter(Boolean)
  const given = groups(before)
  if (after !== undefined) while (given.length + groups(after).length < 8) given.push('0')
  return given.concat(groups(after)).slice(0, 4).join(':')
}

/** `retryAfter`: seconds. */
export function tooOften(retryAfter: number): Refusal {
  const message = '太频繁了，请稍后再试 · Too many requests, please try again later'
  return new Refusal(429, { message, error: 'too_many_requests', data: { retryAfter } }, retryAfter)
}
