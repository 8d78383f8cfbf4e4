import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { closePages, openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { NOON_2000, savedChart } from './charts.ts'
import { crowd, people, type Session } from './people.ts'
import { toast } from './seen.ts'
import { configure, lastLetter, nextCall } from './service_door.ts'
import { answer, tap } from './user.ts'

const somebody = crowd(10)

const CHART = savedChart('c1', '白鹭', NOON_2000)

/** A page of somebody who has agreed to the terms of the chat, with one chart. */
async function open(options: PageOptions & { as?: Session } = {}): Promise<Page> {
  const { as = await somebody(), storage, ...more } = options
  const own = { [`qingwu_charts@${as.user.id}`]: [CHART], qw_ai_ack: '2', qc_sync: '0', qc_sync_optout: '1' }
  const page = await openPage({ service: true, path: '?app=1', ...more, storage: { qc_auth: as, ...own, ...storage } })
  await started(page)
  return page
}

async function chat(page: Page): Promise<void> {
  await page.waitForFunction(() => document.documentElement.classList.contains('qw-fab-ai'))
  await tap(page, 'qwAiGo')
  await page.waitForSelector('#ai-bar:not([hidden])')
}

async function ask(page: Page, question: string): Promise<void> {
  await page.fill('#ai-input', question)
  await page.click('#ai-send')
}

const said = (page: Page) => page.$$eval('#ai-list .ai-q, #ai-list .ai-md', all => all.map(el => el.textContent))
const answered = (page: Page, count: number) =>
  page.waitForFunction(n => document.querySelectorAll('#ai-list .ai-a:not(.typing) .ai-act').length === n, count)
const status = (page: Page) => page.textContent('#ai-list .ai-a:last-child .ai-st')

test('one asks about the chart on the result, stops an answer, and finds everything again', async () => {
  const page = await open({ storage: { qw_ai_ack: '' } })
  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('#pp-result [data-ai-ask]')
  const agree = page.locator('#app-dialog .primary')
  await agree.waitFor()
  expect(await agree.isDisabled()).toBe(true)
  await page.click('.ai-tick')
  await agree.click()
  expect(await page.textContent('#ai-chip p')).toBe('已附盘：己卯 丙子 戊午 戊午')

  await page.click('#ai-quick button')
  await answered(page, 1)
  expect(await page.textContent('#ai-list .ai-md b')).toBe('帮我看看这张盘的特点')
  await page.fill('#ai-input', '说长一点')
  // the second tap of a double tap stops nothing
  await page.dblclick('#ai-send')
  await page.waitForFunction(() => document.querySelector('#ai-list .typing .ai-md')?.textContent?.includes('山不动'))
  await page.click('#ai-send')
  await answered(page, 2)
  expect(await status(page)).toBe('已停止')
  const before = await said(page)

  await page.reload()
  await started(page)
  await chat(page)
  expect(await said(page)).toEqual(before)
  expect(await page.isVisible('#ai-chip')).toBe(true)
  // the cloud has the same
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage)) if (key.startsWith('qw_ai_hist_')) localStorage.removeItem(key)
  })
  await page.reload()
  await started(page)
  await chat(page)
  await page.click('[data-tap="qwAiListOpen"]')
  await page.click('[data-tap="qwAiListPick"]')
  await answered(page, 2)
  expect((await said(page)).slice(0, 3)).toEqual(before.slice(0, 3))

  await page.click('[data-tap="qwAiListOpen"]')
  await page.click('[data-tap="qwAiListDel"]')
  await page.click('#app-dialog .danger')
  await page.waitForSelector('.ai-none')
  expect(await page.evaluate(() => document.querySelector('#screen-ai')!.classList.contains('new'))).toBe(true)
  expect(pageErrors(page)).toEqual([])
})

test('a reload within an answer keeps the question and what was said; asked again, it stands there once', async () => {
  const page = await open()
  await chat(page)
  await ask(page, '说长一点')
  await page.waitForFunction(() => document.querySelector('#ai-list .typing .ai-md')?.textContent?.includes('山不动'))
  await page.reload()
  await started(page)
  await chat(page)
  expect(await status(page)).toBe('已停止')
  expect((await said(page))[1]).toContain('山不动')
  await page.click('[data-tap="qwAiRetry"]')
  await answered(page, 1)
  expect((await said(page)).filter(text => text === '说长一点')).toHaveLength(1)
})

test('why there is no answer, and that the question can be asked again', async () => {
  const page = await open()
  await chat(page)
  const cases: [status: number, body: object, text: string, again: boolean][] = [
    [409, { error: 'busy' }, '上一个回答还没结束', true],
    [429, { error: 'too_many_requests' }, '问得有点快，稍等一下再试', true],
    [429, { error: 'too_many_requests', data: { retryAfter: 1800 } }, '问得够多了，30 分钟后再来', true],
    [500, {}, '出错了，请稍后再试', true],
    // the service lets this user ask after all, as it says when it is asked how often
    [403, { error: 'suspended', until: 'no date' }, '暂时无法使用', true],
  ]
  for (const [code, body, text, again] of cases) {
    await nextCall(page, 'POST /ai/reserve', { status: code, body })
    await ask(page, `${code}？`)
    await page.waitForFunction(
      words => document.querySelector('#ai-list .ai-a:last-child .ai-st')?.textContent === words,
      text,
    )
    const retry = page.locator('#ai-list .ai-a:last-child [data-tap="qwAiRetry"]')
    await expect.poll(() => retry.count(), { message: text }).toBe(again ? 1 : 0)
  }
  await ask(page, '先说好的')
  await page.waitForSelector('#ai-list .ai-a:last-child .ai-act')
  const before = await said(page)
  // an answer that is asked for anew stays when there is no new one
  await nextCall(page, 'POST /ai/reserve', { status: 429, body: { error: 'too_many_requests' } })
  await page.click('#ai-list .ai-a:last-child [data-tap="qwAiRetry"]')
  await expect.poll(() => toast(page)).toBe('问得有点快，稍等一下再试')
  expect(await said(page)).toEqual(before)

  await ask(page, '说到一半会断')
  await page.waitForSelector('#ai-list .ai-a:last-child .bad')
  expect(await status(page)).toBe('回答中断了，可以重试')
  expect((await said(page)).pop()).toContain('你问的是')

  await page.context().setOffline(true)
  await page.click('#ai-list .ai-a:last-child [data-tap="qwAiRetry"]')
  await expect.poll(() => toast(page)).toBe('网络不可用，联网后再试')
  expect((await said(page)).pop()).toContain('你问的是')
  await ask(page, '还在吗')
  expect(await page.inputValue('#ai-input')).toBe('还在吗')
})

test('who has registered just now asks as soon as a code from the mail has come', async () => {
  const [newcomer] = await people(1, false)
  const page = await open({ as: newcomer! })
  await page.waitForFunction(() => document.documentElement.classList.contains('qw-fab-ai'))
  await tap(page, 'qwAiGo')
  await page.click('[data-tap="qwAiVerify"]')
  await page.fill('#ad-input', (await lastLetter(page, newcomer!.user.email)).code!)
  await page.press('#ad-input', 'Enter')
  await page.waitForSelector('#ai-bar:not([hidden])')
  await ask(page, '你好')
  await answered(page, 1)
  expect(pageErrors(page)).toEqual([])
})

test('the list goes back as far as there are conversations', async () => {
  const page = await open()
  await chat(page)
  const cloud = Array.from({ length: 120 }, (_, i) => ({
    id: `t${i}`,
    title: `第 ${i} 段`,
    lastAt: '2026-01-01 08:00:00.000Z',
  }))
  const next = (from: number, to: number) =>
    nextCall(page, 'GET /ai/threads', { status: 200, body: { items: cloud.slice(from, to), total: 120 } })
  await next(0, 50)
  await page.click('[data-tap="qwAiListOpen"]')
  const rows = page.locator('#ai-rows .ai-row')
  await expect.poll(() => rows.count()).toBe(50)
  expect(await page.textContent('#ai-count')).toBe('共 120 段')
  // one was begun elsewhere meanwhile, and all others have moved on
  await next(49, 99)
  await page.click('[data-tap="qwAiListMore"]')
  await expect.poll(() => rows.count()).toBe(99)
  await next(49, 99)
  await next(99, 120)
  await page.click('[data-tap="qwAiListMore"]')
  await expect.poll(() => rows.count()).toBe(120)
  expect(await page.locator('[data-tap="qwAiListMore"]').count()).toBe(0)
})

test('what is answered to one user never reaches the next, nor their conversation', async () => {
  const page = await open()
  const next = await somebody()
  await chat(page)
  await nextCall(page, 'POST /ai/reserve', {
    status: 200,
    body: { usageId: 'old', mode: 'direct', thread: { id: 'old', save: true } },
  })
  await nextCall(page, 'POST /ai/chat-direct', {
    status: 200,
    delay: 5000,
    body: { ok: true, answer: '旧话', saved: { thread: 'old' } },
  })
  const late = page.waitForResponse(/chat-direct/)
  await ask(page, '只说给我听')
  await page.waitForSelector('.ai-st.wait')
  await page.fill('#ai-input', '还没发出去的')

  // another tab signs somebody else in
  const other = await page.context().newPage()
  await other.goto(page.url())
  await other.evaluate(session => localStorage.setItem('qc_auth', JSON.stringify(session)), next)
  await page.waitForFunction(() => !document.querySelector('#ai-list .ai-q'))
  expect(await page.inputValue('#ai-input')).toBe('')
  await late
  await page.waitForTimeout(200)
  const reserved = page.waitForRequest(/ai\/reserve/)
  await ask(page, '我是新来的')
  expect((await reserved).postDataJSON()).toMatchObject({ thread: 'new', turns: 0 })
  await answered(page, 1)
  expect((await said(page)).join()).not.toMatch(/旧话|只说给我听/)
  const stored = await page.evaluate(id => localStorage.getItem(`qw_ai_hist_${id}`), next.user.id)
  expect(stored).not.toContain('只说给我听')
})

test('a chat on this device alone outlasts a session that was ended, and is named before its user signs out', async () => {
  const page = await open()
  await tap(page, 'openAccount')
  await page.waitForSelector('#screen-account [data-tap="qcLogout"]')
  await tap(page, 'qwAiLocalToggle')
  await page.waitForSelector('#screen-account [data-tap="qwAiLocalToggle"]')
  await chat(page)
  // it follows on each answer, and is not to find out first that the session has ended
  const quota = page.waitForResponse(/\/ai\/quota/)
  await ask(page, '只留在这里')
  await answered(page, 1)
  await quota
  // that may have been the one before the answer
  await page.waitForTimeout(2000)

  const kept = () => page.evaluate(() => Object.keys(localStorage).some(key => key.startsWith('qw_ai_hist_')))
  const session = (await page.evaluate(() => localStorage.getItem('qc_auth')))!
  for (const call of ['POST /ai/reserve', 'GET /ai/quota', 'POST /api/collections/users/auth-refresh'])
    await nextCall(page, call, { status: 401, body: {} })
  await ask(page, '还在吗')
  await page.waitForFunction(() => !localStorage.getItem('qc_auth'))
  expect(await kept()).toBe(true)

  await page.evaluate(text => localStorage.setItem('qc_auth', text), session)
  await page.reload()
  await started(page)
  await tap(page, 'openAccount')
  await page.click('#screen-account [data-tap="qcLogout"]')
  expect(await page.textContent('#app-dialog')).toContain('有 1 段')
  await page.click('#app-dialog .primary')
  await page.waitForFunction(() => !localStorage.getItem('qc_auth'))
  expect(await kept()).toBe(false)
})

test('two tabs in one conversation lose nothing of each other', async () => {
  const page = await open()
  await chat(page)
  await ask(page, '第一句')
  await answered(page, 1)
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await chat(other)
  await ask(page, '左边问')
  await answered(page, 2)
  await ask(other, '右边问')
  await answered(other, 2)
  await ask(page, '左边再问')
  await answered(page, 3)
  await page.reload()
  await started(page)
  await chat(page)
  const questions = await page.$$eval('#ai-list .ai-q', all => all.map(el => el.textContent).sort())
  expect(questions).toEqual(['右边问', '左边再问', '左边问', '第一句'].sort())

  // a newer conversation takes its room on the device: here it goes on
  await other.evaluate(() => {
    const key = Object.keys(localStorage).find(name => name.startsWith('qw_ai_hist_'))!
    const [last] = JSON.parse(localStorage.getItem(key)!).threads
    const threads = [{ ...last, lid: 'newer', tid: '', at: last.at + 1 }]
    localStorage.setItem(key, JSON.stringify({ v: 1, cur: 'newer', threads }))
  })
  await ask(page, '还在')
  await answered(page, 5)
  await page.click('[data-tap="qwAiListOpen"]')
  await page.click('[data-tap="qwAiListDel"]')
  await page.click('#app-dialog .danger')
  await other.waitForSelector('#screen-ai.new')
})

test('what one device deletes does not come back from another; what is asked meanwhile stays', async () => {
  const as = await somebody()
  const page = await open({ as })
  const other = await open({ as })
  await chat(page)
  await ask(page, '第一句')
  await answered(page, 1)
  await chat(other)
  await other.click('[data-tap="qwAiListOpen"]')
  await other.click('[data-tap="qwAiListPick"]')
  await answered(other, 1)

  await nextCall(page, 'POST /ai/threads/clear', { delay: 1500 })
  await page.click('[data-tap="qwAiListOpen"]')
  await page.click('#ai-list-ov [data-tap="qwAiClearAll"]')
  await answer(page, '全部删除')
  await page.click('[data-tap="qwAiListClose"]')
  await ask(page, '新问的')
  await expect.poll(async () => (await said(page))[0]).toBe('新问的')
  await answered(page, 1)

  await ask(other, '第二句')
  await expect.poll(() => status(other)).toBe('这段对话已不存在，下一问会开新对话')
  await other.click('#ai-list .ai-a:last-child [data-tap="qwAiRetry"]')
  await answered(other, 1)
  await other.click('[data-tap="qwAiListOpen"]')
  const titles = other.locator('#ai-rows b')
  await expect.poll(() => titles.allTextContents()).toEqual(['第二句', '新问的'])
})

test('on a web page it comes to the floating button by a switch among the settings of home', async () => {
  const page = await open({ path: '' })
  const toggle = page.locator('#home-fabai .switch')
  await toggle.click()
  await expect.poll(() => toast(page)).toBe('浮窗已隐藏小助理')
  await page.click('#home-fab-tg')
  await toggle.click()
  await expect.poll(() => toast(page)).toBe('已打开快捷浮窗，并显示小助理')
  await page.waitForSelector('.qw-fab-ai')

  await configure(page, 'fab', { style: 'panel', items: [{ k: 'paipan', on: true }] })
  await page.reload()
  await page.waitForSelector('.qw-fab-panel')
  await toggle.click()
  await toggle.click()
  await expect.poll(() => toast(page)).toBe('小助理暂时无法显示，请稍后再试')
})

test('a guest sees a sample and the way to sign in; without a service there is nothing of it', async () => {
  const page = await openPage({ service: true, path: '?app=1' })
  await started(page)
  await tap(page, 'qwAiGo')
  expect(await page.textContent('.ai-demo')).toBe('示例对话')
  await page.click('[data-tap="qwAiLogin"]')
  await page.waitForSelector('#screen-account.active')
  await closePages()

  const alone = await openPage({ path: '?app=1', storage: { qingwu_charts: [CHART] } })
  await started(alone)
  await tap(alone, 'openRecent', { id: 'c1' })
  await tap(alone, 'showScreen', { screen: 'screen-me' })
  expect(await alone.locator('[data-tap="qwAiGo"], [data-tap="qwAiFromMe"]').count()).toBe(0)
})
