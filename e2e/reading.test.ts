/*
 * Opens the daily text in a browser and checks what a reader sees when going on, saving and
 * sharing. Most tests begin with reading(), which returns once the buttons under the text are
 * there, and then compare a counter, a text or a position from before a tap with the one after it.
 * For sharing, readQr turns the picture back into an address, and later() holds answers back so
 * that the test decides which comes first. The last test leaves the screen aside and measures the
 * texts of CONTENT with the picture code itself.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { CONTENT } from '../service/content/texts.ts'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { inject } from './inject.ts'
import { readQr } from './read_qr.ts'

const APP = '?app=1'

/** The line of the day, opened from home. */
async function reading(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: APP, ...options })
  await started(page)
  await page.click('[data-ct="read"]')
  await page.waitForSelector('#ct-body .ct-acts')
  return page
}

/**
 * Takes the number before the slash, so "12 / 30" gives 12.
 */
const counter = async (page: Page) => Number(/(\d+) \//.exec((await page.textContent('.ct-kind'))!)?.[1])

test('without a service the classics have a line for every day, and going on is no step of the way back', async () => {
  const page = await reading()
  const today = await counter(page)
  await page.click('[data-tap="ctGo"][data-step="1"]')
  await expect.poll(() => counter(page)).toBe(today + 1)
  // Saved one step after today and then left again, so that opening the saved text has to move the
  // counter from today to today + 1.
  await page.click('[data-tap="ctFav"]')
  await page.click('[data-tap="ctGo"][data-step="-1"]')
  await expect.poll(() => counter(page)).toBe(today)
  await page.click('[data-tap="ctFavList"]')
  await page.click('[data-tap="ctOpenFav"]')
  await expect.poll(() => counter(page)).toBe(today + 1)
  expect(await page.getAttribute('[data-tap="ctFav"]', 'aria-pressed')).toBe('true')
  // One press has to reach the cover although the text has changed three times by now; a history
  // entry for a step would show an earlier text instead.
  await page.click('#screen-cread [data-tap="goBack"]')
  await page.waitForSelector('#screen-cover.active')
  expect(pageErrors(page)).toEqual([])
})

test('the buttons stay under the thumb that goes on, saves and looks at what is saved', async () => {
  const page = await reading()
  const y = async () => (await page.locator('[data-tap="ctFav"]').boundingBox())!.y
  // Distances that are alike fall together, so a single shift of one pixel adds a second entry. A
  // Set also stores the -0 that rounding -0.3 gives as 0, which toEqual would tell apart.
  const moves = new Set<number>()
  // a real click would first scroll to what lies at the window's edge
  const press = (button: string) => page.dispatchEvent(button, 'click')
  for (let n = 0; n < 6; n++) {
    const before = await counter(page)
    const was = await y()
    await press('[data-tap="ctGo"][data-step="1"]')
    await expect.poll(() => counter(page)).not.toBe(before)
    const at = await y()
    // a text that is much longer is read from its beginning
    if (at - was < 844 / 5) moves.add(Math.round(at - was))
    // Measured from where the button stood after going on, so a shift in one round does not carry
    // over into the next.
    for (const tap of ['ctFav', 'ctFavList', 'ctFavList']) {
      await press(`[data-tap="${tap}"]`)
      moves.add(Math.round((await y()) - at))
    }
  }
  expect(Array.from(moves)).toEqual([0])
})

test('a full storage saves nothing and says so', async () => {
  const page = await reading()
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await page.click('[data-tap="ctFav"]')
  expect(await page.getAttribute('[data-tap="ctFav"]', 'aria-pressed')).toBe('false')
  expect(await page.textContent('#app-toast')).not.toContain('已收藏')
})

test('the code on its picture leads a friend to the same text', async () => {
  const page = await reading({ service: true, lang: 'en' })
  const before = await page.textContent('.ct-lead')
  await page.click('[data-tap="ctGo"][data-step="1"]')
  // Without this wait the old text could be read as the one that is shared.
  await expect.poll(() => page.textContent('.ct-lead')).not.toBe(before)
  const text = await page.textContent('.ct-lead')
  await page.click('[data-tap="ctShare"]')
  // on dark paper it is the hardest to read
  await page.click('[data-t="seal"]')
  await page.waitForSelector('img.dp-img')
  await page.goto((await readQr(page, '.dp-img'))!)
  await page.click('a')
  await expect.poll(() => page.textContent('.ct-lead')).toBe(text)
  expect(page.url()).not.toContain('c=')
  expect(pageErrors(page)).toEqual([])
})

test.each([
  ['the text that was shared is a picture though the service has brought a newer one', '', 1],
  ['who has gone on to the next text gets no picture of the one before', '[data-tap="ctGo"][data-step="1"]', 0],
])('%s', async (_, next, pictures) => {
  const today = /content\/today/
  const page = await reading({ service: true, without: today })
  const text = page.locator('#ct-body')
  const before = await text.innerText()
  await page.click('#screen-cread [data-tap="goBack"]')
  await page.unroute(today)
  const answer = later()
  const item = { id: 'r-newer', text: '海内存知己，天涯若比邻。' }
  await page.route(today, route => answer.then(() => route.fulfill({ json: { ok: true, pos: 0, n: 1, item } })))
  const picture = later()
  await page.route(/assets\/poster/, route => picture.then(() => route.continue()))
  await page.click('[data-ct="read"]')
  await page.click('[data-tap="ctShare"]')
  // Either way the text changes while the picture still waits for its assets: by the reader's
  // step, or by the service's newer text. In the second case the service's answer is held back to
  // the end.
  if (next) await page.click(next)
  else answer.come()
  await expect.poll(() => text.innerText()).not.toBe(before)
  picture.come()
  // That nothing appears cannot be waited for, so the page gets a second in which a picture could
  // still open.
  if (pictures) await page.waitForSelector('#dp-ov.show')
  else await page.waitForTimeout(1000)
  expect(await page.locator('#dp-ov.show').count()).toBe(pictures)
})

/** Comes when it is told to. */
function later(): Promise<void> & { come(): void } {
  // The promise runs its function at once, so come is already the real one when later() returns.
  // Coming before somebody waits is fine too, as a settled promise still answers.
  let come = () => {}
  return Object.assign(new Promise<void>(done => (come = done)), { come: () => come() })
}

test.each(['zh', 'en'] as const)(
  'no line of the service is cut short on a banner, which has the least room (%s)',
  async lang => {
    const page = await openPage({ lang })
    await inject(page, 'e2e/picture_kit.ts', 'kit')
    const cut = await page.evaluate(async ({ read, word }) => {
      const { kit } = window as unknown as { kit: typeof import('./picture_kit.ts') }
      await kit.posterFonts()
      const { ctx } = kit.surface(300)
      const lost = (k: 'read' | 'word') => (item: (typeof read)[number]) => {
        const body = kit.fitBody(ctx, kit.blocksOf(k, item, kit.templateOf('paper')), [352, 190], [1.1, 0.75])
        // A text is reported when lost is 2 or when it stands higher than the 190 it was given.
        return body.lost === 2 || body.height > 190
      }
      return [...read.filter(lost('read')), ...word.filter(lost('word'))].map(({ text, term }) => text ?? term)
    }, CONTENT)
    expect(cut).toEqual([])
  },
)
