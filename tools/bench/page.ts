/** How much is loaded and how long it takes until home can be used, on a phone four times slower than this machine. */
import { gzipSync } from 'node:zlib'
import { openPage } from '../../e2e/browser.ts'
import type { Result } from '../bench.ts'
import { median } from './records.ts'

const RUNS = 7

export async function bench(): Promise<Result[]> {
  const runs: { paint: number; home: number; files: string[] }[] = []
  for (let i = 0; i < RUNS; i++) {
    const page = await openPage({ slow: 4 })
    // The first paint may be reported later than openPage returns, and reading its entry below
    // would fail without it.
    await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0)
    runs.push(
      await page.evaluate(() => {
        // Relies on the page having set an entry named home by now; without one this line throws.
        // Its start is counted from the beginning of the navigation, like that of the paint.
        const home = performance.getEntriesByName('home')[0]!.startTime
        // Resource entries leave out the page's own document, so its address is put in front. What
        // starts loading after home is ready does not count.
        const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
        return {
          paint: performance.getEntriesByName('first-contentful-paint')[0]!.startTime,
          home,
          files: [window.location.href, ...loaded.filter(file => file.startTime < home).map(file => file.name)],
        }
      }),
    )
    await page.context().close()
  }
  // Only the files of the first run are weighed. They are fetched again from here, and fetch
  // unpacks what the server has packed, so the size does not depend on how the server sends them.
  const bodies = await Promise.all(
    runs[0]!.files.map(async file => Buffer.from(await (await fetch(file)).arrayBuffer())),
  )
  const bytes = bodies.reduce((sum, body) => sum + gzipSync(body).length, 0)
  return [
    ['home_loads', bytes / 1024, 'KB'],
    ['first_paint', median(runs.map(run => run.paint)), 'ms'],
    ['home_usable', median(runs.map(run => run.home)), 'ms'],
  ]
}
