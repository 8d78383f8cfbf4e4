/** Passwords are kept as scrypt hashes with a salt of their own. */
import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'

const COST: ScryptOptions = { N: 2 ** 15, r: 8, p: 1, maxmem: 2 ** 26 }

/** For tests, which sign in hundreds of times: hashes are made in the same way, but at a small part of the cost. */
export function hashCheaply(): void {
  COST.N = 2 ** 8
}

/** Hashes run on the four threads that also read the page's files: one of them is always left to those. */
const AT_ONCE = 3
let running = 0
const waiting: (() => void)[] = []

async function derive(password: string, salt: Buffer, cost: ScryptOptions): Promise<Buffer> {
  if (running < AT_ONCE) running++
  else await new Promise<void>(next => waiting.push(next))
  try {
    return await new Promise((resolve, reject) =>
      scrypt(password.normalize('NFKC'), salt, 32, cost, (error, key) => (error ? reject(error) : resolve(key))),
    )
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  const key = await derive(password, salt, COST)
  return ['scrypt', COST.N, COST.r, COST.p, salt.toString('base64'), key.toString('base64')].join('$')
}

/** Takes as long where there is no password, so that the time does not tell which addresses have an account. */
export async function isPassword(password: string, stored: string | null | undefined): Promise<boolean> {
  const [, N, r, p, salt, key] = (stored ?? `scrypt$${COST.N}$${COST.r}$${COST.p}$AAAAAAAAAAAAAAAAAAAAAA==$`).split('$')
  const cost = { N: Number(N), r: Number(r), p: Number(p), maxmem: COST.maxmem }
  const given = await derive(password, Buffer.from(salt!, 'base64'), cost)
  const right = Buffer.from(key!, 'base64')
  return right.length === given.length && timingSafeEqual(given, right)
}
