import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'

test('with the service a first start shows home; without it nothing is asked of anybody', async () => {
  for (const service of [true, false]) {
    const page = await openPage({ service })
    await started(page)
    const base = await page.evaluate(() => document.documentElement.dataset.cloud)
    expect(base).toBe(service ? '/' : undefined)
    expect(await page.isVisible('#home-live')).toBe(true)
    expect(pageErrors(page)).toEqual([])
    await page.context().close()
  }
})
