/**
 * The comparison board with five people, on a phone four times slower than this machine: from a change of people to the drawn
 * board, and one step of a finger on the rail. Sixty pictures a second leave a step 16 ms.
 */
import { openPage, started } from '../../e2e/browser.ts'
import { savedChart } from '../../e2e/charts.ts'
import type { Result } from '../bench.ts'

const born = (id: string, y: number) => savedChart(id, id, { y, m: 2, d: 24, h: 19, mi: 15 })

export async function bench(): Promise<Result[]> {
  const ids = ['c1', 'c2', 'c3', 'c4', 'c5']
  const storage = { qingwu_charts: ids.map((id, i) => born(id, 1940 + i * 7)), qw_db_tip: '1' }
  const page = await openPage({ path: '?app=1', slow: 4, storage })
  await started(page)
  await page.locator('#home-mods [data-mod="duibi"]').click()
  await page.locator('#db-p1 .btn').first().click()
  for (const id of ids) await page.locator(`#hp-shl [data-id="${id}"]`).click()
  await page.locator('#hp-shgo').click()
  await page.locator('#db-p1 .db-band').nth(4).waitFor()
  await page.waitForTimeout(500)

  /** Somebody goes to the end of the row: all of the board is drawn anew. The shortest of several, for the machine may be busy. */
  const drawn = await page.evaluate(() => {
    const times: number[] = []
    for (let i = 0; i < 8; i++) {
      document.querySelector('#db-p1')!.innerHTML = ''
      document.querySelector('#db-p2')!.innerHTML = ''
      const button = document.createElement('button')
      Object.assign(button.dataset, { tap: 'dbMoveBy', i: '0', by: '4' })
      document.body.append(button)
      const from = performance.now()
      button.click()
      // the page is laid out now, not with the next picture
      document.body.getBoundingClientRect()
      times.push(performance.now() - from)
      button.remove()
    }
    return Math.min(...times)
  })

  /**
   * What a picture costs while the finger moves by a year: half of them take no longer. It goes there and back several times;
   * the quickest way counts, for the machine may be busy.
   */
  const step = await page.evaluate(async () => {
    const rail = document.getElementById('db-rail')!
    const { left, top, width } = rail.getBoundingClientRect()
    const press = (type: string, x: number) =>
      (type === 'mousedown' ? rail : window).dispatchEvent(
        new MouseEvent(type, { bubbles: true, cancelable: true, clientX: left + x * width, clientY: top + 5 }),
      )
    press('mousedown', 0.195)
    const times: number[] = []
    for (let i = 0; i < 6 * 60; i++) {
      let from = 0
      requestAnimationFrame(() => {
        from = performance.now()
      })
      // what the move asks for is drawn in the same picture
      const year = i % 120
      press('mousemove', 0.205 + Math.min(year, 119 - year) / 100)
      await new Promise<void>(next =>
        requestAnimationFrame(() => {
          document.body.getBoundingClientRect()
          times.push(performance.now() - from)
          next()
        }),
      )
    }
    press('mouseup', 0.2)
    const ways = [0, 1, 2, 3, 4, 5].map(way => times.slice(way * 60, way * 60 + 60).sort((a, b) => a - b)[30]!)
    return Math.min(...ways)
  })
  await page.close()
  return [
    ['board_drawn', drawn, 'ms'],
    ['board_step', step, 'ms'],
  ]
}
