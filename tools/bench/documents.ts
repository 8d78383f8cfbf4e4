/** The Five Elements Guide as a PDF, on a phone four times slower than this machine: until it is there, and its size. */
import { openPage, started } from '../../e2e/browser.ts'
import { savedChart } from '../../e2e/charts.ts'
import type { Result } from '../bench.ts'

/**
 * The hidden button below asks for this chart by its id, so c1 has to be the same in both places.
 */
const CHART = savedChart('c1', '欧阳若兰', { gender: 0, y: 1988, m: 10, d: 23, mi: 15 })

interface Hooked {
  made?: { at: number; size: number }
  __qwPdfHook(file: Blob): void
}

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1', slow: 4, storage: { qingwu_charts: [CHART], qw_pdf_mode: 'file' } })
  await started(page)
  await page.evaluate(() => {
    const win = window as unknown as Hooked
    // Time and size are noted inside the page at the moment the file is handed over, on the same
    // clock as the start of the tap. How often the waiting below looks for them therefore adds
    // nothing to the result.
    win.__qwPdfHook = file => (win.made = { at: performance.now(), size: file.size })
    const open = Object.assign(document.createElement('button'), { hidden: true })
    Object.assign(open.dataset, { tap: 'openRecent', id: 'c1' })
    document.body.append(open)
    open.click()
  })
  const button = page.locator('[data-tap="ppExportReport"]')
  await button.waitFor()
  const made = async () => {
    const from = await page.evaluate(() => {
      const at = performance.now()
      document.querySelector<HTMLElement>('[data-tap="ppExportReport"]')!.click()
      return at
    })
    // Waits until the hook has left its note, for a minute at most; after that the bench fails.
    const file = await page.waitForFunction(() => (window as unknown as Hooked).made, undefined, { timeout: 60_000 })
    const { at, size } = (await file.jsonValue())!
    // Without this the next call would find the old note at once and count a time below zero, as
    // that file was made before its own tap.
    await page.evaluate(() => delete (window as unknown as Hooked).made)
    return [at - from, size] as const
  }
  // the first time its code is loaded, too
  await made()
  const [time, size] = await made()

  await page.close()
  return [
    ['guide_pdf', time, 'ms'],
    ['guide_pdf_size', size / 1024, 'KB'],
  ]
}
