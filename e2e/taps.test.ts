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

/** Puts an element of the page under a finger, wherever it has come to lie in this window. */
async function liesAt(page: Page, selector: string, [x, y]: readonly [number, number]): Promise<void> {
  const place = `position:fixed; left:${x - 20}px; top:${y - 20}px; visibility:visible; opacity:1; pointer-events:auto`
  await page.addStyleTag({ content: `${selector} { ${place.replace(/(;|$)/g, ' !important$1')} }` })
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

test('a double tap answers one question', async () => {
  const page = await phone()
  await tap(page, 'qwModGo', { mod: 'quiz' })
  for (const next of [2, 3]) {
    await doubleTap(page, page.locator('#q-options .opt').nth(1))
    expect(await page.locator('#q-counter').innerText()).toBe(`第 ${next} / 20 问`)
  }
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
  await liesAt(page, '#qw-fab', await middleOf(close))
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
  // a finger that rests for half a second asks for the menu, so nothing here waits for a busy page
  const during = [touch('touchStart', aim), arrives(0)]
  await page.waitForTimeout(200)
  await Promise.all([...during, touch('touchEnd')])
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan-result')
  expect(await page.locator('#pp-result').textContent()).toContain('白鹭8号')

  await tap(page, 'goBack')
  const [x, y] = await middleOf(row('c9'))
  const begun = touch('touchStart', [x, y])
  for (const way of [20, 60, 120, 180]) await touch('touchMove', [x - way, y])
  await Promise.all([begun, touch('touchEnd')])
  await page.waitForTimeout(400)
  await arrives()
  await page.touchscreen.tap(...(await middleOf(page.locator('.rec-acts [data-act=del]'))))
  await expect.poll(() => page.locator('#app-dialog.show').textContent()).toContain('白鹭9号')
  await page.locator('#app-dialog').getByRole('button', { name: '取消' }).click()
  await expect.poll(() => page.locator('#rec-count').textContent()).toBe('43 条')
})

test('the second tap of a slow finger counts as little as a quick one', async () => {
  const guest = { qw_site: { auth: { guestApp: true } }, ...storage }
  const page = await openPage({ path: '?app=1', width: 360, height: 640, storage: guest })
  await started(page)
  const touch = await finger(page)
  const now = Date.now() / 1000
  /** Comes down at `from` seconds and rests. */
  const slowTap = async (at: readonly number[], from: number) => {
    await touch('touchStart', at, now + from)
    await touch('touchEnd', at, now + from + 0.3)
  }
  const under = ([x, y]: readonly number[]) =>
    page.evaluate(
      ([left, top]) => document.elementFromPoint(left!, top!)?.closest<HTMLElement>('[data-tap], [data-act]')?.dataset,
      [x, y],
    )
  await tap(page, 'openPaiPan')
  await tap(page, 'wheelOpenDate')
  await page.waitForTimeout(450)
  const done = await middleOf(page.locator('[data-tap=wheelDone]'))
  await liesAt(page, '[data-tap=ppGender][data-v="0"]', done)
  await slowTap(done, 0)
  await slowTap(done, 0.45)
  expect(await page.locator('#wheel-sheet.show').count()).toBe(0)
  expect(await under(done)).toMatchObject({ tap: 'ppGender', v: '0' })
  expect(await page.locator('[data-tap=ppGender][data-v="1"]').getAttribute('aria-pressed')).toBe('true')

  // a finger that rests on a record finds its menu under itself
  await tap(page, 'openRecords')
  const row = await middleOf(page.locator('#rec-list .rec-in').nth(1))
  await touch('touchStart', row, now + 2)
  await page.locator('#rec-cm').waitFor()
  await touch('touchEnd', row, now + 2.7)
  const again = [row[0] + 12, row[1] + 12]
  expect(await under(again)).toMatchObject({ act: 'open' })
  await slowTap(again, 2.85)
  expect(await activeScreen(page)).toBe('screen-records')
  expect(await page.locator('#rec-cm').count()).toBe(1)
  await slowTap(again, 4)
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan-result')
})
