/*
 * Checks what the app puts before its readers for legal reasons and for updates: the consent
 * dialog, the privacy and terms pages, and the notices of a newer version. Most tests go through
 * open, which starts the app with chosen stored values, and then wait for a dialog by its title
 * before they press a button in it. What was agreed to or demanded is followed through
 * localStorage and across reloads. Where a dialog must not appear, the test waits a fixed time
 * first, since absence cannot be waited for.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'

/**
 * An empty value counts as no consent. Tests that leave it out meet no consent dialog and can go
 * straight to what they check.
 */
const FRESH = { qw_privacy_ack: '' }

async function open(options: PageOptions): Promise<Page> {
  const page = await openPage({ path: '?app=1', ...options })
  await started(page)
  return page
}

/** Waits for a dialog with this title. */
const dialog = (page: Page, title: string) => page.locator('#app-dialog.show .ad-title', { hasText: title }).waitFor()
const button = (page: Page, label: string) => page.locator('#ad-btns button', { hasText: label })
const accepted = (page: Page) => page.evaluate(() => localStorage.getItem('qw_privacy_ack'))
/**
 * Starts an action by a passing button of its own, even while a dialog covers the page, since
 * click() in the DOM does not care what lies on top. The button is removed at once, so the id is
 * free for the next call.
 */
const tap = (page: Page, name: string) =>
  page.evaluate(action => {
    document.body.insertAdjacentHTML('beforeend', `<button id="tap" data-tap="${action}">`)
    document.getElementById('tap')!.click()
    document.getElementById('tap')!.remove()
  }, name)

describe('consent', () => {
  test('is asked for once; another dialog in its place is no answer', async () => {
    const page = await open({ storage: FRESH })
    await dialog(page, '欢迎使用青梧道')
    expect(await page.textContent('#ad-msg')).not.toContain('剪贴板')
    await tap(page, 'qwAboutTap')
    await dialog(page, '关于青梧道')
    // The other dialog took the place of the consent, yet nothing may be stored by that. The
    // consent has to return as soon as this dialog is closed.
    expect(await accepted(page)).toBe('')
    await page.keyboard.press('Escape')
    await dialog(page, '欢迎使用青梧道')
    await button(page, '同意并开始').click()
    // The stored answer is the version of the policy, not a mere yes. A new version in the app has
    // to be entered here and in the test of going back.
    expect(await accepted(page)).toBe('2026-11b')
    await page.reload()
    await started(page)
    // Leaves time for a dialog that opens with some delay after the start; checking at once would
    // pass too early.
    await page.waitForTimeout(700)
    expect(await page.isVisible('#app-dialog')).toBe(false)
    expect(pageErrors(page)).toEqual([])
  })

  test('is asked for again when the policy has changed; going back agrees', async () => {
    const page = await open({ lang: 'en', bridge: true, storage: { qw_privacy_ack: '2026-05' } })
    await dialog(page, 'Privacy Policy updated')
    // The pattern spans the whole message and allows no Chinese character between its two English
    // ends, so a single untranslated phrase fails.
    expect(await page.textContent('#ad-msg')).toMatch(/^We have updated [^\u4e00-\u9fff]+ the updated Privacy Policy$/)
    // Plays the part of the native shell reporting its back key. With the consent open, this
    // counts as agreement and stores the current version.
    await page.evaluate(() => (window as unknown as { qwNativeBack(v: string): string }).qwNativeBack('v2'))
    expect(await accepted(page)).toBe('2026-11b')
  })

  test('speaks the language of the page, and in the native app of the clipboard', async () => {
    const page = await open({ lang: 'en', bridge: true, storage: FRESH })
    await dialog(page, 'Welcome to QingWu Dao')
    // the other languages are named in themselves
    expect(await page.locator('#ad-msg .langs button').allTextContents()).toEqual(['简体', '繁體'])
    // The row of languages is left out because its names are rightly Chinese, and would fail the
    // next check.
    const text = (await page.locator('#ad-msg p:not(.langs)').allTextContents()).join('')
    expect(text).not.toMatch(/[\u4e00-\u9fff]/)
    expect(text).toContain('reads the clipboard once')
    expect(text).toContain('By continuing you confirm you have read and agree to the Privacy Policy and Terms of Use.')
  })
})

describe('legal pages', () => {
  test('open over the consent and lead to each other; one step back closes them', async () => {
    const page = await open({ storage: FRESH })
    await dialog(page, '欢迎使用青梧道')
    await page.click('#ad-msg [data-doc="terms.html"]')
    // The locator looks the frame up anew at each use, so it still works after a link has loaded
    // another document into it.
    const frame = page.frameLocator('#qw-doc-frame')
    await frame.locator('#tm-zh #t-minor').waitFor()
    // Inside the frame the document hides its own heading, since the bar around it shows the
    // title.
    expect(await frame.locator('h1').first().isVisible()).toBe(false)
    expect(await page.textContent('#qw-doc-title')).toBe('用户协议')
    await frame.locator('a[href$="#delete-account"]').first().click()
    await page.waitForFunction(() => document.getElementById('qw-doc-title')!.textContent === '隐私政策')
    expect(await frame.locator('#back-bar').isVisible()).toBe(false)
    // Two documents were read, but one step back has to close the frame. A history entry for the
    // link between them would lead back to the terms instead.
    await page.goBack()
    await page.waitForSelector('#qw-doc', { state: 'hidden' })
    await dialog(page, '欢迎使用青梧道')
    expect(await accepted(page)).toBe('')
  })

  // Only the Chinese name is replaced. The empty English one falls back to the usual name, which
  // gives 新名 before the dot and QingWu Dao after it.
  const brand = { name: '新名', nameEn: '' }
  test.each<[string, PageOptions, string[], string, string]>([
    ['privacy', {}, ['pv-zh', 'pv-en'], '青梧道 隐私政策 · QingWu Dao Privacy Policy', 'delete-account'],
    ['privacy', { lang: 'tw' }, ['pv-tw', 'pv-en'], '青梧道 隱私政策 · QingWu Dao Privacy Policy', 'delete-account-tw'],
    ['privacy', { lang: 'en' }, ['pv-en'], 'QingWu Dao Privacy Policy', 'delete-account-en'],
    ['terms', { storage: { qw_site: { brand } } }, ['tm-zh'], '新名 用户协议 · QingWu Dao Terms of Service', ''],
    ['terms', { lang: 'tw' }, ['tm-tw'], '青梧道 用戶協議 · QingWu Dao Terms of Service', ''],
  ])('%s %j', async (name, options, sections, title, anchor) => {
    // Every case uses the same anchor, whatever its language. For tw it must still lead to
    // delete-account-tw, which has to stand within the top 100 px.
    const page = await openPage({ ...options, path: `${name}.html#delete-account` })
    await page.waitForLoadState()
    // offsetParent is null for an element inside something that is not displayed, so only the
    // sections a reader sees are left.
    const shown = await page.$$eval('section', all => all.filter(el => el.offsetParent).map(el => el.id))
    expect(shown).toEqual(sections)
    expect(await page.title()).toBe(title)
    if (anchor) expect((await page.locator(`#${anchor}`).boundingBox())!.y).toBeLessThan(100)
    // The languages stand side by side in one document, so an id used in two of them would make
    // links to it ambiguous.
    const ids = await page.$$eval('[id]', all => all.map(el => el.id))
    expect(new Set(ids).size).toBe(ids.length)
    expect(pageErrors(page)).toEqual([])
  })

  test('the language can be changed on the page itself', async () => {
    const page = await openPage({ path: 'terms.html' })
    await page.click('footer a:visible')
    await page.waitForFunction(() => document.documentElement.lang === 'en')
    await page.click('footer a:has-text("繁體")')
    await page.waitForFunction(() => document.documentElement.lang === 'zh-Hant')
    expect(await page.textContent('h1:visible')).toBe('青梧道 · 用戶協議')
  })
})

// These run side by side, which works because each test opens its own pages and stores its own
// release.
describe.concurrent('updates', () => {
  const app = { latest: '1.60.0', url: 'https://example.com/app', notes: '· <b>新</b>\n· AI 更快' }
  const site = (release: object) => ({ qw_site: { release } })

  test('a web page offers to be loaded again', async () => {
    const page = await open({ path: '', storage: site({ web: { latest: '2.0' } }) })
    await page.locator('#upd-bar.show').waitFor()
    // The wait for the load is set up before the click. The other way round, a quick reload could
    // be over before anybody listened.
    await Promise.all([page.waitForEvent('load'), page.click('#upd-bar')])
  })

  test('the app recommends one once a day and shows its notes as text', async () => {
    const page = await open({ bridge: true, storage: site({ android: app }) })
    await dialog(page, '发现新版本 v1.60.0')
    // The tag has to appear as characters, not as bold type. Of the two lines in the notes only
    // the first is expected.
    expect(await page.textContent('.upd-notes')).toBe('更新说明· <b>新</b>')
    await button(page, '稍后').click()
    await page.reload()
    await started(page)
    await page.waitForTimeout(4000)
    expect(await page.isVisible('#app-dialog')).toBe(false)
  })

  test('one that is demanded comes back after every answer, also at the next start, until it is lifted', async () => {
    // The smallest version allowed, 1.59, lies above the running 1.54.0, which makes the update a
    // demand. Without an address the button can only point to the app market.
    const page = await open({ bridge: true, storage: site({ android: { ...app, minVer: '1.59', url: '' } }) })
    await dialog(page, '需要更新到新版本')
    await page.keyboard.press('Escape')
    await dialog(page, '需要更新到新版本')
    await button(page, '去更新').click()
    expect(await page.textContent('#app-toast')).toContain('请前往应用市场')
    // Even the button that goes to the update does not settle the matter: the dialog has to be
    // back after it, as after Escape.
    await dialog(page, '需要更新到新版本')

    // the next start knows it without the service, which by then asks for less
    await page.evaluate(() => localStorage.removeItem('qw_site'))
    await page.reload()
    await started(page)
    await dialog(page, '需要更新到新版本')
    await page.evaluate(release => localStorage.setItem('qw_site', JSON.stringify({ release })), {
      android: { latest: '1.54.0' },
    })
    await page.reload()
    await started(page)
    // The demand is remembered under this key. It must be dropped once the release no longer asks
    // for a smallest version, or the dialog would return at each start.
    await page.waitForFunction(() => !localStorage.getItem('qw_upd_force'))
    await page.waitForTimeout(1000)
    expect(await page.isVisible('#app-dialog')).toBe(false)
  })

  test('an old web view is pointed out once', async () => {
    const before = () => Object.defineProperty(navigator, 'userAgent', { value: 'Chrome/74.0.3729.157' })
    const page = await open({ bridge: true, before })
    await dialog(page, '显示兼容提示')
    expect(await page.textContent('#ad-msg')).toContain('（Chrome 74）')
    await page.reload()
    await started(page)
    await page.waitForTimeout(3000)
    expect(await page.isVisible('#app-dialog')).toBe(false)
  })

  test('About opens after a single tap; a check says when it fails, and when there is nobody to ask', async () => {
    const page = await open({})
    await page.click('[data-tab="me"]')
    await page.click('#me-body [data-tap="qwAboutTap"]', { clickCount: 3 })
    // Gives a late dialog time to open: three quick taps must lead to none, while the single tap
    // after them does.
    await page.waitForTimeout(800)
    expect(await page.isVisible('#app-dialog')).toBe(false)
    await page.click('#me-body [data-tap="qwAboutTap"]')
    await dialog(page, '关于青梧道')
    expect(await page.textContent('#ad-msg')).toMatch(/v1\.54\.0[\s\S]*GeoNames · CC BY 4\.0/)
    await button(page, '检查更新').click()
    await page.waitForFunction(() => document.getElementById('app-toast')!.textContent!.includes('不能检查更新'))

    const served = await open({ service: true })
    // The network goes only after the page has started. This page has a service that cannot be
    // reached, unlike the one above that has none, and the two get different messages.
    await served.context().setOffline(true)
    await served.click('[data-tab="me"]')
    await served.click('#me-body [data-tap="qwAboutTap"]')
    await dialog(served, '关于青梧道')
    await button(served, '检查更新').click()
    await served.waitForFunction(() => document.getElementById('app-toast')!.textContent!.includes('检查失败'))
  })
})
