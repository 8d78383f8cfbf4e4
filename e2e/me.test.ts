/*
 * Drives a browser through the Me screen and the floating button, and checks what a user would
 * see: colours, language, the active screen, toasts, and the button's place and menu. Each test
 * opens its own page through open or openMe, which wait for started before anything is touched.
 * Tests that need the button on a narrow page call toEnd first, because it carries the class away
 * until the page has been scrolled down. Saved settings for the button are handed in as storage
 * when the page opens, so they are there from its first start.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { activeScreen, toast } from './seen.ts'

const app: PageOptions = { path: '?app=1' }
const FAB = '#qw-fab [data-fab="pp"]'

/**
 * The options replace the default and are not merged with it: a caller who wants app mode together
 * with something else has to spread app into them.
 */
async function open(options: PageOptions = app): Promise<Page> {
  const page = await openPage(options)
  await started(page)
  return page
}

async function openMe(options: PageOptions = app): Promise<Page> {
  const page = await open(options)
  await page.click('[data-tab="me"]')
  return page
}

/** Scrolls to the end of the page, where the floating button is. */
async function toEnd(page: Page): Promise<void> {
  // home's last cards come late, and only while it is seen
  const cards = page.locator('#home-mods .ct-card, html:not(.app-mode) #home-mods .tile')
  // Only the cover has these cards. On another screen the wait would run into its timeout, and
  // without it the cards could lengthen the page after the scroll, so that its end was no longer
  // the end.
  if (await page.locator('#screen-cover.active').count()) await cards.last().waitFor({ state: 'attached' })
  // Each poll scrolls again, so a page that has grown in the meantime is followed to its new end.
  const isThere = () =>
    page.evaluate(async () => {
      // Far more than the page is high; the browser stops at the end.
      window.scrollTo(0, 99_999)
      // it finds its place soon after the picture in which the page has moved
      await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
      await new Promise(done => setTimeout(done, 80))
      return !document.getElementById('qw-fab')!.classList.contains('away')
    })
  await expect.poll(isThere).toBe(true)
}

/**
 * A data attribute that is not set reads as undefined, so expecting theme: undefined means that
 * the root element carries no data-theme.
 */
const look = (page: Page) =>
  page.evaluate(() => {
    const { theme, palette, mix } = document.documentElement.dataset
    const bars = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')?.content
    return { theme, palette, mix, bars }
  })

test('colours are chosen on Me, hold at once and after a reload', async () => {
  // Dark is asked for so that an automatic theme can be told from the paper one by the bars:
  // '#1c1b17' against '#eff2f6'.
  const page = await openMe({ ...app, dark: true })
  await page.click('[data-v="paper"]')
  await page.click('[data-pal="water"]')
  const light = { theme: 'paper', palette: 'water', bars: '#eff2f6' }
  // the bars follow the page
  await expect.poll(() => look(page)).toMatchObject(light)
  await expect.poll(() => toast(page)).toBe('主题色 · 水')
  await page.reload()
  await started(page)
  await expect.poll(() => look(page)).toMatchObject(light)

  await page.click('[data-tab="me"]')
  await page.click('[data-pal="mix"]')
  await page.click('[data-mix-id="jinxiu"]')
  // Read once and not polled, since the choice has to hold as soon as the click is done.
  expect(await look(page)).toMatchObject({ palette: 'mix', mix: 'jinxiu' })
  // the mixes fold away, and what was chosen stays
  await page.click('[data-pal="mix"]')
  expect(await page.isVisible('#home-mix-row')).toBe(false)
  expect(await look(page)).toMatchObject({ palette: 'mix' })

  // This button sits among the themes but sets a palette: the theme goes back to automatic.
  // Choosing wood afterwards changes the palette alone, and the automatic theme stays pressed.
  await page.click('[data-v="jieqi"]')
  await expect.poll(() => look(page)).toMatchObject({ theme: undefined, palette: 'jieqi', bars: '#1c1b17' })
  await page.click('[data-pal="wood"]')
  expect(await look(page)).toMatchObject({ theme: undefined, palette: 'wood' })
  expect(await page.getAttribute('[data-v="auto"]', 'aria-pressed')).toBe('true')
  expect(pageErrors(page)).toEqual([])
})

test('the controls exist once, however often Me is drawn', async () => {
  const page = await openMe()
  await page.click('[data-tab="home"]')
  await page.click('[data-tab="me"]')
  for (const control of ['theme', 'palette', 'lang', 'fabsz']) {
    // One list checks two things: a second copy of the row would add an entry, and a row left
    // behind on home would give false.
    expect(await page.$$eval(`#home-${control}-row`, rows => rows.map(row => !!row.closest('#me-body')))).toEqual([
      true,
    ])
  }
})

test('a web page has them back when the user returns from Me', async () => {
  const fab = { ver: 1, style: 'panel', items: ['me'] }
  const page = await open({ path: '', storage: { qw_site: { fab } } })
  // The ids are kept in page order, so the comparison at the end also notices rows that come back
  // in the wrong order.
  const rows = () => page.$$eval('#home-set > .row', all => all.map(row => row.id))
  const before = await rows()
  await toEnd(page)
  await page.click(FAB)
  await page.click('[data-entry="me"]')
  await page.waitForSelector('#me-body #home-theme-row')
  await page.click('#screen-me [data-screen="screen-cover"], #screen-me [data-tap="tabHome"]')
  expect([await activeScreen(page), await rows()]).toEqual(['screen-cover', before])
})

test('a change of language comes back to Me, and from there back to home', async () => {
  const page = await openMe()
  await page.click('.screen.active [data-lg="en"]')
  // The language is awaited before started, which might otherwise be answered by the page as it
  // was before the change.
  await page.waitForFunction(() => document.documentElement.lang === 'en')
  await started(page)
  expect(await activeScreen(page)).toBe('screen-me')
  expect(await page.textContent('#me-theme-wrap > div')).toBe('Appearance')
  expect(await page.getAttribute('[data-tab="me"]', 'aria-current')).toBe('page')
  await page.click('[data-tab="home"]')
  expect(await activeScreen(page)).toBe('screen-cover')
  expect(pageErrors(page)).toEqual([])
})

describe('the floating button', () => {
  // Gives the top left corner of the button in whole pixels, after a pause in which a movement can
  // come to its end.
  const place = async (page: Page) => {
    await page.waitForTimeout(300)
    const box = (await page.$('#qw-fab').then(button => button!.boundingBox()))!
    return [Math.round(box.x), Math.round(box.y)]
  }

  test('stays where it was put beside the column', async () => {
    const page = await open({ ...app, width: 1280 })
    expect(await place(page)).toEqual([1220, 718])
    // The pointer takes hold 20 px right of the corner and 26 px below it. Let go at (120, 320),
    // the corner would be at (100, 294); the button keeps the height and goes to the near edge,
    // which gives (4, 294).
    await page.mouse.move(1240, 744)
    await page.mouse.down()
    await page.mouse.move(700, 500, { steps: 4 })
    await page.mouse.move(120, 320)
    await page.mouse.up()
    expect(await place(page)).toEqual([4, 294])
    expect(await activeScreen(page)).toBe('screen-cover')
    await page.reload()
    await started(page)
    expect(await place(page)).toEqual([4, 294])
    await page.setViewportSize({ width: 1280, height: 400 })
    // The lowest corner lies 126 px above the bottom edge: 844 - 126 = 718 and 400 - 126 = 274.
    // The chosen 294 is too low for the small window but must not be overwritten, as it returns
    // with the height.
    expect(await place(page)).toEqual([4, 274])
    await page.setViewportSize({ width: 1280, height: 844 })
    expect(await place(page)).toEqual([4, 294])
  })

  test('on a phone waits below the last line, and makes room for what comes there', async () => {
    const page = await open()
    const shown = () => page.isVisible('#qw-fab')
    await expect.poll(shown).toBe(false)
    await toEnd(page)
    // A control appears in the corner where the button rests. Nobody scrolls, so the button has to
    // notice the change by itself.
    await page.$eval('.screen.active', screen => {
      const style = 'position:fixed; right:0; bottom:80px; width:40px; height:40px'
      screen.insertAdjacentHTML('beforeend', `<button id="late" style="${style}"></button>`)
    })
    await expect.poll(shown).toBe(false)
  })

  test('is dragged with a finger; a finger that hardly moves is a tap', async () => {
    const page = await open()
    await toEnd(page)
    // Playwright's own touchscreen can only tap; a drag needs touch events sent through the
    // DevTools protocol.
    const finger = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [number, number][]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y]) => ({ x, y })) })
    await touch('touchStart', [350, 740])
    await touch('touchMove', [200, 600])
    await touch('touchMove', [120, 500])
    // The finger has gone 230 px left and 240 px up, and so has the corner, from (330, 718).
    expect(await place(page)).toEqual([100, 478])
    await touch('touchEnd')
    // there it would lie on a card
    expect(await place(page)).toEqual([4, 718])
    expect(await activeScreen(page)).toBe('screen-cover')
    // A way of 3 and 2 px does not count as a drag, so the button does what a tap does and opens
    // its screen.
    await touch('touchStart', [30, 740])
    await touch('touchMove', [33, 742])
    await touch('touchEnd')
    await page.waitForFunction(() => document.querySelector('.screen.active')?.id === 'screen-paipan')
  })

  test('opens its menu, which works from the keyboard', async () => {
    // The word constructor is a property that every plain object inherits. Looked up carelessly it
    // would seem to be a known entry; the menu must show three rows, not four.
    const items = ['paipan', 'constructor', 'me', 'records']
    const fab = { ver: 1, style: 'panel', items }
    const page = await open({ ...app, storage: { qw_site: { fab } } })
    const focused = () => page.evaluate(() => document.activeElement?.textContent)
    await toEnd(page)
    await page.focus(FAB)
    await page.keyboard.press('Enter')
    expect(await page.$$eval('#qw-fab-panel button', rows => rows.map(row => row.textContent))).toEqual([
      '排盘',
      '我的',
      '记录',
    ])
    expect(await focused()).toBe('排盘')
    // Up from the first row goes round to the last.
    await page.keyboard.press('ArrowUp')
    expect(await focused()).toBe('记录')
    await page.keyboard.press('Escape')
    await page.waitForSelector('#qw-fab-panel', { state: 'hidden' })
    // Escape gives the focus back to the button, so the next Enter opens the menu again.
    expect(await focused()).toBe('快捷')
    await page.keyboard.press('Enter')
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    await page.waitForFunction(() => document.querySelector('.screen.active')?.id === 'screen-me')
    expect(await page.isVisible('#qw-fab-panel')).toBe(false)
    expect(pageErrors(page)).toEqual([])
  })

  test('a tap beside the menu closes it and presses nothing', async () => {
    const fab = { ver: 1, style: 'panel', items: ['paipan', 'me'] }
    const page = await open({ ...app, storage: { qw_site: { fab } } })
    await toEnd(page)
    await page.tap(FAB)
    await page.locator('#qw-fab-panel.in').waitFor()
    await page.tap('.tabbar [data-tab="learn"]')
    await page.waitForSelector('#qw-fab-panel', { state: 'hidden' })
    expect(await activeScreen(page)).toBe('screen-cover')
    await page.waitForTimeout(400) // longer than a double tap
    // The same tap now works: closing the menu costs one tap and no more.
    await page.tap('.tabbar [data-tab="learn"]')
    await expect.poll(() => activeScreen(page)).toBe('screen-knowledge')
  })

  test('with a mouse no later click is lost, whatever has closed the menu', async () => {
    const fab = { ver: 1, style: 'panel', items: ['paipan', 'me'] }
    const page = await open({ ...app, width: 1280, storage: { qw_site: { fab } } })
    await toEnd(page)
    await page.click(FAB)
    await page.locator('#qw-fab-panel.in').waitFor()
    // A right click closes the menu but is followed by no click event. A guard still waiting to
    // swallow one would take the click on the tab below.
    await page.mouse.click(30, 300, { button: 'right' })
    await page.waitForSelector('#qw-fab-panel', { state: 'hidden' })
    await page.click('.tabbar [data-tab="learn"]')
    await expect.poll(() => activeScreen(page)).toBe('screen-knowledge')
  })

  test('is switched off on Me, keeps its side when it grows, and makes room for typing', async () => {
    const page = await openMe()
    await page.click('#me-fabsz-wrap [data-v="l"]')
    await toEnd(page)
    // The corner moves from 330 to 322, so the button grows to the left and keeps to its right
    // side.
    expect((await place(page))[0]).toBe(322)
    await page.click('#me-body [data-k="qw_fab"]')
    await expect.poll(() => toast(page)).toBe('快捷浮窗已关闭')
    expect(await page.isVisible('#qw-fab')).toBe(false)
    // The size can be chosen while the button is off; the toast then says that it takes effect
    // later.
    await page.click('#me-fabsz-wrap [data-v="s"]')
    await expect.poll(() => toast(page)).toBe('已保存，打开快捷浮窗后生效')
    await page.click('#me-body [data-k="qw_fab"]')
    await toEnd(page)
    await page.click(FAB)
    await page.focus('#pp-name')
    expect(await page.isVisible('#qw-fab')).toBe(false)
  })
})
