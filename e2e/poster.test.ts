import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { bridgeCalls, openPage, type PageOptions, started } from './browser.ts'
import { inject } from './inject.ts'
import { readQr } from './read_qr.ts'

const LINK = 'https://share.example/s/7KQ2MWAB'

type Kit = typeof import('./picture_kit.ts')

/** A page with a picture in the preview that holds codes in the two sizes that pictures use. */
async function preview(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ ...options, storage: { qw_site: { share: { host: 'share.example' } } } })
  await started(page)
  await inject(page, 'e2e/picture_kit.ts', 'kit')
  await page.evaluate(link => {
    const kit = (window as unknown as { kit: Kit }).kit
    const { canvas, ctx } = kit.surface(900)
    kit.emblem(ctx, 900, kit.RED, 'mei', kit.RED)
    kit.masthead(ctx, kit.RED)
    kit.qwDrawQR(ctx, 540, 744, 92, link, '扫码')
    kit.qwOpenPosterModal(canvas, { kind: 'daily', name: '青梧道-今日一签', share: true })
  }, LINK)
  await page.waitForSelector('#dp-ov.show')
  return page
}

test('a picture is shown, its code can be read, and Escape closes it', async () => {
  const page = await preview()
  expect(await readQr(page, '.dp-img')).toBe(LINK)
  await page.keyboard.press('Escape')
  expect(await page.$('#dp-ov.show')).toBeNull()
})

test('it takes the focus; on a phone held sideways its buttons can be scrolled to', async () => {
  const page = await preview({ width: 844, height: 390 })
  expect(await page.evaluate(() => document.activeElement!.className)).toContain('dp-wrap')
  await page.waitForTimeout(500) // until it has come and is fitted
  await page.$eval('.dp-wrap', card => card.scrollTo(0, 9999))
  // a card that is scrolled is fitted again
  await page.waitForTimeout(500)
  const { y, height } = (await page.locator('[data-tap=dailyPosterClose]').boundingBox())!
  expect(y + height).toBeLessThanOrEqual(390)
})

test('a browser saves it with the date in its name', async () => {
  const page = await preview()
  const [download] = await Promise.all([page.waitForEvent('download'), page.click('[data-tap="dailyPosterSave"]')])
  expect(download.suggestedFilename()).toMatch(/^青梧道-今日一签-\d{8}\.png$/)
})

test('the native app hands a file to its share sheet; a closed sheet is no failure', async () => {
  const answers = { 'Filesystem.writeFile': { uri: 'file:///cache/picture.png' } }
  const page = await preview({ bridge: { answers } })
  await page.click('[data-tap="qwPosterShareNow"]')
  await page.click('[data-tap="dailyPosterSave"]')
  await expect.poll(async () => (await bridgeCalls(page)).filter(([plugin]) => plugin === 'Share').length).toBe(2)
  const calls = await bridgeCalls(page)
  const written = calls.filter(([, method]) => method === 'writeFile').map(call => call[2] as Record<string, string>)
  expect(written.map(file => file.path)).toEqual([
    '青梧道-今日一签.png',
    expect.stringMatching(/^青梧道-今日一签-\d{8}\.png$/),
  ])
  expect(written[0]!.data).toMatch(/^iVBORw0KGgo/)

  const closed = await preview({ bridge: { answers: { ...answers, 'Share.share': { reject: 'Share canceled' } } } })
  await closed.click('[data-tap="qwPosterShareNow"]')
  await expect.poll(async () => (await bridgeCalls(closed)).some(([plugin]) => plugin === 'Share')).toBe(true)
  expect(await closed.textContent('#app-toast')).not.toContain('分享')
})

describe('the picture of a solar term', () => {
  const share = { qw_site: { share: { host: 'share.example' } } }

  test('is made from the almanac, and its code leads to the share pages', async () => {
    const page = await openPage({ path: '?app=1', storage: share })
    await started(page)
    await page.click('[data-tab="almanac"]')
    await page.click('[data-seg="hlmode"] [data-v="jq"]')
    await page.click('.jq-share')
    await page.waitForSelector('#dp-ov.show')
    expect(await readQr(page, '.dp-img')).toBe('https://share.example/')
    const [download] = await Promise.all([page.waitForEvent('download'), page.click('[data-tap="dailyPosterSave"]')])
    expect(download.suggestedFilename()).toMatch(/^青梧道-节气-..-\d{4}-\d{8}\.png$/)
    await page.goBack()
    expect(await page.$('#dp-ov.show')).toBeNull()
  })

  test.each([
    ['zh', 'Asia/Shanghai'],
    ['zh', 'Australia/Sydney'],
    ['en', 'Asia/Shanghai'],
    ['en', 'Australia/Sydney'],
  ] as const)('has room for the texts of all 24 (%s, %s)', async (lang, timezone) => {
    const page = await openPage({ lang, timezone, storage: share })
    await inject(page, 'e2e/picture_kit.ts', 'kit')
    const crowded = await page.evaluate(async () => {
      const kit = (window as unknown as { kit: Kit }).kit
      await Promise.all([kit.loadTexts(() => {}), kit.posterFonts()])
      return kit.jqYearTerms(2026).filter(term => {
        // the paper between the last line of text and the rule above the code
        const { data } = kit
          .jqPosterCanvas(term)
          .getContext('2d')!
          .getImageData(58 * 3, 804 * 3, 574 * 3, 10 * 3)
        return data.some((value, i) => value !== data[i % 4])
      })
    })
    expect(crowded).toEqual([])
  })
})

test('on the English picture of a chart no text lies on another', async () => {
  const page = await openPage({ lang: 'en' })
  await inject(page, 'e2e/picture_kit.ts', 'kit')
  const covered = await page.evaluate(async () => {
    const kit = (window as unknown as { kit: Kit }).kit
    await Promise.all([kit.loadTexts(() => {}), kit.posterFonts()])
    const boxes: { text: string; left: number; right: number; top: number; bottom: number }[] = []
    const draw = CanvasRenderingContext2D.prototype.fillText
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y, most) {
      const box = this.measureText(text)
      const [left, right] = [x - box.actualBoundingBoxLeft, x + box.actualBoundingBoxRight]
      const [top, bottom] = [y - box.actualBoundingBoxAscent, y + box.actualBoundingBoxDescent]
      // what shines through is the ground
      if (this.globalAlpha === 1) boxes.push({ text, left, right, top, bottom })
      draw.call(this, text, x, y, most)
    }
    return ['甲子 甲戌 辛丑 己亥', '壬子 壬子 癸亥 甲寅', '庚申 辛巳 壬申 癸卯'].flatMap(pillars => {
      boxes.length = 0
      kit.ppPosterCanvas(kit.chartDataOf(pillars.split(' '), { name: '沈知白', gender: 1 }, null), '')
      return boxes.flatMap((a, i) =>
        boxes
          .slice(i + 1)
          .filter(b => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom)
          .map(b => `${a.text} / ${b.text}`),
      )
    })
  })
  expect(covered).toEqual([])
})
