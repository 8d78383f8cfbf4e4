/** Notes on a chart, by people who leave in the middle: nothing that was typed is lost. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { tap } from './user.ts'

const chart = {
  ...{ id: 'c1', name: '顾兰亭', gender: 0, cal: 'solar', y: 1990, m: 3, d: 2, h: 20, mi: 0, rev: 1 },
  ...{ prov: '浙江', place: '杭州|120.2|8|0|Asia/Shanghai' },
}

const storage = { qw_site: { auth: { guestApp: true } }, qingwu_charts: [chart] }

async function openNotes(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1', ...options, storage: { ...storage, ...options.storage } })
  await started(page)
  page.setDefaultTimeout(5000)
  await toNotes(page)
  return page
}

async function toNotes(page: Page, id = 'c1'): Promise<void> {
  await tap(page, 'openRecent', { id })
  await page.locator('#pp-result .hd-acts').getByText('笔记').click()
  await page.locator('#qn-ren').waitFor()
}

interface Stored {
  id: string
  name: string
  notes?: { ren: { job: string; summary: string }; events: { date: string; text: string; hit: boolean }[] }
}

const stored = (page: Page): Promise<Stored[]> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_charts')!))
const job = async (page: Page) => (await stored(page))[0]?.notes?.ren.job

/** Writes the occupation, and leaves the cursor there. */
async function write(page: Page, text: string): Promise<void> {
  await page.getByRole('button', { name: /^职业/ }).click()
  await page.locator('#qn-ren input').fill(text)
}

const state = (page: Page) => page.locator('#qn-st').textContent()

test('what is typed saves itself, and says so', async () => {
  const page = await openNotes()
  await write(page, '教师')
  expect(await state(page)).toContain('保存中')
  await expect.poll(() => state(page)).toMatch(/已自动保存 \d\d:\d\d/)
  expect(await job(page)).toBe('教师')
  // a call, a reload, the way back: each within the time that a save waits
  await page.locator('#qn-ren input').pressSequentially('，')
  await page.reload()
  await started(page)
  expect(await job(page)).toBe('教师，')
  await toNotes(page)
  await write(page, '医生')
  await tap(page, 'goBack')
  expect(await job(page)).toBe('医生')
  await expect.poll(() => page.locator('#pp-notes-slot').textContent()).toContain('其人 医生')
  expect(pageErrors(page)).toEqual([])
})

test('a text over its limit is offered at the next start, and joined with what was saved meanwhile', async () => {
  const page = await openNotes()
  await write(page, '字'.repeat(201))
  await expect.poll(() => state(page)).toContain('未保存：「职业」超过 200 字')
  await page.evaluate(() => {
    const [chart] = JSON.parse(localStorage.getItem('qingwu_charts')!)
    chart.notes = { ren: { health: '好' } }
    chart.rev++
    window.addEventListener('pagehide', () => localStorage.setItem('qingwu_charts', JSON.stringify([chart])))
  })
  page.once('dialog', dialog => void dialog.accept())
  await page.reload()
  await page.locator('#app-dialog').getByRole('button', { name: '恢复改动' }).click()
  await page.locator('#qn-ren').waitFor()
  await write(page, '教师')
  await expect.poll(() => job(page)).toBe('教师')
  expect((await stored(page))[0]?.notes?.ren).toMatchObject({ job: '教师', health: '好' })
  await page.reload()
  await started(page)
  await page.waitForTimeout(1500)
  expect(await page.locator('#app-dialog.show').count()).toBe(0)
})

test('an event that was being written when the page went is there again', async () => {
  const page = await openNotes()
  await page.locator('#qn-shi').getByText('＋ 记一件事').click()
  await page.locator('#qn-e-t').fill('升职')
  await page.reload()
  await page.locator('#app-dialog').getByRole('button', { name: '恢复改动' }).click()
  await expect.poll(() => page.locator('#qn-sheet.show #qn-e-t').inputValue()).toBe('升职')
  await page.locator('#qn-date').click()
  await page.locator('#wheel-sheet').getByText('确定').click()
  await page.getByRole('button', { name: '记下' }).click()
  await expect.poll(async () => (await stored(page))[0]?.notes?.events).toMatchObject([{ text: '升职', hit: false }])
  expect(pageErrors(page)).toEqual([])
})

test('the chart is deleted in another tab while one writes: its notes are saved with it again', async () => {
  const page = await openNotes()
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await write(page, '教师')
  await tap(other, 'ppDelRecord', { id: 'c1' })
  await other.locator('#app-dialog').getByRole('button', { name: '删除' }).click()
  await page.locator('#qn-ren input').pressSequentially('，班主任')
  await expect.poll(() => state(page)).toContain('这条记录已不在')
  expect(await page.locator('#qn-ren input').inputValue()).toBe('教师，班主任')
  await page.getByText('存为新盘').click()
  await expect.poll(() => job(page)).toBe('教师，班主任')
  expect((await stored(page)).map(({ name }) => name)).toEqual(['顾兰亭'])
})
