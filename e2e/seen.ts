/** What browser tests read off a page, and out of its storage. */
import type { Page } from 'playwright-core'

/** The id of the screen that is shown. */
export const activeScreen = (page: Page) => page.evaluate(() => document.querySelector('.screen.active')!.id)

/** The last short message at the foot of the page. It can be read here also after it has faded: who is late misses none. */
export const toast = (page: Page) => page.locator('#app-toast').textContent()

/** Waits for a message, also for one that another soon takes the place of. */
export async function says(page: Page, text: string): Promise<void> {
  const found = page.waitForFunction(said => document.getElementById('app-toast')!.textContent!.includes(said), text)
  await found.catch(async () => {
    throw new Error(`the page says "${await toast(page)}" and not "${text}"`)
  })
}

/** A saved chart, match or comparison, as far as tests look at it. */
export interface Stored {
  id: string
  name: string
  gender: number
  d: number
  mi: number
  rev: number
  updatedAt: number
  fav?: boolean
  rel?: string
  notes?: { ren: { job: string; x: object }; events: { date: string; text: string; hit: boolean }[] }
}

/** The saved charts, or another list of records. */
export function stored(page: Page, key = 'qingwu_charts'): Promise<Stored[]> {
  return page.evaluate(name => JSON.parse(localStorage.getItem(name) ?? '[]'), key)
}
