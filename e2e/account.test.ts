import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'

import { configure, lastLetter } from './service_door.ts'

const PASSWORD = 'correct horse'
let people = 0
const newAddress = () => `person${++people}-${process.pid}-${Date.now()}@example.com`

async function open(options: PageOptions = {}): Promise<Page> {
  const page = await openPage({ service: true, ...options })
  await started(page)
  return page
}

const active = (page: Page) => page.$eval('.screen.active', screen => screen.id)
const names = (page: Page) => page.$$eval('#rec-list .qw-raw', found => found.map(el => el.textContent))
const signedIn = (page: Page) => page.waitForFunction(() => localStorage.getItem('qc_auth'))

function chart(id: string, name: string): object {
  const birth = { gender: 1, cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, place: '北京|116.4|8|0|Asia/Shanghai' }
  return { ...birth, id, name, createdAt: 1, updatedAt: 1, rev: 1 }
}

/** Makes an account on the form that is open. */
async function register(page: Page, email: string): Promise<void> {
  await page.fill('#ga-email', email)
  await page.fill('#ga-pass', PASSWORD)
  await page.fill('#ga-pass2', PASSWORD)
  await page.press('#ga-pass2', 'Enter')
  await signedIn(page)
}

test('a guest registers on the way to their charts, signs out and in again, and each finds their own', async () => {
  const page = await open({ storage: { qingwu_charts: [chart('c1', '白鹭')] } })
  const email = newAddress()
  await page.click('[data-mod="records"]')
  await page.click('#app-dialog .primary')
  await register(page, email)
  await page.waitForSelector('#screen-records.active')
  expect(await names(page)).toContain('白鹭')

  await page.click('#screen-records .topbar [data-screen="screen-cover"]')
  await page.click('#home-acct')
  await page.click('[data-tap="qcLogout"]')
  await page.waitForSelector('#ga-pass')
  expect(await page.evaluate(() => [localStorage.getItem('qc_auth'), localStorage.getItem('qingwu_charts')])).toEqual([
    null,
    null,
  ])

  await page.click('[data-mode="login"]')
  await page.fill('#ga-email', email)
  await page.fill('#ga-pass', PASSWORD)
  await page.press('#ga-pass', 'Enter')
  await signedIn(page)
  await page.click('#screen-account [data-screen="screen-records"]')
  expect(await active(page)).toBe('screen-records')
  expect(await names(page)).toContain('白鹭')
  expect(pageErrors(page)).toEqual([])
  await page.context().close()
})

const AUTH = { ver: 1, splash: true, email: true, phone: true, phoneVerify: 'aliyun', guestApp: false, guestWeb: true }

/** The app with another sign-in configuration, as it starts for the first time. */
async function openApp(auth: Record<string, unknown>): Promise<Page> {
  const page = await openPage({ service: true, path: 'privacy.html', storage: { qw_splash_skip: '0' } })
  await configure(page, 'auth', auth)
  await page.goto(`${process.env.QW_SERVICE}?app=1`)
  await started(page)
  await page.waitForSelector('#sp-phone')
  return page
}

const covered = (page: Page) => page.isVisible('#qw-splash')

test('the splash asks a guest once, and a skipped one comes back with a new version or after a sign-out', async () => {
  const page = await openApp({ ...AUTH, guestApp: true })
  expect(await page.isVisible('.tabbar')).toBe(false)
  await page.click('#sp-skip')
  expect([await covered(page), await page.isVisible('.tabbar')]).toEqual([false, true])
  await page.reload()
  await started(page)
  expect(await covered(page)).toBe(false)
  await configure(page, 'auth', { ...AUTH, guestApp: true, ver: 2 })
  await page.reload()
  await page.waitForFunction(() => localStorage.getItem('qw_site')?.includes('"ver":2'))
  await page.reload()
  await started(page)
  expect(await covered(page)).toBe(true)
  await page.context().close()
})

test('where an account is needed, nothing leads past the splash; an SMS code makes one', async () => {
  const page = await openApp(AUTH)
  await page.waitForFunction(() => document.getElementById('sp-skip')?.hidden)
  // to the account screen and back
  await page.click('#sp-agree-row .box')
  await page.click('#sp-email')
  await page.waitForSelector('#ga-email')
  expect(await page.isVisible('.tabbar')).toBe(false)
  await page.click('#screen-account [data-tap="goBack"]')
  expect(await covered(page)).toBe(true)

  await page.click('#sp-phone')
  const number = `139${String(Date.now()).slice(-8)}`
  await page.fill('#sp-tel', number)
  await page.click('#sp-getcode')
  await page.fill('#sp-code', (await lastLetter(page, `+86${number}`)).code!)
  await page.press('#sp-code', 'Enter')
  await signedIn(page)
  await page.waitForSelector('#qw-splash', { state: 'hidden' })
  expect(await active(page)).toBe('screen-cover')

  await page.click('[data-tab="me"]')
  await page.click('.me-foot [data-tap="qcLogout"]')
  expect(await covered(page)).toBe(true)
  expect(pageErrors(page)).toEqual([])
  await page.context().close()
})
