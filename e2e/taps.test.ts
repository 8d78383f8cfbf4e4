/** Fingers that are quick, slow or unsteady: every tap hits what was aimed at. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { activeScreen } from './seen.ts'
import { tap } from './user.ts'

const chart = (id: string, name: string) => savedChart(id, name, { updatedAt: 1_700_000_000_000 })
const charts = (n: number) => Array.from({ length: n }, (_, i) => chart(`c${i}`, `白鹭${i}号`))
const storage = { qingwu_charts: charts(40) }

async function phone(): Promise<Page> {
  const page = await openPage({ path: '?app=1', storage: { qw_site: { auth: { guestApp: true } }, ...storage } })
  await started(page)
  return page
}

async function middleOf(place: Locator): Promise<[x: number, y: number]> {
  const { x, y, width, height } = (await place.boundingBox())!
  return [x + width / 2, y + height / 2]
}

type Touch = 'touchStart' | 'touchMove' | 'touchEnd'

/** A finger that moves as it is told, and can rest. `timestamp` in s, for what must be quick on a busy machine too. */
async function finger(
  page: Page,
): Promise<(type: Touch, at?: readonly number[], timestamp?: number) => Promise<unknown>> {
  const session = await page.context().newCDPSession(page)
  return (type, [x = 0, y = 0] = [], timestamp) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }], timestamp })
}

async function doubleTap(page: Page, place: Locator, taps = 2): Promise<void> {
  const at = await middleOf(place)
  const touch = await finger(page)
  const now = Date.now() / 1000
  for (let i = 0; i < taps; i++) {
    await touch('touchStart', at, now + i * 0.15)
    await touch('touchEnd', at, now + i * 0.15 + 0.05)
  }
  await page.waitForTimeout(450 + 150 * taps)
}

test('a double tap does what one tap does', async () => {
  const page = await phone()
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
  await page.locator('[data-tap=qwNoteEvEdit]').first().click()
  await page.waitForTimeout(450)
  // an impatient thumb does not stop at two
  await doubleTap(page, page.locator('#qn-sheet').getByRole('button', { name: '取消' }), 6)
  expect(await activeScreen(page)).toBe('screen-notes')
  expect(await page.locator('#qn-sheet.show').count()).toBe(0)

  await tap(page, 'openRecords')
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('#rec-list .rec-in').nth(3))
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  expect(await page.locator('.veil.show').count()).toBe(0)
  // one dialog is answered, and the next one in its place is not
  await tap(page, 'openRecords')
  await tap(page, 'ppDelRecord', { id: 'c1' })
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('#app-dialog').getByRole('button', { name: '取消' }))
  expect(await activeScreen(page)).toBe('screen-records')
  // two quick taps on the way back are meant
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('.screen.active [data-tap=goBack]').first())
  expect(await activeScreen(page)).toBe('screen-records')
})

test('a double tap on a button above the floating one closes what it closes, and that is all', async () => {
  const page = await phone()
  await tap(page, 'openHuangLi')
  await page.click('[data-tap=hlMode][data-v=jq]')
  await page.locator('[data-tap=jqOpen]').first().click()
  await page.locator('#ad-btns .primary').click()
  const close = page.locator('[data-tap=dailyPosterClose]')
  await close.waitFor()
  await page.waitForTimeout(600)
  // wherever the two have come to lie in this window
  const [x, y] = await middleOf(close)
  await page.evaluate(
    ([left, top]) => {
      const style = document.createElement('style')
      const place = `left:${left! - 20}px; top:${top! - 20}px; visibility:visible; opacity:1; pointer-events:auto`
      style.textContent = `#qw-fab { ${place.replace(/(;|$)/g, ' !important$1')} }`
      document.head.append(style)
    },
    [x, y],
  )
  await doubleTap(page, close)
  expect(await activeScreen(page)).toBe('screen-huangli')
  // nor does a double tap on it press what it has opened
  await doubleTap(page, page.locator('#qw-fab'))
  expect(await activeScreen(page)).toBe('screen-paipan')
  expect(await page.locator('.show[role=dialog], #wheel-sheet.show').count()).toBe(0)
})

test('rows stay where a finger aims at them, whatever arrives meanwhile', async () => {
  const page = await phone()
  await tap(page, 'openRecords')
  const other = await page.context().newPage()
  await other.goto(new URL('privacy.html', page.url()).href)
  let n = 40
  const arrives = async (wait = 600) => {
    await other.evaluate(
      made => {
        const list = JSON.parse(localStorage.getItem('qingwu_charts')!)
        localStorage.setItem('qingwu_charts', JSON.stringify([made, ...list]))
      },
      chart(`c${n}`, `苏合${n++}号`),
    )
    await page.waitForTimeout(wait)
  }
  await page.bringToFront()
  const touch = await finger(page)
  const row = (id: string) => page.locator(`#rec-list .rec-in[data-id=${id}]`)

  await page.evaluate(() => window.scrollBy(0, 300))
  await page.waitForTimeout(300)
  const aim = await middleOf(row('c8'))
  await arrives()
  expect(await middleOf(row('c8'))).toEqual(aim)
  await touch('touchStart', aim)
  // a finger that rests asks for the menu
  await arrives(250)
  await touch('touchEnd')
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan-result')
  expect(await page.locator('#pp-result').textContent()).toContain('白鹭8号')

  await tap(page, 'goBack')
  const [x, y] = await middleOf(row('c9'))
  await touch('touchStart', [x, y])
  for (const way of [20, 60, 120, 180]) await touch('touchMove', [x - way, y])
  await touch('touchEnd')
  await page.waitForTimeout(400)
  await arrives()
  await page.touchscreen.tap(...(await middleOf(page.locator('.rec-acts [data-act=del]'))))
  await expect.poll(() => page.locator('#app-dialog.show').textContent()).toContain('白鹭9号')
  await page.locator('#app-dialog').getByRole('button', { name: '取消' }).click()
  await expect.poll(() => page.locator('#rec-count').textContent()).toBe('43 条')
})
