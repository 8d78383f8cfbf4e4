/** Charts from four known pillars: entered by wheels, cast for a birth that has them or as they are, changed later. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'

const SHANGHAI = { prov: '上海', place: '上海|121.5|8|0|Asia/Shanghai', dist: '' }

async function open({ storage, ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    path: '?app=1',
    storage: { qw_site: { auth: { guestApp: true } }, qw_last_place: SHANGHAI, ...storage },
    ...options,
  })
  await started(page)
  return page
}

/** Runs a tap action as an element of the page would. */
function tap(page: Page, name: string, data: Record<string, string> = {}): Promise<void> {
  return page.evaluate(
    ([action, values]) => {
      const button = document.createElement('button')
      Object.assign(button.dataset, values, { tap: action })
      document.body.append(button)
      button.click()
      button.remove()
    },
    [name, data] as const,
  )
}

/** Opens a new chart to be made from pillars. */
async function enter(page: Page, name = '沈知白'): Promise<void> {
  await tap(page, 'openPaiPan')
  await page.locator('#pp-name').fill(name)
  await page.getByRole('button', { name: '干支', exact: true }).click()
}

/** Chooses pillars one after another, as the wheels do; the rest stays as it is. */
async function choose(page: Page, ...pillars: string[]): Promise<void> {
  await page.evaluate(values => {
    for (const [i, value] of values.entries()) {
      const select = document.getElementById(['gz-y', 'gz-m', 'gz-d', 'gz-t'][i]!) as HTMLSelectElement
      select.value = value
      select.dispatchEvent(new Event('change', { bubbles: true }))
    }
  }, pillars)
}

const text = (page: Page, id: string) => page.locator(`#${id}`).innerText()
const entered = async (page: Page) => (await page.locator('#gz-btns b.wx').allInnerTexts()).join(' ')
const births = (page: Page) => page.locator('#gz-result .gz-time span:first-child b').allInnerTexts()
const picked = (page: Page) => page.locator('#gz-result .gz-time.on span:first-child b').innerText()
const screen = (page: Page) => page.evaluate(() => document.querySelector('.screen.active')!.id)
const stored = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_charts') ?? '[]'))
const saveButton = (page: Page) => page.locator('.hd-acts .pp-save-btn')

/** The pillars of the result. */
async function shown(page: Page): Promise<string> {
  const cells = await page.locator('#pp-result tr.big td').allInnerTexts()
  return [0, 1, 2, 3].map(i => cells[i]! + cells[i + 4]!).join(' ')
}

test('pillars are turned to on wheels, a birth is chosen and cast', async () => {
  const page = await open()
  await enter(page)
  expect(await text(page, 'gz-result')).toContain('选齐年、月、日柱后')
  expect(await text(page, 'gz-cnt')).toBe('所选组合在 1984 年内：366 天 · 4384 个时辰')

  await page.locator('#gz-m-btn').tap()
  const wheel = (nth: number) => page.locator('.ws-col').nth(nth)
  // from wheel to wheel without waiting for the last one to rest
  for (const [nth, rows] of [
    [1, 2],
    [2, 3],
    [3, 4],
  ] as const) {
    await wheel(nth).focus()
    for (let i = 0; i < rows; i++) await page.keyboard.press('ArrowDown')
  }
  await page.keyboard.press('Enter')
  expect(await entered(page)).toBe('甲子 乙亥 甲戌 乙丑')
  expect(await text(page, 'gz-cnt')).toBe('所选组合在 1984 年内：1 天 · 1 个时辰')
  expect(await births(page)).toEqual(['1984-12-06 02:00', '1804-11-11 02:00', '1864-11-27 02:00'])
  expect(await picked(page)).toBe('1984-12-06 02:00')

  await page.locator('#gz-result .gz-time').nth(2).tap()
  expect(await text(page, 'gz-picked')).toBe('已选出生时间：1864-11-27 02:00')
  await page.locator('#gz-start').tap()
  expect([await screen(page), await shown(page)]).toEqual(['screen-paipan-result', '甲子 乙亥 甲戌 乙丑'])
  expect(await text(page, 'pp-born')).toContain('上海')
  await expect.poll(() => stored(page)).toMatchObject([
    { name: '沈知白', y: 1864, m: 11, d: 27, h: 2, mi: 0, src: 'ganzhi', place: '', np: { place: SHANGHAI.place } },
  ])
  expect(pageErrors(page)).toEqual([])
})
