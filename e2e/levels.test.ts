/** The luck pillars of a result, from a luck pillar down to ten minutes, and the diagram of its pillars. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { choose, SHANGHAI, tap } from './user.ts'

/**
 * With the detail tab stored, a result opens where the rows are. The test of the diagram overrides
 * this.
 */
const storage = {
  qw_last_place: SHANGHAI,
  qw_pp_tab: 'detail',
}

/** A chart of this birth, opened on its luck pillars. */
async function cast(birth: Record<string, number>, options: PageOptions = {}): Promise<Page> {
  // Stored values are merged one by one, so a caller can add or replace a single key and keep the
  // others. All other options replace the defaults whole.
  const page = await openPage({ path: '?app=1', ...options, storage: { ...storage, ...options.storage } })
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator('#pp-name').fill('沈知白')
  await choose(page, birth)
  await page.locator('#pp-cta .btn').click()
  // Waits for the lowest row, and only for its being in the page: with the base tab open the rows
  // exist but are hidden, and a wait for visibility would never end.
  await page.locator('#pp-liufen .on').waitFor({ state: 'attached' })
  return page
}

const BIRTH = { 'pp-y': 1990, 'pp-m': 5, 'pp-d': 12, 'pp-h': 8, 'pp-mi': 30 }
/**
 * From the widest span to the narrowest. The list is handed to evaluate as an argument, because a
 * function that runs in the page cannot see constants of this module.
 */
const ROWS = ['pp-dayun', 'pp-liunian', 'pp-liuyue', 'pp-liuri', 'pp-liushi', 'pp-liufen']

const chosen = (page: Page, row: string) => page.locator(`#${row} .on`).innerText()
const head = async (page: Page, row: string) => (await chosen(page, row)).split('\n')[0]!
/** How far the chosen card of each row lies outside its row, in px. */
const outside = (page: Page) =>
  page.evaluate(
    rows =>
      rows.map(id => {
        const card = document.querySelector(`#${id} .on`)!
        const [a, b] = [card.getBoundingClientRect(), card.closest('.strip')!.getBoundingClientRect()]
        // Counts what sticks out on either side and is 0 for a card that lies inside. A card
        // starting at 90 in a row starting at 100 gives 10.
        return Math.round(Math.max(0, b.left - a.left, a.right - b.right))
      }),
    ROWS,
  )

/** A card is chosen beside its ten god, which explains itself. */
const BESIDE = { position: { x: 6, y: 6 } }

test('a result opens on the present, and every row shows what is chosen', async () => {
  const page = await cast(BIRTH)
  // Shifts the clock by eight hours and then reads it as UTC, which gives the date in China on any
  // machine: 20:00 UTC becomes 04:00 of the next day.
  const today = new Date(Date.now() + 8 * 3_600_000)
  expect(await head(page, 'pp-liuri')).toBe(`${today.getUTCMonth() + 1}/${today.getUTCDate()}`)
  expect(await outside(page)).toEqual([0, 0, 0, 0, 0, 0])

  // from the other tab too, where the rows had no size when they were drawn
  await page.locator('[role=tab][data-v=base]').click()
  // Clicked through the DOM, since the card is hidden behind the base tab and Playwright's own
  // click would wait for it to be visible.
  await page.evaluate(() => document.querySelector<HTMLElement>('#du-20')!.click())
  await page.locator('[role=tab][data-v=detail]').click()
  expect(await outside(page)).toEqual([0, 0, 0, 0, 0, 0])
  expect(pageErrors(page)).toEqual([])
})

test('the last luck pillar of the latest chart opens down to its days', async () => {
  const page = await cast({ ...BIRTH, 'pp-y': 2099 })
  await page.locator('#du-23').click()
  await page.locator('#pp-liunian button').last().click(BESIDE)
  await page.locator('#pp-liuyue button').last().click(BESIDE)
  // More than 231 years after the birth in 2099, which only the far end of the pillars reaches.
  expect(Number(await head(page, 'pp-liunian'))).toBeGreaterThan(2330)
  // The last month of such a year begins with the solar term 小寒, between 5 and 7 January, and the
  // row of days opens on its first day.
  expect(await head(page, 'pp-liuri')).toMatch(/^1\/[567]$/)
  expect(await page.locator('#pp-liuri .strip button').count()).toBeGreaterThan(28)
  expect(pageErrors(page)).toEqual([])
})

test('a choice leaves its card under the finger, though the table above changes its height', async () => {
  const page = await cast(BIRTH)
  const moved = await page.evaluate(async () => {
    const cards = Array.from(document.querySelectorAll<HTMLElement>('#pp-liunian button'))
    // Brings the first card to the middle, so that the page has room to scroll either way when the
    // table above grows or shrinks.
    cards[0]!.scrollIntoView({ block: 'center' })
    const found = { heights: new Set<number>(), ways: new Set<number>() }
    for (const card of cards) {
      const before = card.getBoundingClientRect().top
      card.click()
      // Measures only after the next frame and the tasks behind it, when a correction of the
      // scroll position has been made.
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      found.ways.add(Math.round(card.getBoundingClientRect().top - before))
      found.heights.add(document.getElementById('pp-dt')!.offsetHeight)
    }
    return { ways: [...found.ways], heights: found.heights.size }
  })
  // The table must really have changed its height at least once; otherwise cards that did not move
  // would prove nothing.
  expect(moved.heights).toBeGreaterThan(1)
  expect(moved.ways).toEqual([0])
})

test('English ten gods of one word and of two keep the pillars of a row on one line', async () => {
  const page = await cast(BIRTH, { lang: 'en' })
  const lines = await page.evaluate(
    rows =>
      rows.map(id => {
        const pillars = Array.from(document.querySelectorAll(`#${id} button:not(#du-x) b`))
        // Pillars on one line share the same top edge, so a row is in order when its set of
        // rounded edges has one member.
        return new Set(pillars.map(pillar => Math.round(pillar.getBoundingClientRect().top))).size
      }),
    ROWS,
  )
  expect(lines).toEqual([1, 1, 1, 1, 1, 1])
})

test('rows answer to the mouse and to keys', async () => {
  const page = await cast(BIRTH, { path: '', width: 1280, height: 900 })
  const row = page.locator('#pp-liuri .strip')
  await row.scrollIntoViewIfNeeded()
  const at = () => row.evaluate(el => el.scrollLeft)
  const before = [await chosen(page, 'pp-liuri'), await at()] as const
  const box = (await row.boundingBox())!
  // Pulls towards the side that has room. From 500 the mouse goes 200 to the right and the row
  // ends at 300; from 0 it goes left and the row ends at 200.
  const way = before[1] > 200 ? 200 : -200
  await page.mouse.move(box.x + box.width / 2, box.y + 40)
  await page.mouse.down()
  await page.mouse.move(box.x + box.width / 2 + way, box.y + 40, { steps: 4 })
  await page.mouse.up()
  // pulling a row chooses nothing, nor does it turn the tab
  expect([await chosen(page, 'pp-liuri'), await at()]).toEqual([before[0], before[1] - way])
  expect(await page.getAttribute('#pp-panes', 'data-tab')).toBe('detail')

  await page.locator('#pp-liunian .on').focus()
  // the next row's name explains itself, then come its cards
  for (const key of ['Tab', 'Tab']) await page.keyboard.press(key)
  expect(await page.evaluate(() => document.activeElement!.closest('[id]')!.id)).toBe('pp-liuyue')
  await page.keyboard.press('Home')
  // Home goes to the first month and the arrow to the second, 二月. That one begins in early March,
  // which is why the days then open on 3/5 or 3/6.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  expect(await head(page, 'pp-liuyue')).toBe('二月')
  expect(await head(page, 'pp-liuri')).toMatch(/^3\/[56]$/)
})

test('the live chart stays as it was left', async () => {
  const page = await cast(BIRTH)
  const live = page.locator('#pp-live')
  expect(await live.isVisible()).toBe(false)
  await page.locator('#pp-yunpan [role=switch]').click()
  expect(await live.isVisible()).toBe(true)
  await page.locator('#pp-liushi .strip button').first().click(BESIDE)
  expect(await live.innerText()).toContain('23:00')
  await page.reload()
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator('[data-tap=openRecent]').first().click()
  // The switch is not touched after the reload, so the live chart can only be visible because its
  // state was kept.
  await live.waitFor()
})

test('the diagram shows the chart on screen', async () => {
  const page = await cast(
    { ...BIRTH, 'pp-y': 2000, 'pp-m': 1, 'pp-d': 1, 'pp-h': 12 },
    { storage: { qw_pp_tab: 'base' } },
  )
  await page.locator('[data-tap=openTuShi]').click()
  const body = page.locator('#tushi-body')
  // This birth in January lies before 立春 and still belongs to the year 己卯. With the month 丙子 that
  // makes 丙 feed 己, fire giving earth.
  expect(await body.innerText()).toContain('丙生己')
  await page.locator('[data-v=gongwei]').click()
  expect(await body.innerText()).toContain('夫妻宫')
  await page.locator('[data-v=liuqin]').click()
  expect(await body.innerText()).toContain('本盘按')
  await page.locator('#screen-tushi').getByText('返回时间局').click()
  expect(await page.locator('#screen-paipan-result').isVisible()).toBe(true)
  expect(pageErrors(page)).toEqual([])
})
