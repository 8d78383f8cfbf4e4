/** The classics: turning pages by key, button and thumb, keeping a line, sharing it, the way back; the reading list. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'

/**
 * Opens the app directly on the library and waits for the first book, as the list may come after
 * the page has loaded. A `path` in the options would replace the address that leads here.
 */
async function library(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1#library', ...options })
  await page.locator('.tome').first().waitFor()
  return page
}

const text = (page: Page, selector: string) => page.locator(selector).innerText()

/** Moves a finger over the viewer by so many px. */
async function swipe(page: Page, dx: number, dy: number): Promise<void> {
  // Playwright's own touchscreen can only tap, so the movement is sent through the DevTools
  // protocol, which wants an empty list of points when the finger is lifted.
  const finger = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', x: number, y: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] })
  // With -90 and 10 the finger goes from (200, 300) to (110, 310), a turn to the next line. A
  // movement that is more down than sideways must turn nothing.
  await send('touchStart', 200, 300)
  await send('touchMove', 200 + dx, 300 + dy)
  await send('touchEnd', 200 + dx, 300 + dy)
}

test('a line is found, kept and shared, and its book shows it', async () => {
  const page = await library()
  await page.click('[data-book="《周易》"]')
  expect(await text(page, '#qv-p')).toBe('—— 周易 · 乾·象传')
  expect(await page.isDisabled('#qv-prev')).toBe(true)
  // Counting from 1: the key leads to 2, the swipe to 3, the slanting one leaves it there, the
  // button leads to 4 and the left key back to 3.
  await page.keyboard.press('ArrowRight')
  await swipe(page, -90, 10)
  await swipe(page, -60, 80) // that was a try to scroll
  await page.click('#qv-next')
  await page.keyboard.press('ArrowLeft')
  expect(await text(page, '#qv-cnt')).toBe('3 / 12')
  await page.click('#qv-fav')
  expect(await text(page, '#qv-fav')).toBe('★ 已收藏')

  await page.click('[data-tap="qvCard"]')
  await page.waitForSelector('#dp-ov.show')
  // Waiting starts together with the click, so a quick download is not missed.
  const [download] = await Promise.all([page.waitForEvent('download'), page.click('[data-tap="dailyPosterSave"]')])
  expect(download.suggestedFilename()).toMatch(/^青梧道-金句书卡-\d{8}\.png$/)
  await page.keyboard.press('Escape')
  // Escape has closed only the picture. The step back closes the viewer and leaves the library
  // open beneath it.
  await page.goBack()
  expect(await page.$('#qv-mask.show')).toBeNull()
  expect(await page.$('#screen-library.active')).not.toBeNull()
  expect(await text(page, '.kept')).toContain('★ 我的收藏 · 系辞上')
  // the keyboard is where it was
  await page.press('#lib-list :focus', 'Enter')
  // The book opens at its first line again, not at the third, where it was left.
  expect(await text(page, '#qv-cnt')).toBe('1 / 12')
  expect(pageErrors(page)).toEqual([])
})

test('the reading list leads into the library as long as that is open', async () => {
  const page = await openPage({ path: '?app=1', lang: 'en' })
  await started(page)
  // The page handles taps by their `data-tap`, so a button made here opens the list as one of the
  // app's own would.
  await page.evaluate(() => {
    const button = document.createElement('button')
    button.dataset.tap = 'openWxBooks'
    document.body.append(button)
    button.click()
  })
  await page.locator('.path').waitFor()
  expect(await page.locator('.path li').count()).toBe(5)
  const links = page.locator('.path button:visible')
  // Of the five steps only three offer a visible way into the library.
  expect(await links.allInnerTexts()).toEqual(Array(3).fill('Read in Classics'))
  expect(await text(page, '#wxbooks-body .foot')).toContain('selected lines are available in the Classics library. R')
  await links.first().click()
  await page.locator('#screen-library.active .tome').first().waitFor()
  expect(await text(page, '.tome >> nth=2')).toContain('The Book of Changes')
  expect(pageErrors(page)).toEqual([])
})

test.each([
  ['tw', '「易窮則變，變則通，通則久。」', '—— 周易 · 繫辭下'],
  ['en', '「易穷则变，变则通，通则久。」', 'What has reached its end changes'],
] as const)('the picture of a line speaks the language of the page (%s)', async (lang, line, more) => {
  // Runs in the page before its scripts. A canvas cannot be asked for its text, so each text is
  // noted as it is drawn, and then drawn as usual.
  const drawn = () => {
    const texts: string[] = []
    Object.assign(window, { texts })
    const { fillText } = CanvasRenderingContext2D.prototype
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
      texts.push(text)
      fillText.call(this, text, x, y)
    }
  }
  const page = await library({ lang, before: drawn })
  await page.click('[data-book="《周易》"]')
  // Seven turns lead from the first line to the eighth.
  for (let i = 0; i < 7; i++) await page.keyboard.press('ArrowRight')
  await page.click('[data-tap="qvCard"]')
  await page.waitForSelector('#dp-ov.show')
  // Joined without a gap, because a long line may be drawn in several pieces.
  const texts = await page.evaluate(() => (window as unknown as { texts: string[] }).texts.join(''))
  expect(texts).toContain(line)
  expect(texts).toContain(more)
})
