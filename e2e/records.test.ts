/** The records screen: finding a saved chart again, and what can be done with it from its row. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { NOON_2000, savedChart } from './charts.ts'
import { activeScreen, stored, toast } from './seen.ts'
import { answer } from './user.ts'

const chart = (id: string, name: string, more: object = {}) => savedChart(id, name, { ...NOON_2000, ...more })
/**
 * The falling updatedAt (3, 2, 1) puts them on the screen in the order they have here. The second
 * has a date of its own, the third a tag and a name that would be markup if it were not escaped.
 */
const THREE = [
  chart('c1', '沈知白', { updatedAt: 3 }),
  chart('c2', '首页', { updatedAt: 2, y: 1968, m: 9, d: 14 }),
  chart('c3', 'Émile <b>', { updatedAt: 1, rel: '朋友' }),
]

/**
 * Storage is taken out of the options and merged key by key: a test that gives its own
 * qingwu_charts replaces the three charts but keeps the qw_site entry. A path in the options
 * replaces the one here.
 */
async function open({ storage, ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    path: '?app=1#records',
    ...options,
    storage: { qw_site: { auth: { guestApp: true } }, qingwu_charts: THREE, ...storage },
  })
  await started(page)
  return page
}

const names = (page: Page) => page.locator('.screen.active .rec-row .nm > b').allInnerTexts()
/**
 * hasText looks for a part of the row's text, so "Émile" is enough for "Émile <b>". The part must
 * fit one row, since clicks and measurements refuse a locator that matches several.
 */
const row = (page: Page, name: string) => page.locator('.screen.active .rec-row', { hasText: name })
const focused = (page: Page) => page.evaluate(() => document.activeElement!.textContent!.trim().replace(/\s+/g, ' '))

/** Presses a key until the focus stands on this word. */
async function reach(page: Page, key: string, word: string): Promise<void> {
  // A button that shows a mark and no word is known by its label, so the text and the label of the
  // focused element are both compared, each as a whole.
  const there = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label') ?? '')
  // Gives up after 12 presses without an error; the expectation that follows in the test is what
  // fails then.
  for (let i = 0; i < 12 && ![await focused(page), await there()].includes(word); i++) await page.keyboard.press(key)
}

/** Moves a finger over a row by so many px. */
async function swipe(page: Page, name: string, dx: number, dy = 4): Promise<void> {
  // Playwright's own touch can tap but not drag, so the touch events go to the browser through its
  // debugging protocol.
  const finger = await page.context().newCDPSession(page)
  await row(page, name).scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await row(page, name).boundingBox())!
  let clock = Date.now() / 1000
  // Moves from the middle of the row in quarters: a dx of 100 puts the finger at 0, 25, 50, 75 and
  // 100 px. With 0.016 s between events, the six of them span 0.08 s. The end has no touch points,
  // because the finger has left the glass.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      // in a clock of its own, so that it is quick on a busy machine too
      timestamp: (clock += 0.016),
      touchPoints:
        part === undefined ? [] : [{ x: x + width / 2 + (dx * part) / 4, y: y + height / 2 + (dy * part) / 4 }],
    })
  await touch('touchStart', 0)
  for (const part of [1, 2, 3, 4]) await touch('touchMove', part)
  await touch('touchEnd')
}

test('a chart is found by name, pinyin and pillars, and opened', async () => {
  const page = await open({ lang: 'en' })
  // names are nobody's to translate or to run
  expect(await names(page)).toEqual(['沈知白', '首页', 'Émile <b>'])
  const field = page.locator('#rec-search')
  // In turn: the first letters of the pinyin, the whole pinyin, a name in small letters, a part of
  // a tag, and two pillars written together. The pillars find the two charts that share NOON_2000
  // and leave out the one with another date.
  for (const [query, found] of [
    ['SZ', ['沈知白']],
    ['shouye', ['首页']],
    ['émile', ['Émile <b>']],
    ['朋', ['Émile <b>']],
    ['丙子戊午', ['沈知白', 'Émile <b>']],
  ] as const) {
    await field.fill(query)
    await expect.poll(() => names(page), { message: query }).toEqual(found)
  }
  // The space at the end must not count, or nothing would be found.
  await field.fill('首页 ')
  await expect.poll(() => page.locator('#rec-count').innerText()).toBe('1 of 3')
  await field.fill('黄历')
  await expect.poll(() => page.locator('#rec-none b').innerText()).toBe('No match for "黄历".')
  await page.getByRole('button', { name: 'Clear' }).click()
  await expect.poll(() => names(page)).toHaveLength(3)
  await row(page, '首页').click()
  expect([await activeScreen(page), await page.locator('#pp-name-t').innerText()]).toEqual([
    'screen-paipan-result',
    '首页',
  ])
  await page.locator('.screen.active [data-tap=goBack]').click()
  expect(await activeScreen(page)).toBe('screen-records')
  expect(pageErrors(page)).toEqual([])
})

test('a finger uncovers what can be done with a chart', async () => {
  const page = await open()
  await swipe(page, '首页', 100)
  await page.getByRole('button', { name: '星标' }).tap()
  await expect.poll(() => toast(page)).toBe('已加星标，置顶显示')
  // The star outranks the time of change: this chart has an updatedAt of 2 and still stands before
  // the one with 3.
  expect(await names(page)).toEqual(['首页', '沈知白', 'Émile <b>'])

  // up and down moves the page
  await swipe(page, '沈知白', 60, 50)
  // 60 px across against 50 px down is too slanting to count as a swipe, although it goes further
  // across than down.
  expect(await page.locator('.rec-acts').count()).toBe(0)
  await swipe(page, '沈知白', -100)
  // the next tap only closes the row, the one after that opens a chart
  await row(page, 'Émile').tap()
  await expect.poll(() => page.locator('.rec-acts').count()).toBe(0)
  expect(await activeScreen(page)).toBe('screen-records')
  // The tap before has closed the row, so its buttons have to be uncovered anew.
  await swipe(page, '沈知白', -100)
  await page.getByRole('button', { name: '修改' }).tap()
  expect(await page.locator('#pp-edit-banner').innerText()).toContain('正在修改：沈知白')

  // the list below the form is no other
  await swipe(page, 'Émile', -100)
  // Names match in part by default, and 最近删除 contains 删除 as well; exact keeps to the button of the
  // row.
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await answer(page, '删除')
  await expect.poll(() => names(page)).toEqual(['首页', '沈知白'])
  // and the form no longer edits a chart that is gone
  expect(await page.locator('#pp-edit-banner').isVisible()).toBe(true)
  // Now the chart that the form is editing goes, while the deletion before was of another one and
  // had to leave the banner alone.
  await swipe(page, '沈知白', -100)
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await answer(page, '删除')
  await expect.poll(() => page.locator('#pp-edit-banner').isVisible()).toBe(false)
  expect(pageErrors(page)).toEqual([])
})

test('a finger that rests on a chart opens its menu, and on a mark tells what it means', async () => {
  const page = await open()
  const finger = await page.context().newCDPSession(page)
  // The finger stays down until the thing it should open is there, so no holding time has to be
  // guessed. It must be lifted afterwards, or the next touch would begin with one still on the
  // glass.
  const rest = async (selector: string, opens: string) => {
    const { x, y, width, height } = (await row(page, '首页').locator(selector).boundingBox())!
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    await page.locator(opens).waitFor()
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  await rest('.mk', '#app-toast.show')
  await expect.poll(() => toast(page)).toBe('只存本机（未开云端备份）')
  await rest('.nm > b', '#rec-cm.show')
  await page.getByRole('menuitem', { name: '星标' }).tap()
  expect((await names(page))[0]).toBe('首页')
  // Lifting the finger after the long press must not count as a tap that opens the chart.
  expect(await activeScreen(page)).toBe('screen-records')
})

test('a deleted chart can be had back, also when it was the last', async () => {
  const page = await open({ storage: { qingwu_charts: THREE.slice(0, 1) } })
  await swipe(page, '沈知白', -100)
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  // Cancelling keeps the chart but also ends the swipe, which is why the row is swiped again
  // before the real deletion.
  await answer(page, '取消')
  expect(await names(page)).toEqual(['沈知白'])
  await swipe(page, '沈知白', -100)
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await answer(page, '删除')
  await expect.poll(() => page.locator('#rec-none').innerText()).toContain('还没有保存的时间局。')
  await page.getByRole('button', { name: '最近删除' }).tap()
  await answer(page, '恢复')
  await expect.poll(() => names(page)).toEqual(['沈知白'])
})

test('the keyboard reaches the same, and stays where it was', async () => {
  const page = await open({ width: 1280, height: 800, path: '?app=0#records' })
  await row(page, '首页').getByRole('button').first().focus()
  await page.keyboard.press('Shift+F10')
  expect(await focused(page)).toBe('打开')
  // From the first entry the arrow up goes round to the last one.
  await page.keyboard.press('ArrowUp')
  expect(await focused(page)).toBe('删除')
  await page.keyboard.press('Escape')
  expect(await focused(page)).toContain('首页')
  await page.keyboard.press('Shift+F10')
  await reach(page, 'ArrowDown', '星标')
  await page.keyboard.press('Enter')
  // The star moves the chart to the top on the screen only; in the storage c2 keeps its second
  // place, with rev at 2 after this one change.
  expect((await stored(page))[1]).toMatchObject({
    id: 'c2',
    fav: true,
    rev: 2,
  })
  expect(await focused(page)).toContain('首页')

  // the bar of a row follows it
  await reach(page, 'Tab', '删除')
  await page.keyboard.press('Enter')
  await answer(page, '删除')
  await expect.poll(() => names(page)).toEqual(['沈知白', 'Émile <b>'])
  // The focused row is gone, so the focus has to pass to the chart that moved up into its place.
  // Enter then opens that one, which shows that the focus is on something that works.
  expect(await focused(page)).toContain('沈知白')
  await page.keyboard.press('Enter')
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan-result')
})

test('a mouse has a bar and a menu', async () => {
  const page = await open({ width: 1280, height: 800 })
  // who clicks at once means the row, wherever that is
  const { x, y, width, height } = (await row(page, '首页').boundingBox())!
  // Goes straight to a point at 70 % of the width and presses, with no rest on the row first,
  // unlike the hover further down that brings up the bar.
  await page.mouse.click(x + width * 0.7, y + height / 2)
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan-result')
  await page.locator('.screen.active [data-tap=goBack]').click()
  await row(page, '首页').hover()
  await page.getByRole('toolbar').getByRole('button', { name: '修改' }).click()
  expect(await page.locator('#pp-edit-banner').innerText()).toContain('正在修改：首页')
  // scrolling would close the menu
  await row(page, 'Émile').scrollIntoViewIfNeeded()
  await row(page, '沈知白').click({ button: 'right' })
  // beside the menu a press closes it, and opens nothing
  await row(page, 'Émile').click({ position: { x: 5, y: 5 } })
  // Both are read together: the menu is gone, and the form is still the active screen, so the
  // press that closed the menu did not go through to the row below it.
  expect([await page.getByRole('menu', { name: '记录操作' }).count(), await activeScreen(page)]).toEqual([
    0,
    'screen-paipan',
  ])
  await row(page, '沈知白').click({ button: 'right' })
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: '管理记录 · 导入导出 · 最近删除 ›' }).click()
  expect(await page.locator('.tabbar .on').innerText()).toBe('记录')
  await row(page, '沈知白').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '打开' }).click()
  expect(await page.locator('#pp-name-t').innerText()).toBe('沈知白')
  expect(pageErrors(page)).toEqual([])
})

test('filters narrow the list, say what they hide, and go again', async () => {
  const page = await open()
  await page.locator('#rec-fbtn').tap()
  const dialog = page.locator('#app-dialog')
  await dialog.getByRole('button', { name: '朋友' }).tap()
  // The dialog counts along with each choice, before it is confirmed.
  expect(await dialog.innerText()).toContain('符合 1 / 3 条')
  // The two filters have to hold together. One chart is a friend's and none has a star, so nothing
  // is left.
  await dialog.getByRole('button', { name: '星标' }).tap()
  await answer(page, '完成')
  expect(await page.locator('#rec-none').innerText()).toContain('没有符合这个筛选的记录。')
  await page.getByRole('button', { name: '移除筛选：星标' }).tap()
  expect(await names(page)).toEqual(['Émile <b>'])
  expect(await page.locator('#rec-none').innerText()).toContain('筛选隐藏了 2 条')
  // they outlast another screen, and a search comes on top
  await page.click('.tabbar [data-tab="home"]')
  await page.click('.tabbar [data-tab="records"]')
  expect(await page.locator('#rec-fbtn').innerText()).toContain('1')
  // In the day pillar alone the name is not looked at, so "émile" finds nothing although the
  // filter lets that very chart through.
  await page.locator('#rec-scope').tap()
  await answer(page, '日柱')
  await page.locator('#rec-search').fill('émile')
  await expect.poll(() => names(page)).toEqual([])
  // One button takes back the filter, the search and its scope together; with any of them left the
  // three charts would not all show, or the field would not be empty.
  await page.getByRole('button', { name: '显示全部 3 条' }).tap()
  await expect.poll(() => names(page)).toHaveLength(3)
  expect([await page.locator('#rec-search').inputValue(), await page.locator('#rec-scope').innerText()]).toEqual([
    '',
    '全局',
  ])
  expect(pageErrors(page)).toEqual([])
})

test('many charts are tagged, starred and deleted at once, and found again', async () => {
  const page = await open()
  const toggle = (name: string) => row(page, name).getByRole('checkbox').tap()
  await page.locator('#rec-selbtn').tap()
  await toggle('首页')
  await toggle('Émile')
  await page.getByRole('button', { name: '标记', exact: true }).tap()
  const apply = page.locator('#app-dialog').getByRole('button', { name: '应用' })
  // With nothing chosen in the dialog there is nothing to apply.
  await expect.poll(() => apply.isDisabled()).toBe(true)
  await answer(page, '家人')
  await page.getByRole('checkbox', { name: '保留原有标记，只添加' }).tap()
  await answer(page, '加星标')
  await apply.tap()
  await expect.poll(() => toast(page)).toBe('已更新 2 条')
  const [, second, third] = await stored(page)
  // The chart without a tag gets 家人 as its first. The one that had 朋友 keeps it in rel and has the
  // new tag added behind it in rels, because the existing tags were to be kept.
  expect(second).toMatchObject({ rel: '家人', fav: true, rev: 2 })
  expect(third).toMatchObject({ rel: '朋友', rels: ['朋友', '家人'], fav: true, rev: 2 })

  // what a search hides is not chosen any more
  await page.locator('#rec-search').fill('首页')
  const bar = page.locator('#rec-batch')
  await expect.poll(() => bar.innerText()).toContain('已选 2 条，其中 1 条没有显示')
  // The first tap finds the one visible row chosen and clears the choice, including the chart that
  // the search hides. The second chooses what is visible, which is one chart, so the deletion
  // below cannot reach the hidden one.
  for (const count of [0, 1]) {
    await bar.getByRole('button', { name: '全选 / 全不选' }).tap()
    await expect.poll(() => bar.innerText()).toContain(`已选 ${count} 条`)
  }
  await page.getByRole('button', { name: '删除', exact: true }).tap()
  await answer(page, '删除')
  await expect.poll(() => toast(page)).toBe('已删除 1 条，可在「最近删除」找回')
  // whoever goes on choosing can tap the bar meanwhile
  const { y, height } = (await page.locator('#app-toast').boundingBox())!
  // The lower edge of the message has to lie above the upper edge of the bar.
  expect(y + height).toBeLessThan((await bar.boundingBox())!.y)
  expect((await stored(page)).map(({ id }) => id)).toEqual(['c1', 'c3'])
  await page.getByRole('button', { name: '完成', exact: true }).first().tap()
  await page.getByRole('button', { name: '最近删除' }).tap()
  await answer(page, '恢复')
  await expect.poll(async () => (await stored(page)).length).toBe(3)
  expect(pageErrors(page)).toEqual([])
})

test('the tags of one chart', async () => {
  const page = await open({ width: 1280, height: 800 })
  await row(page, 'Émile').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '标记分类' }).click()
  await answer(page, '本人')
  // another tab writes meanwhile: the list behind the dialog follows, and a tag that was given there stays
  await page.evaluate(() => {
    localStorage.qingwu_charts = localStorage.qingwu_charts.replace('首页', '末页').replace('朋友', '家人')
    // A window gets no storage event for what it writes itself, so the event that another tab
    // would cause is sent by hand.
    window.dispatchEvent(new StorageEvent('storage', { key: 'qingwu_charts', storageArea: localStorage }))
  })
  await expect.poll(() => names(page)).toContain('末页')
  await answer(page, '确定')
  // The dialog was opened while the tag was still 朋友. Confirming adds 本人 to what is stored now,
  // which is 家人, and does not bring the old tag back.
  await expect.poll(() => toast(page)).toBe('已标记：本人、家人')
  expect((await stored(page))[2]).toMatchObject({
    rel: '本人',
    rels: ['本人', '家人'],
  })
  await page.locator('#rec-sort').click()
  await answer(page, '关系分组')
  // A chart with two tags stands in both groups, so three charts make four rows here.
  expect(await page.locator('.grp').allInnerTexts()).toEqual(['本人\n1', '家人\n1', '未标记\n2'])
})

test('thousands of charts are drawn as they come into sight', async () => {
  // The names run 王0, 李1, 张2, 王3 and so on, and -i as the time keeps the screen in the order of
  // the array.
  const many = Array.from({ length: 2000 }, (_, i) =>
    chart(`c${i}`, `${'王李张'.charAt(i % 3)}${i}`, { updatedAt: -i }),
  )
  const page = await open({ storage: { qingwu_charts: many } })
  const drawn = () => page.locator('.rec-row').count()
  expect(await drawn()).toBeLessThan(100)
  await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight / 2))
  // Asks which row lies under a fixed point of the window, wherever the page is scrolled to.
  const inSight = () =>
    page.evaluate(() => document.elementFromPoint(100, 400)?.closest('.rec-row')?.querySelector('b')?.textContent)
  await expect.poll(inSight).toBeTruthy()
  // a star takes its chart to the top and leaves the page where it is
  const before = (await inSight())!
  await swipe(page, before, 100)
  await page.getByRole('button', { name: '星标' }).tap()
  // The starred chart leaves its place for the top, so those before it move down by one and the
  // point shows its former neighbour above: after a star for 李1000 that is 王999.
  await expect.poll(inSight).toBe(many[many.findIndex(({ name }) => name === before) - 1]!.name)
  expect(await drawn()).toBeLessThan(200)

  await page.evaluate(() => window.scrollTo(0, 0))
  await page.locator('#rec-sort').tap()
  await answer(page, '姓名 A–Z')
  await page.locator('#rec-idx').getByRole('button', { name: 'W' }).tap()
  const { y, height } = (await page.locator('.screen.active .topbar').boundingBox())!
  // The heading must come to rest below the bar at the top, not hidden behind it.
  expect(Math.round((await page.locator('h2', { hasText: 'W' }).boundingBox())!.y)).toBeGreaterThanOrEqual(y + height)
  await page.reload()
  await started(page)
  expect(await page.getByRole('button', { name: '排序：姓名 A–Z' }).count()).toBe(1)
  // the table by which names are sorted comes a moment later
  const others = async () => (await names(page)).filter(name => name !== before)
  await expect.poll(async () => (await others()).slice(0, 2)).toEqual(['李1', '李10'])
})

test('the way back from a chart leads to its place in the list', async () => {
  const many = Array.from({ length: 40 }, (_, i) => chart(`m${i}`, `记录${i}`, { updatedAt: 100 - i }))
  const page = await open({ storage: { qingwu_charts: many } })
  await row(page, '记录9').waitFor()
  await page.evaluate(() => window.scrollTo(0, 1200))
  await page.waitForFunction(() => document.querySelectorAll('#rec-list .rec-row').length > 20)
  const name = await page.evaluate(() => {
    const rows = Array.from(document.querySelectorAll<HTMLElement>('#rec-list .rec-in'))
    // Takes the first row that begins more than 200 px down. The click is made inside the page,
    // because Playwright's own might scroll the row into view first and change the 1200 that is
    // checked later.
    const seen = rows.find(el => el.getBoundingClientRect().top > 200)!
    seen.click()
    return seen.querySelector('b')!.textContent!
  })
  await page.locator('#pp-name-t', { hasText: name }).waitFor()
  await page.click('#screen-paipan-result [data-tap="goBack"]')
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(1200)
  // a tab begins at its top
  await page.click('.tabbar [data-tab="home"]')
  await page.click('.tabbar [data-tab="records"]')
  expect(await page.evaluate(() => window.scrollY)).toBe(0)
})
