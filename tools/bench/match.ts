/**
 * A match of three people on a phone four times slower than this machine: from the last tap to the drawn result with all
 * its tables, and to the drawn report.
 */
import { openPage, started } from '../../e2e/browser.ts'
import { savedChart } from '../../e2e/charts.ts'
import type { Result } from '../bench.ts'
import { median } from './records.ts'

const born = (id: string, y: number) => savedChart(id, id, { y, m: 2, d: 24, h: 19, mi: 15 })

export async function bench(): Promise<Result[]> {
  const storage = { qingwu_charts: [born('c1', 1940), born('c2', 1942), born('c3', 1955)] }
  const page = await openPage({ path: '?app=1', slow: 4, storage })
  await started(page)
  await page.locator('#home-mods [data-mod="hepan"]').click()
  for (const [i, id] of ['c1', 'c2', 'c3'].entries()) {
    await page.locator('#hp-slots .hp-in').nth(i).click()
    await page.locator(`#hp-shl [data-id="${id}"]`).click()
  }
  await page.locator('#hp-go').press('Enter')
  /** The time of a tap with everything that it draws. */
  const drawn = async (button: string, back: () => Promise<unknown>) => {
    const times: number[] = []
    for (let i = 0; i < 15; i++) {
      times.push(
        await page.evaluate(selector => {
          const from = performance.now()
          document.querySelector<HTMLElement>(selector)!.click()
          // the page is laid out now, not with the next picture
          document.body.getBoundingClientRect()
          return performance.now() - from
        }, button),
      )
      await back()
    }
    return median(times)
  }
  const result = await drawn('#hp-prog', async () => {
    await page.locator('#screen-hepan-result [data-tap="hpChange"]').click()
    await page.locator('#hp-go').press('Enter')
  })
  await page.locator('#hp-prog').dispatchEvent('click')
  const report = await drawn('#hp-repgo', () => page.locator('#screen-hepan-report [data-tap="goBack"]').click())
  await page.close()
  return [
    ['match_result', result, 'ms'],
    ['match_report', report, 'ms'],
  ]
}
