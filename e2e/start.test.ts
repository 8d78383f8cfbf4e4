import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { bridgeCalls, openPage, pageErrors, started } from './browser.ts'
import { tap } from './user.ts'

/** What the first paint depends on. */
function look(page: Page) {
  return page.evaluate(() => {
    const root = document.documentElement
    return {
      classes: root.className.split(' ').filter(Boolean).sort().join(' '),
      theme: root.dataset.theme,
      palette: root.dataset.palette,
      mix: root.dataset.mix,
      lang: root.lang,
      name: document.querySelector('[data-bn="name"]')!.textContent,
      slogan: document.querySelector('[data-bn="slogan"]')!.textContent,
      title: document.title,
      ground: getComputedStyle(document.body).backgroundColor,
      seal: getComputedStyle(root).getPropertyValue('--seal').trim().toLowerCase(),
    }
  })
}

describe('the first paint is the last one', () => {
  const cases: [string, Parameters<typeof openPage>[0], Partial<Awaited<ReturnType<typeof look>>>][] = [
    [
      'nothing stored',
      {},
      { classes: '', theme: undefined, palette: 'fire', lang: 'zh-Hans', ground: 'rgb(247, 242, 233)' },
    ],
    ['dark by the system', { dark: true }, { theme: undefined, ground: 'rgb(25, 21, 18)' }],
    [
      'light chosen on a dark phone',
      { dark: true, storage: { qingwu_theme: 'paper' } },
      { ground: 'rgb(247, 242, 233)' },
    ],
    [
      'dark water app in English',
      { path: '?app=1', lang: 'en', storage: { qingwu_theme: 'dark', qingwu_palette: 'water' } },
      {
        classes: 'app-mode',
        lang: 'en',
        name: 'QingWu Dao',
        slogan: 'Know your heart through Wu Xing',
        seal: '#78a3e6',
      },
    ],
    [
      'accents and brand of the site',
      { storage: { qw_site: { palette: { accent: { fire: { light: '#123456' } } }, brand: { name: '新名' } } } },
      { seal: '#123456', classes: 'qw-bn qw-bn-ok', name: '新名', title: '新名 · 借五行，识本心' },
    ],
  ]
  test.each(cases)('%s', async (_, options, expected) => {
    // without the page's scripts only what the head and the markup decide is there
    const bare = await openPage({ ...options, without: /\.js$/ })
    const first = await look(bare)
    expect(first).toMatchObject(expected)
    const page = await openPage(options)
    await started(page)
    expect(await look(page)).toMatchObject({ ...first, classes: expect.stringContaining(first.classes) })
    expect(pageErrors(page)).toEqual([])
  })
})

describe('starts whatever the device does', () => {
  const READ_AT_START = [
    'qw_site',
    'qc_auth',
    'qw_pv',
    'qw_splash_skip',
    'qingwu_lang',
    'qingwu_theme',
    'qingwu_palette',
    'qingwu_palette_mix',
    'qw_jq_pal',
    'qw_hemi_loc',
    'qw_layout',
    'qw_holiday_lines',
    'qw_err_log',
    'qingwu_charts',
    'qw_anon_id',
  ]
  const DAMAGED = [
    '{',
    'null',
    '[]',
    '7',
    '{"auth":[],"brand":7,"palette":{"list":{},"mix":"x"},"modules":{},"user":[],"token":{}}',
  ]
  test.each(DAMAGED)('storage full of %s', async text => {
    const storage = Object.fromEntries(READ_AT_START.map(key => [key, text]))
    await works({ storage })
    const app = await works({ storage, path: '?app=1' })
    expect(await app.isVisible('.tabbar')).toBe(true)
  })
  test('storage refuses everything', async () => {
    await works({
      before: () => {
        for (const name of ['localStorage', 'sessionStorage']) {
          Object.defineProperty(window, name, {
            get: () => {
              throw new Error('refused')
            },
          })
        }
      },
    })
  })
  test('storage is full', async () => {
    await works({
      before: () => {
        Storage.prototype.setItem = () => {
          throw new Error('full')
        }
      },
    })
  })
  test('a native shell without its plugins', async () => {
    const page = await works({
      bridge: { missing: ['App', 'Clipboard', 'Preferences', 'QwShell', 'QwWidget', 'Share'] },
    })
    expect(await page.getAttribute('html', 'class')).toContain('app-mode')
    expect(await bridgeCalls(page)).toEqual([])
  })
  test('a step of the start fails', async () => {
    await works({
      before: () => {
        Object.defineProperty(navigator, 'permissions', {
          get: () => {
            throw new Error('no permissions')
          },
        })
      },
    })
  })

  async function works(options: Parameters<typeof openPage>[0]): Promise<Page> {
    const page = await openPage(options)
    await started(page)
    expect(await page.locator('.screen.active').getAttribute('id')).toBe('screen-cover')
    expect(pageErrors(page)).toEqual([])
    return page
  }
})

test('a tap that needs the second part says so while it cannot be loaded, and brings it afterwards', async () => {
  const page = await openPage({ without: /main_late/ })
  await page.evaluate(() =>
    document.body.insertAdjacentHTML('afterbegin', '<button data-tap="openPaiPan">排盘</button>'),
  )
  const button = page.locator('[data-tap="openPaiPan"]').first()
  await button.click()
  await page.locator('#app-toast', { hasText: '还没有加载完' }).waitFor()
  await page.unroute(/main_late/)
  await button.click()
  await started(page)
})

test('without a network the user is asked to try again, whatever words the browser has for it', async () => {
  const page = await openPage({ path: '?app=1' })
  await started(page)
  await page.evaluate(() => {
    const real = window.fetch
    window.fetch = async () => {
      throw new TypeError('The Internet connection appears to be offline.')
    }
    window.addEventListener('online', () => (window.fetch = real), { once: true })
  })
  await tap(page, 'startQuiz')
  await expect.poll(() => page.textContent('#app-toast')).toContain('还没有加载完')
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await tap(page, 'startQuiz')
  await page.locator('.opt').first().waitFor()
})

test('the settings on home appear once they say what is in force', async () => {
  const page = await openPage({ lang: 'en', storage: { qingwu_theme: 'dark', qingwu_palette: 'water' } })
  await started(page)
  expect(await page.isVisible('#home-set')).toBe(true)
  expect(
    await page.locator('#home-set .on:visible').evaluateAll(all => all.map(el => el.id || el.textContent)),
  ).toEqual(['Dark', 'Water', 'English', 'home-tst-tg', 'home-fab-tg', 'Medium'])
})

test('on a slow line the splash has its buttons at once, and what is tapped before the scripts are there counts', async () => {
  const page = await openPage({ service: true, path: 'privacy.html', storage: { qw_splash_skip: '0' } })
  let arrive = () => {}
  const arrived = new Promise<void>(resolve => {
    arrive = resolve
  })
  await page.route(/\.js$/, route => arrived.then(() => route.continue()))
  await page.goto(`${process.env.QW_SERVICE}?app=1`, { waitUntil: 'commit' })
  await page.click('#sp-skip')
  expect(await page.isChecked('#sp-agree')).toBe(true) // this version has been accepted
  expect(await page.getAttribute('#sp-skip', 'aria-busy')).toBe('true')
  arrive()
  await page.waitForSelector('#qw-splash', { state: 'hidden' })
  await started(page)
  expect(await page.isVisible('.tabbar')).toBe(true)
  expect(pageErrors(page)).toEqual([])
})
