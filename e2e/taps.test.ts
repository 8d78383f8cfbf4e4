/** Fingers that are quick, slow or unsteady: every tap hits what was aimed at. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, started } from './browser.ts'
import { tap } from './user.ts'

const chart = (id: string, name: string) => ({
  ...{ id, name, gender: 0, cal: 'solar', y: 1990, m: 3, d: 2, h: 20, mi: 0, rev: 1, updatedAt: 1_700_000_000_000 },
  ...{ prov: '浙江', place: '杭州|120.2|8|0|Asia/Shanghai' },
})
const NAMES = ['白鹭', '苏合', '青黛', '白芷', '顾兰亭']
const storage = { qingwu_charts: NAMES.map((name, i) => chart(`c${i}`, name)) }

async function phone(): Promise<Page> {
  const page = await openPage({ path: '?app=1', storage: { qw_site: { auth: { guestApp: true } }, ...storage } })
  await started(page)
  page.setDefaultTimeout(5000)
  return page
}

async function middleOf(place: Locator): Promise<[x: number, y: number]> {
  const { x, y, width, height } = (await place.boundingBox())!
  return [x + width / 2, y + height / 2]
}

async function doubleTap(page: Page, place: Locator): Promise<void> {
  const at = await middleOf(place)
  await page.touchscreen.tap(...at)
  await page.waitForTimeout(120)
  await page.touchscreen.tap(...at)
  await page.waitForTimeout(450)
}

const screen = (page: Page) => page.locator('.screen.active').getAttribute('id')

test('a double tap does what one tap does', async () => {
  const page = await phone()
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
  await page.locator('[data-tap=qwNoteEvEdit]').first().click()
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('#qn-sheet').getByRole('button', { name: '取消' }))
  expect(await screen(page)).toBe('screen-notes')
  expect(await page.locator('#qn-sheet.show').count()).toBe(0)

  await tap(page, 'openRecords')
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('#rec-list .rec-in').nth(3))
  expect(await screen(page)).toBe('screen-paipan-result')
  expect(await page.locator('.veil.show').count()).toBe(0)
  // one dialog is answered, and the next one in its place is not
  await tap(page, 'openRecords')
  await tap(page, 'ppDelRecord', { id: 'c1' })
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('#app-dialog').getByRole('button', { name: '取消' }))
  expect(await screen(page)).toBe('screen-records')
  // two quick taps on the way back are meant
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
  await page.waitForTimeout(450)
  await doubleTap(page, page.locator('.screen.active [data-tap=goBack]').first())
  expect(await screen(page)).toBe('screen-records')
})
