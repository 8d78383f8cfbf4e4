/** The app in its native shell: launch screen, bars, routes from the phone's home screen, shared links, widgets. */
import { expect, test } from 'vitest'
import { bridgeCalls, openPage, pageErrors, started } from './browser.ts'
import { configure } from './service_door.ts'
import { tap } from './user.ts'

const site = (more: Record<string, unknown> = {}) => ({ auth: { guestApp: true, splash: false, ...more } })
const classes = () => document.documentElement.className

test('the launch screen covers the start in the colours of the page, and not a moment more', async () => {
  const storage = { qw_site: site({ brandMs: 3000 }), qingwu_theme: 'paper' }
  const note = () => {
    const seen: string[] = []
    Object.assign(window, { seen })
    new MutationObserver(() => {
      const screen = document.getElementById('qw-brand')
      if (screen && !seen.length) seen.push(getComputedStyle(screen).backgroundColor)
    }).observe(document, { childList: true, subtree: true })
  }
  const page = await openPage({ bridge: true, dark: true, before: note, storage })
  await started(page)
  expect(await page.locator('#qw-brand:not(.lb-end)').count()).toBe(0)
  await page.click('.tile.hero')
  await page.locator('#screen-paipan.active').waitFor()
  // light was chosen on a dark phone
  expect(await page.evaluate(() => (window as unknown as { seen: string[] }).seen)).toEqual(['rgb(247, 242, 233)'])
  const bars = async () =>
    (await bridgeCalls(page)).filter(([, method]) => method === 'setBars').map(([, , colours]) => colours)
  // whoever is quick taps while it fades
  await expect.poll(bars).toEqual([
    { top: '#f7f2e9', bottom: '#f7f2e9', dark: false },
    { top: '#f7f2e9', bottom: expect.stringMatching(/^#/), dark: false },
  ])
  expect(pageErrors(page)).toEqual([])

  // it ends by itself, also when the rest of the app never comes
  const alone = await openPage({ bridge: true, without: /\.js$/, storage })
  await alone.locator('#qw-brand').waitFor({ state: 'detached' })
  expect(await alone.evaluate(classes)).not.toContain('qw-brand-on')
})

test('a widget opens its place once the app is there; unknown routes open nothing', async () => {
  const bridge = { answers: { 'QwWidget.launchRoute': { route: 'huangli' } } }
  const page = await openPage({ bridge, storage: { qw_site: site() } })
  await page.locator('#screen-huangli.active').waitFor()
  const route = (text: string) =>
    page.evaluate(to => window.dispatchEvent(new CustomEvent('qwNativeRoute', { detail: { route: to } })), text)
  for (const unknown of ['constructor', 's_12345', 'sc_K7M2Q0', '']) await route(unknown)
  expect(await page.locator('#screen-huangli.active').count()).toBe(1)
  await route('sc_paipan')
  await page.locator('#screen-paipan.active').waitFor()
  await route('sc_k7m2qd')
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  await route('sc_ABCDEF')
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  // the page is loaded again for another language, and nobody has asked for the almanac since
  await page.reload()
  await started(page)
  await page.waitForTimeout(300)
  expect(await page.locator('#screen-cover.active').count()).toBe(1)
  expect(pageErrors(page)).toEqual([])
})

test('what a shared link opens waits for consent and sign-in, and comes before the daily sign', async () => {
  const first = await openPage({ service: true })
  const made = await first.request.post(`${process.env.QW_SERVICE}share/link`, {
    data: { kind: 'content', params: { c: 'w-seed-3', ref: 'K7M2QD' }, lang: 'zh', plat: 'ios' },
  })
  const { url } = (await made.json()) as { url: string }
  const bridge = { answers: { 'QwWidget.launchRoute': { route: url.replace('/s/', 's_') } } }
  const storage = { qw_site: site(), qw_privacy_ack: '', qw_daily_shown: '2026-01-01' }
  const page = await openPage({ service: true, bridge, storage })
  // the page is loaded anew in the middle
  await page.click('#app-dialog.show [data-lg="en"]')
  await page.locator('#app-dialog.show').getByText('Agree and start').click()
  await page.click('[data-tap="qwSplashSkip"]')
  await page.locator('#screen-cread.active h1').waitFor()
  await page.waitForTimeout(1000)
  expect(await page.locator('#celeb-ov.show').count()).toBe(0)
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  await page.click('.tabbar [data-tab="home"]')
  await page.locator('#celeb-ov.show .daily-card').waitFor()
  expect(pageErrors(page)).toEqual([])
})

test('a link that was copied before the app was installed opens what was shared, once', async () => {
  const first = await openPage({ service: true })
  const made = await first.request.post(`${process.env.QW_SERVICE}share/link`, {
    data: { kind: 'jq', params: { jq: 'lichun', y: 2027, ref: 'K7M2QD' }, lang: 'zh', plat: 'ios' },
  })
  const { url } = (await made.json()) as { url: string }
  const bridge = { answers: { 'QwShell.readShareToken': { text: `https://share.example${url}` } } }
  const page = await openPage({ service: true, bridge, storage: { qw_dref_fresh: '1', qw_site: site() } })
  await configure(page, 'share', { host: 'share.example' })
  await page.evaluate(
    share => {
      const kept = JSON.parse(localStorage.getItem('qw_site')!)
      localStorage.setItem('qw_site', JSON.stringify({ ...kept, share }))
      localStorage.removeItem('qw_dref_done')
      localStorage.removeItem('qw_ref')
    },
    { host: 'share.example' },
  )
  await page.reload()
  await page.locator('#screen-huangli.active').waitFor()
  await page.locator('#app-dialog.show, .jq-open, #hl-tab-jq').first().waitFor()
  expect(await page.evaluate(() => localStorage.getItem('qw_ref'))).toBe('K7M2QD')
  await page.reload()
  await started(page)
  await page.waitForTimeout(1600)
  expect((await bridgeCalls(page)).filter(([, method]) => method === 'readShareToken')).toEqual([])
})

test('widgets: their colours and days, one tap to place one, the way by hand where the phone refuses', async () => {
  const status = { platform: 'android', pinSupported: true, osVersion: '34', installed: 1 }
  const answers = {
    'QwWidget.getStatus': status,
    'QwWidget.setFeed': { ok: true },
    'QwWidget.requestPin': { ok: true, supported: false },
    'QwWidget.refresh': { reject: 'busy' },
  }
  const storage = { qw_site: site(), qingwu_palette: 'water', qingwu_theme: 'paper' }
  const page = await openPage({ service: true, bridge: { answers }, storage })
  await started(page)
  await page.waitForFunction(() => localStorage.getItem('qw_widget_feed_ts'))
  const calls = await bridgeCalls(page)
  const look = { palette: 'water', appearance: 'light', hemiSouth: false, hemiTz: 'Asia/Shanghai' }
  expect(calls).toContainEqual(['QwWidget', 'setTheme', expect.objectContaining(look)])
  const fed = calls.find(([, method]) => method === 'setFeed')![2] as { json: string; base: string }
  expect(JSON.parse(fed.json).days).toHaveLength(7)
  expect(calls).toContainEqual(['QwWidget', 'setShortcuts', { items: [expect.objectContaining({ id: 'sc_paipan' })] }])

  await page.click('.tabbar [data-tab="me"]')
  await page.locator('#me-widget-wrap em', { hasText: '已添加 1 个' }).waitFor()
  await page.click('#me-widget-wrap')
  await page.click('[data-size="wide"]')
  await page.locator('.wg-warn', { hasText: '当前桌面不支持一键添加' }).waitFor()
  await page.click('[data-tap="qwWidgetRefresh"]')
  await page.locator('#app-toast', { hasText: '刷新失败' }).waitFor()
  await tap(page, 'adVeil')
  expect(await page.evaluate(classes)).toContain('app-mode')
  expect(pageErrors(page)).toEqual([])
})
