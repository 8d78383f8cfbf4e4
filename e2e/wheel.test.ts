/** The wheel picker over the chart form: by finger, mouse and keys, and who keeps or drops what was turned. */
import type { CDPSession, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { choose, tap } from './user.ts'

/**
 * The order of the keys is the order of the wheels: `date` joins the values in it, and `chosen`
 * picks by position, from 0 for the year to 4 for the minutes.
 */
const DATE: Record<string, string> = { 'pp-y': '2000', 'pp-m': '1', 'pp-d': '1', 'pp-h': '12', 'pp-mi': '0' }

/** Opens the form at noon of the first of January 2000, and the wheels over its date. */
async function open(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1', ...options })
  await started(page)
  await tap(page, 'showScreen', { screen: 'screen-paipan' })
  // Before the wheels are opened, so that they come up standing at this date.
  await choose(page, DATE)
  await page.locator('[data-tap=wheelOpenDate]').click()
  // it comes up from below
  await sheet(page).evaluate(el => Promise.all(el.getAnimations().map(animation => animation.finished)))
  return page
}

const sheet = (page: Page) => page.locator('#wheel-sheet .ws')
/**
 * Counted from the left: for a date the year is 0 and the minutes 4, for a place the region is 0.
 */
const wheel = (page: Page, nth: number) => page.locator('.ws-col').nth(nth)
/** What the selects behind the wheels hold. */
const date = (page: Page) =>
  page.evaluate(
    ids => ids.map(id => (document.getElementById(id) as HTMLSelectElement).value).join(' '),
    Object.keys(DATE),
  )
const chosen = async (page: Page, nth: number) => Number((await date(page)).split(' ')[nth])
/**
 * What the wheels mark as chosen, with its units, as against the bare values in the selects.
 */
const shown = async (page: Page) => (await page.locator('.ws-col .on').allTextContents()).join(' ')

/** Pulls a wheel by so many px with a finger, up for less than nothing. */
async function swipe(page: Page, nth: number, way: number): Promise<void> {
  const cdp: CDPSession = await page.context().newCDPSession(page)
  const { x, y, width, height } = (await wheel(page, nth).boundingBox())!
  // in a clock of its own: a busy machine sends late, and a finger that rests before it is lifted turns nothing on
  let clock = Date.now() / 1000
  // Events are 16 ms apart by their own timestamps, whatever time sending them takes. `to` is the
  // distance from the middle of the wheel; without it no finger is left on the screen.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', to?: number) =>
    cdp.send('Input.dispatchTouchEvent', {
      type,
      timestamp: (clock += 0.016),
      touchPoints: to === undefined ? [] : [{ x: x + width / 2, y: y + height / 2 + to }],
    })
  await touch('touchStart', 0)
  // Six equal steps: a way of -120 goes through -20, -40 and so on to -120.
  for (let i = 1; i <= 6; i++) await touch('touchMove', (way * i) / 6)
  await touch('touchEnd')
}

test('a finger turns a wheel, which chooses the row it stops at', async () => {
  const page = await open()
  await swipe(page, 0, -120)
  // A row is 40 px high, so 120 px are three years. The wheel may run on after the finger has
  // left, hence at least 2003.
  await expect.poll(() => chosen(page, 0)).toBeGreaterThanOrEqual(2003)
  const year = await chosen(page, 0)
  expect(await shown(page)).toBe(`${year}年 1月 1日 12时 00分`)
  // minutes go on before their first
  await swipe(page, 4, 60)
  // Pulled down from 0 the wheel comes to the end of the hour, 59 and below, instead of stopping.
  await expect.poll(() => chosen(page, 4)).toBeGreaterThan(30)
  expect(pageErrors(page)).toEqual([])
})

test('a tap chooses a row, a decade the year of the same ending', async () => {
  const page = await open()
  const { x, y, width } = (await wheel(page, 2).boundingBox())!
  // The chosen row lies 140 px below the top of the wheel. 80 px further down is the second row
  // after it: the 3rd when the 1st is chosen.
  await page.touchscreen.tap(x + width / 2, y + 140 + 80)
  await expect.poll(() => date(page)).toBe('2000 1 3 12 0')
  await page.locator('.ws-dec button', { hasText: '1980s' }).tap()
  await expect.poll(() => date(page)).toBe('1980 1 3 12 0')
  expect(await page.locator('.ws-dec .on').textContent()).toBe('1980s')
})

test('mouse, trackpad and keys turn it too', async () => {
  const page = await open({ width: 1280, height: 800 })
  const { x, y, width } = (await wheel(page, 1).boundingBox())!
  await page.mouse.move(x + width / 2, y + 140)
  await page.mouse.wheel(0, 80)
  // One turn of the mouse wheel moves one row here, although 80 px of dragging are two.
  await expect.poll(() => date(page)).toBe('2000 2 1 12 0')
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + 60, { steps: 4 })
  // The pointer rests before it is let go, so the wheel does not run on and stops exactly two rows
  // further, from February to April.
  await page.waitForTimeout(150)
  // let go beside the sheet: that is no tap there
  await page.mouse.move(20, y + 60)
  await page.mouse.up()
  await expect.poll(() => date(page)).toBe('2000 4 1 12 0')
  expect(await sheet(page).isVisible()).toBe(true)

  await wheel(page, 0).focus()
  await page.keyboard.type('1987')
  // The arrows to the side change the wheel, those up and down the row: April becomes March, then
  // the day has the focus.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('PageUp')
  expect(await wheel(page, 2).getAttribute('role')).toBe('spinbutton')
  // PageUp goes back five rows and round the beginning: from the 1st over 31, 30, 29 and 28 to 27.
  // March has to be set by then, as its 31 days are what is counted.
  await expect.poll(() => wheel(page, 2).getAttribute('aria-valuetext')).toBe('27日')
  // Enter closes the sheet and keeps what was turned.
  await page.keyboard.press('Enter')
  expect(await date(page)).toBe('1987 3 27 12 0')
  expect(await sheet(page).isVisible()).toBe(false)
  expect(await page.locator('#pp-date-txt').textContent()).toBe('1987年 3月27日 · 12时 00分')
})

/**
 * The middle word is part of the test's name and also decides which year is expected in the end.
 */
const WAYS: [string, string, (page: Page) => Promise<unknown>][] = [
  ['Escape', 'drops', page => page.keyboard.press('Escape')],
  ['取消', 'drops', page => page.locator('[data-tap=wheelCancel]').click()],
  [
    "the phone's back button",
    'drops',
    page => page.evaluate(() => (window as unknown as { qwNativeBack(): string }).qwNativeBack()),
  ],
  ['a tap beside the sheet', 'keeps', page => page.mouse.click(200, 100)],
  ["the browser's back button", 'keeps', page => page.goBack()],
]

test.each(WAYS)('%s %s what was turned', async (_, what, close) => {
  const page = await open()
  const before = await page.locator('#pp-date-txt').textContent()
  await wheel(page, 0).press('ArrowDown')
  // The selects follow the wheel while the sheet is still open, so dropping a change means putting
  // the old values back.
  await expect.poll(() => date(page)).toBe('2001 1 1 12 0')
  // the form's text waits for the sheet to close
  expect(await page.locator('#pp-date-txt').textContent()).toBe(before)
  await close(page)
  await sheet(page).waitFor({ state: 'hidden' })
  const year = what === 'keeps' ? '2001' : '2000'
  expect(await date(page)).toBe(`${year} 1 1 12 0`)
  expect(await page.locator('#pp-date-txt').textContent()).toBe(`${year}年 1月1日 · 12时 00分`)
  // Both ways back may close only the sheet and must not leave the form as well.
  expect(await page.evaluate(() => document.querySelector('.screen.active')?.id)).toBe('screen-paipan')
})

test('a birthplace is found by a few letters', async () => {
  const page = await open()
  // `open` leaves the wheels for the date open; they have to go before those for the place can
  // come.
  await page.keyboard.press('Escape')
  await page.locator('[data-tap=wheelOpenPlace]').click()
  await page.locator('#ws-search').fill('changsha')
  // who hears the page learns how many there are, and not all their names
  await expect.poll(() => page.getByRole('status').filter({ hasText: '个地点' }).textContent()).toMatch(/^\d+ 个地点$/)
  await page.locator('#ws-results button', { hasText: '岳麓区' }).click()
  expect(await page.locator('#pp-place-txt').textContent()).toBe('湖南 · 长沙 · 岳麓区')
  expect(await page.locator('#app-toast').textContent()).toBe('已选择 湖南 · 长沙 · 岳麓区')
  await page.locator('[data-tap=wheelOpenPlace]').click()
  await expect.poll(() => shown(page)).toBe('湖南 长沙 岳麓区')
  await page.locator('#ws-search').fill('zzzz')
  await page.locator('#ws-results', { hasText: '没有找到' }).waitFor()
  // An empty search brings the wheels back in place of the results.
  await page.locator('#ws-search').fill('')
  await wheel(page, 0).waitFor()
  await wheel(page, 0).press('ArrowDown')
  // Another region brings its own lists, so city and district start from their first rows again.
  await expect.poll(() => shown(page)).toBe('广东 广州 全市')
  await page.keyboard.press('Escape')
  expect(await page.locator('#pp-place-txt').textContent()).toBe('湖南 · 长沙 · 岳麓区')
  expect(pageErrors(page)).toEqual([])
})

test('an old record keeps the place that only it knows, when another region was looked at', async () => {
  const page = await open()
  await page.keyboard.press('Escape')
  await page.evaluate(() => {
    const cities = document.getElementById('pp-place') as HTMLSelectElement
    // The last argument selects the new option, and the event below lets the form take notice of
    // it.
    cities.add(new Option('旧城（东经100°）', '旧城|100|8|0|Asia/Shanghai', false, true))
    cities.dispatchEvent(new Event('change', { bubbles: true }))
  })
  const place = page.locator('#pp-place-txt')
  const before = await place.textContent()
  expect(before).toContain('旧城')
  await page.locator('[data-tap=wheelOpenPlace]').click()
  // Turning to another region takes the old place out of sight. Escape then has to bring back a
  // place that was added by hand to the list.
  await wheel(page, 0).press('ArrowDown')
  await expect.poll(() => shown(page)).not.toContain('旧城')
  await page.keyboard.press('Escape')
  expect(await place.textContent()).toBe(before)
})
