/** Saved matches and comparisons on the records screen: what can be done with one, and with many at once. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { stored } from './seen.ts'
import { answer, tap } from './user.ts'

const PILLARS = ['庚辰', '丁亥', '甲戌', '戊辰']
const person = (name: string) => ({ rid: `c${name}`, name, gender: 1, gz: PILLARS, hu: false, date: '', dy: null })
const saved = (id: string, names: string, more: Record<string, unknown> = {}) => {
  const people = Array.from(names, person)
  const sig = people
    .map(({ rid, gz }) => `${rid}:${gz.join('')}`)
    .sort()
    .join('|')
  return { id, name: [...names].join(' · '), people, sig, createdAt: 1, updatedAt: 1, rev: 1, v: 1, ...more }
}

async function open(options: PageOptions = {}): Promise<Page> {
  const qingwu_duibi = [
    saved('d1', '甲乙丙', { updatedAt: 9 }),
    saved('d2', '甲乙', { rel: '家人' }),
    saved('d3', '丙丁', { named: 1, name: '<b>同学</b>' }),
  ]
  const storage = { qw_db_tip: '1', qingwu_duibi, qingwu_hepan: [saved('h1', '甲乙'), saved('h2', '丁丙乙')] }
  const page = await openPage({ path: '?app=1', ...options, storage })
  await started(page)
  return page
}

const titles = (page: Page) => page.locator('#rec-list .cmb-t').allInnerTexts()

test('comparisons are narrowed by people and tags; many are tagged and deleted at once', async () => {
  const page = await open()
  // the board that is open is one of those that will be deleted
  await tap(page, 'openDuiBi')
  await expect.poll(() => page.locator('#db-p1 .n').count()).toBe(3)
  await tap(page, 'openDuiBiRecs')
  await expect.poll(() => titles(page)).toEqual(['3 人对比', '2 人对比', '<b>同学</b>'])
  await page.locator('#rec-fbtn').click()
  await answer(page, '2 人')
  await answer(page, '未标记')
  await expect.poll(() => page.locator('.fs-n').innerText()).toBe('符合 1 / 3 条')
  await page.locator('#ad-btns').getByRole('button', { name: '完成' }).click()
  expect(await titles(page)).toEqual(['<b>同学</b>'])
  // charts and matches have filters of their own
  await page.locator('#rec-kind [data-key="hp"]').click()
  await expect.poll(() => titles(page)).toHaveLength(2)
  await page.locator('#rec-kind [data-key="db"]').click()
  await page.getByRole('button', { name: '显示全部 3 条' }).click()

  await page.locator('#rec-selbtn').click()
  for (const name of ['3 人对比', '2 人对比']) await page.getByRole('checkbox', { name }).click()
  await page.locator('#rec-batch').getByRole('button', { name: '标记' }).click()
  await answer(page, '朋友')
  await page.locator('#rec-bt-add').click()
  await answer(page, '应用')
  // tags are no change of a board: it keeps its time
  await expect
    .poll(async () => (await stored(page, 'qingwu_duibi')).map(({ rel, rev, updatedAt }) => [rel, rev, updatedAt]))
    .toEqual([
      ['朋友', 2, 9],
      ['家人', 2, 1],
      [undefined, 1, 1],
    ])
  await page.locator('#rec-batch').getByRole('button', { name: '删除' }).click()
  expect(await page.locator('#ad-title').innerText()).toBe('删除 2 条对比记录')
  await answer(page, '删除')
  await expect.poll(() => titles(page)).toEqual(['<b>同学</b>'])
  // also after a second, when a board saves itself, and on the way back
  await page.waitForTimeout(1200)
  expect((await stored(page, 'qingwu_duibi')).map(({ id }) => id)).toEqual(['d3'])
  await tap(page, 'openDuiBi')
  await expect.poll(() => page.locator('#db-p1 .n').allInnerTexts()).toEqual(['丙', '丁'])
  expect(pageErrors(page)).toEqual([])
})

test('when matching is taken down while matches are being chosen, the charts come back as usual', async () => {
  const page = await open()
  await tap(page, 'openHePanRecs')
  await expect.poll(() => titles(page)).toHaveLength(2)
  await page.locator('#rec-selbtn').click()
  await page.getByRole('checkbox').first().click()
  await page.evaluate(
    chart => {
      localStorage.setItem('qingwu_charts', JSON.stringify([chart]))
      localStorage.setItem('qw_layout', JSON.stringify({ modules: [{ id: 'hepan', on: false }] }))
      document.dispatchEvent(new Event('visibilitychange'))
    },
    savedChart('c1', '白鹭'),
  )
  await page.locator('#rec-list .rec-row', { hasText: '白鹭' }).waitFor()
  expect([await page.getByRole('checkbox').count(), await page.isVisible('#rec-batch')]).toEqual([0, false])
  expect(await page.locator('#rec-selbtn').innerText()).toBe('选择')
  expect(pageErrors(page)).toEqual([])
})

test('a saved match is made anew with other people, from its menu by key', async () => {
  const page = await open({ lang: 'en', width: 1280 })
  await tap(page, 'openHePanRecs')
  await page.locator('.cmb-t').nth(1).focus()
  await page.keyboard.press('Shift+F10')
  await page.locator('#rec-cm').getByRole('menuitem', { name: 'Swap' }).click()
  await page.locator('#screen-hepan.active').waitFor()
  await expect.poll(() => page.locator('#screen-hepan').innerText()).toMatch(/丁[\s\S]*丙[\s\S]*乙/)
  expect(await page.locator('#app-toast').innerText()).toBe('Swap anyone you like, then tap Compare')
  expect((await stored(page, 'qingwu_hepan')).map(({ rev }) => rev)).toEqual([1, 1])
  expect(pageErrors(page)).toEqual([])
})
