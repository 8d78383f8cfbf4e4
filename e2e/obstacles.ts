/** What stands in the way of those who hear the page, go by keys or see poorly, as far as a machine can notice. */
import { readFileSync } from 'node:fs'
import type { AxeResults, RunOptions } from 'axe-core'
import type { Page } from 'playwright-core'

/** Runs in the page. What is minor, such as an empty corner of a table, keeps nobody from anything. */
async function obstacles(options: RunOptions): Promise<string[]> {
  const { axe } = window as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } }
  // it goes through all that the page has, seen or not; no part that comes meanwhile may miss its screen, so all are there
  const others = Array.from(document.querySelectorAll('.screen:not(.active)'))
  const places = others.map(screen => {
    const place = document.createComment('')
    screen.replaceWith(place)
    return place
  })
  const { violations } = await axe.run({ resultTypes: ['violations'], selectors: false, elementRef: true, ...options })
  for (const [i, place] of places.entries()) place.replaceWith(others[i]!)
  // Chinese characters on an English page have a name that can be said
  const said = (el?: Element) => document.documentElement.lang === 'en' && /[\u3400-\u9fff]/.test(el?.textContent ?? '')
  return violations
    .filter(({ impact }) => impact !== 'minor')
    .flatMap(({ id, nodes }) =>
      nodes
        .filter(({ element }) => id !== 'label-content-name-mismatch' || !said(element))
        .map(({ html, any }) => `${id}: ${html.slice(0, 150)} ${any[0]?.message ?? ''}`),
    )
}

/** What a machine notices on the screen in sight, by day and by night. */
export async function obstaclesOn(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window)))
    await page.evaluate(readFileSync('node_modules/axe-core/axe.min.js', 'utf8'))
  const day = await page.evaluate(obstacles, {})
  await page.emulateMedia({ colorScheme: 'dark' })
  const night = await page.evaluate(obstacles, { runOnly: ['color-contrast'] })
  await page.emulateMedia({ colorScheme: 'light' })
  return [...day, ...night.map(fault => `dark ${fault}`)]
}
