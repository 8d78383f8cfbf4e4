/** The device's storage as it can be: shared by two tabs, full, damaged. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { stored } from './seen.ts'
import { answer, SHANGHAI, tap } from './user.ts'

const chart = (id: string) => savedChart(id, id)

async function openTwo(storage: Record<string, unknown>): Promise<[Page, Page]> {
  const first = await openPage({
    path: '?app=1#records',
    apart: true,
    storage: { qw_site: { auth: { guestApp: true } }, ...storage },
  })
  const second = await first.context().newPage()
  await second.goto(first.url())
  await started(first)
  await started(second)
  return [first, second]
}

/** Keeps the page busy, so that it cannot hear of other tabs, and then taps the button of a row. */
function tapLate(page: Page, act: string, id: string): Promise<void> {
  return page.evaluate(
    ([act, id]) => {
      const button = document.createElement('button')
      Object.assign(button.dataset, { tap: 'recSwAct', act, id })
      document.body.append(button)
      const until = performance.now() + 600
      while (performance.now() < until);
      button.click()
      button.remove()
    },
    [act, id] as const,
  )
}

test('a tab that was busy writes over nothing that another has changed meanwhile', async () => {
  const [first, second] = await openTwo({ qingwu_charts: ['c1', 'c2', 'c3', 'c4'].map(chart) })
  const late = tapLate(second, 'fav', 'c1')
  await first.waitForTimeout(150)
  await tap(first, 'recSwAct', { act: 'fav', id: 'c2' })
  await tap(first, 'ppDelRecord', { id: 'c3' })
  await answer(first, '删除')
  await late
  const marks = async (page: Page) => (await stored(page)).map(({ id, fav }) => id + (fav ? '*' : ''))
  for (const page of [first, second]) {
    await expect.poll(() => marks(page)).toEqual(['c1*', 'c2*', 'c4'])
    await expect.poll(() => page.locator('#rec-list .rec-row').count()).toBe(3)
  }
  expect(pageErrors(first)).toEqual([])
})

test('two tabs that cast charts lose none', async () => {
  const pages = await openTwo({ qw_last_place: SHANGHAI })
  const cast = (page: Page, tab: string) =>
    page.evaluate(async tab => {
      // a chart is known by the millisecond in which it was saved: nobody saves two in the same one
      const now = Date.now
      Date.now = () => Math.floor(now() / 2) * 2 + Number(tab === 'b')
      for (let i = 0; i < 20; i++) {
        const open = document.createElement('button')
        open.dataset.tap = 'openPaiPan'
        document.body.append(open)
        open.click()
        open.remove()
        const fields = { 'pp-name': tab + i, 'pp-y': 1990, 'pp-m': 5, 'pp-d': 12, 'pp-h': 8, 'pp-mi': i }
        for (const [id, value] of Object.entries(fields)) {
          const field = document.getElementById(id) as HTMLInputElement
          field.value = String(value)
          field.dispatchEvent(new Event('change', { bubbles: true }))
        }
        document.querySelector<HTMLElement>('#pp-cta .btn')!.click()
        await new Promise(done => setTimeout(done, 50 + 50 * Math.random()))
      }
    }, tab)
  await Promise.all([cast(pages[0], 'a'), cast(pages[1], 'b')])
  const names = async (page: Page) => new Set((await stored(page)).map(({ name }) => name)).size
  for (const page of pages) await expect.poll(() => names(page)).toBe(40)
})

test('a full storage says so each time, and has a way out', async () => {
  const page = await openPage({
    path: '?app=1#records',
    apart: true,
    storage: { qw_site: { auth: { guestApp: true } }, qingwu_charts: ['c1', 'c2', 'c3'].map(chart) },
  })
  await started(page)
  await page.evaluate(() => {
    for (let size = 1 << 20, i = 0; size >= 1; i++) {
      try {
        localStorage.setItem(`fill${i}`, 'x'.repeat(size))
      } catch {
        size >>= 1
      }
    }
  })
  const dialog = page.locator('#app-dialog.show')
  // on a busy machine it may have gone again
  const told = (text: string) => page.locator('#app-toast', { hasText: text }).waitFor({ state: 'attached' })
  await tap(page, 'recSwAct', { act: 'fav', id: 'c1' })
  expect(await dialog.innerText()).toContain('本机存储已满')
  await dialog.getByRole('button').click()
  await tap(page, 'recSwAct', { act: 'fav', id: 'c1' })
  await told('这次改动没有存进本机')

  await tap(page, 'ppDelRecord', { id: 'c2' })
  // by key: quick taps on one place are held to be double taps
  await dialog.getByRole('button', { name: '删除' }).press('Enter')
  await dialog.getByRole('button', { name: '彻底删除' }).press('Enter')
  await told('已彻底删除')
  await tap(page, 'recSwAct', { act: 'fav', id: 'c1' })
  await told('已加星标')
  expect((await stored(page)).map(({ id, fav }) => id + (fav ? '*' : ''))).toEqual(['c1*', 'c3'])
})

test('what can be read of damaged charts is there, and the user hears why the rest is not', async () => {
  const text = JSON.stringify(['c1', 'c2', 'c3'].map(chart)).slice(0, -9)
  const page = await openPage({
    path: '?app=1#records',
    apart: true,
    storage: { qw_site: { auth: { guestApp: true } }, qingwu_charts: text },
  })
  await started(page)
  expect(await page.locator('#rec-list .rec-row').count()).toBe(2)
  expect(await page.locator('#rec-damage').innerText()).toContain('有一部分记录损坏了')
  await page.locator('#rec-damage button').click()
  await page.reload()
  await started(page)
  expect(await page.locator('#rec-list .rec-row').count()).toBe(2)
  expect(await page.locator('#rec-damage').innerText()).toBe('')
})
