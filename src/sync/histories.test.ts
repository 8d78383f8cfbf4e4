// @vitest-environment happy-dom
/**
 * Histories of two or three devices, made by dice: people write, rename, delete and restore charts while calls get lost or
 * come late, storages refuse and users change. The same ones run each time; who changes the sync looks for others:
 * `HISTORIES=5000 SEED=$RANDOM npx vitest run src/sync/histories` runs so many, `HISTORIES=1 SEED=42 LOG=1` one of them, with
 * what happened in it.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { sameContent } from '../archive/content.ts'
import type { ChartRecord } from '../archive/record.ts'
import type { SyncedRow } from '../cloud/wire.ts'
import { Cloud, Device, enter, leave, openPage, type Page, signIn, World } from './test_devices.ts'

/**
 * Seeds run from FIRST up to FIRST + COUNT - 1, so without any settings those are 1 to 300, and
 * SEED=42 with HISTORIES=1 runs number 42 alone.
 */
const FIRST = Number(process.env.SEED ?? 1)
const COUNT = Number(process.env.HISTORIES ?? 300)

/**
 * memo and job hold the number that was current when they were written, so a value found anywhere
 * later tells which act of writing it came from.
 */
interface Chart extends ChartRecord {
  memo?: number
  job?: number
}

/** What somebody has typed, in three places of a chart: each time a number of its own, whatever the app adds to a name. */
const textsOf = ({ name, memo, job }: Chart) => [`${/^名\d+/.exec(name ?? '')}`, `memo ${memo}`, `job ${job}`]
const textOf = (chart: Chart) => textsOf(chart).join(' ')

/**
 * Both are replaced for a new history or test. That is why enter gets functions that look them up,
 * while network stays one object whose trouble is changed in place.
 */
let world = new World(0)
let cloud = new Cloud()
const network = { trouble: 0 }
enter(
  () => world,
  () => cloud,
  network,
)
afterAll(() => void vi.unstubAllGlobals())

/**
 * Plays the people and keeps the books. The acts record which texts were typed, written over,
 * deleted or restored; settle then brings the devices to rest, and check and live compare what is
 * left with these records. An act that the app refuses must be booked as refused, or the end would
 * miss texts that were never stored.
 */
class History {
  readonly pages: Page[] = []
  readonly users: readonly string[]
  /** Each text, with the one that it was made from. */
  readonly typed = new Map<string, string>()
  /** Texts that somebody has written over, having seen them. */
  readonly replaced = new Set<string>()
  /** Texts that were deleted, with the charts and the devices where that was done. */
  readonly deleted = new Map<string, { id: string; n: number }[]>()
  /** Charts that were deleted for good, as they were then. */
  private readonly gone = new Map<string, Chart[]>()
  /**
   * Filled by look with copies that could have been merged. live demands that it is empty when
   * there are two devices.
   */
  readonly needless: string[] = []
  /**
   * The list that was last taken as a backup, by whichever page. Another device or another user
   * may import it.
   */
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
    // What happens is drawn from the dice of the world, so one more or one fewer roll changes
    // everything that follows under the same seed.
    await world.act(page, () => {
      const list = app.ppSeeRecords()
      // With an empty list there is no chart here, and the branches below must allow for that.
      const chart = list[roll(list.length)]
      // Out of 45 throws, 8 add, 12 change, 4 delete, 4 restore, 3 limit the storage or free it, 1
      // signs out in the cloud, 2 change the user, 6 sync, 3 delete for good and 2 take or import
      // a backup.
      const what = roll(45)
      // Without a chart the share of the changes goes to adding, which is why the next branch can
      // rely on having one.
      if (what < 8 || (!chart && what < 20)) this.add(page)
      else if (what < 20) this.change(page, chart!)
      else if (what < 24 && chart) {
        // If the storage refuses, nothing is booked as deleted, and the end still asks for the
        // texts of this chart.
        if (app.removeRecords(new Set([chart.id])) !== 'stored') return
        this.noteDeleted(page, chart)
        this.note(page, `${chart.id} with ${textOf(chart)} deleted`)
      } else if (what < 28) return this.restore(page)
      else if (what < 31) device.room = device.room < 1e9 ? Number.POSITIVE_INFINITY : device.used() + roll(300)
      else if (what < 32) cloud.signOut(this.users[0]!)
      else if (what < 34) return this.changeUser(page)
      else if (what < 40) return void app.qcSyncIfStale(roll(2) * 5000)
      else if (what < 43) return this.forget(page)
      else if (roll(2)) this.backup = app.ppGetRecords()
      else this.importBackup(page)
    })
  }

  /**
   * Deletions add up per text. One text can be deleted on several devices, or in several charts,
   * and restore takes back only some of these.
   */
  private noteDeleted({ device: { n } }: Page, chart: Chart): void {
    for (const text of textsOf(chart)) this.deleted.set(text, [...(this.deleted.get(text) ?? []), { id: chart.id, n }])
  }

  /** Deletes one for good, or all that lies in the trash. */
  private forget(page: Page): void {
    const { app } = page
    const trash = app.ppGetTrash()
    // Half of the time the whole trash goes, otherwise its first chart alone.
    const some = world.roll(2) ? trash : trash.slice(0, 1)
    if (!some.length || !app.forget(some.map(({ id }) => id))) return
    for (const chart of some) {
      this.noteDeleted(page, chart)
      this.gone.set(chart.id, [...(this.gone.get(chart.id) ?? []), chart])
      this.note(page, `${chart.id} with ${textOf(chart)} deleted for good`)
    }
    // Half of the time the cloud is asked at once, otherwise that is left for later. The call may
    // fail on a bad network, which is part of the history and no error of the test.
    if (world.roll(2)) void app.cloud.forget().catch(() => {})
  }

  /** Whether somebody has written more into a chart than it held when it was deleted for good. */
  private isMore(chart: Chart): boolean {
    // Counts place by place. If memo 7 was made from memo 3 and the chart went for good with memo
    // 7, finding memo 3 again is nothing more, but a memo 9 made from memo 7 is. Without an entry
    // in gone, or after a restore, the chart may exist.
    const was = this.gone.get(chart.id)
    return (
      !was ||
      this.restored.has(chart.id) ||
      textsOf(chart).some((text, i) => !was.some(old => this.comesFrom(textsOf(old)[i]!, text)))
    )
  }

  private type(chart: Chart, from?: Chart): void {
    // Links a changed text to the one that stood in the same place before. Places that stayed the
    // same keep the link they have, and the texts of a new chart start a line of their own.
    const before = from && textsOf(from)
    for (const [i, text] of textsOf(chart).entries()) if (text !== before?.[i]) this.typed.set(text, before?.[i] ?? '')
  }

  private add(page: Page): void {
    // Each call of type adds at least one text, so this number has not been used before. The first
    // chart gets 1 and adds three texts, the next one gets 4.
    const n = this.typed.size + 1
    const made = { name: `名${n}号`, memo: n, job: n }
    // The texts are booked before the app is asked. If it does not take the chart, they count as
    // replaced below, so that nobody looks for them at the end.
    this.type(made as Chart)
    const added = page.app.addRecord(made)
    if (added) this.note(page, `${added.id} is new with ${textOf(added)}`)
    else for (const text of textsOf(made as Chart)) this.replaced.add(text)
  }

  /** Somebody writes in one place, or in several. */
  private change(page: Page, chart: Chart): void {
    const n = this.typed.size + 1
    // The three bits choose the places: 1 is the memo, 2 the name, 4 the job. A 5 changes memo and
    // job, and as 0 cannot come up, something changes each time.
    const places = 1 + world.roll(7)
    const change = {
      ...(places & 1 && { memo: n }),
      ...(places & 2 && { name: `名${n}号` }),
      ...(places & 4 && { job: n }),
    }
    const after = { ...chart, ...change }
    this.type(after, chart)
    const stored = page.app.changeRecord(chart.id, old => ({ ...old, ...change }))
    // A stored change gives up the old texts, a refused one the new ones. When memo 1 becomes memo
    // 4, memo 1 is replaced if that was stored and memo 4 if it was not. Texts that stand on both
    // sides are not given up.
    const [lost, kept] = [textsOf(stored ? chart : after), textsOf(stored ? after : chart)]
    for (const text of lost) if (!kept.includes(text)) this.replaced.add(text)
    if (stored) this.note(page, `${chart.id}: ${textOf(chart)} becomes ${textOf(after)}`)
  }

  private async restore(page: Page): Promise<void> {
    const { app } = page
    const trash = app.ppGetTrash()
    const old = trash[world.roll(trash.length)]
    if (!old) return
    await app.ppRestore(old.id)
    // The outcome is read from the list, not from an answer of ppRestore. If the chart is not
    // there, the books stay as they are.
    const back = app.ppSeeRecords().find(({ id }) => id === old.id)
    if (!back) return
    this.restored.add(back.id)
    // what other devices have deleted without a word to the cloud stays deleted
    const isGone = (id: string, user: string) =>
      this.pages.some(({ device }) => device.disk.get(`qc_gone@${user}`)?.includes(`"${id}"`))
    // A deletion by another device is overruled only if the restored chart has a version of this
    // very moment, the cloud holds its deleted row with the data still in it, and no device has
    // the id in its list of charts gone for good.
    const known = (id: string) =>
      id === back.id &&
      back.updatedAt === Date.now() &&
      cloud.rows.some(row => row.cid === id && row.deleted && row.data && !isGone(id, row.owner))
    for (const text of textsOf(back)) {
      // What stays in deleted excuses a text from being found at the end. If devices 1 and 2
      // deleted it and 1 restores it, the entry of 1 goes, and that of 2 stays unless its deletion
      // is known.
      const left = (this.deleted.get(text) ?? []).filter(({ id, n }) => n !== page.device.n && !known(id))
      if (left.length) this.deleted.set(text, left)
      else this.deleted.delete(text)
    }
    this.note(page, `${old.id} restored with ${textOf(back)}`)
  }

  /** Charts that are not here come back as they were, also those of somebody else. */
  private importBackup({ app, ...page }: Page): void {
    // Hands out shallow copies, so that fields set on an imported record do not change the backup,
    // which may be imported again.
    const missing = (there: readonly ChartRecord[]) =>
      this.backup.filter(({ id }) => !there.some(record => record.id === id)).map(record => ({ ...record }))
    // a guest's chart and the user's of the same id become one at sign-in
    if (!app.QC.loggedIn()) return
    // putBack gets the function and works out for itself what is missing, so the ids for the books
    // have to be read before it adds them.
    const ids = missing(app.ppSeeRecords()).map(({ id }) => id)
    if (app.putBack(missing, true) !== 'stored') return
    // Imported charts count as restored: they may bring back what was deleted for good, and may
    // stand beside a copy with the same texts.
    for (const id of ids) this.restored.add(id)
    this.note({ app, ...page }, `${ids} imported`)
  }

  private changeUser(page: Page): Promise<unknown> | undefined {
    const { QC } = page.app
    // Three times out of four it is the first user, the one that the devices started with.
    const user = this.users[world.roll(4) ? 0 : 1]!
    this.note(page, `${QC.user()?.id ?? 'guest'} leaves for ${user}`)
    if (QC.loggedIn()) {
      QC.clearSync()
      QC.logout()
    }
    const { keepBrought, returnBrought } = page.app
    // Charts brought along are kept in half of the cases and returned in a quarter; in the last
    // quarter the question stays open.
    const answer = [keepBrought, keepBrought, returnBrought, () => {}][world.roll(4)]
    // One time in four nobody signs in, and the device goes on as a guest. A sign-in that fails on
    // the bad network is left at that, too.
    return world.roll(4) ? signIn(page, user, answer).catch(() => {}) : undefined
  }

  /** All is well from now on: everybody is signed in as one user, and syncs until nothing is sent any more. */
  async settle(user: string): Promise<void> {
    network.trouble = 0
    // Calls that are still under way from the bad times get a minute to end before anybody signs
    // in again.
    await world.pass(60_000)
    for (const page of this.pages) {
      page.device.room = Number.POSITIVE_INFINITY
      await world.act(page, () => {
        const { QC } = page.app
        QC.logout()
        return signIn(page, user)
      })
    }
    await world.pass(60_000)
    // Ends after a whole round over the devices in which the cloud was not written to. If a round
    // takes the writes from 40 to 43, another follows; if that one stays at 43, all is quiet. The
    // -1 makes sure of a first round, and a thirteenth fails the test.
    for (let round = 0, before = -1; before !== cloud.writes; round++) {
      expect(round, 'the devices go on sending').toBeLessThan(12)
      before = cloud.writes
      for (const page of this.pages) {
        // The sync is not awaited here; the 20 seconds that pass next are its time to finish.
        await world.act(page, () => void page.app.qcSyncIfStale(0))
        await world.pass(20_000)
      }
    }
  }

  check(user: string): void {
    const rows = cloud.rows.filter(row => row.owner === user && !row.deleted).sort(byId)
    // The id and the version come from the columns of the row, and win over whatever the data says
    // about them.
    const there = rows.map(row => ({ ...row.data, id: row.cid, rev: row.rev, updatedAt: row.cupd }))
    for (const page of this.pages) {
      // Read from the disk and not from the app, so that what counts is what was really stored.
      const stored = JSON.parse(page.device.disk.get(`qingwu_charts@${user}`) ?? '[]') as Chart[]
      const here = stored.sort((a, b) => (a.id < b.id ? -1 : 1))
      const brief = ({ id, rev, updatedAt, memo, job, name }: Chart) => ({ id, rev, updatedAt, memo, job, name })
      // The short form comes first because its differences can be read in the output. It also
      // proves that both lists are equally long, on which the index in the next line relies.
      expect(here.map(brief), `device ${page.device.n} has what the cloud has`).toEqual(there.map(brief))
      expect(here.every((chart, i) => sameContent(chart, there[i]!))).toBe(true)
    }
    // Deleted rows count as well if they still hold data: after a deletion for good, the contents
    // must be gone from these, too.
    for (const { cid, data } of cloud.rows.filter(row => row.owner === user && row.data))
      expect(this.isMore({ ...data, id: cid }), `${cid} was deleted for good, and the cloud has it`).toBe(true)
    for (const { device } of this.pages)
      for (const chart of JSON.parse(device.disk.get(`qingwu_charts_trash@${user}`) ?? '[]') as Chart[])
        expect(this.isMore(chart), `${chart.id} was deleted for good, and device ${device.n} has it`).toBe(true)
    // but for charts that somebody has restored beside the copy that another device had made of them
    const texts = there.filter(({ id }) => !this.restored.has(id)).map(textOf)
    // The three texts are compared as one. Two charts may share memo 4 if their names differ, but
    // not be the same in all three places.
    expect([...new Set(texts)], 'every text stands in one chart').toEqual(texts)
  }

  /**
   * Ids of charts that were restored or imported on some device. isMore, look and check make
   * allowances for them.
   */
  private readonly restored = new Set<string>()
  /**
   * Shared by all pages, so a copy is judged where it is first seen and not again when other
   * devices receive it.
   */
  private readonly copies = new Set<string>()

  /** The device that keeps another version of a chart beside it must have known neither to come from the other. */
  look({ app, device }: Page): void {
    const list = app.ppSeeRecords()
    for (const copy of list) {
      if (!copy.id.endsWith('d') || this.copies.has(copy.id)) continue
      this.copies.add(copy.id)
      // The memo shows which charts belong together. If memo 4 and memo 7 were both made from memo
      // 1, their charts go back to the same one, whatever has become of their names.
      const texts = textsOf(copy)
      // it can also be another version of a copy
      const others = list.filter(other => other !== copy && this.first(textsOf(other)[1]!) === this.first(texts[1]!))
      const beside = others.map(textOf)
      this.log.push(`device ${device.n}: ${copy.id} with ${texts} beside ${beside}`)
      // what comes from the trash can be older than what others have seen
      if (
        others.length &&
        !others.some(({ id }) => this.restored.has(id)) &&
        others.every(other => this.goTogether(textsOf(other), texts))
      )
        this.needless.push(`${texts} beside ${beside}`)
    }
  }

  /** Whether nobody has changed the same place of two versions apart. */
  private goTogether(some: readonly string[], others: readonly string[]): boolean {
    // With name 名5 made from 名1 in one version and job 6 made from job 1 in the other, both places
    // have a clear successor and one chart could hold them. With 名5 and 名6 both made from 名1,
    // neither follows from the other, and a copy is justified.
    return some.every((text, i) => this.comesFrom(text, others[i]!) || this.comesFrom(others[i]!, text))
  }

  private first(text: string): string {
    const before = this.typed.get(text)
    return before ? this.first(before) : text
  }

  /**
   * Walks back along typed, beginning with the text itself, so a text also comes from itself. If
   * memo 7 was made from memo 4 and that from memo 1, memo 7 comes from memo 1, but not the other
   * way round.
   */
  private comesFrom(text: string, from: string): boolean {
    for (let at: string | undefined = text; at; at = this.typed.get(at)) if (at === from) return true
    return false
  }
}

const byId = (a: SyncedRow, b: SyncedRow) => (a.cid < b.cid ? -1 : 1)

/**
 * Runs one history: devices sign in on a good network, trouble begins, people act at random, then
 * each user is settled and checked. Even seeds have two devices and odd ones three.
 */
async function live(seed: number): Promise<void> {
  // World and cloud must be new before the first page opens, as nothing of an earlier history may
  // reach this one.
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
    await world.act(page, () => signIn(page, history.users[0]!))
  }
  await world.pass(10_000)
  // Set after the sign-ins, so that the devices start out alike. A quarter of the histories has no
  // trouble at all.
  network.trouble = [0, 10, 30, 60][roll(4)]!
  for (let step = 10 + roll(50); step > 0; step--) {
    await history.act(history.pages[roll(history.pages.length)]!)
    // The short waits let the next act fall into a sync that is still running, the long ones give
    // it time to end.
    await world.pass([10, 200, 2000, 20_000][roll(4)]!)
  }
  try {
    // One user after the other, on all devices. The search for lost texts comes after both, since
    // a chart may have ended up with either.
    for (const user of history.users) {
      await history.settle(user)
      history.check(user)
    }
    // of three devices that change and delete one chart at the same time, none can know that the others keep its version
    if (history.pages.length < 3) expect(history.needless, 'copies that nobody needs').toEqual([])
    const left = new Set(cloud.rows.filter(row => !row.deleted).flatMap(row => textsOf(row.data as unknown as Chart)))
    // A text must be accounted for: written over, deleted, or in a living row of some user. If
    // memo 4 was typed and is in none of the three, a chart or a change has been lost.
    const lost = [...history.typed.keys()].filter(
      text => !history.replaced.has(text) && !history.deleted.has(text) && !left.has(text),
    )
    expect(lost, 'texts that are nowhere any more').toEqual([])
  } catch (error) {
    // The log is printed for a history that fails; one that passes stays silent even with LOG set.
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
  // Replaces the world and the cloud, so a test has to call this before it touches either. Closing
  // the pages is left to the test.
  world = new World(1)
  cloud = new Cloud()
  network.trouble = 0
  const pages = [await openPage(world, new Device(1, 0)), await openPage(world, new Device(2, 0))] as [Page, Page]
  for (const page of pages) await world.act(page, () => signIn(page, 'reader'))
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
  // Counted from here, when the changes of the laptop have had time to reach the cloud, so that
  // what follows is the reading of the phone.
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
  // The first clash of names is settled on both devices now. The second one, on the same id, thus
  // meets whatever copy the first has left.
  await syncAll()
  await change(phone, { name: '白芷' })
  await change(laptop, { name: '商陆' })
  await syncAll()
  for (const page of [phone, laptop])
    await world.act(page, () => {
      // Cuts off what follows an opening bracket, as the app may add that to the name of a copy.
      const names = page.app.ppSeeRecords().map(({ name }) => name?.replace(/（.*/, ''))
      expect(names).toEqual(expect.arrayContaining(['白芷', '商陆']))
    })
  for (const page of [phone, laptop]) leave(page)
})

test('who tries a new device with a chart that their account has keeps it once', async () => {
  const [phone, laptop] = await twoDevices()
  const own = { name: '白鹭', y: 1986, m: 5, d: 18 }
  await world.act(phone, () => phone.app.addRecord({ ...own } as object))
  await world.pass(40_000)
  const tablet = await openPage(world, new Device(3, 0))
  // Still a guest at this point: one chart is the same as in the account, the other differs in the
  // month and must survive as a second one.
  await world.act(tablet, () => {
    tablet.app.addRecord({ ...own } as object)
    tablet.app.addRecord({ ...own, m: 6 } as object)
  })
  await world.act(tablet, () => signIn(tablet, 'reader'))
  for (const page of [tablet, phone, tablet]) await sync(page)
  for (const page of [phone, tablet])
    await world.act(page, () => {
      const months = page.app.ppSeeRecords().map(({ m }) => m)
      expect(months.sort()).toEqual([5, 6])
    })
  for (const page of [phone, laptop, tablet]) leave(page)
})

test('a chart that is deleted while the sync waits for an answer stays deleted', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(phone, () => {
    for (const name of ['白鹭', '苏合']) phone.app.addRecord({ name })
  })
  for (const page of [phone, laptop]) await sync(page)
  await world.act(laptop, () => {
    laptop.app.QC.logout()
    laptop.app.addRecord({ name: '青黛' })
    // The answer does nothing, so the question about the chart brought along stays open until
    // keepBrought is called below. The deletion falls into that gap.
    return signIn(laptop, 'reader', () => {})
  })
  await world.pass(10_000)
  await world.act(laptop, () => {
    const { id } = laptop.app.ppSeeRecords().find(({ name }) => name === '白鹭')!
    laptop.app.removeRecords(new Set([id]))
    laptop.app.keepBrought()
  })
  for (const page of [laptop, phone]) await sync(page)
  for (const page of [phone, laptop])
    await world.act(page, () => {
      expect(page.app.ppSeeRecords().map(({ name }) => name)).toEqual(expect.arrayContaining(['苏合', '青黛']))
      // With two names required above, a length of two leaves no room for the deleted 白鹭.
      expect(page.app.ppSeeRecords()).toHaveLength(2)
    })
  for (const page of [phone, laptop]) leave(page)
})

test('a chart that comes back because another device has changed it does not stay in the trash', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(phone, () => {
    for (const name of ['白鹭', '苏合']) phone.app.addRecord({ name } as object)
  })
  await world.pass(40_000)
  await sync(laptop)
  // Looks in the list of the laptop even for a change on the phone, which works because both have
  // the same ids after the sync.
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

test('a chart that was restored elsewhere outlives its deletion for good, with its readings', async () => {
  const [phone, laptop] = await twoDevices()
  let ids: string[] = []
  await world.act(phone, () => {
    ids = ['白鹭', '苏合'].map(name => phone.app.addRecord({ name })!.id)
  })
  // One reading for each chart, so that the end shows whose readings were deleted.
  cloud.readings = ids.map(recId => ({ id: `r${recId}`, recId }))
  await world.pass(40_000)
  await sync(laptop)
  await world.act(laptop, () => laptop.app.removeRecords(new Set(ids)))
  await world.pass(40_000)
  await sync(phone)
  await world.act(phone, () => phone.app.ppRestore(ids[0]!))
  await world.pass(40_000)
  await world.act(laptop, () => laptop.app.forget(ids))
  // The first attempt to delete the readings fails. forgetInCloud takes ids off its queue only
  // after their readings are dealt with, so a later sync can still finish the work.
  const failing = vi.spyOn(cloud, 'answerReading').mockReturnValue([503])
  await sync(laptop)
  failing.mockRestore()
  for (const page of [laptop, phone, laptop]) await sync(page)
  expect(cloud.readings.map(({ recId }) => recId)).toEqual([ids[0]])
  for (const page of [phone, laptop]) {
    await world.act(page, () => expect(page.app.ppSeeRecords().map(({ name }) => name)).toEqual(['白鹭']))
    leave(page)
  }
})

test('a chart that was deleted for good while the sync was off does not come back when the cloud fails once', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(laptop, () => laptop.app.addRecord({ name: '白鹭' }))
  await world.pass(40_000)
  await world.act(laptop, () => {
    const { app } = laptop
    const ids = app.ppSeeRecords().map(({ id }) => id)
    // Off and on again within one act: the chart is deleted for good in between, while the sync is
    // off.
    app.QC.setSync(false)
    app.removeRecords(new Set(ids))
    app.forget(ids)
    app.QC.setSync(true)
  })
  // Bound before the spy takes its place, because the mock passes on to it whatever it does not
  // refuse.
  const answer = cloud.answer.bind(cloud)
  const isAskedFor = ({ query }: Parameters<typeof answer>[0]) =>
    query.has('fields') && query.get('filter')?.includes('cid=')
  const failing = vi.spyOn(cloud, 'answer').mockImplementation(call => (isAskedFor(call) ? [503] : answer(call)))
  await sync(laptop)
  // Makes sure that the failure did occur; otherwise the test would pass without having tried
  // anything.
  expect(failing).toHaveReturnedWith([503])
  failing.mockRestore()
  for (const page of [laptop, phone]) await sync(page)
  // One row remains, with the mark of deletion and no data, from which other devices learn that
  // the chart is gone.
  expect(cloud.rows).toMatchObject([{ deleted: true, data: null }])
  for (const page of [phone, laptop]) {
    await world.act(page, () => expect(page.app.ppSeeRecords()).toEqual([]))
    leave(page)
  }
})

test('what somebody has deleted from the cloud is not taken for a backup', async () => {
  const [phone, laptop] = await twoDevices()
  await world.act(laptop, () => {
    for (const name of ['白鹭', '苏合']) laptop.app.addRecord({ name })
  })
  await world.pass(40_000)
  await world.act(laptop, () => laptop.app.removeRecords(new Set([laptop.app.ppSeeRecords()[0]!.id])))
  // Syncs first, then asks. The answer leaves through a variable because it is found inside the
  // act.
  const hasAll = async () => {
    await sync(laptop)
    let answer = false
    await world.act(laptop, () => {
      answer = laptop.app.cloud.hasAll()
    })
    return answer
  }
  expect(await hasAll()).toBe(true)
  // Empties the cloud without telling the devices, which still remember having sent their charts.
  cloud.rows.length = 0
  expect(await hasAll()).toBe(false)
  for (const page of [phone, laptop]) leave(page)
})

test('a phone that signs in while the desk is still sending hundreds of charts has them all soon after', async () => {
  const [desk] = await twoDevices()
  const made = Array.from({ length: 800 }, (_, n) => ({ id: `c${n}`, name: `名${n}号`, rev: 1, updatedAt: 1 }))
  await world.act(desk, () => desk.app.putBack(() => made))
  const charts = () => cloud.rows.length
  // The phone comes in when at least 200 of the 800 charts have arrived, in the middle of the
  // sending.
  while (charts() < 200) await world.pass(500)
  const phone = await openPage(world, new Device(3, 0))
  await world.act(phone, () => signIn(phone, 'reader'))
  while (charts() < made.length) await world.pass(500)
  await world.pass(20_000)
  await world.act(phone, () => expect(phone.app.ppSeeRecords()).toHaveLength(made.length))
  for (const page of [desk, phone]) leave(page)
})

test('two tabs of one device share the sending of thousands of charts', async () => {
  const [desk, phone] = await twoDevices()
  const made = Array.from({ length: 600 }, (_, n) => ({ id: `c${n}`, name: `名${n}号`, rev: 1, updatedAt: 1 }))
  await world.act(desk, () => desk.app.putBack(() => made))
  while (cloud.rows.length < 100) await world.pass(500)
  // A second page on the same Device, so both tabs work on one storage.
  const tab = await openPage(world, desk.device)
  await world.act(tab, () => void tab.app.qcSyncIfStale(0))
  // Half a second for each chart, 300 seconds for the 600 of them.
  await world.pass(500 * made.length)
  expect(cloud.rows).toHaveLength(made.length)
  // but for those that were on their way when the second tab asked
  expect(cloud.writes - made.length).toBeLessThan(12)
  for (const page of [desk, phone, tab]) leave(page)
})

test('a day of a practice with a desk and a phone ends with as many clients, each with what was done on either', async () => {
  const COUNT = Number(process.env.CLIENTS ?? 240)
  const [phone, desk] = await twoDevices()
  const born = (n: number) => ({ name: `名${n}号`, y: 1960 + (n % 50), m: 1 + (n % 12), d: 1 + (n % 28), h: 8, mi: 0 })
  await world.act(desk, () =>
    desk.app.putBack(() =>
      Array.from({ length: COUNT }, (_, n) => ({ ...born(n), id: `c${n}`, rev: 1, updatedAt: 1 })),
    ),
  )
  // each client is sent by itself
  await world.pass(500 * COUNT)
  await sync(phone)
  const ids = Array.from({ length: COUNT }, (_, n) => `c${n}`)
  const change = (page: Page, some: readonly string[], to: object) =>
    world.act(page, () => page.app.changeRecords(some, old => ({ ...old, ...to })))
  // neither hears of the other before the evening
  await change(phone, ids.slice(0, 30), { notes: { ren: { job: '教师' } } })
  await change(phone, ids.slice(30, 60), { rel: '朋友' })
  await change(desk, ids.slice(0, 15), { h: 20 })
  await change(desk, ids.slice(10, 60), { rel: '家人' })
  await change(desk, ids.slice(20, 25), { fav: true })
  for (const page of [desk, phone, desk]) await sync(page)
  // Client 12 has the job from the phone and the hour and relation from the desk. Client 40 was
  // given a relation on both: that of the desk stands in rel, and rels holds the two.
  const wanted = (n: number) => ({
    ...born(n),
    ...(n < 30 && { notes: { ren: { job: '教师' } } }),
    ...(n < 15 && { h: 20 }),
    ...(n >= 10 && n < 60 && { rel: '家人' }),
    ...(n >= 30 && n < 60 && { rels: ['家人', '朋友'] }),
    ...(n >= 20 && n < 25 && { fav: true }),
  })
  for (const page of [phone, desk])
    await world.act(page, () => {
      const clients = new Map(page.app.ppGetRecords().map(record => [record.id, record]))
      expect(clients.size).toBe(COUNT)
      for (const [n, id] of ids.entries()) expect(clients.get(id), id).toMatchObject(wanted(n))
    })
  for (const page of [phone, desk]) leave(page)
})

test(
  'whatever happens, no chart is lost, none is doubled, and all devices end up with the same',
  async () => {
    // One after the other, as all histories share the world and cloud variables above. The first
    // that fails ends the run, with its seed in the message.
    for (let seed = FIRST; seed < FIRST + COUNT; seed++) await live(seed)
  },
  60_000 + 200 * COUNT,
)
