/** The cloud service in a process of its own, on its embedded database, with 50 clients at once. */
import { execFileSync, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { FormToken, SignIn, SyncedRow } from '../../src/cloud/wire.ts'
import type { Result } from '../bench.ts'

/**
 * The number of a client is also the last part of its address and picks its own row among the 500
 * below, so there can be no more than 256.
 */
const CLIENTS = 50
const SECONDS = 4

export async function bench(): Promise<Result[]> {
  // A new folder for each run, so the database starts empty; it is removed at the end.
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  // every client comes from an address of its own, else they would use up each other's limits
  const env = { ...process.env, PORT: '4700', DATA_DIR: folder, BEHIND_PROXY: '1' }
  const service = spawn('node', ['tools/run.mjs', 'service/main.ts'], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  // The first address that the service prints tells that it can be called. The listener stays on
  // afterwards, which keeps the pipe from filling up and holding the service back.
  const base = await new Promise<string>(found =>
    service.stdout.on('data', text => {
      const address = /http:\/\/localhost:\d+/.exec(String(text))?.[0]
      if (address) found(address)
    }),
  )

  async function call<T>(client: number, method: string, path: string, body?: unknown, token = ''): Promise<T> {
    const headers = {
      'Content-Type': 'application/json',
      'X-Forwarded-For': `10.0.0.${client}`,
      ...(token && { Authorization: token }),
    }
    const answer = await fetch(base + path, { method, headers, body: body ? JSON.stringify(body) : undefined })
    // A refused request ends the whole bench, so only answers that succeeded are counted in a
    // rate.
    if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status} ${await answer.text()}`)
    return answer.json() as Promise<T>
  }

  /** How often all clients together can do it in a second. */
  async function rate(once: (client: number) => Promise<unknown>): Promise<number> {
    let done = 0
    const end = performance.now() + SECONDS * 1000
    // Each client sends its next request only when the last is answered, so no more than 50 are
    // under way at once. 2,000 answers in the 4 seconds make 500 a second.
    const client = async (_: unknown, i: number) => {
      while (performance.now() < end) {
        await once(i)
        done++
      }
    }
    await Promise.all(Array.from({ length: CLIENTS }, client))
    return done / SECONDS
  }

  try {
    const clients = Array.from({ length: CLIENTS }, (_, i) => i)
    const password = 'correct horse'
    const email = (client: number) => `bench${client}@example.com`
    const forms = await Promise.all(clients.map(i => call<FormToken>(i, 'GET', '/acct/reg-token')))
    // The service names a shortest time between handing out a form and taking it back. The wait
    // starts when all tokens are there and takes the first one's time for all.
    await new Promise(old => setTimeout(old, forms[0]!.minMs + 100))
    const register = (i: number) => {
      const form = { email: email(i), password, passwordConfirm: password, ftok: forms[i]!.t }
      return call(i, 'POST', '/api/collections/users/records', form)
    }
    await Promise.all(clients.map(register))
    const signIn = (i: number) =>
      call<SignIn>(i, 'POST', '/api/collections/users/auth-with-password', { identity: email(i), password })
    const signIns = await rate(signIn)
    // From here on all clients use the account of client 0, so that they work on the same 500
    // charts.
    const { token } = await signIn(0)

    const charts = '/api/collections/charts/records'
    const data = { name: '案主', y: 1990, m: 6, d: 15, h: 12, mi: 30, notes: '甲木参天，脱胎要火。'.repeat(60) }
    const rows: SyncedRow[] = []
    // One after another, so that rows[i] is the chart with the cid c followed by i; reads and
    // writes below count on it.
    for (let i = 0; i < 500; i++)
      rows.push(
        await call<SyncedRow>(0, 'POST', charts, { cid: `c${i}`, data, cupd: i, rev: 1, deleted: false }, token),
      )

    // Encoded because the filter itself contains && and quotes, and a bare & would end the
    // parameter.
    const filter = (cid: string) => `filter=${encodeURIComponent(`owner="${rows[0]!.owner}" && cid="${cid}"`)}`
    const reads = await rate(i => call(i, 'GET', `${charts}?perPage=1&${filter(`c${i}`)}`, undefined, token))
    // A page holds 200 of the 500 charts, in the order of cupd.
    const pages = await rate(i => call(i, 'GET', `${charts}?perPage=200&sort=cupd`, undefined, token))
    let rev = 1
    // The number is shared by all clients and raised as each body is built, before anything is
    // sent, so no two writes carry the same one. The first sends cupd 1 and rev 2, the next cupd 2
    // and rev 3. Each client writes to a row of its own, and its rev there only grows.
    const writes = await rate(i => call(i, 'PATCH', `${charts}/${rows[i]!.id}`, { data, cupd: rev, rev: ++rev }, token))
    // Taken while the service still runs, after all the load. ps gives the resident memory in KB,
    // and the equals sign leaves out the heading, so the output can be read as a number.
    const memory = Number(execFileSync('ps', ['-o', 'rss=', '-p', String(service.pid)])) / 1024
    return [
      ['service_signins', signIns, '/s'],
      ['service_reads', reads, '/s'],
      ['service_pages', pages, '/s'],
      ['service_writes', writes, '/s'],
      ['service_memory', memory, 'MB'],
    ]
  } finally {
    service.kill()
    // Waits until the process is gone before its folder is deleted, as it could still be writing
    // there. All this happens after an error too.
    await new Promise(ended => service.once('exit', ended))
    rmSync(folder, { recursive: true, force: true })
  }
}
