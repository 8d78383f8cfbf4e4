/** Accounts at hand, for tests and measurements that are not about signing in. */
import { randomUUID } from 'node:crypto'
import type { SignIn } from '../src/cloud/wire.ts'

export interface Session {
  token: string
  user: SignIn['record']
}

/** Asks the service for somebody without a page; `from` stands for their network, for the service limits what one may do. */
export async function call(path: string, body?: unknown, token = '', from = 'people') {
  const answer = await fetch(process.env.QW_SERVICE + path, {
    method: body ? 'POST' : 'GET',
    headers: { 'X-Test-Page': from, ...(token && { Authorization: token }) },
    body: JSON.stringify(body),
  })
  if (!answer.ok) throw new Error(`${path}: ${answer.status} ${await answer.text()}`)
  const text = await answer.text()
  return text && JSON.parse(text)
}

/**
 * New people with proven addresses, signed in: each session is what a device keeps as `qc_auth`. `proved` false: they have
 * only registered.
 */
export async function people(count: number, proved = true): Promise<Session[]> {
  const from = `people-${randomUUID()}`
  const ask = (path: string, body?: unknown) => call(path, body, '', from)
  const tokens = await Promise.all(Array.from({ length: count }, () => ask('acct/reg-token')))
  await new Promise(done => setTimeout(done, 3100))
  const sessions: Session[] = []
  for (const { t: ftok } of tokens) {
    const [email, password] = [`person-${randomUUID()}@example.com`, 'correct horse']
    await ask('api/collections/users/records', { email, password, passwordConfirm: password, ftok })
    if (!proved) {
      const signedIn = await ask('api/collections/users/auth-with-password', { identity: email, password })
      sessions.push({ token: signedIn.token, user: signedIn.record })
      continue
    }
    const { otpId } = await ask('api/collections/users/request-otp', { email })
    const [{ code }] = await ask(`test/letters?to=${encodeURIComponent(email)}`)
    const { token, record } = await ask('api/collections/users/auth-with-otp', { otpId, password: code })
    sessions.push({ token, user: record })
  }
  return sessions
}

/** Hands out new people. So many are made together; whoever comes later, as a test that is tried again, gets one more. */
export function crowd(count: number, proved = true): () => Promise<Session> {
  let made: Promise<Session[]> | undefined
  return async () => {
    made ??= people(count, proved)
    return (await made).pop() ?? (await people(1, proved))[0]!
  }
}
