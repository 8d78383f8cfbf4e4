/** The learning pages: drawings and tables that answer to thumb and keyboard. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { tap } from './user.ts'

/**
 * The caller's options come last, so a path given there replaces ?app=1. The final wait is for
 * content, not just for the active screen, because callers count and read elements at once.
 */
async function open(action: string, options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ path: '?app=1', ...options })
  await started(page)
  await tap(page, action)
  await page.locator('.screen.active > div:not(:empty)').waitFor()
  return page
}

const dialog = (page: Page) => page.locator('#app-dialog.show .ad-card')
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent)

test('from the tab to a term, a pillar and a hexagram, and back to the tab as it was', async () => {
  const page = await openPage({ path: '?app=1', without: /glossary/ })
  await started(page)
  await page.locator('.tabbar').getByRole('button', { name: '五行启蒙' }).click()
  await page.locator('.jz').getByRole('button', { name: '01 甲 子' }).click()
  // without the glossary only the nayin stays unexplained
  await expect.poll(() => page.locator('#kb-desc').innerText()).toMatch(/第 01 位[\s\S]*纳音：「海中金」$/)
  // The glossary was withheld during the first explanation. The next one, 相生, can only show its
  // title if the page asks for the glossary again after having gone without it.
  await page.unroute(/glossary/)
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: '相生 · 木火土金水循环' }).click()
  await expect.poll(() => page.locator('#kb-title').innerText()).toBe('相生')
  await page.keyboard.press('Escape')

  // a page that is left while it loads, and entered again, is drawn once
  let arrive = () => {}
  // Keeps the resolver outside the promise, so that the test decides when scripts arrive. Until
  // arrive is called, every request for a .js file hangs in the route below.
  const coming = new Promise<void>(resolve => (arrive = resolve))
  await page.route(/\.js$/, route => coming.then(() => route.continue()))
  const hexagrams = page.getByRole('button', { name: /^易经 · 六十四卦/ })
  await hexagrams.click()
  await page.goBack()
  await hexagrams.click()
  arrive()
  // A click refuses a locator that matches two elements, so this line is what fails if the page
  // was drawn once for each of the two visits.
  await page.locator('.seek').getByRole('button', { name: '3 水雷屯' }).click()
  await expect.poll(() => dialog(page).locator('h2').innerText()).toBe('屯卦 zhūn')
  expect(await dialog(page).locator('.tag').allInnerTexts()).toEqual(['第 3 卦', '坎宫', '五行 水', '纳甲 内庚外戊'])
  expect(await dialog(page).locator('.yaos li').last().innerText()).toBe('初九：磐桓，利居贞，利建侯。')
  await page.keyboard.press('Escape')
  await page.goBack()
  // The count of rows shows that the tab still has its content after the way through another
  // screen, and not only that it is active again.
  expect(await page.locator('#screen-knowledge.active .corr tbody tr').count()).toBe(23)
  expect(pageErrors(page)).toEqual([])
})

test('a drawing is one stop of the tab key, and the arrow keys go on inside it', async () => {
  const page = await open('openYijing', { path: '', width: 1280 })
  const stops = new Set<string>()
  // Forty presses are the upper limit, so the loop ends even if a drawing is never reached. The
  // set counts each drawing by its text once, however many presses stay inside it.
  for (let i = 0; i < 40; i++) {
    await page.keyboard.press('Tab')
    const walk = await page.evaluate(() => document.activeElement?.closest('[data-walk]')?.textContent)
    if (walk) stops.add(walk)
    if (stops.size === 5) break
  }
  expect(stops.size).toBe(5)
  await page.focus('.earth button')
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowUp', 'ArrowLeft', 'ArrowUp']) await page.keyboard.press(key)
  expect(await focused(page)).toBe('乾')
  await page.keyboard.press('Enter')
  await expect.poll(() => dialog(page).locator('h2').innerText()).toBe('乾卦 qián')
  await page.keyboard.press('Escape')
  // The dialog took the focus while it was open; closing it has to give it back to the button that
  // was reached by the arrows, or the reader would lose the place.
  expect(await focused(page)).toBe('乾')
})

test('a relation is drawn, and a branch tells everything that it takes part in', async () => {
  const page = await open('openGanzhiRel')
  await page.focus('.pairs button')
  // One step to the right and one down from the first button end on 庚, so the arrows follow the
  // places on the drawing and not just the order of the buttons.
  for (const key of ['ArrowRight', 'ArrowDown']) await page.keyboard.press(key)
  expect(await focused(page)).toBe('庚')
  await page.getByRole('button', { name: '三刑' }).click()
  // The four that stand alone agree with the card opened next, which names 辰午酉亥 as 自刑.
  expect(await page.locator('#dz-wheel-box .alone').count()).toBe(4)
  await page.locator('#dz-wheel-box').getByRole('button', { name: '辰' }).click()
  const card = page.locator('#dz-info')
  expect(await card.innerText()).toMatch(/土 · 阳 · 生肖龙[\s\S]*相刑\s辰午酉亥\(自刑\)/)
  await page.locator('.kinds').getByRole('button', { name: '六冲' }).click()
  // Another kind of relation redraws the wheel but must keep the chosen branch: 辰 was chosen under
  // 三刑 and is still marked under 六冲.
  expect(await page.locator('#dz-wheel-box .here').innerText()).toBe('辰')
  await page.getByRole('button', { name: '天干四冲' }).click()
  await page.locator('#tg-wheel-box').getByRole('button', { name: '戊' }).click()
  expect(await page.locator('#tg-info').innerText()).toContain('土居中央 · 无冲')
  // opened again, the page begins anew
  await tap(page, 'openGanzhiRel')
  await expect.poll(() => page.locator('.learn.active .on[data-v]').allInnerTexts()).toEqual(['天干五合', '六合'])
  expect(await card.innerText()).toBe('')
})

test('English readers find what the texts call by its reading, and terms at the head of a table explain themselves', async () => {
  const page = await open('openGanzhiRel', { lang: 'en' })
  // Finds a row by any text in it and reads it at once. Where the page may still be drawing, the
  // caller has to poll, as it does for qián below.
  const row = (text: string) => page.locator('.learn.active tr', { hasText: text }).first().innerText()
  expect(await row('mǎo')).toMatch(/^卯\s?mǎo\s+Wood\s+Yin\s+Rabbit/)
  await page.locator('.learn.active thead').getByRole('button', { name: 'Branch' }).first().click()
  await expect.poll(() => page.locator('#kb-title').innerText()).toBe('Earthly branches · 地支')
  await page.keyboard.press('Escape')
  await tap(page, 'openYijing')
  await page.locator('.bagua').waitFor()
  await expect.poll(() => row('qián')).toMatch(/^乾\s?qián\s+Heaven\s+Metal/)
  await page.locator('.seek').getByRole('button', { name: '15 Modesty' }).click()
  await expect.poll(() => dialog(page).innerText()).toMatch(/谦卦\s+qiān\s+Modesty · Hexagram 15/)
})

test('growth stages: in short, in full, one by one', async () => {
  const page = await open('openBaziJichu')
  // Counts only the table that is visible. The first call is polled because the page may still be
  // drawing; after a click on the button the change is expected at once.
  const columns = () => page.locator('.stages:visible thead [data-stage]').count()
  await expect.poll(columns).toBe(4)
  await page.getByRole('button', { name: '临官·禄' }).click()
  expect(await dialog(page).innerText()).toMatch(/十二长生 · 临官\s+又名 建禄/)
  await page.keyboard.press('Escape')
  await page.click('#bz-cs-btn')
  expect(await columns()).toBe(12)
  await page.click('#bz-cs-btn')
  // Count and label are compared together, so a button that folds the table but keeps its other
  // label fails as well.
  expect([await columns(), await page.innerText('#bz-cs-btn')]).toEqual([4, '展开十二宫全表 ▾'])
})
