/*
 * Drives the app in a real browser and checks which language is seen: at the first paint, when
 * texts arrive late, through a link, and after a change made by the reader. Each test opens its
 * own page with openPage, whose options set the language, stored values, withheld requests and a
 * function to run in the page beforehand. Where scripts are needed, started or a wait for a
 * visible text comes before the checks, because several helpers read the page at once without
 * waiting. Expected texts are literal, so a reworded translation has to be changed here too.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { tap } from './user.ts'

const guest = { qw_site: { auth: { guestApp: true } } }
/**
 * Reads the labels at once and does not wait for them: with no tab bar in the page the list is
 * empty, and its first entry is undefined.
 */
const tabs = (page: Page) => page.$$eval('.tabbar button', all => all.map(tab => tab.textContent))

test.each([
  ['en', 'Home', 'QingWu Dao · Know your heart through Wu Xing'],
  ['tw', '首頁', '青梧道 · 借五行，識本心'],
] as const)('the first paint is in the language of the page: %s', async (lang, home, title) => {
  // Every request for a .js file is withheld, so the tab label and the title have to come from the
  // document itself. Waiting for the app to start would make no sense here.
  const page = await openPage({ lang, without: /\.js$/ })
  expect((await tabs(page))[0]).toBe(home)
  expect(await page.title()).toBe(title)
})

test.each([
  ['en', /\/en-[^/]*\.js$/, 'Luck pillars', 'Privacy Policy'],
  ['tw', /\/tw-[^/]*\.js$/, '運限動態盤', '隱私政策'],
] as const)('the page follows when the texts of its language come late: %s', async (lang, texts, home, policy) => {
  const page = await openPage({ lang, without: texts, storage: { qw_privacy_ack: '' } })
  const consent = page.locator('#app-dialog')
  // Seeing the simplified text first proves that the page had begun without its own texts. Without
  // this wait the test could pass although nothing came late.
  await consent.getByText('隐私政策').first().waitFor()
  // Nothing is reloaded after this, so the page has to get the texts by itself and redraw both the
  // open dialog and the home page behind it.
  await page.unroute(texts)
  await consent.getByText(policy).first().waitFor()
  expect(await page.locator('#home-mods [data-mod="paipan"]').innerText()).toContain(home)
  // The check also tells the two Chinese scripts apart: 隐私 is simplified, while the expected 隱私 is
  // written with another first character.
  expect(await consent.innerText()).not.toContain('隐私')
})

test.each([
  ['somebody new', true, 'en'],
  ['whoever has been here before', false, 'zh-Hans'],
] as const)("a friend's link brings its language along: %s", async (_who, isNew, lang) => {
  // Both cases open the same link and differ only in the stored qw_privacy_ack. Where it is
  // missing, lang=en is taken up; where it is present, the page stays in zh-Hans.
  const page = await openPage({
    path: '?ref=ABC234&lang=en',
    before: isNew ? () => localStorage.removeItem('qw_privacy_ack') : undefined,
  })
  await started(page)
  expect(await page.getAttribute('html', 'lang')).toBe(lang)
})

test('who cannot read the terms finds their language beside them, and stays there', async () => {
  const page = await openPage({
    service: true,
    path: '?app=1',
    storage: { qw_privacy_ack: '', qw_splash_skip: '' },
    width: 320,
    height: 568,
  })
  const inEnglish = () => page.waitForFunction(() => document.documentElement.lang === 'en')
  const seen = (name: string) => page.locator(name).filter({ visible: true }).allInnerTexts()
  await started(page)
  expect(await seen('#qw-splash [data-lg]')).toEqual(['繁體', 'English'])
  await page.click('#qw-splash [data-lg="en"]')
  await inEnglish()
  await started(page)
  expect(await seen('#sp-skip')).toEqual(['Explore first'])
  // Forgets the choice just made on the splash, so that after the reload the second way, through
  // the consent dialog, is tried from Chinese again.
  await page.evaluate(() => localStorage.removeItem('qingwu_lang'))
  await page.reload()
  await started(page)
  await page.click('#sp-skip')
  await page.click('#app-dialog.show [data-lg="en"]')
  await inEnglish()
  await page.locator('#app-dialog.show').getByText('Agree and start').waitFor()
  expect(pageErrors(page)).toEqual([])
})

test.each([
  ['?jq=lichun&y=2027&f=jieqi', 'screen-huangli', '?f=jieqi'],
  ['?app=1&c=w-seed-3', 'screen-cread', '?app=1'],
])('what a shared link names opens also after a change of language, and once: %s', async (path, screen, rest) => {
  const page = await openPage({ service: true, path, storage: { qw_privacy_ack: '' } })
  await page.click('#app-dialog.show [data-lg="en"]')
  await page.locator('#app-dialog.show').getByText('Agree and start').click()
  // by way of the sign-in, which makes an entry of the browser's history
  await page.locator('#qw-splash [data-kind="email"]:visible').click()
  await page.waitForSelector('#screen-account.active')
  await tap(page, 'showScreen', { screen: 'screen-cover' })
  await page.waitForSelector(`#${screen}.active`)
  // What has been opened is gone from the address, and the rest stays: from
  // ?jq=lichun&y=2027&f=jieqi only ?f=jieqi is left.
  expect(new URL(page.url()).search).toBe(rest)
  if (screen === 'screen-huangli') await page.locator('#app-dialog.show').getByText('2027').first().waitFor()
  // In the first case a dialog naming the year is still open; it is closed here so that the steps
  // back below move between screens.
  await page.keyboard.press('Escape')
  // Going back passes the cover and then the account screen. If the link still counted, its screen
  // would open again on the cover.
  for (const before of ['cover', 'account']) {
    await page.goBack()
    await page.waitForSelector(`#screen-${before}.active`)
    expect(new URL(page.url()).search).toBe(rest)
  }
})

test('a slow device, which paints while it still reads the page, never shows it in Chinese first', async () => {
  const page = await openPage({
    lang: 'en',
    slow: 6,
    before: () => {
      const seen = new Set<string | null>()
      // Looks once in every animation frame and notes the heading only while it is visible.
      // Chinese text may therefore stand in the page as long as it is hidden.
      const look = () => {
        const name = document.querySelector('#screen-cover h1')
        if (name && getComputedStyle(name).visibility === 'visible') seen.add(name.textContent)
        requestAnimationFrame(look)
      }
      look()
      Object.assign(window, { seen })
    },
  })
  await started(page)
  // A Set does not survive the way out of the page, so it is spread into an array. Exactly one
  // entry also proves that the heading did become visible.
  expect(await page.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen])).toEqual(['QingWu Dao'])
})

test('what is added to the page is translated before it is painted', async () => {
  const page = await openPage({ lang: 'en', storage: guest })
  await started(page)
  const painted = await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<p id="new">出生地<b class="qw-raw">出生地</b></p>')
    // The callback runs before the next paint, so a translation that came later, by a timer for
    // instance, would be missed and fail the test.
    return new Promise(done => requestAnimationFrame(() => done(document.getElementById('new')!.textContent)))
  })
  expect(painted).toBe('Birthplace出生地')
})

test('a change of language comes back to the same place', async () => {
  const page = await openPage({ storage: guest })
  await started(page)
  const place = () => page.$eval('#home-lang-row', row => Math.round(row.getBoundingClientRect().top))
  await page.$eval('#home-lang-row', row => row.scrollIntoView({ block: 'center' }))
  const before = await place()
  await page.click('[data-lg="en"]')
  await page.waitForFunction(
    () => document.documentElement.lang === 'en' && document.querySelector('[data-lg="en"].on'),
  )
  await started(page)
  // The place is measured only once this class is gone from the root element; the lang attribute
  // and the marked button are there earlier.
  await page.waitForFunction(() => !document.documentElement.classList.contains('qw-lr'))
  // Rules out a page that merely stayed at its top, where an unchanged place would say nothing
  // about scrolling back.
  expect(await page.evaluate(() => window.scrollY)).toBeGreaterThan(0)
  expect(Math.abs((await place()) - before)).toBeLessThanOrEqual(2)
  expect(pageErrors(page)).toEqual([])
})
