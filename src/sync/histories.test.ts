// @vitest-environment happy-dom
/**
 * Histories of two or three devices, made by dice: people write, rename, delete and restore charts while calls get lost or
 * come late, storages refuse and users change. `HISTORIES=5000 SEED=1 npx vitest run src/sync/histories` runs more of them,
 * `HISTORIES=1 SEED=42 LOG=1` one of them, with what happened in it.
 */
import { afterAll, expect, test, vi } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import type { SyncedRow } from '../cloud/wire.ts'
import { sameContent } from './content.ts'
import { Cloud, Device, enter, leave, openPage, type Page, World } from './test_devices.ts'

const FIRST = Number(process.env.SEED ?? 1)
const COUNT = Number(process.env.HISTORIES ?? 300)

interface Chart extends ChartRecord {
  /** A number of its own for each writing, as in the names: what somebody has typed last is both of them. */
  memo?: number
}

/** What a chart holds, whatever the app has added to its name. */
const textOf = ({ memo, name }: Chart) => `${memo} ${/^名\d+/.exec(name ?? '')}`

let world = new World(0)
let cloud = new Cloud()
const network = { trouble: 0 }
enter(
  () => world,
  () => cloud,
  network,
)
afterAll(() => void vi.unstubAllGlobals())

class History {
  readonly pages: Page[] = []
  readonly users: readonly string[]
  /** Each text, with the one that it was made from. */
  readonly typed = new Map<string, string>()
  /** Texts that somebody has written over, having seen them. */
  readonly replaced = new Set<string>()
  /** Texts that were deleted, with the charts and the devices where that was done. */
  readonly deleted = new Map<string, { id: string; n: number }[]>()
  readonly needless: string[] = []
  private backup: Chart[] = []
  readonly log: string[] = []

  constructor(seed: number) {
    this.users = [`a${seed}`, `b${seed}`]
  }

  note(page: Page, what: string): void {
    this.log.push(`${world.now % 100_000_000} device ${page.device.n}: ${what}`)
  }

  /** One thing that somebody does. */
  async act(page: Page): Promise<void> {
    const { roll } = world
    const { app, device } = page
    await world.act(page, () => {
      const list = app.ppSeeRecords()
      const chart = list[roll(list.length)]
      const what = roll(42)
      if (what < 8 || (!chart && what < 20)) this.add(page)
      else if (what < 20) this.change(page, chart!)
      else if (what < 24 && chart) {
        if (app.removeRecords(new Set([chart.id])) !== 'stored') return
        const text = textOf(chart)
        this.deleted.set(text, [...(this.deleted.get(text) ?? []), { id: chart.id, n: device.n }])
        this.note(page, `${chart.id} with ${text} deleted`)
      } else if (what < 28) return this.restore(page)
      else if (what < 31) device.room = device.room < 1e9 ? Number.POSITIVE_INFINITY : device.used() + roll(300)
      else if (what < 32) cloud.signOut(this.users[0]!)
      else if (what < 34) return this.changeUser(page)
      else if (what < 40) return void app.qcSyncIfStale(roll(2) * 5000)
      else if (roll(2)) this.backup = app.ppGetRecords()
      else this.importBackup(page)
    })
  }

  private type(made: { memo?: number; name?: string }, from: string): string {
    const text = textOf(made as Chart)
    this.typed.set(text, from)
    return text
  }

  private add(page: Page): void {
    const n = this.typed.size + 1
    const made = { name: `名${n}号`, memo: n }
    const text = this.type(made, '')
    const added = page.app.addRecord(made)
    if (added) this.note(page, `${added.id} is new with ${text}`)
    else this.replaced.add(text)
  }

  /** Somebody writes, gives another name, or both. */
  private change(page: Page, chart: Chart): void {
    const n = this.typed.size + 1
    const what = world.roll(4)
    const change = { ...(what !== 0 && { memo: n }), ...(what < 2 && { name: `名${n}号` }) }
    const before = textOf(chart)
    const text = this.type({ ...chart, ...change }, before)
    if (page.app.changeRecord(chart.id, old => ({ ...old, ...change }))) {
      this.replaced.add(before)
      this.note(page, `${chart.id}: ${before} becomes ${text}`)
    } else this.replaced.add(text)
  }

  private async restore(page: Page): Promise<void> {
    const { app } = page
    const trash = app.ppGetTrash()
    const old = trash[world.roll(trash.length)]
    if (!old) return
    await app.ppRestore(old.id)
    const back = app.ppSeeRecords().find(({ id }) => id === old.id)
    if (!back) return
    this.restored.add(back.id)
    // what other devices have deleted without a word to the cloud stays deleted
    const known = (id: string) =>
      id === back.id && back.updatedAt === Date.now() && cloud.rows.some(row => row.cid === id && row.deleted)
    const left = (this.deleted.get(textOf(back)) ?? []).filter(({ id, n }) => n !== page.device.n && !known(id))
    if (left.length) this.deleted.set(textOf(back), left)
    else this.deleted.delete(textOf(back))
    this.note(page, `${old.id} restored with ${textOf(back)}`)
  }

  /** Charts that are not here come back as they were, also those of somebody else. */
  private importBackup({ app, ...page }: Page): void {
    const missing = (there: readonly ChartRecord[]) =>
      this.backup.filter(({ id }) => !there.some(record => record.id === id)).map(record => ({ ...record }))
    // a guest's chart and the user's of the same id become one at sign-in
    if (!app.QC.loggedIn()) return
    const ids = missing(app.ppSeeRecords()).map(({ id }) => id)
    if (app.putBack(missing, true) !== 'stored') return
    for (const id of ids) this.restored.add(id)
    this.note({ app, ...page }, `${ids} imported`)
  }

  private changeUser(page: Page): Promise<unknown> | undefined {
    const { QC } = page.app
    const user = this.users[world.roll(4) ? 0 : 1]!
    this.note(page, `${QC.user()?.id ?? 'guest'} leaves for ${user}`)
    if (QC.loggedIn()) {
      QC.clearSync()
      QC.logout()
    }
    return world.roll(4) ? QC.login(user, '').catch(() => {}) : undefined
  }

  /** All is well from now on: everybody is signed in as one user, and syncs until nothing is sent any more. */
  async settle(user: string): Promise<void> {
    network.trouble = 0
    await world.pass(60_000)
    for (const page of this.pages) {
      page.device.room = Number.POSITIVE_INFINITY
      await world.act(page, () => {
        const { QC } = page.app
        if (QC.user()?.id !== user) QC.logout()
        return QC.login(user, '')
      })
    }
    await world.pass(60_000)
    for (let round = 0, before = -1; before !== cloud.writes; round++) {
      expect(round, 'the devices go on sending').toBeLessThan(12)
      before = cloud.writes
      for (const page of this.pages) {
        await world.act(page, () => void page.app.qcSyncIfStale(0))
        await world.pass(20_000)
      }
    }
  }

  check(user: string): void {
    const rows = cloud.rows.filter(row => row.owner === user && !row.deleted).sort(byId)
    const there = rows.map(row => ({ ...row.data, id: row.cid, rev: row.rev, updatedAt: row.cupd }))
    for (const page of this.pages) {
      const stored = JSON.parse(page.device.disk.get(`qingwu_charts@${user}`) ?? '[]') as Chart[]
      const here = stored.sort((a, b) => (a.id < b.id ? -1 : 1))
      const brief = ({ id, rev, updatedAt, memo, name }: Chart) => ({ id, rev, updatedAt, memo, name })
      expect(here.map(brief), `device ${page.device.n} has what the cloud has`).toEqual(there.map(brief))
      expect(here.every((chart, i) => sameContent(chart, there[i]!))).toBe(true)
    }
    // but for charts that somebody has restored beside the copy that another device had made of them
    const texts = there.filter(({ id }) => !this.restored.has(id)).map(textOf)
    expect([...new Set(texts)], 'every text stands in one chart').toEqual(texts)
  }

  private readonly restored = new Set<string>()
  private readonly copies = new Set<string>()

  /** The device that keeps another version of a chart beside it must have known neither to come from the other. */
  look({ app, device }: Page): void {
    const list = app.ppSeeRecords()
    for (const copy of list) {
      if (!copy.id.endsWith('d') || this.copies.has(copy.id)) continue
      this.copies.add(copy.id)
      const text = textOf(copy)
      // it can also be another version of a copy
      const others = list.filter(other => other !== copy && this.first(textOf(other)) === this.first(text))
      const beside = others.map(textOf)
      this.log.push(`device ${device.n}: ${copy.id} with ${text} beside ${beside}`)
      // what comes from the trash can be older than what others have seen
      if (
        others.length &&
        !others.some(({ id }) => this.restored.has(id)) &&
        beside.every(other => this.comesFrom(other, text) || this.comesFrom(text, other))
      )
        this.needless.push(`${text} beside ${beside}`)
    }
  }

  private first(text: string): string {
    const before = this.typed.get(text)
    return before ? this.first(before) : text
  }

  private comesFrom(text: string, from: string): boolean {
    for (let at: string | undefined = text; at; at = this.typed.get(at)) if (at === from) return true
    return false
  }
}

const byId = (a: SyncedRow, b: SyncedRow) => (a.cid < b.cid ? -1 : 1)

async function live(seed: number): Promise<void> {
  world = new World(seed)
  cloud = new Cloud()
  cloud.old = seed % 5 === 0
  const { roll } = world
  const history = new History(seed)
  world.look = page => history.look(page)
  cloud.written = ({ cid, rev, deleted, data }) =>
    history.log.push(
      `${world.now % 100_000_000} cloud: ${cid} rev ${rev} ${deleted ? 'deleted' : ''} ${data && textOf(data as unknown as Chart)}`,
    )
  network.trouble = 0
  for (let n = 1; n <= 2 + (seed % 2); n++) {
    const page = await openPage(world, new Device(n, [0, 40_000, -3_600_000][roll(3)]!))
    history.pages.push(page)
    await world.act(page, () => page.app.QC.login(history.users[0]!, ''))
  }
  await world.pass(10_000)
  network.trouble = [0, 10, 30, 60][roll(4)]!
  for (let step = 10 + roll(50); step > 0; step--) {
    await history.act(history.pages[roll(history.pages.length)]!)
    await world.pass([10, 200, 2000, 20_000][roll(4)]!)
  }
  try {
    for (const user of history.users) {
      await history.settle(user)
      history.check(user)
    }
    expect(history.needless, 'copies that nobody needs').toEqual([])
    const left = new Set(cloud.rows.filter(row => !row.deleted).map(row => textOf(row.data as unknown as Chart)))
    const lost = [...history.typed.keys()].filter(
      text => !history.replaced.has(text) && !history.deleted.has(text) && !left.has(text),
    )
    expect(lost, 'texts that are nowhere any more').toEqual([])
  } catch (error) {
    if (process.env.LOG) {
      console.log(history.log.join('\n'))
      console.log(cloud.rows.map(r => JSON.stringify(r)).join('\n'))
      for (const { device } of history.pages)
        console.log(device.n, [...device.disk].map(([k, v]) => `${k}: ${v}`).join('\n'))
    }
    ;(error as Error).message = `seed ${seed}: ${(error as Error).message}`
    throw error
  }
  for (const page of history.pages) leave(page)
}

/** A phone and a laptop of one user, on a good network. */
async function twoDevices(): Promise<[Page, Page]> {
  world = new World(1)
  cloud = new Cloud()
  network.trouble = 0
  const pages = [await openPage(world, new Device(1, 0)), await openPage(world, new Device(2, 0))] as [Page, Page]
  for (const page of pages) await world.act(page, () => page.app.QC.login('reader', ''))
  return pages
}

async function sync(page: Page): Promise<void> {
  await world.act(page, () => void page.app.qcSyncIfStale(0))
  await world.pass(40_000)
}

test('of charts that a device has already, a sync reads the versions alone', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(phone, () => {
    for (const name of ['白鹭', '苏合', '青黛']) phone.app.addRecord({ name })
  })
  await world.pass(40_000)
  await sync(laptop)
  await world.act(laptop, () => {
    const [first, second] = laptop.app.ppSeeRecords()
    laptop.app.removeRecords(new Set([first!.id]))
    laptop.app.changeRecord(second!.id, old => ({ ...old, name: '白芷' }))
  })
  await world.pass(40_000)
  cloud.reads = 0
  await sync(phone)
  expect(cloud.reads, 'the deleted one and the changed one').toBe(2)
  await sync(phone)
  await sync(laptop)
  expect(cloud.reads).toBe(2)
  for (const page of [phone, laptop]) leave(page)
})

test('a new name is not lost beside a copy that holds the same under another one', async () => {
  const [phone, laptop] = await twoDevices()
  const syncAll = async () => {
    for (const page of [phone, laptop, phone, laptop]) await sync(page)
  }
  let id = ''
  await world.act(phone, () => {
    id = phone.app.addRecord({ name: '白鹭' })!.id
  })
  await syncAll()
  const change = (page: Page, to: object) =>
    world.act(page, () => page.app.changeRecord(id, old => ({ ...old, ...to })))
  await change(phone, { name: '苏合' })
  await change(laptop, { name: '青黛' })
  await syncAll()
  await change(phone, { name: '白芷' })
  await change(laptop, { memo: 1 })
  await syncAll()
  for (const page of [phone, laptop])
    await world.act(page, () => {
      const names = page.app.ppSeeRecords().map(({ name }) => name?.replace(/（.*/, ''))
      expect(names).toEqual(expect.arrayContaining(['苏合', '青黛', '白芷']))
    })
  for (const page of [phone, laptop]) leave(page)
})

test('who tries a new device with a chart that their account has keeps it once', async () => {
  const [phone, laptop] = await twoDevices()
  const own = { name: '白鹭', y: 1986, m: 5, d: 18 }
  await world.act(phone, () => phone.app.addRecord({ ...own } as object))
  await world.pass(40_000)
  const tablet = await openPage(world, new Device(3, 0))
  await world.act(tablet, () => {
    tablet.app.addRecord({ ...own } as object)
    tablet.app.addRecord({ ...own, m: 6 } as object)
  })
  await world.act(tablet, () => tablet.app.QC.login('reader', ''))
  for (const page of [tablet, phone, tablet]) await sync(page)
  for (const page of [phone, tablet])
    await world.act(page, () => {
      const months = page.app.ppSeeRecords().map(({ m }) => m)
      expect(months.sort()).toEqual([5, 6])
    })
  for (const page of [phone, laptop, tablet]) leave(page)
})

test('a chart that comes back because another device has changed it does not stay in the trash', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(phone, () => {
    for (const name of ['白鹭', '苏合']) phone.app.addRecord({ name } as object)
  })
  await world.pass(40_000)
  await sync(laptop)
  const idOf = (name: string) => laptop.app.ppSeeRecords().find(record => record.name === name)!.id
  await world.act(phone, () => phone.app.changeRecord(idOf('白鹭'), old => ({ ...old, memo: 1 }) as ChartRecord))
  await world.pass(40_000)
  await world.act(laptop, () => {
    laptop.app.removeRecords(new Set([idOf('白鹭')]))
    void laptop.app.qcSyncIfStale(0)
  })
  // while the sync is under way
  await world.act(laptop, () => laptop.app.removeRecords(new Set([idOf('苏合')])))
  await world.pass(40_000)
  await world.act(laptop, () => {
    expect(laptop.app.ppSeeRecords().map(({ name }) => name)).toEqual(['白鹭'])
    expect(laptop.app.ppGetTrash().map(({ name }) => name)).toEqual(['苏合'])
  })
  for (const page of [phone, laptop]) leave(page)
})

test(
  'whatever happens, no chart is lost, none is doubled, and all devices end up with the same',
  async () => {
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) await live(seed)
  },
  60_000 + 200 * COUNT,
)
