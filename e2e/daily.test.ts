import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { inject } from './inject.ts'
import { people } from './people.ts'
import { readQr } from './read_qr.ts'
import { tap } from './user.ts'

const APP = '?app=1'

/** A page on which neither the sign nor birthdays have been shown today. */
async function morning(options: PageOptions = {}): Promise<Page> {
  const storage = { qw_daily_shown: '-', qc_bday_shown: '-', ...options.storage }
  const page = await openPage({ path: APP, ...options, storage })
  await started(page)
  return page
}

const card = (page: Page) => page.waitForSelector('#celeb-ov.show .daily-card')
/** Longer than a greeting waits for home to be free. */
const aWhile = (page: Page) => page.waitForTimeout(1600)

test('the sign greets once a day, and home keeps its words', async () => {
  const page = await morning()
  await card(page)
  const blessing = await page.textContent('.dc-bless')
  await page.click('[data-tap="dailyTake"]')
  await page.waitForSelector('#celeb-ov.show', { state: 'detached' })
  await page.reload()
  await started(page)
  await aWhile(page)
  expect(await page.$('#celeb-ov.show')).toBeNull()
  expect(await page.textContent('.home-bless span')).toBe(`「${blessing}」`)
  await page.click('.home-bless')
  await card(page)
  expect(await page.textContent('.dc-streak')).toContain('已连修 1 日 · 已集印 1/60')
  await page.click('.dc-streak')
  expect(await page.textContent('#seals-body .now')).toHaveLength(2)
  expect(pageErrors(page)).toEqual([])
})

test('without a network the day goes on for whoever has the page', async () => {
  const page = await openPage({ path: APP })
  await started(page)
  await tap(page, 'openReading')
  const text = page.locator('#ct-body')
  const first = await text.innerText()
  // what is likely to be wanted next is brought by itself, and leaves a slow line to the first taps
  await expect.poll(() => broughtAfter(page, 'seeds')).toBeDefined()
  for (const part of ['card', 'seals']) await expect.poll(() => broughtAfter(page, part)).toBeGreaterThan(4000)
  await page.context().setOffline(true)
  await page.locator('[data-tap="ctGo"][data-step="1"]').click()
  await expect.poll(() => text.innerText()).not.toBe(first)
  await tap(page, 'openSeals')
  await page.locator('#seals-body').getByText('甲子印').waitFor()
  await tap(page, 'dailyCard')
  await card(page)
})

/** How many milliseconds after the start a part was asked for, once all its files are there. */
const broughtAfter = (page: Page, part: string) =>
  page.evaluate(start => {
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const [asked, run] = ['fetch', 'script'].map(type =>
      files.find(({ name, initiatorType }) => initiatorType === type && name.includes(start)),
    )
    return run && asked!.startTime - performance.getEntriesByName('started')[0]!.startTime
  }, `/${part}-`)

test('it comes neither over a form nor over a dialog', async () => {
  const page = await morning({ path: `${APP}#paipan` })
  await aWhile(page)
  expect(await page.$('#celeb-ov.show')).toBeNull()
  await page.click('[data-tap="tabHome"], [data-tap="goBack"]')
  await card(page)

  const busy = await morning({ storage: { qw_privacy_ack: '' } })
  await busy.waitForSelector('#app-dialog.show')
  await aWhile(busy)
  expect(await busy.$('#celeb-ov.show')).toBeNull()
})

test('on a device that cannot store that it has greeted it greets once all the same', async () => {
  const page = await morning({
    before: () => {
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError')
      }
    },
  })
  await card(page)
  await page.click('[data-tap="dailyTake"]')
  await page.waitForSelector('#celeb-ov.show', { state: 'detached' })
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await aWhile(page)
  expect(await page.$('#celeb-ov.show')).toBeNull()
})

/** Somebody born on this day of another year, as the page's clock has it. */
const bornToday = (name: string, more: object = {}) => bornOn(Date.now(), name, more)

function bornOn(day: number, name: string, more: object = {}) {
  const [, m, d] = new Date(day).toLocaleDateString('sv-SE', { timeZone: 'Asia/Shanghai' }).split('-').map(Number)
  return { id: name, name, gender: 1, cal: 'solar', y: 1992, m, d, h: 8, mi: 30, ...more }
}

test('birthdays of today lie side by side, one’s own first, and each is a picture', async () => {
  const charts = [bornToday('苏辙'), bornToday('苏轼', { rel: '本人', hu: true })]
  const page = await morning({ storage: { qingwu_charts: charts } })
  await page.waitForSelector('#celeb-ov.show .bd-track')
  expect(await page.$$eval('.bd-sub', subs => subs.map(sub => sub.textContent))).toEqual([
    '青梧道 · 写给「苏轼」的五行寄语',
    '青梧道 · 写给「苏辙」的五行寄语',
  ])
  await page.click('[data-tap="bdaySharePoster"]')
  await page.waitForSelector('#dp-ov.show')
  await page.keyboard.press('Escape')
  await page.click('.bd-close')
  await page.reload()
  await started(page)
  await aWhile(page)
  expect(await page.$('#celeb-ov.show')).toBeNull()
  expect(pageErrors(page)).toEqual([])
})

test('a birthday that has waited for home to be free stays above the sign that waited with it', async () => {
  const page = await morning({ path: `${APP}#paipan`, storage: { qingwu_charts: [bornToday('苏辙')] } })
  await aWhile(page)
  await page.click('[data-tap="tabHome"], [data-tap="goBack"]')
  await page.waitForSelector('#celeb-ov.show .bd-track')
  await page.waitForTimeout(500)
  expect(await page.$('#celeb-ov.show .bd-track')).not.toBeNull()
})

test('an app that stays in memory tells of birthdays on their day', async () => {
  const tomorrow = Date.now() + 86_400_000
  const page = await morning({ storage: { qingwu_charts: [bornOn(tomorrow, '苏轼', { rel: '本人' })] } })
  await card(page)
  await page.click('[data-tap="dailyTake"]')
  await page.waitForSelector('#celeb-ov.show', { state: 'detached' })
  await page.clock.install({ time: tomorrow })
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.waitForSelector('#celeb-ov.show .bd-track')
})

test('whoever is up at midnight is greeted by the new day', async () => {
  const page = await morning()
  await page.clock.install({ time: new Date('2026-10-07T23:58:00+08:00') })
  await page.evaluate(() => localStorage.setItem('qw_daily_shown', '2026-10-07'))
  await page.reload()
  await page.locator('.home-bless').waitFor()
  await page.clock.runFor('03:00')
  await card(page)
  expect(await page.textContent('.daily-card .note')).toContain('2026年10月8日')
})

test('a service that never answers costs neither the sign nor the day', async () => {
  const page = await morning({
    service: true,
    before: () => {
      const own = window.fetch
      // the parts of the app itself come
      window.fetch = (what, how) => (String(what).includes('/assets/') ? own(what, how) : new Promise(() => {}))
    },
  })
  await card(page)
  await card(page)
  expect(await page.textContent('.dc-streak')).toContain('已连修 1 日')
})

test('the code on an invitation opens a page that brings a friend to the sender', async () => {
  const [me] = await people(1)
  const page = await openPage({ path: APP, service: true, storage: { qc_auth: me } })
  await started(page)
  await tap(page, 'qwRefPoster')
  await page.waitForSelector('#dp-ov.show')
  // on dark paper it is the hardest to read
  await page.click('[data-t="seal"]')
  const address = (await readQr(page, '.dp-img'))!
  expect(address).toMatch(/\/s\/\w{8}$/)
  const friend = await openPage({ service: true })
  await friend.goto(address)
  expect(await friend.textContent('.code b')).toBe(me!.user.shareCode)
  await friend.click('a')
  await started(friend)
  expect(await friend.evaluate(() => localStorage.getItem('qw_ref'))).toBe(me!.user.shareCode)

  // it is not left to whoever uses the device next
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('qw:auth')))
  await page.waitForSelector('#dp-ov.show', { state: 'detached' })
})

test('birthday wishes of any length stay above the foot of their picture', async () => {
  const page = await openPage()
  await inject(page, 'e2e/picture_kit.ts', 'kit')
  const crowded = await page.evaluate(async () => {
    const { kit } = window as unknown as { kit: typeof import('./picture_kit.ts') }
    await kit.posterFonts()
    const cnt = { 木: 0, 火: 2, 土: 2, 金: 1, 水: 3 }
    const chart = { name: '', gender: 1 as const, pillars: [], dayGan: '癸', cnt, sx: '', xz: '' }
    const person = { name: '𠮷'.repeat(14), gender: 1 as const, rel: '', isSelf: false, days: 0, dayWx: '水' as const }
    return [1, 60, 76, 140].filter(length => {
      const wish = '水'.repeat(length)
      const card = { ...person, chart, selfTxt: wish, wxLine: wish, liu: wish }
      const ctx = kit.bdayPosterCanvas(card, '').getContext('2d')!
      // the paper between the last line and the rule
      const { data } = ctx.getImageData(58 * 3, 905 * 3, 574 * 3, 9 * 3)
      return data.some((value, i) => value !== data[i % 4])
    })
  })
  expect(crowded).toEqual([])
})
