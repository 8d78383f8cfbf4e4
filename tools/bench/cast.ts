/**
 * From the tap on 开始排盘 to the drawn result, on a phone four times slower than this machine that holds 2,000 charts,
 * and from the tap on a saved chart to its result.
 */
import type { Page } from 'playwright-core'
import { openPage, started } from '../../e2e/browser.ts'
import { SHANGHAI, tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'
import { chart, median } from './records.ts'

const RUNS = 15

export async function bench(): Promise<Result[]> {
  const page = await openPage({
    path: '?app=1',
    slow: 4,
    storage: {
      qw_last_place: SHANGHAI,
      qingwu_charts: Array.from({ length: 2000 }, (_, i) => chart(i)),
    },
  })
  await started(page)
  const cast: number[] = []
  const open: number[] = []
  for (let i = 0; i < RUNS; i++) {
    await toForm(page)
    await page.locator('#pp-name').fill(`张三丰 ${i}`)
    cast.push(await timeOf(page, '#pp-cta .btn'))
    await toForm(page)
    open.push(await timeOf(page, '[data-tap=openRecent] >> nth=3'))
  }
  await page.close()
  return [
    ['cast_to_result', median(cast), 'ms'],
    ['record_to_result', median(open), 'ms'],
  ]
}

async function toForm(page: Page): Promise<void> {
  await tap(page, 'openPaiPan')
  // what the last cast has left to do is not part of the next
  await page.waitForTimeout(600)
}

/** From a tap on an element until the page shows what the tap has led to, as the browser itself measures it. */
async function timeOf(page: Page, selector: string): Promise<number> {
  const time = await page.evaluateHandle(() => ({
    taken: new Promise<number>(done => {
      new PerformanceObserver((list, observer) => {
        const click = list.getEntries().find(entry => entry.name === 'click')
        if (!click) return
        observer.disconnect()
        done(click.duration)
      }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    }),
  }))
  const element = page.locator(selector)
  await element.scrollIntoViewIfNeeded()
  const box = (await element.boundingBox())!
  // not by the element's own click, which looks things up in the page while it is being measured; a finger is down for 80 ms
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2, { delay: 80 })
  return time.evaluate(({ taken }) => taken)
}
