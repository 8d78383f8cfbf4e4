/** The look of the solar terms: right from the first paint, it follows the year, and everything can be read. */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { NOON_2000, savedChart } from './charts.ts'
import { paleTexts } from './contrast.ts'
import { tap } from './user.ts'

const seasonal: PageOptions = { path: '?app=1', storage: { qingwu_theme: 'jieqi' } }

const look = (page: Page) =>
  page.evaluate(() => [
    document.documentElement.dataset.jq,
    document.getElementById('jq-motif')?.dataset.m,
    document.querySelectorAll('#jq-motif path').length > 0,
  ])

test('a term begins while the page is open, and the next start paints it at once', async () => {
  // 小寒 2027 begins at 22:09:58 in Beijing
  const page = await openPage(seasonal)
  await page.clock.install({ time: new Date('2027-01-05T22:09:00+08:00') })
  await page.reload()
  await page.waitForFunction(() => document.getElementById('home-jq')?.textContent?.startsWith('冬至'))
  await expect.poll(() => look(page)).toEqual(['21', 'mei', true])
  await page.clock.pauseAt(new Date('2027-01-05T22:09:57+08:00'))
  expect((await look(page))[0]).toBe('21')
  await page.clock.runFor(3000)
  expect((await look(page))[0]).toBe('22')
  expect(await page.textContent('#home-jq')).toMatch(/^小寒/)

  await page.route(/\.js$/, route => route.abort())
  await page.reload()
  expect(await look(page)).toEqual(['22', 'mei', true])
  // a month later only the drawing is missing until the app is there
  await page.clock.setSystemTime(new Date('2027-02-04T10:00:00+08:00'))
  await page.reload()
  expect(await look(page)).toEqual(['0', undefined, false])
  expect(pageErrors(page)).toEqual([])
})

test('in the south it is the other season, and another look takes everything away', async () => {
  const page = await openPage({ ...seasonal, timezone: 'Australia/Sydney' })
  await started(page)
  await expect.poll(async () => (await look(page))[2]).toBe(true)
  const [term] = await look(page)
  const north = await openPage(seasonal)
  await started(north)
  expect((Number(term) + 12) % 24).toBe(Number((await look(north))[0]))

  await page.click('[data-tab="me"]')
  await page.click('[data-pal="water"]')
  expect(await look(page)).toEqual([undefined, undefined, false])
})

describe('every text has a contrast of 4.5 in all 24 looks, by day and by night', () => {
  const storage = { qingwu_charts: [savedChart('c1', '沈知白', NOON_2000)] }

  test.each(['?app=1', ''])('home, form and result %s', async path => {
    const page = await openPage({ path, storage })
    await started(page)
    expect(await paleTexts(page)).toEqual([])
    await tap(page, 'openPaiPan')
    expect(await paleTexts(page)).toEqual([])
    await page.click('#pp-recent .rec-row')
    for (const tab of await page.$$('#pp-result .tabs button')) {
      await tab.click()
      expect(await paleTexts(page)).toEqual([])
    }
  })

  test('almanac and quiz', async () => {
    const page = await openPage({ path: '?app=1#huangli', storage: { qw_site: { auth: { guestApp: true } } } })
    await page.locator('#hl-body .gods').waitFor()
    expect(await paleTexts(page)).toEqual([])
    await tap(page, 'startQuiz')
    await page.locator('.opt').first().waitFor()
    expect(await paleTexts(page)).toEqual([])
  })

  test('documents', async () => {
    for (const path of ['privacy.html', 'terms.html']) expect(await paleTexts(await openPage({ path }))).toEqual([])
  })
})
