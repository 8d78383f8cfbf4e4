import type { JSHandle, Page } from 'playwright-core'

/** When each frame of the page begins from now on, in ms; the list grows as long as the page is open. */
export function frameTimes(page: Page): Promise<JSHandle<number[]>> {
  return page.evaluateHandle(() => {
    const times: number[] = []
    const note = (time: number) => {
      times.push(time)
      requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
    return times
  })
}
