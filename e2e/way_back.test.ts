/** The way back leads to what was there: the screen, and the chart that it showed. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { tap } from './user.ts'

/** The screen in sight, and whose chart it shows. */
const place = (page: Page) =>
  page.evaluate(() => {
    const id = document.querySelector('.screen.active')!.id.replace('screen-', '')
    const name = document.querySelector(id === 'notes' ? '#screen-notes .nt-title' : '#pp-result .hd')?.textContent
    // With neither name in the title `who` is undefined and the place reads "notes undefined", so
    // a poll fails instead of taking a blank title for a chart.
    const who = ['白鹭', '苏合'].find(known => name?.includes(known))
    return ['paipan-result', 'notes'].includes(id) ? `${id} ${who}` : id
  })

/** One chart, its notes, the records, another chart. */
async function twoCharts(): Promise<Page> {
  const storage = {
    qw_site: { auth: { guestApp: true } },
    qingwu_charts: [savedChart('c1', '白鹭'), savedChart('c2', '苏合', { m: 8 })],
  }
  const page = await openPage({ path: '?app=1', storage })
  await started(page)
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
  // The records are opened from the notes, not from the cover, so that they lie between the two
  // charts on the way back.
  await tap(page, 'openRecords')
  await page.locator('#rec-list .rec-in', { hasText: '苏合' }).click()
  await expect.poll(() => place(page)).toBe('paipan-result 苏合')
  return page
}

/**
 * The steps of `twoCharts` in reverse. The chart of 苏合 is where the way starts, so it is not in
 * the list.
 */
const WAY = ['records', 'notes 白鹭', 'paipan-result 白鹭', 'cover']

test('each step back shows the chart that was there, in the app and in the browser', async () => {
  const page = await twoCharts()
  for (const step of WAY) {
    await tap(page, 'goBack')
    await expect.poll(() => place(page)).toBe(step)
  }
  // A second page takes the same way through the browser's history instead of the app's own
  // action.
  const other = await twoCharts()
  for (const step of WAY) {
    await other.goBack()
    await expect.poll(() => place(other)).toBe(step)
  }
  expect([...pageErrors(page), ...pageErrors(other)]).toEqual([])
})

test('also after a reload, and what is written then belongs to that chart', async () => {
  const page = await twoCharts()
  await page.reload()
  await started(page)
  for (const step of WAY.slice(0, 2)) {
    await page.goBack()
    await expect.poll(() => place(page)).toBe(step)
  }
  await page.getByRole('button', { name: /^职业/ }).click()
  await page.locator('#qn-ren input').fill('教师')
  // Nothing is tapped to save the field: leaving right after typing has to be enough.
  await page.goBack()
  await expect.poll(() => place(page)).toBe('paipan-result 白鹭')
  const jobs = await page.evaluate(() =>
    JSON.parse(localStorage.getItem('qingwu_charts')!).map(
      (record: { notes?: { ren: { job: string } } }) => record.notes?.ren.job,
    ),
  )
  // 苏合 was opened last before the reload, so a job in the second place would mean that the text
  // went to the wrong chart.
  expect(jobs).toEqual(['教师', undefined])
  expect(pageErrors(page)).toEqual([])
})

test('a step back right after a reload leads to a screen that is still on its way', async () => {
  const page = await openPage({ path: '?app=1' })
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator('#pp-name').tap()
  await page.locator('#pp-name').fill('白鹭')
  await tap(page, 'tabHome')
  let arrive = () => {}
  const late = new Promise<void>(resolve => {
    arrive = resolve
  })
  // Set before the reload, so that the request for this script is held until `arrive` is called.
  await page.route(/main_late.*\.js/, async route => {
    await late
    await route.continue()
  })
  await page.reload()
  await page.waitForFunction(() => performance.getEntriesByName('home').length > 0)
  await page.goBack()
  // Released only after the step back, which is therefore asked for while the script is still
  // held.
  arrive()
  await expect.poll(() => place(page)).toBe('paipan')
  expect(pageErrors(page)).toEqual([])
})
