/** The home screen: what is painted first stays, the clock goes with the day, tiles lead where they say. */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { toast } from './seen.ts'
import { tap } from './user.ts'

/** Where everything stands that home paints first, with its text except where time passes. */
function places(page: Page) {
  return page.$$eval('#home-mods .card, #home-mods .btn, #home-mods .row, #home-mods .tile :is(b, small)', all =>
    all
      .filter(el => (el as HTMLElement).offsetParent)
      .map(el => {
        const { left, top, width, height } = el.getBoundingClientRect()
        // Whole pixels, so that fractions make no difference: 15.6 and 16.4 are both 16.
        const box = [left, top, width, height].map(n => Math.round(n)).join(' ')
        // Cards and rows give their box alone, because their text can contain the running clock.
        return el.matches('b, small, .btn') ? `${box} ${el.textContent}` : box
      }),
  )
}

const clock = (page: Page) => page.textContent('#home-live time')

/** Waits until the device has kept the lines of the next holidays, this one among them. */
const kept = (page: Page, name: string) =>
  page.waitForFunction(text => localStorage.qw_holiday_lines?.includes(text), name)

describe('nothing moves after the first paint', () => {
  const cases: [string, Parameters<typeof openPage>[0]][] = [
    ['app', { path: '?app=1' }],
    ['small app', { path: '?app=1', width: 320 }],
    ['English app', { path: '?app=1', lang: 'en' }],
    ['small English app', { path: '?app=1', lang: 'en', width: 320 }],
    ['traditional web page', { lang: 'tw' }],
    ['wide English web page', { lang: 'en', width: 1280 }],
  ]
  // a holiday, of which a device that opens the app for the first time knows nothing yet
  const time = '2027-02-06T10:00:00+08:00'
  // The page is opened twice at the same moment, once without its scripts to learn the first paint
  // and once complete. The second is measured after its scripts have started and, in the app,
  // after the holidays were stored, which is when something could still push the rest down.
  test.each(cases)('%s', async (_, more) => {
    const options = { ...more, time }
    const bare = await openPage({ ...options, without: /\.js$/ })
    const first = await places(bare)
    // Without this, an empty first list would equal an empty slice and the comparison would prove
    // nothing.
    expect(first.length).toBeGreaterThan(10)
    const page = await openPage(options)
    await started(page)
    if (more?.path) await kept(page, more.lang === 'en' ? 'Spring Festival' : '春节')
    expect(await page.textContent('#home-live')).toMatch(/\d\d:\d\d:\d\d/)
    // what the day says comes below, as soon as it is loaded
    expect((await places(page)).slice(0, first.length)).toEqual(first)
    expect(await page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)).toBe(0)
    expect(pageErrors(page)).toEqual([])
  })
})

test.each([
  ['zh', 390, '春节 · 放假 · 中国大陆'],
  ['tw', 320, '春節 · 放假 · 中國大陸'],
  ['en', 320, 'Spring Festival (Chinese New Year) · Day off · Mainland China'],
] as const)('a holiday stands on home from the first paint on: %s, %i px', async (lang, width, text) => {
  // The first visit is 27 days before the holiday and serves to fill the device's storage, which
  // the two later pages then begin with.
  const page = await openPage({ path: '?app=1', lang, width, time: '2027-01-10T10:00:00+08:00' })
  // Two characters are enough to recognise the holiday: 春节, 春節 or Sp.
  await kept(page, text.slice(0, 2))
  // Spreading makes a plain object of the stored keys, which can be handed from the browser to the
  // test.
  const storage = await page.evaluate(() => ({ ...localStorage }))
  const options = { path: '?app=1', lang, width, storage, time: '2027-02-06T10:00:00+08:00' }
  const bare = await openPage({ ...options, without: /\.js$/ })
  const first = await places(bare)
  // Without scripts the text can come only from what the first visit stored, as the page itself is
  // opened weeks later.
  expect(await bare.textContent('#home-holiday')).toBe(text)
  const later = await openPage(options)
  await started(later)
  expect(await later.textContent('#home-holiday')).toBe(text)
  expect((await places(later)).slice(0, first.length)).toEqual(first)
})

test('a holiday that is new to the device comes when home is opened again, and is over at midnight', async () => {
  // the app itself would keep the holidays that follow
  const page = await openPage({ path: 'privacy.html' })
  // The clock is set before the app is loaded, so its timers run on it from the start, two minutes
  // before midnight.
  await page.clock.install({ time: new Date('2026-10-07T23:58:00+08:00') })
  await page.goto(`${process.env.QW_URL}?app=1`)
  await kept(page, '国庆节')
  const holiday = page.locator('.today .row', { hasText: '国庆节' })
  // The holiday is stored by now but not yet drawn; leaving home and coming back draws it.
  expect(await holiday.count()).toBe(0)
  await page.click('.tabbar [data-tab="me"]')
  await page.click('.tabbar [data-tab="home"]')
  await holiday.waitFor()
  // Three minutes take 23:58 past midnight to 8 October, so the date changes and the row goes.
  await page.clock.runFor('03:00')
  expect([await page.textContent('#home-date'), await holiday.count()]).toEqual(['10月8日 · 周四', 0])
})

test('the clock goes with the device, redraws at each minute, and rests while home is not seen', async () => {
  const page = await openPage({ path: '?app=1' })
  await page.clock.install({ time: new Date('2026-06-21T21:35:20+08:00') })
  // The reload lets the page begin anew with the installed clock, so that its timers obey the
  // steps below.
  await page.reload()
  await page.clock.runFor(2000)
  await page.waitForFunction(() => /^21:35/.test(document.querySelector('#home-live time')?.textContent ?? ''))
  // Time stands still from here, so the texts below cannot change while they are read. The jump
  // crosses from 21:35 to 21:36 and so needs the redrawing of a new minute.
  await page.clock.pauseAt(new Date('2026-06-21T21:36:08.100+08:00'))
  await page.waitForFunction(() => document.querySelector('#home-live time')?.textContent === '21:36:08')
  // Year, month, day and hour in a row; 21:36 lies in 亥, the hours from 21 to 23.
  expect((await page.locator('#home-live .gz i').allTextContents()).join('')).toBe('丙午甲午丙寅己亥')
  expect(await page.textContent('#home-live .note')).toBe('农历 二〇二六年五月初七 亥时公历 2026-06-21 21:36')
  // From 21 June to 7 July, the day of 小暑, it is 16 days.
  expect(await page.textContent('#home-jq')).toBe('夏至 初候　距小暑 16 天')
  expect(await page.textContent('#home-date')).toBe('6月21日 · 周日')

  await page.click('[data-mod="paipan"]')
  // A tick that was already due may still pass here; after it the clock has to stand for two
  // minutes.
  await page.clock.runFor(2500)
  const left = await clock(page)
  await page.clock.runFor(120_000)
  expect(await clock(page)).toBe(left)
  await page.evaluate(() => document.querySelector<HTMLElement>('[data-tab="home"]')!.click())
  // 21:36:08 and the 122.5 seconds run since make 21:38:10. Time is paused, so no tick can have
  // drawn this: coming back has to do it at once.
  expect(await clock(page)).toMatch(/^21:38/)
  // This leads to about ten seconds after midnight, where the date has to follow.
  await page.clock.fastForward('02:22:00')
  await page.waitForFunction(() => document.getElementById('home-date')?.textContent === '6月22日 · 周一')
})

test('what is switched off says so, and the user stays where they are', async () => {
  const storage = { qw_layout: { modules: [{ id: 'duibi', on: false }] } }
  const page = await openPage({ path: '?app=1', storage })
  await started(page)
  await tap(page, 'qwModGo', { mod: 'duibi' })
  await expect.poll(() => toast(page)).toBe('该功能暂未开放')
  expect(await page.getAttribute('.tabbar .on', 'data-tab')).toBe('home')
})

test('texts of the service are shown as text', async () => {
  const evil = '<img src=x onerror=alert(1)>'
  // The layout mixes an empty entry, markup in the texts, and ids such as constructor and
  // toString, names that plain objects inherit and that a lookup would find without their being
  // defined.
  const page = await openPage({
    path: '?app=1',
    storage: {
      qw_layout: {
        modules: [null, { id: 'constructor' }, { id: 'paipan', title: evil, sub: '"><b>' }, { id: 'x_a' }],
        entries: [{ id: 'x_a', title: '<b>外', sub: evil, icon: 'toString', act: 'url', url: 'javascript:alert(1)' }],
        grid: { style: 'wuxing', wx: { fire: 'x_a', center: 'constructor' } },
        today: [],
      },
    },
  })
  await started(page)
  // Were the titles read as markup, there would be an image, or a b inside the b of a tile.
  expect(await page.locator('#home-mods img, #home-mods b b').count()).toBe(0)
  expect(await page.locator('.tile b').first().textContent()).toBe(evil)
  await page.click('[data-mod="x_a"]')
  // The entry with the script address answers with the notice that it is to come, its title
  // written out with the brackets.
  await expect.poll(() => toast(page)).toBe('「<b>外」即将上线，敬请期待')
  expect(pageErrors(page)).toEqual([])
})

test.each([320, 390])('titles of any length stay inside their tiles at %i px', async width => {
  // Forty characters without a space.
  const title = '一二三四五六七八九十'.repeat(4)
  const modules = ['paipan', 'knowledge', 'library', 'huangli', 'quiz', 'duibi'].map(id => ({ id, title, sub: title }))
  // Both ways of laying out the tiles get the same modules; the first also has a tile for more,
  // with the long title and subtitle.
  for (const grid of [{ more: true, moreTitle: title, moreSub: title, rows: '2+4' }, { style: 'wuxing' }]) {
    const page = await openPage({ path: '?app=1', width, storage: { qw_layout: { modules, grid } } })
    await started(page)
    // Content wider than its element is what sticks out. The HTML is returned so that a failure
    // shows which one.
    const wide = await page.$$eval('#home-mods b, #home-mods small:not(.sr)', all =>
      all.filter(el => el.scrollWidth > el.clientWidth).map(el => el.outerHTML),
    )
    expect(wide).toEqual([])
    expect(await page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)).toBe(0)
  }
})

test('a module that is taken down while it is open is left', async () => {
  const modules = ['live', 'paipan', 'huangli'].map(id => ({ id }))
  const page = await openPage({ path: '?app=1', storage: { qw_layout: { modules } } })
  await started(page)
  // The test brings its own button, outside the screens, so it can still ask for the almanac after
  // its tab and tile are gone.
  await page.evaluate(() => {
    const button = '<button id="to" data-tap="showScreen" data-screen="screen-huangli"></button>'
    document.body.insertAdjacentHTML('beforeend', button)
    document.getElementById('to')!.click()
  })
  expect(await page.locator('.screen.active').getAttribute('id')).toBe('screen-huangli')
  // the user comes back to the page, which looks at its configuration again
  await page.evaluate(() => {
    // Stored before the event is sent, because listeners run at once and would otherwise read the
    // old layout.
    localStorage.setItem('qw_layout', JSON.stringify({ modules: [{ id: 'huangli', off: true }] }))
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(() => toast(page)).toBe('该功能暂未开放')
  expect(await page.locator('.screen.active').getAttribute('id')).toBe('screen-cover')
  // Only visible ones count, as hidden elements may stay in the page.
  expect(
    await page.locator('[data-tab="almanac"], [data-mod="huangli"], #home-jq').filter({ visible: true }).count(),
  ).toBe(0)
  // Asking for the screen directly must not open it either; home stays.
  await page.evaluate(() => document.getElementById('to')!.click())
  expect(await page.locator('.screen.active').getAttribute('id')).toBe('screen-cover')
})

test('an older share link offers the app, until that is declined', async () => {
  const storage = { qw_site: { share: { host: 'share.example' } } }
  const page = await openPage({ path: '?f=qr&ref=K7M2QD', storage })
  await started(page)
  // The code from the address is carried over to the host that the configuration names.
  expect(await page.getAttribute('#old-link a', 'href')).toBe('https://share.example/u/K7M2QD')
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  await page.click('[data-tap="oldLinkClose"]')
  await page.goto(page.url().replace('K7M2QD', 'H8N3RE'))
  await started(page)
  expect(await page.locator('#old-link').count()).toBe(0)
  // The second link brought another code, but the first one kept stays.
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  const app = await openPage({ path: '?f=qr&app=1', storage })
  await started(app)
  expect(await app.locator('#old-link').count()).toBe(0)
})
