/** The shell on the real page, with a few empty screens and overlays put into it. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors } from './browser.ts'

const guest = { qw_site: { auth: { guestApp: true } }, qw_privacy_ack: '2026-11b' }
const APP: PageOptions = { path: '?app=1', storage: guest }

/** Opens the page with screens a, b and c, and a button to each that lies over everything. */
async function open(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ storage: guest, ...options })
  await page.evaluate(() => {
    for (const id of ['screen-a', 'screen-b', 'screen-c']) {
      const screen = `<section class="screen" id="${id}"><p style="height:3000px">${id}</p></section>`
      const button = `<button id="to-${id}" data-tap="showScreen" data-screen="${id}"></button>`
      document.body.insertAdjacentHTML('beforeend', screen + button)
    }
  })
  return page
}

const go = (page: Page, id: string) => page.evaluate(to => document.getElementById(`to-${to}`)!.click(), id)
const active = (page: Page) => page.evaluate(() => [...document.querySelectorAll('.screen.active')].map(el => el.id).join())
const depth = (page: Page) => page.evaluate(() => history.length)
const phoneBack = (page: Page, protocol?: string) =>
  page.evaluate(v => (window as unknown as { qwNativeBack(v?: string): string }).qwNativeBack(v), protocol)

/** Puts open overlays into the page, each with its stacking order. */
const cover = (page: Page, overlays: [id: string, z: number][]) =>
  page.evaluate(list => {
    for (const [id, z] of list) {
      const style = `position:fixed;top:0;left:0;width:9px;height:9px;z-index:${z}`
      document.body.insertAdjacentHTML('beforeend', `<div id="${id}" class="show" data-esc="hide" style="${style}"></div>`)
    }
  }, overlays)
const covering = (page: Page) => page.evaluate(() => [...document.querySelectorAll('[data-esc].show')].map(el => el.id).join())

test('the browser goes back and forth through the screens', async () => {
  const page = await open()
  const before = await depth(page)
  for (const id of ['screen-a', 'screen-b', 'screen-b', 'screen-c']) await go(page, id)
  // the first change takes over the page's own entry, and showing a screen again writes nothing
  expect(await depth(page)).toBe(before + 2)
  await page.goBack()
  expect(await active(page)).toBe('screen-b')
  await page.goForward()
  expect(await active(page)).toBe('screen-c')
  await page.goBack()
  await page.goBack()
  expect(await active(page)).toBe('screen-a')
  expect(pageErrors(page)).toEqual([])
})
