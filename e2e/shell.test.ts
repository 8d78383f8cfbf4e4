/** The shell on the real page, with a few empty screens put into it. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { bridgeCalls, openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { tap } from './user.ts'

/** Opens the page with three long screens and buttons that lead to them. */
async function open(options: PageOptions = {}): Promise<Page> {
  const page = await openPage(options)
  await started(page)
  await page.evaluate(() => {
    for (const id of ['screen-a', 'screen-b', 'screen-c']) {
      const screen = `<section class="screen" id="${id}"><p style="height:3000px">${id}</p></section>`
      document.body.insertAdjacentHTML(
        'beforeend',
        `${screen}<button id="to-${id}" data-tap="showScreen" data-screen="${id}"></button>`,
      )
    }
  })
  return page
}

const go = (page: Page, id: string) => page.evaluate(to => document.getElementById(`to-${to}`)!.click(), id)
const depth = (page: Page) => page.evaluate(() => history.length)
const phoneBack = (page: Page, protocol?: string) =>
  page.evaluate(v => (window as unknown as { qwNativeBack(v?: string): string }).qwNativeBack(v), protocol)

/** The active screen and the open overlays. */
const shown = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('.screen.active, #app-dialog.show, #qw-doc.show')]
      .map(el => el.id.replace('screen-', ''))
      .join(' '),
  )

test('the browser goes back and forth through the screens', async () => {
  const page = await open()
  const before = await depth(page)
  for (const id of ['screen-a', 'screen-b', 'screen-b', 'screen-c']) await go(page, id)
  // showing a screen again writes nothing
  expect(await depth(page)).toBe(before + 3)
  await page.evaluate(() => window.scrollTo(0, 900))
  await page.goBack()
  expect([await shown(page), await page.evaluate(() => window.scrollY)]).toEqual(['b', 0])
  await page.goForward()
  expect(await shown(page)).toBe('c')
  await page.goBack()
  await page.goBack()
  expect(await shown(page)).toBe('a')
  // home is the first of them, not the page before this one
  await page.goBack()
  expect(await shown(page)).toBe('cover')
  expect(pageErrors(page)).toEqual([])
})

test('no step is lost by a jump that a dialog stops, nor by a step forward to where one has been before', async () => {
  const page = await open()
  for (const id of ['screen-a', 'screen-b', 'screen-a', 'screen-c']) await go(page, id)
  await page.evaluate(() => document.getElementById('app-dialog')!.classList.add('show'))
  await page.evaluate(() => history.go(-3))
  await expect.poll(() => shown(page)).toBe('c')
  const back = async (to: string) => {
    await page.goBack()
    await expect.poll(() => shown(page)).toBe(to)
  }
  for (const to of ['a', 'b']) await back(to)
  await page.goForward()
  await expect.poll(() => shown(page)).toBe('a')
  for (const to of ['b', 'a', 'cover']) await back(to)
  expect(pageErrors(page)).toEqual([])
})

test('a step back that closes something takes no other step away, back or forward', async () => {
  const page = await open({ path: '?app=1' })
  await go(page, 'screen-a')
  // a page that was shown in a frame has steps of its own
  await tap(page, 'openDoc', { doc: 'privacy.html' })
  await page.frameLocator('#qw-doc-frame').locator('h2:visible').first().waitFor()
  await page.goBack()
  await go(page, 'screen-b')
  await page.goBack()
  await expect.poll(() => shown(page)).toBe('a')
  const entry = () => page.evaluate(() => history.state.n)
  const before = await entry()
  await page.evaluate(() => document.getElementById('app-dialog')!.classList.add('show'))
  await page.goBack()
  await expect.poll(async () => [await shown(page), await entry()]).toEqual(['a', before])
  await page.goForward()
  await expect.poll(() => shown(page)).toBe('b')
  for (const to of ['a', 'cover']) {
    await page.goBack()
    await expect.poll(() => shown(page)).toBe(to)
  }
  expect(pageErrors(page)).toEqual([])
})

test('two quick steps back are two, also over entries that the app has left out, and do not leave the page', async () => {
  const page = await open()
  for (const id of ['screen-a', 'screen-b', 'screen-c', 'screen-a']) await go(page, id)
  for (let i = 0; i < 2; i++) await tap(page, 'goBack')
  expect(await shown(page)).toBe('b')
  await page.waitForTimeout(100)
  await page.evaluate(() => {
    history.back()
    history.back()
  })
  await expect.poll(() => shown(page)).toBe('cover')
})

test('what opens over the first screen is closed by a step back; the next one leaves the page', async () => {
  const page = await open()
  const opened = async () => {
    await page.evaluate(() => document.getElementById('app-dialog')!.classList.add('show'))
    await page.waitForTimeout(50)
  }
  await opened()
  await page.goBack()
  expect(await shown(page)).toBe('cover')
  await opened()
  await page.keyboard.press('Escape')
  await page.goBack().catch(() => {})
  await expect.poll(() => page.url()).toBe('about:blank')
})

/** The phone's back button on home, until the question is there. */
async function asked(page: Page): Promise<void> {
  await phoneBack(page, 'v2')
  await page.waitForSelector('#app-dialog.show')
}

test('the phone leaves home only after a question, which any way back dismisses', async () => {
  const page = await open({ bridge: true })
  await go(page, 'screen-a')
  await go(page, 'screen-b')
  expect([await phoneBack(page), await shown(page)]).toEqual(['1', 'a'])
  expect([await phoneBack(page, 'v2'), await shown(page)]).toEqual(['1', 'cover'])
  expect([await phoneBack(page), await shown(page)]).toEqual(['0', 'cover'])

  const before = await depth(page)
  await asked(page)
  expect(await shown(page)).toBe('cover app-dialog')
  await page.goBack()
  expect([await shown(page), await depth(page)]).toEqual(['cover', before])
  await asked(page)
  await page.keyboard.press('Escape')
  expect(await shown(page)).toBe('cover')
  await asked(page)
  expect([await phoneBack(page, 'v2'), await shown(page)]).toEqual(['1', 'cover'])

  await asked(page)
  await page.locator('#ad-btns').getByRole('button', { name: '退出' }).click()
  expect((await bridgeCalls(page)).map(call => call[1])).toContain('moveToBack')
})

test('a dialog keeps the keyboard inside and gives it back', async () => {
  const page = await open({ bridge: true })
  await page.focus('#to-screen-a')
  await asked(page)
  const places = []
  for (const key of ['Tab', 'Tab', 'Tab', 'Shift+Tab']) {
    await page.keyboard.press(key)
    places.push(await page.evaluate(() => document.activeElement?.textContent))
  }
  expect(places).toEqual(['退出', '再看看', '退出', '再看看'])
  await page.keyboard.press('Enter')
  expect([await shown(page), await page.evaluate(() => document.activeElement?.id)]).toEqual(['cover', 'to-screen-a'])
})

test('a tap on the current tab leads back to the top', async () => {
  const page = await open({ path: '?app=1' })
  await page.evaluate(() =>
    document.getElementById('screen-cover')!.insertAdjacentHTML('beforeend', '<p style="height:3000px">'),
  )
  await page.evaluate(() => window.scrollTo(0, 900))
  await page.click('[data-tab=home]')
  await page.waitForFunction(() => window.scrollY === 0)
  await go(page, 'screen-a')
  await page.click('[data-tab=home]')
  expect([await shown(page), await page.getAttribute('.tabbar .on', 'data-tab')]).toEqual(['cover', 'home'])
})

test('a legal page read from a dialog closes alone and leaves no dead step', async () => {
  const page = await open({ path: '?app=1', bridge: true })
  await page.route('**/privacy.html*', route => route.fulfill({ contentType: 'text/html', body: '<p>privacy' }))
  await go(page, 'screen-a')
  await go(page, 'screen-b')
  await phoneBack(page)
  await phoneBack(page)
  await asked(page)
  await page.evaluate(() =>
    document
      .getElementById('ad-msg')!
      .insertAdjacentHTML(
        'beforeend',
        '<button id="doc" data-tap="openDoc" data-doc="privacy.html#clipboard">隐私政策</button>',
      ),
  )
  for (const close of [() => page.goBack(), () => page.click('[data-tap=docClose]'), () => phoneBack(page, 'v2')]) {
    await page.click('#doc')
    await page.frameLocator('#qw-doc-frame').getByText('privacy').waitFor()
    expect(await page.evaluate(() => document.activeElement!.id)).toBe('qw-doc')
    expect(
      await page.evaluate(
        () => (document.getElementById('qw-doc-frame') as HTMLIFrameElement).contentWindow!.location.href,
      ),
    ).toMatch(/privacy\.html\?inapp=1#clipboard$/)
    await close()
    await page.waitForSelector('#qw-doc', { state: 'hidden' })
    expect(await shown(page)).toBe('cover app-dialog')
  }
  await page.keyboard.press('Escape')
  await page.goBack()
  expect(await shown(page)).toBe('a')
})
