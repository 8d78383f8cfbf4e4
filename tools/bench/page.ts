/** How much is loaded and how long it takes until home can be used, on a phone four times slower than this machine. */
import { gzipSync } from 'node:zlib'
import { closeBrowser, openPage } from '../../e2e/browser.ts'
import serve from '../../e2e/serve.ts'
import type { Result } from '../bench.ts'

const RUNS = 7

export async function bench(): Promise<Result[]> {
  const stop = await serve()
  try {
    const runs: { paint: number; home: number; files: string[] }[] = []
    for (let i = 0; i < RUNS; i++) {
      const page = await openPage({ slow: 4 })
      await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0)
      runs.push(
        await page.evaluate(() => {
          const home = performance.getEntriesByName('home')[0]!.startTime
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
    const bodies = await Promise.all(
      runs[0]!.files.map(async file => Buffer.from(await (await fetch(file)).arrayBuffer())),
    )
    const bytes = bodies.reduce((sum, body) => sum + gzipSync(body).length, 0)
    return [
      ['page.bytes_before_home', bytes, 'bytes'],
      ['page.first_paint_slow', median(runs.map(run => run.paint)), 'ms'],
      ['page.home_usable_slow', median(runs.map(run => run.home)), 'ms'],
    ]
  } finally {
    await closeBrowser()
    await stop()
  }
}

function median(values: number[]): number {
  return Math.round([...values].sort((a, b) => a - b)[values.length >> 1]!)
}
