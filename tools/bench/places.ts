/**
 * How fast the search for a birthplace answers a key press on a phone four times slower than this machine, and what the
 * place and pinyin tables weigh on the wire.
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { openPage, started } from '../../e2e/browser.ts'
import type { Result } from '../bench.ts'

const TYPED = ['changsha', '广东省', '廣州', 'new york', 'xian']
/**
 * Each name leads to a file under src and to a row of the result: engine/regions is read from
 * src/engine/regions.data.ts and reported as regions_table. The path is relative, so the bench has
 * to run from the root of the repository.
 */
const TABLES = ['engine/regions', 'engine/districts', 'i18n/pinyin']

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1#paipan', slow: 4 })
  await started(page)
  await page.locator('[data-tap=wheelOpenPlace]').click()
  // One search is answered before the clock starts, so what only the first one has to do is not in
  // the times.
  await page.locator('#ws-search').fill('长')
  await page.locator('#ws-results button').first().waitFor()
  const times = await page.evaluate(async words => {
    const field = document.getElementById('ws-search') as HTMLInputElement
    const results = document.getElementById('ws-results')!
    const found: number[] = []
    for (const word of words) {
      // Each word is typed from its first letter on: xian is searched as x, xi, xia and xian. The
      // five words make 25 times, of which the thirteenth in order is the median.
      for (let length = 1; length <= word.length; length++) {
        field.value = word.slice(0, length)
        const start = performance.now()
        // The observer is in place before the event is sent, as the answer may come while the
        // event is still being handled. It waits for children of the list to be added or removed;
        // a search that leaves them as they are would never end the wait.
        const answered = new Promise<void>(done => {
          new MutationObserver((_, observer) => {
            observer.disconnect()
            done()
          }).observe(results, { childList: true })
        })
        // Setting the value from a script fires no event, so the app is told by hand.
        field.dispatchEvent(new Event('input', { bubbles: true }))
        await answered
        // Asking for the box makes the browser lay out the new list now, within the measured time.
        results.getBoundingClientRect()
        found.push(performance.now() - start)
      }
    }
    return found.sort((a, b) => a - b)
  }, TYPED)
  await page.close()
  return [
    ['place_search', times[times.length >> 1]!, 'ms'],
    ['place_search_slowest', times[times.length - 1]!, 'ms'],
    ...TABLES.map((name): Result => {
      const size = gzipSync(readFileSync(`src/${name}.data.ts`), { level: 9 }).length / 1024
      return [`${name.split('/')[1]}_table`, size, 'KB']
    }),
  ]
}
