/**
 * Charts on their way between devices, in browsers on a phone four times slower than this machine, with the service beside
 * them: 2,000 up and down for the first time, then a sync with nothing to do. With 5,000 charts: for how long a sync keeps
 * the page from answering, against one write of the whole store.
 */
import type { Page } from 'playwright-core'
import { openPage, started } from '../../e2e/browser.ts'
import { call, people, type Session } from '../../e2e/people.ts'
import { tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'
import { oneOfMany } from '../many_charts.ts'

export async function bench(): Promise<Result[]> {
  const [one, two] = (await people(2)) as [Session, Session]
  const charts = Array.from({ length: 5000 }, (_, i) => chart(i))

  const phone = await device(one, { qingwu_charts: charts.slice(0, 2000) })
  const up = await syncTime(phone)
  const second = await device(one)
  const down = await syncTime(second)
  const { time: idle, received } = await nextSync(second)
  await phone.context().close()
  await second.context().close()

  // since the last sync, half of them were changed on another device
  const now = Date.now()
  const there = charts.map((data, i) => (i % 2 ? data : { ...data, name: `${data.name} b`, rev: 2, updatedAt: now }))
  for (let i = 0; i < there.length; i += 50) {
    const send = ({ id: cid, rev, updatedAt: cupd, ...data }: (typeof charts)[number]) =>
      call('api/collections/charts/records', { cid, data, cupd, rev, deleted: false }, two.token)
    await Promise.all(there.slice(i, i + 50).map(send))
  }
  const busy = await device(two, { qingwu_charts: charts, [`qc_lastsync@${two.user.id}`]: String(now - 1000) })
  await syncTime(busy, String(now - 1000))
  const sync = await longest(busy)
  // what the store itself takes for one change
  await tap(busy, 'ppDelRecord', { id: charts[1]!.id })
  await busy.locator('#app-dialog').getByRole('button', { name: '删除' }).click()
  await busy.waitForTimeout(1000)
  const write = await longest(busy)
  await busy.context().close()
  return [
    ['sync_2000_up', up, 'ms'],
    ['sync_2000_down', down, 'ms'],
    ['sync_2000_idle', idle, 'ms'],
    ['sync_2000_idle_received', received, 'KB'],
    ['sync_5000_longest_block', sync, 'ms'],
    ['store_5000_write', write, 'ms'],
  ]
}

async function device(session: Session, storage: Record<string, unknown> = {}): Promise<Page> {
  const page = await openPage({
    service: true,
    slow: 4,
    storage: { qc_auth: session, qc_sync: '1', qw_ns_v: '1', ...storage },
    before: () => {
      const long: number[] = []
      Object.assign(window, { long })
      new PerformanceObserver(list => long.push(...list.getEntries().map(entry => entry.duration))).observe({
        entryTypes: ['longtask'],
      })
    },
  })
  await started(page)
  // what the start itself has done does not count
  await longest(page)
  return page
}

/** The longest time, since it was asked for last, in which the page did not answer. */
const longest = (page: Page) =>
  page.evaluate(() => Math.max(0, ...(window as unknown as { long: number[] }).long.splice(0)))

const lastSync = (page: Page) =>
  page.evaluate(() => {
    const key = Object.keys(localStorage).find(name => name.startsWith('qc_lastsync@'))
    return key ? localStorage.getItem(key) : null
  })

/** Until both sides are the same, for the first time or once more. */
async function syncTime(page: Page, before: string | null = null): Promise<number> {
  const start = performance.now()
  while ((await lastSync(page)) === before) await page.waitForTimeout(20)
  return performance.now() - start
}

async function nextSync(page: Page): Promise<{ time: number; received: number }> {
  // the upkeep of charts has come to an end, and the sync after it is so old that opening the records starts another
  while (Date.now() - Number(await lastSync(page)) < 15_000) await page.waitForTimeout(1000)
  const before = await lastSync(page)
  const sizes: Promise<number>[] = []
  page.on('requestfinished', request => sizes.push(request.sizes().then(({ responseBodySize }) => responseBodySize)))
  await tap(page, 'openRecords')
  const time = await syncTime(page, before)
  const received = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1024
  return { time, received }
}

const chart = (i: number) => ({
  ...oneOfMany(i),
  rev: 1,
  ...(i % 4 === 0 && { notes: { v: 1, events: [{ id: 'e1', text: '考上大学，离家去了北京，在那里认识了妻子' }] } }),
})
