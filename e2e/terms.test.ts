/** Terms explain themselves wherever they are shown. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { NOON_2000, savedChart } from './charts.ts'

const CHART = savedChart('c1', '沈知白', NOON_2000)

const card = async (page: Page) => {
  await page.locator('#kb-modal.show').waitFor()
  return [await page.locator('#kb-cat').innerText(), await page.locator('#kb-title').innerText()]
}

test('names in a chart open their card; a tap, Escape and a swipe close it', async () => {
  const page = await openPage({ path: '?app=1#records', storage: { qingwu_charts: [CHART] } })
  await started(page)
  await page.locator('.rec-row').tap()
  await page.locator('#pp-base').getByText('比肩', { exact: true }).first().tap()
  expect(await card(page)).toEqual(['十神', '比肩'])
  await page.locator('#kb-desc').tap()
  expect(await page.locator('#kb-modal.show').count()).toBe(0)

  await page.locator('#pp-base .rel button', { hasText: '子午相冲' }).tap()
  expect(await card(page)).toEqual(['干支关系', '相冲'])
  await page.keyboard.press('Escape')
  expect(await page.locator('#kb-modal.show').count()).toBe(0)

  // the only star of the year
  await page.locator('#pp-base').getByText('桃花', { exact: true }).first().tap()
  expect(await card(page)).toEqual(['神煞 · 中', '桃花'])
  expect(await page.locator('#kb-desc').innerText()).toMatch(/─────\n查法：/)
  const swipe = (by: number) =>
    page.evaluate(dy => {
      const el = document.querySelector('.kb-card')!
      const touch = (clientY: number) => new Touch({ identifier: 1, target: el, clientY })
      el.dispatchEvent(
        new TouchEvent('touchstart', { bubbles: true, touches: [touch(100)], changedTouches: [touch(100)] }),
      )
      el.dispatchEvent(new TouchEvent('touchend', { bubbles: true, changedTouches: [touch(100 + dy)] }))
      return document.querySelectorAll('#kb-modal.show').length
    }, by)
  expect([await swipe(45), await swipe(46)]).toEqual([1, 0])

  // a year's ten god explains itself and leaves the chosen year alone
  await page.getByText('详细排盘').tap()
  const chosen = await page.locator('#pp-liunian .on').innerText()
  await page.locator('#pp-liunian .strip button:not(.on) .kb').first().tap()
  expect((await card(page))[0]).toBe('十神')
  expect(await page.locator('#pp-liunian .on').innerText()).toBe(chosen)
  expect(pageErrors(page)).toEqual([])
})

test('an explanation that comes late does not follow who has left', async () => {
  // until then, for home's reading of the day may ask for it, too
  const page = await openPage({ path: '?app=1#knowledge', without: /glossary/ })
  await started(page)
  let leave = () => {}
  const left = new Promise<void>(done => (leave = done))
  await page.route(/glossary/, route => left.then(() => route.continue()))
  await page.getByRole('button', { name: '相生 · 木火土金水循环' }).click()
  await page.locator('.tabbar [data-tab="home"]').click()
  leave()
  await page.locator('#screen-cover.active').waitFor()
  await page.waitForTimeout(500)
  expect(await page.locator('#kb-modal.show').count()).toBe(0)
})

test('an English page explains in English', async () => {
  const page = await openPage({ path: '?app=1#records', lang: 'en', storage: { qingwu_charts: [CHART] } })
  await started(page)
  await page.locator('.rec-row').tap()
  await page.locator('#pp-base').getByText('Friend', { exact: true }).first().tap()
  expect(await card(page)).toEqual(['Ten gods', 'Friend · 比肩'])
  expect(await page.locator('#kb-desc').innerText()).toContain('siblings')
})
