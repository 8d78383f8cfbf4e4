/** Signing in by password, and renewing a session. */
import type { SignIn } from '../../src/cloud/wire.ts'
import { line, text } from '../http/fields.ts'
import { counted, countUp, forget } from '../http/limits.ts'
import { Refusal, refuse } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { MINUTE } from '../http/times.ts'
import type { User } from '../store/rows.ts'
import { isPassword } from './passwords.ts'
import { renew, signIn } from './sessions.ts'
import { userByEmail, userRecord } from './users.ts'

const LOCKED_FOR = 15 * MINUTE
const TRIES = 8
const TRIES_OF_ADDRESS = 60

export const passwordSignIn: Route[] = [
  route('POST /api/collections/users/auth-with-password', {
    takes: { identity: line(254), password: text(200) },
    async answer(call): Promise<SignIn> {
      const { identity, password } = call.body
      const user = await userByEmail(call, identity)
      await tryPassword(call, identity, user, password)
      if (!user) throw wrongPassword()
      return signIn(call, user)
    },
  }),

  route('POST /api/collections/users/auth-refresh', {
    by: 'user',
    async answer(call): Promise<SignIn> {
      await renew(call, call.token)
      return { token: call.token, record: userRecord(call.user) }
    },
  }),
]

/**
 * Fails unless it is the user's password. Wrong ones are counted for the account and for the caller's address, and too
 * many lock either for a while; addresses without an account are locked alike, so that nobody learns which have one.
 */
export async function tryPassword(
  { store, address, now }: Pick<Call, 'store' | 'address' | 'now'>,
  account: string,
  user: User | undefined,
  password: string,
): Promise<void> {
  const ofAccount = wrongPasswords(account)
  const ofAddress = `wrong passwords from ${address}`
  const time = now()
  const fromHere = await counted(store, ofAddress, time)
  if (fromHere.times >= TRIES_OF_ADDRESS) throw locked('ip_locked', ADDRESS_LOCKED, fromHere.until - time)
  // counted before it is looked at, so that guesses sent side by side count as well
  const tried = await countUp(store, ofAccount, LOCKED_FOR, time)
  if (tried.times > TRIES) throw locked('locked', ACCOUNT_LOCKED, tried.until - time)
  if (await isPassword(password, user?.password)) return forget(store, ofAccount)
  await countUp(store, ofAddress, LOCKED_FOR, time)
  throw wrongPassword()
}

/** What wrong passwords for an account are counted under. */
export const wrongPasswords = (account: string) => `wrong passwords of ${account.toLowerCase()}`

const ACCOUNT_LOCKED =
  '这个账号密码错误次数过多，请 15 分钟后再试，或用「忘记密码」重设 · Too many wrong passwords for this account. Try again in 15 minutes or reset your password'
const ADDRESS_LOCKED =
  '当前网络密码错误次数过多，请 15 分钟后再试 · Too many wrong passwords from this network. Try again in 15 minutes'
const wrongPassword = () => refuse(400, 'bad_credentials', '邮箱或密码不对 · Wrong email or password')

function locked(reason: 'locked' | 'ip_locked', message: string, ms: number): Refusal {
  return new Refusal(429, { message, error: 'too_many_attempts', data: { reason } }, Math.ceil(ms / 1000))
}
