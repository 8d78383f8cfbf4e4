// @vitest-environment happy-dom
/** Deleting the backup, or the account: whatever comes between, it is gone in the end, and each device has what was saved. */
import { afterAll, expect, test, vi } from 'vitest'
import { Cloud, Device, enter, leave, openPage, type Page, signIn, World } from './test_devices.ts'

let world = new World(0)
let cloud = new Cloud()
/**
 * Changed in place, as `enter` keeps this very object, while the world and the cloud are replaced
 * for each scenario.
 */
const network = { trouble: 0 }
enter(
  () => world,
  () => cloud,
  network,
)
afterAll(() => void vi.unstubAllGlobals())

/**
 * An age of 0 makes any earlier sync count as stale. The 40 seconds then leave time for the run
 * and what follows it.
 */
const comesBack = async (page: Page) => {
  await world.act(page, () => void page.app.qcSyncIfStale(0))
  await world.pass(40_000)
}
const add = (page: Page, ...names: string[]) =>
  world.act(page, () => {
    for (const name of names) page.app.addRecord({ name })
  })
const remove = (page: Page, gone: string) =>
  world.act(page, () => {
    const { app } = page
    app.removeRecords(new Set(app.ppSeeRecords().flatMap(({ id, name }) => (name === gone ? [id] : []))))
  })
/**
 * The names are carried out through a variable that the callback fills, and sorted because the
 * order of the charts does not matter here.
 */
async function names(page: Page): Promise<unknown[]> {
  let found: unknown[] = []
  await world.act(page, () => {
    found = page.app.ppSeeRecords().map(({ name }) => name)
  })
  return found.sort()
}
/**
 * Rows marked as deleted stay in `cloud.rows`, so an empty backup means that no row is left
 * without that mark.
 */
const backup = () =>
  cloud.rows
    .filter(({ deleted }) => !deleted)
    .map(({ data }) => (data as { name?: string } | null)?.name)
    .sort()

const ALL = ['甲', '乙', '丙', '丁'].sort()

/** A phone whose three charts are in the cloud, where a laptop has just saved a fourth. */
async function twoDevices(seed = 1): Promise<[phone: Page, laptop: Page]> {
  world = new World(seed)
  cloud = new Cloud()
  network.trouble = 0
  // The laptop adds its chart only after the phone's three had time to arrive, and the phone is
  // not asked to sync afterwards. The tests that begin here thus also show whether 丁 is fetched
  // before the cloud is emptied.
  const [phone, laptop] = [await openPage(world, new Device(1, 0)), await openPage(world, new Device(2, 0))]
  for (const page of [phone, laptop]) await world.act(page, () => signIn(page, 'reader'))
  await add(phone, '甲', '乙', '丙')
  await world.pass(40_000)
  await add(laptop, '丁')
  await world.pass(40_000)
  expect(backup()).toEqual(ALL)
  return [phone, laptop]
}
/**
 * The laptop is closed, so nothing but the phone can write to the cloud from here on.
 */
async function phoneWithBackup(seed?: number): Promise<Page> {
  const [phone, laptop] = await twoDevices(seed)
  leave(laptop)
  return phone
}

/** The user switches the sync off, and confirms that the backup is to go. */
const confirms = (page: Page) =>
  world.act(page, () => {
    page.app.QC.setSyncOptOut()
    page.app.QC.setEmptying(true)
    void page.app.cloud.qcSync()
  })
/**
 * Tells whether the emptying is still to be done. It becomes false when the backup is gone, and
 * also when the user has changed their mind.
 */
const isOpen = async (page: Page) => {
  let open = true
  await world.act(page, () => {
    open = page.app.QC.emptying()
  })
  return open
}

/** How long after the confirmation something happens: while it goes on, and once it is done. */
const MOMENTS = [...Array.from({ length: 16 }, (_, n) => n * 60), 30_000]

test('a page that is closed in the middle goes on at the next start', async () => {
  const left = new Set<number>()
  for (const ms of MOMENTS) {
    const phone = await phoneWithBackup()
    await confirms(phone)
    await world.pass(ms)
    leave(phone)
    // Calls that were already on their way when the page closed may still reach the cloud; the
    // rows are counted after that.
    await world.pass(40_000)
    left.add(backup().length)
    // A new page on the same device finds only what the old one had stored, so the wish to empty
    // the cloud has to be among it.
    const again = await openPage(world, phone.device)
    await comesBack(again)
    expect([backup(), await names(again), await isOpen(again)], `${ms} ms`).toEqual([[], ALL, false])
    await add(again, '戊')
    await comesBack(again)
    expect(backup(), 'the sync is off').toEqual([])
    leave(again)
  }
  // never a part of it
  expect([...left].sort()).toEqual([0, 4])
})

test('a full storage does not keep the backup in the cloud', async () => {
  const phone = await phoneWithBackup()
  // The phone gets the fourth chart while there is room. Once the storage is full, it could not be
  // kept here.
  await comesBack(phone)
  // The room is set to what is already used, so nothing further fits.
  phone.device.room = phone.device.used()
  await confirms(phone)
  await world.pass(40_000)
  expect([backup(), await names(phone), await isOpen(phone)]).toEqual([[], ALL, false])
  leave(phone)
})

test('what was on its way when the sync was switched off goes with the rest', async () => {
  for (const ms of MOMENTS) {
    // some calls take seconds
    const phone = await phoneWithBackup(ms)
    await add(phone, ...Array.from({ length: 20 }, (_, n) => `名${n}号`))
    // The confirmation falls at 1200 ms or later after the charts were added, so that it can meet
    // their upload at different stages.
    await world.pass(1200 + ms)
    await confirms(phone)
    await world.pass(40_000)
    expect([backup(), await isOpen(phone)], `${ms} ms`).toEqual([[], false])
    leave(phone)
  }
})

test('it waits for the network, and for its own user', async () => {
  const phone = await phoneWithBackup()
  network.trouble = 100
  // With trouble at 100 and the dice held at 0, chance has no part in it: the cloud stays out of
  // reach until both are undone.
  const lose = vi.spyOn(world, 'roll').mockReturnValue(0)
  await confirms(phone)
  await world.pass(40_000)
  lose.mockRestore()
  network.trouble = 0
  expect([backup().length, await isOpen(phone)]).toEqual([4, true])
  // somebody else's backup is none of it
  await world.act(phone, () => phone.app.QC.logout())
  // The other user has the sync on, so 己 is uploaded beside the four charts that still wait for
  // deletion: 5 rows. When the reader returns, only those four may go.
  await world.act(phone, () => signIn(phone, 'other'))
  await add(phone, '己')
  await comesBack(phone)
  expect(backup()).toHaveLength(5)
  await world.act(phone, () => phone.app.QC.logout())
  await world.act(phone, () => signIn(phone, 'reader'))
  await comesBack(phone)
  expect([backup(), await isOpen(phone)]).toEqual([['己'], false])
  leave(phone)
})

test('what is deleted while the cloud cannot be reached does not come back with the rest', async () => {
  const phone = await phoneWithBackup()
  network.trouble = 100
  const lose = vi.spyOn(world, 'roll').mockReturnValue(0)
  await confirms(phone)
  await world.pass(40_000)
  // The cloud still has 甲 at this point. Emptying first brings its charts here, and must leave out
  // the one that was deleted meanwhile.
  await remove(phone, '甲')
  lose.mockRestore()
  network.trouble = 0
  await comesBack(phone)
  expect([backup(), await names(phone), await isOpen(phone)]).toEqual([[], ['乙', '丙', '丁'].sort(), false])
  leave(phone)
})

// Whatever part of the deletion was done at that moment, the charts on the phone have to fill the
// cloud again, and the emptying must not resume later.
test('who switches the sync on again in the middle has all of it in the cloud', async () => {
  for (const ms of MOMENTS) {
    const phone = await phoneWithBackup()
    await confirms(phone)
    await world.pass(ms)
    await world.act(phone, () => {
      phone.app.QC.setSync(true)
      void phone.app.cloud.qcSync()
    })
    await world.pass(40_000)
    await comesBack(phone)
    expect([backup(), await names(phone), await isOpen(phone)], `${ms} ms`).toEqual([ALL, ALL, false])
    leave(phone)
  }
})

test('who has switched the sync on and off again in a tab with an earlier version keeps the backup', async () => {
  const phone = await phoneWithBackup()
  const lose = vi.spyOn(world, 'roll').mockReturnValue(0)
  network.trouble = 100
  await confirms(phone)
  await world.pass(40_000)
  lose.mockRestore()
  network.trouble = 0
  expect(await isOpen(phone)).toBe(true)
  // The order matters: switching on withdraws the wish to empty the cloud, and the switching off
  // that follows does not renew it.
  for (const on of ['1', '0'])
    await world.act(phone, () => {
      localStorage.setItem('qc_sync', on)
      // A browser sends no storage event to the page that wrote the value, so the event another
      // tab would cause is made by hand, after the value is in place.
      const event = new Event('storage')
      window.dispatchEvent(Object.assign(event, { key: 'qc_sync', storageArea: window.localStorage }))
    })
  await comesBack(phone)
  expect([backup(), await isOpen(phone)]).toEqual([ALL, false])
  leave(phone)
})

test('a device that still has its sync on loses nothing, and what it has deleted meanwhile stays deleted', async () => {
  for (const ms of MOMENTS) {
    const [phone, laptop] = await twoDevices()
    await confirms(phone)
    await world.pass(ms)
    // Asked before the phone closes, since the expected charts on it depend on the answer.
    const isDone = !(await isOpen(phone))
    leave(phone)
    await comesBack(laptop)
    await remove(laptop, '甲')
    await add(laptop, '戊')
    await comesBack(laptop)
    const again = await openPage(world, phone.device)
    // The phone comes first and finishes what it had left open, which may empty the cloud once
    // more; the laptop then has to put its charts back.
    await comesBack(again)
    await comesBack(laptop)
    const kept = ['乙', '丙', '丁', '戊'].sort()
    expect([await names(laptop), backup()], `${ms} ms`).toEqual([kept, kept])
    // where it was done before, the phone has heard of nothing since
    expect(await names(again), `${ms} ms`).toEqual(isDone ? ALL : kept)
    for (const page of [again, laptop]) leave(page)
  }
})

const account = async (page: Page) => {
  let found = {}
  await world.act(page, () => {
    found = { signedIn: page.app.QC.loggedIn(), charts: page.app.ppSeeRecords().length }
  })
  return found
}
/**
 * Not waited for, and a failure is swallowed: the page may be closed or cut off in the middle, and
 * an unhandled rejection would fail the test run.
 */
const deletesAccount = (page: Page) => world.act(page, () => void page.app.QC.deleteAccount().catch(() => {}))

test('an account whose page was closed during the deletion is deleted at the next start, and nothing is sent again', async () => {
  const left = new Set<number>()
  for (const ms of [0, 5, 20, 60, 120, 240, 30_000]) {
    const phone = await phoneWithBackup()
    // Brings 丁 to the phone beforehand, so that four charts must be left on it whatever the
    // moment.
    await comesBack(phone)
    await deletesAccount(phone)
    await world.pass(ms)
    leave(phone)
    await world.pass(40_000)
    left.add(backup().length)
    const again = await openPage(world, phone.device)
    await comesBack(again)
    expect([await account(again), backup()], `${ms} ms`).toEqual([{ signedIn: false, charts: 4 }, []])
    leave(again)
  }
  expect([...left].sort()).toEqual([0, 4])
})

test('an account stays where its user has heard that it was not deleted, or has signed in again', async () => {
  const stays = { signedIn: true, charts: 4 }
  for (const hears of [true, false]) {
    const phone = await phoneWithBackup()
    await comesBack(phone)
    network.trouble = 100
    const lose = vi.spyOn(world, 'roll').mockReturnValue(0)
    await deletesAccount(phone)
    // The five seconds let the failure reach the user, which settles the matter. Without them the
    // page closes with the deletion still open, and only signing in again withdraws it.
    if (hears) await world.pass(5000)
    leave(phone)
    lose.mockRestore()
    network.trouble = 0
    const again = await openPage(world, phone.device)
    if (!hears) {
      await world.act(again, () => again.app.QC.logout())
      await world.act(again, () => signIn(again, 'reader'))
    }
    await comesBack(again)
    expect([await account(again), backup()], `hears: ${hears}`).toEqual([stays, ALL])
    leave(again)
  }
})
