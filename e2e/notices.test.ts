import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { crowd, people, type Session } from './people.ts'
import { nextCall } from './service_door.ts'
import { tap } from './user.ts'

const somebody = crowd(4)

const NOTICE = {
  id: 'solstice',
  kind: 'event',
  title: '今日夏至',
  body: '白天**最长**的一天。<img>',
  link: 'qw:records',
  popup: true,
  read: false,
  popped: false,
  prio: 1,
  startAt: '2026-06-21 00:00:00.000Z',
}
const OTHER = { id: 'other', kind: 'new', title: '别的', body: '', link: 'https://evil.example/', prio: 0 }

/** The app of somebody whose inbox holds these notices from the start. */
async function open(items: object[], options: PageOptions = {}): Promise<Page> {
  const { token, user } = await somebody()
  const page = await openPage({
    service: true,
    path: 'privacy.html',
    storage: { qc_auth: { token, user }, qw_site: { notify: { ver: 1, on: true } } },
  })
  // read once by the start run, and once when the screen is opened
  for (let i = 0; i < 2; i++) await nextCall(page, 'GET /notice/inbox', { status: 200, body: { ok: true, items } })
  await page.goto(`${process.env.QW_SERVICE}${options.path ?? '?app=1'}`)
  await started(page)
  return page
}

const title = (page: Page) => page.textContent('#ad-title')

test('a notice opens by itself once a day, fades when it was read, and leads on', async () => {
  const page = await open([OTHER, NOTICE])
  await page.waitForSelector('#app-dialog.show .ntc-body')
  expect(await page.innerHTML('.ntc-body')).toBe('白天<b>最长</b>的一天。&lt;img&gt;')
  await page.click('#ad-btns .primary')
  await page.waitForSelector('#screen-records.active')

  await page.click('.tabbar [data-tab="me"]')
  expect(await page.textContent('#screen-me .ntc-n-slot')).toBe('1')
  await page.click('#ntc-bell-me')
  await page.click('.ntc.new')
  expect(await title(page)).toContain('别的')
  // its link is none of ours: following it leads nowhere
  await page.click('#ad-btns .primary')
  expect(await page.$$('.ntc.new')).toHaveLength(0)
  // the keyboard goes on where it was, though the row was drawn anew
  expect(await page.evaluate(() => (document.activeElement as HTMLElement).dataset.id)).toBe('other')
  expect(page.url()).toContain(process.env.QW_SERVICE)
  expect(pageErrors(page)).toEqual([])

  await tap(page, 'qcLogout')
  await page.waitForSelector('#screen-me.active')
  expect(await page.evaluate(() => localStorage.getItem('qw_inbox'))).toBe(null)
})

test('an address that names a notice opens it, and forgets it', async () => {
  const page = await open([NOTICE, OTHER], { path: '?app=1&ntc=other' })
  await page.waitForSelector('#app-dialog.show .ntc-body', { state: 'attached' })
  expect(await title(page)).toContain('别的')
  expect(new URL(page.url()).search).toBe('?app=1')
})

/** Signs in on the account screen, to which the address has led. */
async function signIn(page: Page, { user }: Session): Promise<void> {
  await page.fill('#ga-email', user.email)
  await page.fill('#ga-pass', 'correct horse')
  await page.press('#ga-pass', 'Enter')
  await page.waitForFunction(() => localStorage.getItem('qc_auth'))
}

test('the notice in the address waits while a guest signs in, and then no entry of the browser names it', async () => {
  const [who] = await people(1, false)
  for (const path of ['?app=1&ntc=other', '?ntc=other']) {
    const page = await openPage({ service: true, path: 'privacy.html', storage: { qw_splash_skip: '0' } })
    await nextCall(page, 'GET /notice/inbox', { status: 200, body: { ok: true, items: [NOTICE, OTHER] } })
    await page.goto(process.env.QW_SERVICE! + path)
    await started(page)
    // in the app by way of the splash, to which somebody may go back
    if (path.includes('app')) {
      await page.locator('#sp-agree').check()
      for (const back of [true, false]) {
        await page.locator('#qw-splash [data-kind="email"]:visible').click()
        await page.waitForSelector('#screen-account.active')
        if (back) await page.goBack()
      }
    }
    await signIn(page, who!)
    if (!path.includes('app')) await page.goBack()
    await page.waitForSelector('#app-dialog.show .ntc-body', { state: 'attached' })
    expect(await title(page)).toContain('别的')
    expect([page.url().includes('ntc'), pageErrors(page)]).toEqual([false, []])
  }
})

test('feedback keeps what was written until it was taken', async () => {
  const page = await open([])
  await tap(page, 'qwFeedbackDialog')
  await page.waitForSelector('#fb-text')
  await page.fill('#fb-text', '回到列表时希望停在原来的位置。')
  await nextCall(page, 'POST /feedback', { status: 500 })
  const send = () => page.click('#ad-btns .primary')
  await send()
  await page.waitForFunction(() => document.getElementById('app-toast')!.textContent!.includes('发送失败'))
  expect(await page.inputValue('#fb-text')).toContain('原来的位置')
  await send()
  await page.waitForFunction(() => document.getElementById('ad-title')!.textContent === '已收到')
})

test('where the list of notices cannot be had, the screen says why, and asks again', async () => {
  const page = await openPage({ service: true, storage: { qc_auth: await somebody() } })
  await page.route(/notice\/inbox/, route => route.abort())
  await started(page)
  await tap(page, 'openAccount')
  await page.click('#screen-account [data-tap="qwInboxOpen"]')
  const list = page.locator('#ntc-list')
  await expect.poll(() => list.textContent()).toContain('网络不可达')
  await page.unroute(/notice\/inbox/)
  await list.getByRole('button').click()
  await expect.poll(() => list.textContent()).toBe('暂无消息')
})
