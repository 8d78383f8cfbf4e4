/**
 * How long a workbook of 5,000 charts takes on a phone four times slower than this machine: from the chosen file to the
 * preview, and the longest time in between in which the page answers nobody.
 */
import { unzipSync, zipSync } from 'fflate'
import { openPage, started } from '../../e2e/browser.ts'
import { tap } from '../../e2e/user.ts'
import { xlsxBuild } from '../../src/archive/import/xlsx/write.ts'
import type { Result } from '../bench.ts'

const RUNS = 3

export async function bench(): Promise<Result[]> {
  // The workbook is built once, before any page is open, so that its making is in no measured time
  // and all runs read the same bytes.
  const buffer = Buffer.from(book())
  const runs: { shown: number; block: number }[] = []
  for (let i = 0; i < RUNS; i++) {
    const page = await openPage({ path: '?app=1#records', slow: 4, storage: { qw_site: { auth: { guestApp: true } } } })
    await started(page)
    await tap(page, 'recMoreMenu')
    await page.locator('[data-key=imp]').click()
    // The wait for the file chooser begins before the click that opens it, else the event could
    // pass unheard.
    const choosing = page.waitForEvent('filechooser')
    await page.locator('[data-key=imp].main').click()
    await page.evaluate(() => {
      const times = { from: 0, to: 0, block: 0 }
      Object.assign(window, { times })
      // Capturing on the document comes before the handlers of the field itself, so the clock
      // starts before the app touches the file. It hears one change only; later ones leave the
      // start alone.
      document.addEventListener('change', () => (times.from = performance.now()), { capture: true, once: true })
      // Only the first sight of the preview sets the end, as later changes in the page find it
      // already set.
      new MutationObserver(() => {
        if (!times.to && document.querySelector('.map')) times.to = performance.now()
      }).observe(document.body, { childList: true, subtree: true })
      // The browser reports tasks of 50 ms and more; if there are none, the longest block stays 0.
      // While no file is chosen the start is 0 too, and what the page does until then is left out.
      new PerformanceObserver(list => {
        for (const { startTime, duration } of list.getEntries()) {
          if (startTime >= times.from && times.from) times.block = Math.max(times.block, duration)
        }
      }).observe({ type: 'longtask' })
    })
    await (await choosing).setFiles({ name: 'a.xlsx', mimeType: '', buffer })
    await page.waitForSelector('.map')
    // Long tasks are reported only after they have ended, so the observer gets a moment to hear of
    // the last one.
    await page.waitForTimeout(200)
    runs.push(
      await page.evaluate(() => {
        const { from, to, block } = (window as unknown as { times: Record<'from' | 'to' | 'block', number> }).times
        return { shown: to - from, block }
      }),
    )
    await page.context().close()
  }
  // Sorting changes the array it is given, which is harmless here as each call gets a new one from
  // map. Of three values it takes the one at index 1.
  const median = (values: number[]) => values.sort((a, b) => a - b)[RUNS >> 1]!
  return [
    ['import_5000_rows', median(runs.map(({ shown }) => shown)), 'ms'],
    ['import_longest_block', median(runs.map(({ block }) => block)), 'ms'],
  ]
}

/** Packed as sheet programs pack theirs. */
function book(): Uint8Array {
  // Row 1 reads 林二1, 男, 1941-02-11, 11:11, 浙江 杭州 西湖区. Months stay within 01 to 09 and days within
  // 10 to 19, so each date is real and the fixed digits in the pattern always make two.
  const rows = Array.from({ length: 5000 }, (_, i) => [
    `林${'一二三四五六七八九'.charAt(i % 9)}${i}`,
    i % 2 ? '男' : '女',
    `${1940 + (i % 80)}-0${1 + (i % 9)}-1${i % 10}`,
    `${10 + (i % 13)}:${10 + (i % 50)}`,
    ['成都', '浙江 杭州 西湖区', '北京市朝阳区'][i % 3],
    '公历',
    '',
    '',
    '朋友',
    '',
  ])
  const headers = ['姓名', '性别', '出生日期', '出生时间', '出生地', '历法', '闰月', '时辰未知', '关系/标签', '备注']
  const parts = unzipSync(xlsxBuild([{ rows: [headers, ...rows] }]))
  return zipSync(parts)
}
