/**
 * For tests: several devices with the whole sync on each, a cloud between them, and a time of their own. A seed decides what
 * goes wrong, so that a history that has failed can be run again.
 */
import { AsyncLocalStorage } from 'node:async_hooks'
import { setImmediate as realTurn } from 'node:timers'
import { build, type Rolldown } from 'vite'
import { vi } from 'vitest'
import type { SyncedRow } from '../cloud/wire.ts'

/** The same numbers for the same seed. */
function dice(seed: number): (sides: number) => number {
  let state = seed
  return sides => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648
    return Math.floor((state / 2_147_483_648) * sides)
  }
}

/** The page whose code is running. */
const running = new AsyncLocalStorage<Page>()

interface Happening {
  at: number
  n: number
  page: Page | undefined
  run: () => unknown
}

/** Time passes from one thing that happens to the next. */
export class World {
  now = 1_750_000_000_000
  private coming: Happening[] = []
  private count = 0
  /** What the devices take for their working time. */
  busy = 0
  readonly roll: (sides: number) => number

  /** Looks at a page whenever something has happened on it. */
  look: (page: Page) => void = () => {}

  constructor(seed: number) {
    this.roll = dice(seed)
  }

  /** Plans something for later, on the page whose code is running. */
  later(ms: number, run: () => unknown): number {
    const n = ++this.count
    this.coming.push({ at: this.now + Math.max(0, ms), n, page: running.getStore(), run })
    return n
  }

  forget(n: number): void {
    this.coming = this.coming.filter(happening => happening.n !== n)
  }

  /** Lets time pass and whatever happens in it happen, one after another. */
  async pass(ms: number): Promise<void> {
    const end = this.now + ms
    for (;;) {
      const [next] = this.coming.sort((a, b) => a.at - b.at || a.n - b.n)
      if (!next || next.at > end) break
      this.coming.shift()
      this.now = Math.max(this.now, next.at)
      await this.act(next.page, next.run)
    }
    this.now = end
  }

  /** Runs something on a page, with all that follows at once. Nothing happens on a page that was closed. */
  async act(page: Page | undefined, run: () => unknown): Promise<void> {
    if (page?.closed) return
    // no two devices change anything in the same millisecond
    vi.setSystemTime(Math.floor((this.now + (page?.device.skew ?? 0)) / 8) * 8 + (page?.device.n ?? 7))
    if (page) running.run(page, run)
    else run()
    await new Promise(done => realTurn(done))
    if (page) running.run(page, () => this.look(page))
  }

  idle(): boolean {
    return !this.coming.length
  }
}

export class Device {
  readonly disk = new Map<string, string>()
  /** How many characters its storage takes. */
  room = Number.POSITIVE_INFINITY
  readonly n: number
  /** How far its clock is wrong, in ms. */
  readonly skew: number

  constructor(n: number, skew: number) {
    this.n = n
    this.skew = skew
  }

  used(): number {
    let size = 0
    for (const [key, text] of this.disk) size += key.length + text.length
    return size
  }
}

const disk = () => running.getStore()!.device
const storage = {
  getItem: (key: string) => disk().disk.get(key) ?? null,
  setItem(key: string, text: string) {
    const { disk: texts, room } = disk()
    const old = texts.get(key)
    texts.set(key, text)
    if (room === Number.POSITIVE_INFINITY || disk().used() <= room) return
    if (old === undefined) texts.delete(key)
    else texts.set(key, old)
    throw new DOMException('full', 'QuotaExceededError')
  },
  removeItem: (key: string) => void disk().disk.delete(key),
  key: (i: number) => [...disk().disk.keys()][i] ?? null,
  get length() {
    return disk().disk.size
  },
}

type App = typeof import('./test_app.ts')

/** The app as one script: like a page, each device runs it anew, and nothing that it remembers comes from another history. */
const openApp = build({
  configFile: false,
  logLevel: 'error',
  build: {
    write: false,
    minify: false,
    target: 'esnext',
    lib: { entry: 'src/sync/test_app.ts', formats: ['iife'], name: 'app' },
    rolldownOptions: { output: { codeSplitting: false } },
  },
}).then(built => new Function(`${(built as Rolldown.RolldownOutput[])[0]!.output[0].code}; return app`))

async function load(): Promise<App> {
  const app: App = (await openApp)()
  app.gates.provide({ accepted: () => true })
  await app.loadRuns()
  return app
}

/** The app, opened on a device. */
export interface Page {
  device: Device
  app: App
  hidden: boolean
  closed: boolean
}

export async function openPage(world: World, device: Device): Promise<Page> {
  const app = await load()
  const page: Page = { device, app, hidden: false, closed: false }
  await world.act(page, () => {
    app.QC.base = 'https://cloud.example'
    app.startArchive()
    app.startSync()
  })
  return page
}

/** Signs in and answers that the records of the device are one's own, unless `answer` does something else. */
export async function signIn({ app }: Page, user: string, answer = app.keepBrought): Promise<void> {
  await app.QC.login(user, '')
  answer()
  void app.cloud.qcSync()
}

export function leave(page: Page): void {
  page.closed = true
}

interface Call {
  method: string
  path: string
  query: URLSearchParams
  body: Record<string, unknown>
  token: string
}
type Answer = readonly [status: number, data?: unknown]

/** What the service does with charts and combos, without a database. */
export class Cloud {
  rows: SyncedRow[] = []
  /** Deep readings of charts. */
  readings: { id: string; recId: string }[] = []
  /** Users by session; no name where the account is deleted. */
  private readonly users = new Map<string, string>()
  private count = 0
  /** How many times something was written. */
  writes = 0
  /** How many rows were read with all that they hold. */
  reads = 0
  /** An older service answers whole rows, whatever fields are asked for. */
  old = false
  /** Hears of every row that is written. */
  written: (row: SyncedRow) => void = () => {}

  /** All sessions of a user end. */
  signOut(user: string): void {
    for (const [token, id] of this.users) if (id === user) this.users.delete(token)
  }

  answer({ method, path, query, body, token }: Call): Answer {
    if (path.endsWith('/auth-with-password')) return this.signIn(String(body.identity))
    const user = this.users.get(token)
    if (!user) return [401, { error: user === undefined ? 'login_required' : 'account_deleted' }]
    if (path.endsWith('/auth-refresh')) return this.signIn(user)
    const [, collection, id] = /collections\/(charts|combos)\/records(?:\/(.*))?$/.exec(path) ?? []
    const [, reading] = /report_log\/records\/?(.*)$/.exec(path) ?? []
    if (reading !== undefined) return this.answerReading(method, reading, query.get('filter') ?? '')
    const deletes = method === 'DELETE' && path.endsWith(`users/records/${user}`)
    if (deletes || path.endsWith('/records/clear')) {
      this.rows = this.rows.filter(({ owner }) => owner !== user)
      if (deletes) for (const [session, id] of this.users) if (id === user) this.users.set(session, '')
      return [204]
    }
    if (!collection) return [200, { id: user }]
    const mine = this.rows.filter(row => row.owner === user && (row as { in?: string }).in === collection)
    if (this.old) query.delete('fields')
    if (method === 'GET') {
      const items = listed(mine, query)
      if (!query.has('fields')) this.reads += items.length
      return [200, { items }]
    }
    if (body.owner !== undefined && body.owner !== user) return [400, { message: 'not_owner' }]
    this.writes++
    if (method === 'POST') {
      if (mine.some(row => row.cid === body.cid))
        return [400, { data: { cid: { code: 'validation_not_unique', message: '' } } }]
      const row = { ...copy(body), id: `r${++this.count}`, owner: user, in: collection } as unknown as SyncedRow
      this.rows.push(row)
      this.written(row)
      return [200, shown(row, query)]
    }
    const row = mine.find(other => other.id === id)
    if (!row) return [404, {}]
    const was = query.get('was')
    if (was && was !== `${row.rev},${row.cupd}`) return [409, { data: { rev: row.rev, cupd: row.cupd } }]
    Object.assign(row, copy(body), { past: `${row.rev},${row.cupd} ${row.past ?? ''}`.slice(0, 400) })
    this.written(row)
    return [200, shown(row, query)]
  }

  answerReading(method: string, id: string, filter: string): Answer {
    if (method === 'GET') return [200, { items: this.readings.filter(({ recId }) => filter.includes(`"${recId}"`)) }]
    this.readings = this.readings.filter(reading => reading.id !== id)
    return [200, {}]
  }

  private signIn(user: string): Answer {
    const token = `token${++this.count}`
    this.users.set(token, user)
    return [
      200,
      { token, record: { id: user, email: `${user}@example.com`, verified: true, lang: 'zh', nickname: 'x' } },
    ]
  }
}

const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value))

/** A row as it is answered, perhaps with some of its fields alone. */
function shown(row: SyncedRow, query: URLSearchParams): SyncedRow {
  const fields = query.get('fields')?.split(',')
  return copy(Object.fromEntries(Object.entries(row).filter(([name]) => fields?.includes(name) ?? true))) as never
}

function listed(rows: readonly SyncedRow[], query: URLSearchParams): SyncedRow[] {
  const filter = query.get('filter') ?? ''
  const cids = [...filter.matchAll(/cid="([^"]*)"/g)].map(([, cid]) => cid)
  const found = rows.filter(
    row => (!cids.length || cids.includes(row.cid)) && (!filter.includes('deleted=true') || row.deleted),
  )
  const perPage = Number(query.get('perPage'))
  const first = (Number(query.get('page') ?? 1) - 1) * perPage
  const items = found.sort((a, b) => (a.cid < b.cid ? -1 : 1)).slice(first, first + perPage)
  return items.map(row => shown(row, query))
}

/** What happens to the calls of a page. */
export interface Network {
  /** The share of calls that go wrong, in percent. */
  trouble: number
}

/** Puts the world in the place of the browser's time, storage and network. */
export function enter(world: () => World, cloud: () => Cloud, network: Network): void {
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.stubGlobal('localStorage', storage)
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0) => world().later(ms, run))
  vi.stubGlobal('clearTimeout', (n: number) => world().forget(n))
  vi.spyOn(document, 'visibilityState', 'get').mockImplementation(() =>
    running.getStore()?.hidden ? 'hidden' : 'visible',
  )
  // a busy device: long work is interrupted after a few steps
  vi.spyOn(performance, 'now').mockImplementation(() => (world().busy += 7))
  vi.spyOn(Math, 'random').mockImplementation(() => world().roll(1000) / 1000)
  vi.stubGlobal('fetch', (url: string, { method = 'GET', body, headers = {} }: RequestInit = {}) => {
    const { pathname: path, searchParams: query } = new URL(url)
    const token = (headers as Record<string, string>).Authorization ?? ''
    const call = { method, path, query, body: JSON.parse(String(body ?? '{}')), token }
    const { roll, later } = bound(world())
    return new Promise((resolve, reject) => {
      const give = ([status, data]: Answer) =>
        resolve({ status, text: async () => JSON.stringify(data ?? null), headers: { get: () => null } })
      const lose = () => reject(new TypeError('Failed to fetch'))
      const way = 5 + roll(roll(4) ? 100 : 3000)
      const luck = roll(100)
      if (luck >= network.trouble)
        later(way, () => {
          const answer = cloud().answer(call)
          later(5 + roll(100), () => give(answer))
        })
      else if (luck % 5 === 0) later(way, lose)
      else if (luck % 5 === 1) later(way, () => give([[500, 429, 503][roll(3)]!, {}]))
      else {
        // the answer gets lost; sometimes the call itself arrives only after that
        const answered = luck % 5 === 2 ? way + 20_000 : way
        later(answered, () => cloud().answer(call))
        later(way + 10, lose)
      }
    })
  })
}

const bound = (world: World) => ({ roll: world.roll, later: world.later.bind(world) })
