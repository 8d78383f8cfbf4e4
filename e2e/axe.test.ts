/** Whoever hears the page, goes by keys or sees poorly meets no obstacle on any screen that a machine can notice. */
import { readFileSync } from 'node:fs'
import type { AxeResults, RunOptions } from 'axe-core'
import { expect, test } from 'vitest'
import { beenEverywhere, eachScreen } from './everywhere.ts'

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

test.each(['zh', 'en'] as const)('every screen, by day and by night, %s', async lang => {
  const page = await beenEverywhere(lang)
  await page.evaluate(readFileSync('node_modules/axe-core/axe.min.js', 'utf8'))
  const faults: string[] = []
  await eachScreen(page, async screen => {
    for (const fault of await page.evaluate(obstacles, {})) faults.push(`${screen} ${fault}`)
    await page.emulateMedia({ colorScheme: 'dark' })
    const dark = await page.evaluate(obstacles, { runOnly: ['color-contrast'] })
    faults.push(...dark.map(fault => `${screen} dark ${fault}`))
    await page.emulateMedia({ colorScheme: 'light' })
  })
  expect(faults).toEqual([])
})
