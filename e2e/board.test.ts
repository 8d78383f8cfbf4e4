/** The comparison board: people join, the year moves, and every set of people is found again. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { answer, SHANGHAI, tap } from './user.ts'

/**
 * What is given in more comes last and wins, so a test names only what differs from this birth on
 * 24 February at 19:15.
 */
const born = (id: string, name: string, y: number, more: Record<string, unknown> = {}) => ({
  ...{ id, name, gender: 1, cal: 'solar', y, m: 2, d: 24, h: 19, mi: 15, rev: 1 },
  ...{ prov: '北京', place: '北京|116.4|8|0|Asia/Shanghai' },
  ...more,
})
/**
 * Put into HTML unescaped, the quote would end an attribute and the rest would become an image. It
 * serves as an id, which is easier to forget than a name.
 */
const ODD = `c"><img src=x onerror=alert(1)>`
/**
 * These are the awkward cases: markup in a name, and $&, which String.replace would expand in a
 * replacement; a name of 40 characters (seven, six times, cut from 42); and a chart that has only
 * its four pillars and no date of birth.
 */
const CHARTS = [
  born('c1', '张三', 1940),
  born(ODD, '<b>$& 李四</b>', 1942, { gender: 0, hu: true }),
  born('c3', '名字有四十个字'.repeat(6).slice(0, 40), 1955),
  { id: 'c4', name: '四柱', gender: 0, cal: 'ganzhi', gan: [...'庚辛丙壬'], zhi: [...'午巳子辰'], rev: 1 },
  born('c5', '王五', 1990),
]

/**
 * Storage is merged after the other options, so a test that passes its own qingwu_charts replaces
 * the whole list but keeps the other key.
 */
async function open(options: PageOptions = {}): Promise<Page> {
  const storage = { qingwu_charts: CHARTS, qw_db_tip: '1', ...options.storage }
  const page = await openPage({ path: '?app=1', ...options, storage })
  await started(page)
  return page
}

/**
 * This fails if no screen is active, which is an error at any moment a test asks.
 */
const screen = (page: Page) => page.evaluate(() => document.querySelector('.screen.active')!.id)
const names = (page: Page) => page.locator('#db-p1 .n .qw-raw').allInnerTexts()
const year = (page: Page) => page.locator('#db-yb .yb b').innerText()

/**
 * Playwright refuses to click when several buttons match, so each text must fit one person only;
 * part of a name is enough, such as 名字有 for the long one. The order of the taps becomes the order
 * on the board.
 */
async function choose(page: Page, ...people: string[]): Promise<void> {
  await page.locator('#db-p1 [data-tap="dbPick"]').first().click()
  for (const name of people) await page.locator('#hp-shl button', { hasText: name }).click()
  await page.locator('#hp-shgo').click()
}

/**
 * This starts from the cover, where the tile of the board is, so the page must be there when it is
 * called.
 */
async function board(page: Page, ...people: string[]): Promise<void> {
  await page.locator('#home-mods [data-mod="duibi"]').click()
  await choose(page, ...people)
}

test('the number of tags that find no room is right, also of a row that was out of sight while the year moved', async () => {
  // These births lie in different years and months, and none is a chart without a date.
  const charts = [
    born('c1', '张三', 1940),
    born('c2', '李四', 1962, { gender: 0 }),
    born('c3', '赵六', 1975, { m: 9 }),
    born('c4', '孙七', 1984, { m: 6, gender: 0 }),
    born('c5', '王五', 1990),
  ]
  // At 320 px the rows are too narrow for all their tags, and that is what makes the counter
  // appear.
  const page = await open({ width: 320, storage: { qingwu_charts: charts } })
  await board(page, ...charts.map(({ name }) => name))
  // At the foot of the page the upper rows are out of sight while the year changes.
  await page.evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight))
  const rail = page.locator('#db-rail')
  await rail.focus()
  // The value is read again before each press, so the loop ends on 2054 whatever year the board
  // started with.
  while (Number(await rail.getAttribute('aria-valuenow')) < 2054) await page.keyboard.press('ArrowRight')
  // For each row with a counter, what it tells is set beside the number of elements in it that are
  // really hidden, for example +3 and three [hidden].
  const rows = await page
    .locator('#db-p1 .rr:has(.left)')
    .evaluateAll(all =>
      all.map(row => [row.querySelector('.left')!.textContent, `+${row.querySelectorAll('[hidden]').length}`]),
    )
  // Without this the loop below would pass on an empty list and prove nothing.
  expect(rows.length).toBeGreaterThan(0)
  for (const [told, hidden] of rows) expect(told).toBe(hidden)
})

test('five people share one year, by finger and by key, and are there again after a reload', async () => {
  const page = await open({ width: 320 })
  await board(page, '张三', '李四', '名字有', '四柱', '王五')
  // An image here would mean that the id or a name was taken for markup.
  expect(await page.locator('#screen-duibi img').count()).toBe(0)
  const wide = () => page.evaluate(() => document.documentElement.scrollWidth)
  // The width of the content equals that of the window, so nothing sticks out sideways, even with
  // five people and the long name.
  expect(await wide()).toBe(320)

  const rail = page.locator('#db-rail')
  await rail.focus()
  await page.keyboard.press('PageDown')
  await page.keyboard.press('ArrowRight')
  const now = Number(await rail.getAttribute('aria-valuenow'))
  // The heading and the value that a screen reader gets must name the same year.
  expect(await year(page)).toBe(String(now))
  // whoever hears the page learns it for everybody
  await expect.poll(() => page.locator('#db-told p').first().innerText()).toContain(`${now} `)
  // The fifth paragraph belongs to the fifth person, who is named in it.
  expect(await page.locator('#db-told p').nth(4).innerText()).toMatch(/，王五：/)
  const { x, y, width } = (await rail.boundingBox())!
  // The pointer goes down at a quarter of the rail and is released in the middle. That must lead
  // to an earlier year than the keys had reached, which shows that the drag was followed.
  await page.mouse.move(x + width / 4, y + 4)
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + 4)
  await page.mouse.up()
  const there = await year(page)
  expect(Number(there)).toBeLessThan(now)

  // The second view is checked in the same way: one band for each of the five, and no scrolling
  // sideways.
  await page.locator('#db-seg1').click()
  expect(await page.locator('#db-p2 .db-band').count()).toBe(5)
  expect(await wide()).toBe(320)
  await page.reload()
  await started(page)
  await tap(page, 'openDuiBi')
  await expect.poll(() => names(page)).toHaveLength(5)
  // The year set by the pointer has outlived the reload along with the people.
  expect(await year(page)).toBe(there)

  // who removes somebody by key goes on with the next one
  await page.locator('[data-tap="dbMoreMenu"]').click()
  await page.locator('#db-pop').getByRole('button', { name: '调整顺序' }).click()
  // The letters follow the places on the board, so E is the last of five. Nobody comes after E,
  // and the focus goes to D instead of getting lost with the removed button.
  await page.getByRole('button', { name: '移除 E' }).press('Enter')
  expect(await page.evaluate(() => document.activeElement!.getAttribute('aria-label'))).toBe('移除 D')
  expect(pageErrors(page)).toEqual([])
})

test('a chart that is cast comes to the board, and the way back leads past the form', async () => {
  const page = await open({ storage: { qw_last_place: SHANGHAI } })
  // This goes from the board through the picker to the form and ends on the board again. Only the
  // name is filled in; the rest stays as the form offers it. People must list everybody, with the
  // new one at the end.
  const cast = async (name: string, people: string[]) => {
    await page.locator('#db-p1 [data-tap="dbPick"]').click()
    await page.locator('[data-tap="hpPickNew"]').click()
    await page.locator('#pp-name').fill(name)
    await page.locator('#pp-cta .btn').click()
    await expect.poll(() => names(page)).toEqual(people)
  }
  await board(page, '张三')
  await cast('新人', ['张三', '新人'])
  // One step is enough: neither the form nor the picker may be left on the way.
  await tap(page, 'goBack')
  expect(await screen(page)).toBe('screen-cover')
  // and so does the browser's
  await page.locator('#home-mods [data-mod="duibi"]').click()
  // The two from before are still on the board, so the third is added to them.
  await cast('后来', ['张三', '新人', '后来'])
  await page.goBack()
  await expect.poll(() => screen(page)).toBe('screen-cover')
})

test('people are gathered from the list, put in another order by key, and each board is found again', async () => {
  const page = await open()
  await tap(page, 'openRecords')
  // The people are gathered without opening their charts, and the tray counts them.
  for (const id of ['c1', 'c5']) await tap(page, 'dbAddRec', { id })
  expect(await page.locator('#db-tray').innerText()).toContain('对比 · 2 位')
  await page.locator('#db-tray').click()
  await page.locator('[data-tap="dbMoreMenu"]').click()
  await page.locator('#db-pop').getByRole('button', { name: '调整顺序' }).click()
  // A is the first of the two, so moving it down swaps them.
  await page.getByRole('button', { name: '下移 A' }).press('Enter')
  await page.locator('[data-tap="dbEditOff"]').click()
  expect(await names(page)).toEqual(['王五', '张三'])

  // the board is replaced at once: nothing of the last second is lost
  await page.locator('.screen.active [data-tap="openDuiBiRecs"]').click()
  await page.locator('.cmb-t', { hasText: '2 人对比' }).waitFor()
  expect(await page.locator('.cp b').allInnerTexts()).toEqual(['王五', '张三'])
  // The name is found by its sound in Latin letters, although it is stored in Chinese characters.
  await page.locator('#rec-search').fill('wangwu')
  await expect.poll(() => page.locator('.cmb').count()).toBe(1)
  await page.locator('[data-tap="cmbTag"]').click()
  await answer(page, '朋友')
  await answer(page, '确定')
  await page.locator('.cmb .tag', { hasText: '朋友' }).waitFor()
  await page.locator('[data-tap="cmbDel"]').click()
  await answer(page, '删除')
  await expect.poll(() => page.locator('.cmb').count()).toBe(0)
  // the way back does not bring the deleted board back
  await page.goBack()
  await expect.poll(() => screen(page)).not.toBe('screen-duibi')
  await tap(page, 'openDuiBi')
  // Opened anew, the board must not show the two people whose board was just deleted.
  await expect.poll(() => page.locator('#db-p1 .big').count()).toBe(2)
  expect(pageErrors(page)).toEqual([])
})

test('the way back leads to the people who were on the board', async () => {
  const page = await open({ lang: 'en' })
  await board(page, '张三', '四柱')
  await page.locator('#db-p1 .mr').first().click()
  await page.getByRole('button', { name: 'Open the full chart' }).click()
  await expect.poll(() => screen(page)).toBe('screen-paipan-result')
  await page.locator('#pp-db-more').click()
  // 张三 is on the board already. Adding the same chart again must not make a second entry, as the
  // list at the end shows.
  await page.getByRole('button', { name: 'Add to Side by Side' }).click()
  await expect.poll(() => screen(page)).toBe('screen-duibi')
  await page.locator('[data-tap="dbMoreMenu"]').click()
  // From here another pair is on the board, so the steps back have to restore the first pair and
  // not merely show the screen again.
  await page.getByRole('button', { name: 'Start a new board' }).click()
  await choose(page, '王五', '李四')
  await tap(page, 'goBack')
  await tap(page, 'goBack')
  await expect.poll(() => names(page)).toEqual(['张三', '四柱'])
  // The names stay Chinese on an English page, so only Chinese punctuation is looked for, as a
  // trace of a sentence left untranslated.
  expect(await page.locator('#screen-duibi').innerText()).not.toMatch(/undefined|[，。；：]/)
  expect(pageErrors(page)).toEqual([])
})

test('a corrected chart is on the board as it is now, also with a new name from another tab; another year changes nothing else', async () => {
  const page = await open()
  await board(page, '张三', '王五')
  // Before the first save the key is missing, and the empty list stands in for it, so that polling
  // can go on.
  const stored = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_duibi') ?? '[]') as { people: { gz: string[] }[] }[])
  await expect.poll(async () => (await stored()).length).toBe(1)
  // The pillars are counted from 0, so 3 is that of the hour.
  const hour = () => page.locator('#db-p1 .db-band').first().locator('.db-ps [data-at="3"]').innerText()
  const before = await hour()
  await tap(page, 'goBack')
  // The hour is changed from 19 to 7 behind the back of the page. A tab gets no storage event for
  // its own writes, so the board has to read the charts afresh when it opens.
  await page.evaluate(() => {
    const charts = JSON.parse(localStorage.getItem('qingwu_charts')!)
    charts[0].h = 7
    localStorage.setItem('qingwu_charts', JSON.stringify(charts))
  })
  await tap(page, 'openDuiBi')
  await expect.poll(hour).not.toBe(before)
  // it is still the same board
  await expect.poll(async () => (await stored()).map(({ people }) => people[0]!.gz[3])).toEqual(['癸卯'])

  // A second page in the same context shares the storage, just as another tab would. The first
  // page must take over the new name without being loaded again.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await tap(other, 'openRecent', { id: 'c1' })
  await other.locator('.pp-name').click()
  await other.locator('#ad-input').fill('张小三')
  await answer(other, '确定')
  await expect.poll(() => names(page)).toEqual(['张小三', '王五'])
  await page.locator('[data-step="1"]').press('Enter')
  // A board is saved with a delay, so a late write that still carries the old name would only show
  // after this wait.
  await page.waitForTimeout(1100)
  expect(JSON.stringify(await stored())).not.toContain('张三')
  expect(pageErrors(page)).toEqual([])
})

test('the year is a few stops of the tab key away, and the way forward leads to those who are there now', async () => {
  const page = await open()
  await board(page, '张三', '李四', '四柱', '王五')
  await page.locator('#db-seg0').focus()
  // It gives the number of Tab presses up to the rail. After 59 without success it gives infinity,
  // which fails the comparison instead of passing for a number.
  const stops = async () => {
    for (let n = 1; n < 60; n++) {
      await page.keyboard.press('Tab')
      if (await page.evaluate(() => document.activeElement!.id === 'db-rail')) return n
    }
    return Number.POSITIVE_INFINITY
  }
  expect(await stops()).toBeLessThan(25)
  // arrow keys go on among the luck pillars in sight
  const inLuck = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset.at)
  const strip = page.locator('.db-dy').first()
  // One pillar in the strip takes the Tab key and the arrows reach the others. That keeps the way
  // to the rail short; focus would fail if several of them had tabindex 0.
  await strip.locator('[tabindex="0"]').focus()
  const at = Number(await inLuck())
  await page.keyboard.press('ArrowRight')
  expect(Number(await inLuck())).toBe(at + 1)

  await page.locator('#db-p1 .mr').nth(3).click()
  await page.getByRole('button', { name: '移除' }).click()
  await expect.poll(() => names(page)).toHaveLength(3)
  await page.goBack()
  await expect.poll(() => screen(page)).toBe('screen-cover')
  await page.goForward()
  await expect.poll(() => screen(page)).toBe('screen-duibi')
  // Going forward must show the three who are left, not the four with whom the board was first
  // opened.
  expect(await names(page)).toHaveLength(3)
})

test('no row of tags is cut, whatever the year', async () => {
  const page = await open({ width: 360 })
  await board(page, '张三', '李四', '名字有', '四柱', '王五')
  const cut: string[] = []
  // Each year brings other tags, so thirty years in a row try many lengths of row.
  for (let n = 0; n < 30; n++) {
    await page.locator('[data-step="1"]').press('Enter')
    const rows = await page.evaluate(() =>
      Array.from(document.querySelectorAll('#db-p1 .rr'), row => {
        const { bottom } = row.getBoundingClientRect()
        const tags = Array.from(row.querySelectorAll<HTMLElement>('.tg:not([hidden])'))
        // Hidden tags are left out beforehand, as they take no room. The one pixel allows for
        // fractions in the layout.
        return tags.some(tag => tag.getBoundingClientRect().bottom > bottom + 1) ? row.textContent : ''
      }).filter(Boolean),
    )
    // The faults are collected with their year instead of stopping at the first, so a failure
    // names every year concerned.
    if (rows.length) cut.push(`${await year(page)}: ${rows.join()}`)
  }
  expect(cut).toEqual([])
})
