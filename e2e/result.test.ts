/** The result screen: what a chart shows, and what can be changed there. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { NOON_2000, savedChart } from './charts.ts'
import { toast } from './seen.ts'
import { answer, tap } from './user.ts'

const CHART = savedChart('c1', '沈知白', NOON_2000)

/** Opens a saved chart from the list below the form. */
async function open(chart: Record<string, unknown> = {}, { storage, ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    path: '?app=1',
    ...options,
    storage: { qingwu_charts: [{ ...CHART, ...chart }], ...storage },
  })
  await openRecent(page)
  return page
}

async function openRecent(page: Page): Promise<void> {
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator('#pp-recent .rec-row').click()
  await page.locator('#pp-result .tabs').waitFor()
}

const text = (page: Page, selector: string) => page.locator(selector).innerText()
const stored = (page: Page): Promise<Record<string, unknown>> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_charts')!)[0])
/** The rows of the first table, as texts. */
const rows = (page: Page) =>
  page.$$eval('#pp-base .pillars tr', all => all.map(row => Array.from(row.children, cell => cell.textContent!)))

test('a chart shows when, where and for whom it was cast, and its pillars', async () => {
  const page = await open({ rel: '本人' })
  expect((await text(page, '.pp-head')).replace(/\s+/g, ' ')).toContain(
    '阳历：2000-01-01 12:00 · 浙江 · 杭州 真太阳时：2000-01-01 11:57:27 （东经120.15° · UTC+8 · 校正−2分33秒） 农历：冬月廿五 · 兔年 · 摩羯座',
  )
  expect((await rows(page)).slice(1, 5)).toEqual([
    ['岁年', '2000', '01', '01', '11:57'],
    ['主星', '劫财', '偏印', '元女', '比肩'],
    ['天干', '己', '丙', '戊', '戊'],
    ['地支', '卯', '子', '午', '午'],
  ])
  await page.getByRole('button', { name: '排盘说明' }).click()
  expect(await text(page, '.pp-qi-sum')).toBe('五行：火土偏旺 · 缺金')
  expect(pageErrors(page)).toEqual([])
})

test('a name is changed by a tap; one that is cut off is shown whole first', async () => {
  const page = await open()
  // the old name is selected, so that typing replaces it
  const rename = async (name: string) => {
    await page.keyboard.type(name)
    await page.keyboard.press('Enter')
  }
  await page.locator('.pp-name').click()
  await rename(' 沈  知黑 ')
  await expect.poll(() => toast(page)).toBe('已改名为「沈 知黑」')
  expect(await stored(page)).toMatchObject({ name: '沈 知黑', rev: 2 })

  const long = '一二三四五六七八九十一二三四五六七八九十'
  await page.locator('.pp-name').click()
  await rename(long)
  await page.locator('.pp-name').click()
  expect(await text(page, '.pp-nm-pop b')).toBe(long)
  // the same tap again closes it, and so does Escape
  await page.locator('.pp-name').click()
  expect(await page.locator('.pp-nm-pop').count()).toBe(0)
  await page.locator('.pp-name').click()
  await page.keyboard.press('Escape')
  expect(await page.locator('.pp-nm-pop').count()).toBe(0)
  await page.locator('.pp-name').click()
  await page.locator('.pp-nm-pop').getByRole('button', { name: '改名' }).click()
  await rename('沈知白')
  expect(await text(page, '#pp-name-t')).toBe('沈知白')
})

test('another gender turns the luck pillars round, and waits to be saved', async () => {
  const page = await open()
  const flip = async () => {
    await page.locator('.sexseal').click()
    await answer(page, '确定更改')
  }
  const luck = () => page.$eval('#pp-detail', pane => /大运·.行/.exec(pane.textContent!)?.[0])
  await expect.poll(luck).toBe('大运·顺行')
  await flip()
  await expect.poll(() => toast(page)).toBe('已改为「乾造」，点「保存」生效')
  expect((await rows(page))[2]).toContain('元男')
  await expect.poll(luck).toBe('大运·逆行')
  expect((await stored(page)).gender).toBe(0)
  await flip()
  await expect.poll(() => toast(page)).toBe('已改为「坤造」')
})

test('a single chart can follow the clock', async () => {
  // at 23:02 the Sun over Ürümqi is two hours behind the clock: another day, another hour
  const page = await open({ h: 23, mi: 2, prov: '新疆', place: '乌鲁木齐|87.62|8|0|Asia/Shanghai' })
  await page.getByRole('button', { name: '排盘说明' }).click()
  const pin = page.getByRole('switch', { name: '本盘采用真太阳时' })
  await pin.click()
  await expect.poll(() => toast(page)).toBe('本盘已改为按钟表时间排盘 · 日柱、时柱有变化')
  expect(await text(page, '.pp-tst')).toContain('钟表时间：23:02')
  expect(await text(page, '#pp-info')).toContain('本盘单独设置：按钟表时间（全站默认：按真太阳时）')
  expect(await stored(page)).toMatchObject({ tstMode: 'clock', rev: 2 })
  await pin.click()
  await expect.poll(() => toast(page)).toContain('按真太阳时')
  expect(await stored(page)).not.toHaveProperty('tstMode')
})

test('without the hour three pillars are left', async () => {
  const page = await open({ hu: true, y: 2024, m: 2, d: 4 })
  const table = await rows(page)
  expect(table.map(row => row[4])).toEqual(['时柱未知', ...table.slice(1).map(() => '—')])
  await page.getByRole('button', { name: '排盘说明' }).click()
  // spring began on that day
  expect(await text(page, '#pp-info')).toContain('交节当日')
  expect(await page.getByRole('switch', { name: '本盘采用真太阳时' }).count()).toBe(0)
})

test('a swipe changes the tab when it is long enough and begins well inside the page', async () => {
  const page = await open()
  const tab = () => page.getAttribute('#pp-panes', 'data-tab')
  const swipe = (from: number, to: number, on = '#pp-panes .pillars') =>
    page.evaluate(
      ([x1, x2, selector]) => {
        const target = Array.from(document.querySelectorAll<HTMLElement>(selector)).find(el => el.offsetParent)!
        const at = (x: number) => [new Touch({ identifier: 1, target, clientX: x, clientY: 300 })]
        const send = (type: string, x: number) =>
          target.dispatchEvent(
            new TouchEvent(type, { bubbles: true, touches: type === 'touchend' ? [] : at(x), changedTouches: at(x) }),
          )
        send('touchstart', x1)
        send('touchmove', (x1 + x2) / 2)
        send('touchmove', x2)
        send('touchend', x2)
      },
      [from, to, on] as const,
    )
  // a tap on the one that is shown moves nothing
  await page.locator('#pp-result [role=tab].on').click()
  expect(await page.locator('#pp-base').evaluate(pane => pane.getAnimations().length)).toBe(0)
  await swipe(200, 141)
  expect(await tab()).toBe('base')
  await swipe(380, 200)
  expect(await tab()).toBe('base')
  await swipe(200, 140)
  expect(await tab()).toBe('detail')
  await page.locator('#pp-dayun').waitFor()
  await swipe(200, 300, '.strip button')
  expect(await tab()).toBe('detail')
  // the next chart opens on the same tab
  await page.reload()
  await openRecent(page)
  expect(await tab()).toBe('detail')
  expect(pageErrors(page)).toEqual([])
})

test.each(['zh', 'tw', 'en'] as const)('nothing is cut on a narrow phone (%s)', async lang => {
  const place = { prov: '新疆', place: '克孜勒苏|76.17|8|0|Asia/Shanghai', dist: '阿合奇县|78.45' }
  const page = await open(
    { ...place, name: 'Wolfeschlegelsteinhausen', rel: '家人' },
    { width: 320, height: 568, lang },
  )
  await page.locator('.pp-info-btn').click()
  for (const tab of ['base', 'detail']) {
    await page.locator(`[role=tab][data-v=${tab}]`).click()
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(320)
    // the tab slides in, and lines are fitted again with late fonts
    await page.waitForTimeout(400)
    const cut = await page.$$eval('#pp-result *', all =>
      all
        .filter(el => (el as HTMLElement).offsetParent && !el.closest('.strip, .leaf'))
        .filter(el => el.getBoundingClientRect().right > innerWidth + 0.5)
        .map(el => el.id || el.className || el.tagName),
    )
    expect(cut).toEqual([])
  }
})
