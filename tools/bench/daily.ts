/**
 * From the tap to the picture: the day's sign, from its card, a saved chart, and the day's line, from its screen, on a
 * phone four times slower than this machine.
 */
import type { Page } from 'playwright-core'
import { openPage, started } from '../../e2e/browser.ts'
import { savedChart } from '../../e2e/charts.ts'
import { tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'

const CHART = savedChart('a', '苏轼')

/** Milliseconds until the picture has been painted. */
function untilPicture(page: Page, tap: string, id = ''): Promise<number> {
  return page.evaluate(
    async ([name, chart]) => {
      const frame = () => new Promise(requestAnimationFrame)
      const button = document.createElement('button')
      Object.assign(button.dataset, { tap: name, ...(chart && { id: chart }) })
      document.body.append(button)
      const from = performance.now()
      button.click()
      while (!document.querySelector('#dp-ov.show .dp-img')) await frame()
      return performance.now() - from
    },
    [tap, id] as const,
  )
}

async function closePicture(page: Page): Promise<void> {
  await page.click('[data-tap="dailyPosterClose"]')
  await page.waitForTimeout(1500)
  await page.evaluate(() => document.querySelector('#dp-ov')?.replaceChildren())
}

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1', slow: 4, storage: { qingwu_charts: [CHART] } })
  await started(page)
  await page.click('.home-bless')
  await page.waitForSelector('#celeb-ov.show')
  // somebody reads the card first
  await page.waitForTimeout(2500)
  const sign = await untilPicture(page, 'dailyPoster')
  await closePicture(page)
  const chart = await untilPicture(page, 'ppSharePoster', 'a')
  await closePicture(page)
  await tap(page, 'openReading')
  await page.waitForSelector('[data-tap="ctShare"]')
  await page.waitForTimeout(2500)
  return [
    ['daily_poster', sign, 'ms'],
    ['chart_poster', chart, 'ms'],
    ['content_poster', await untilPicture(page, 'ctShare'), 'ms'],
  ]
}
