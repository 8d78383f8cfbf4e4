/**
 * The service on a database of its own, called without a port, with a clock that tests can move. The database is
 * embedded; when `DATABASE_URL` names a PostgreSQL server, it is a schema there, which is gone afterwards.
 */
import { randomBytes } from 'node:crypto'
import pg from 'pg'
import { afterAll } from 'vitest'
import type { SignIn } from '../src/cloud/wire.ts'
import { hashCheaply } from './accounts/passwords.ts'
import { SECOND } from './http/times.ts'
import type { Letter } from './post/letters.ts'
import { seedConfig } from './records/config.ts'
import { createService, type ServiceOptions } from './service.ts'
import { openCipher } from './store/cipher.ts'
import { openStore } from './store/open_store.ts'
import { openSeal } from './store/seal.ts'
import type { Store } from './store/store.ts'
import { testPartners } from './test_partners.ts'

// biome-ignore lint/suspicious/noExplicitAny: tests look into answers of every shape
type Answer = { status: number; body: any; headers: Headers }

export const PASSWORD = 'correct horse'

hashCheaply()

// what is opened, also by a single test, is closed when its file is through
const opened: (() => Promise<unknown>)[] = []
afterAll(async () => {
  for (const close of opened.reverse()) await close()
})

async function ownStore(): Promise<Store> {
  const { DATABASE_URL } = process.env
  const store = await openStore(DATABASE_URL ? { server: await newSchema(DATABASE_URL) } : {})
  opened.push(() => store.close())
  return store
}

async function newSchema(server: string): Promise<string> {
  const schema = `test_${randomBytes(6).toString('hex')}`
  const client = new pg.Client(server)
  await client.connect()
  await client.query(`create schema ${schema}`)
  opened.push(async () => {
    await client.query(`drop schema ${schema} cascade`)
    await client.end()
  })
  const address = new URL(server)
  address.searchParams.set('options', `-c search_path=${schema}`)
  return address.href
}

/** `store`: the database of another service, which takes far less time than one of its own. */
export async function testService(more: Partial<Pick<ServiceOptions, 'model' | 'files' | 'post' | 'store'>> = {}) {
  const store = more.store ?? (await ownStore())
  await seedConfig(store)
  let time = Date.now()
  const letters: Letter[] = []
  const app = createService({
    store,
    seal: await openSeal(store),
    cipher: await openCipher(store),
    post: { sms: true, desk: 'desk', send: async letter => void letters.push(letter) },
    partners: testPartners,
    page: 'https://app.example',
    now: () => time,
    addressOf: request => request.headers.get('X-Test-Address') ?? 'here',
    ...more,
  })

  async function call(at: string, body?: unknown, token = '', headers: Record<string, string> = {}): Promise<Answer> {
    const [method, path] = at.split(/ (.*)/s) as [string, string]
    const answer = await app.request(path, {
      method,
      body: body === undefined || body instanceof FormData ? body : JSON.stringify(body),
      headers: { ...(token && { Authorization: token }), ...headers },
    })
    const text = await answer.text()
    const isJson = answer.headers.get('Content-Type')?.includes('json')
    return { status: answer.status, body: isJson ? JSON.parse(text) : text || null, headers: answer.headers }
  }

  /** The answer to the registration form, filled in at the pace of a person. */
  async function register(email: string, more: Record<string, unknown> = {}): Promise<Answer> {
    const { body } = await call('GET /acct/reg-token')
    time += 4 * SECOND
    const form = { email, password: PASSWORD, passwordConfirm: PASSWORD, ftok: body.t, ...more }
    return call('POST /api/collections/users/records', form)
  }

  /** `from`: the network address of whoever signs in. */
  const signIn = (identity: string, password = PASSWORD, from = 'here') =>
    call('POST /api/collections/users/auth-with-password', { identity, password }, '', { 'X-Test-Address': from })

  return {
    app,
    call,
    register,
    signIn,
    letters,
    store,
    /** A new account, signed in. */
    async person(email: string): Promise<SignIn> {
      await register(email)
      return (await signIn(email)).body
    },
    pass: (ms: number) => void (time += ms),
  }
}
