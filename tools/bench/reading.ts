/** From the service's answer to a deep reading that can be read, on a phone four times slower than this machine. */
import { openPage, started } from '../../e2e/browser.ts'
import { people } from '../../e2e/people.ts'
import { tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'
import { chart, median } from './records.ts'

const RUNS = 7

export async function bench(): Promise<Result[]> {
  const [me] = await people(1)
  // The charts lie under a key that ends in the user's id, so it has to be the id of the person
  // signed in through qc_auth.
  const page = await openPage({
    path: '?app=1',
    service: true,
    slow: 4,
    storage: { qc_auth: me, [`qingwu_charts@${me!.user.id}`]: [chart(1)], qc_sync_optout: '1' },
  })
  await started(page)
  const times: number[] = []
  for (let i = 0; i < RUNS; i++) {
    await tap(page, 'openRecent', { id: String(chart(1).id) })
    // Not awaited here: the page has to be watching before the tap below sets off the request, and
    // the promise ends only after that tap.
    const shown = page.evaluate(
      () =>
        new Promise<number>(done => {
          // Forgets the requests of earlier runs, else the search below would find the first run's
          // answer each time.
          performance.clearResourceTimings()
          const body = document.getElementById('bj-body')!
          const watch = new MutationObserver(() => {
            if (!body.querySelector('.bj-close-sec')) return
            watch.disconnect()
            const painted = () => {
              const [answer] = performance
                .getEntriesByType('resource')
                .filter(({ name }) => name.endsWith('/report/generate')) as PerformanceResourceTiming[]
              done(performance.now() - answer!.responseEnd)
            }
            // A frame callback runs before the picture is painted; the timeout set from within it
            // comes after that, so the painting is counted.
            requestAnimationFrame(() => setTimeout(painted))
          })
          // The last run's reading would still hold its closing section and end the watch at the
          // first change.
          body.textContent = ''
          watch.observe(body, { childList: true, subtree: true })
        }),
    )
    await tap(page, 'openBaojie')
    times.push(await shown)
    await tap(page, 'goBack')
  }
  await page.close()
  return [['deep_reading_shown', median(times), 'ms']]
}
