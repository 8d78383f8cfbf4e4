/** Deep readings, My Reports and requests to people, with the service. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { call, people } from './people.ts'
import { toast } from './seen.ts'
import { configure, lastLetter, nextCall } from './service_door.ts'
import { answer, tap } from './user.ts'

/**
 * The other year gives the second chart a reading of its own; for an equal one the page could open
 * the reading that is already there.
 */
const CHARTS = [savedChart('c1', '顾兰亭'), savedChart('c2', '沈一舟', { y: 1984 })]

/**
 * The charts are stored under a key that ends in the account's id, so they have to be written
 * together with the account in qc_auth. Each call asks people() for an account.
 */
async function signedIn(lang: 'zh' | 'en' = 'zh'): Promise<Page> {
  const [me] = await people(1)
  const page = await openPage({
    service: true,
    lang,
    path: '?app=1',
    storage: { qc_auth: me, [`qingwu_charts@${me!.user.id}`]: CHARTS, qc_sync_optout: '1' },
  })
  await started(page)
  return page
}

const openChart = async (page: Page, id: string) => {
  await tap(page, 'openRecent', { id })
  // The chart opened before may still be on the screen, and a click on its button would ask for
  // the wrong reading. Waiting for the name rules that out.
  await page.locator('#pp-name-t', { hasText: CHARTS.find(chart => chart.id === id)!.name }).waitFor()
}
const read = (page: Page) => page.locator('#screen-paipan-result [data-tap=openBaojie]').click()
const title = (page: Page) => page.locator('#bj-body .bj-cover-name').textContent()

test('a chart is read once, says so, and can be opened again from My Reports', async () => {
  const page = await signedIn()
  await openChart(page, 'c1')
  await read(page)
  await page.locator('#bj-body .bj-close-sec').waitFor()
  await expect.poll(() => toast(page)).toBe('已生成并存入「我的报告」')
  // Kept word for word, to be compared with what comes back from My Reports further down.
  const written = await page.locator('#bj-body').innerText()
  await tap(page, 'goBack')
  expect(await page.locator('#pp-rq-mk').textContent()).toBe('已出报告')
  expect(await page.locator('#bj-entry-tx').textContent()).toBe('打开深度解读（同盘已生成）')
  await read(page)
  await page.locator('#bj-body .bj-close-sec').waitFor()

  await tap(page, 'qwMyReports')
  await page.locator('.mr-row').waitFor()
  // The chart has been opened for reading twice by now, and one row shows that the second time
  // took the reading that was there.
  expect(await page.locator('.mr-row').count()).toBe(1)
  await page.locator('[data-tap=qwMrOpen]').click()
  await page.locator('#bj-body .bj-close-sec').waitFor()
  // what the service has kept is what the page had written
  expect(await page.locator('#bj-body').innerText()).toBe(written)
  expect(pageErrors(page)).toEqual([])
})

test('a reading is in the language of the page, also one that was written in the other', async () => {
  const page = await signedIn('en')
  await openChart(page, 'c1')
  await read(page)
  const closed = page.locator('#bj-body .bj-close-sec')
  await closed.waitFor()
  const text = () => page.locator('#bj-body').innerText()
  const written = await text()
  expect(await page.locator('#bj-body .bj-trait-box .bj-p').first().innerText()).toMatch(/^[A-Z][a-z]* /)
  const openKept = async () => {
    await tap(page, 'qwMyReports')
    await page.locator('[data-tap=qwMrOpen]').click()
    await closed.waitFor()
  }
  await openKept()
  expect(await text()).toBe(written)
  // The language is taken from the storage when the page starts, so the change needs the reload
  // that follows.
  await page.evaluate(() => localStorage.setItem('qingwu_lang', 'zh'))
  await page.reload()
  await started(page)
  await openKept()
  // Three Latin letters in a row, large or small, would be a word left over from the English
  // reading.
  expect(await text()).not.toMatch(/[a-z]{3}/i)
})

test('a reading belongs to the chart that it was asked for, whatever is opened meanwhile', async () => {
  const page = await signedIn()
  // Has to be set before the first reading is asked for, since it holds back the next call, which
  // is then the one for c1.
  await nextCall(page, 'POST /report/generate', { delay: 1500 })
  await openChart(page, 'c1')
  await read(page)
  // Leaving before the call is out could put the delay on the second chart's call instead.
  await page.locator('.bj-wait').waitFor()
  await tap(page, 'goBack')
  await openChart(page, 'c2')
  await read(page)
  await page.locator('#bj-body .bj-close-sec').waitFor()
  expect(await title(page)).toContain('沈一舟')
  const marks = () =>
    page.evaluate(() => {
      // The key is looked up by its beginning. The names under r are the ids of the charts that
      // have a reading, sorted so that the order of the answers does not matter.
      const key = Object.keys(localStorage).find(name => name.startsWith('qw_rq_marks_'))!
      return Object.keys(JSON.parse(localStorage.getItem(key)!).r).sort()
    })
  await expect.poll(marks).toEqual(['c1', 'c2'])
  // Asked again on purpose: once both marks are there, the late answer for c1 has arrived, and it
  // must not have replaced the reading of c2 on the screen.
  expect(await title(page)).toContain('沈一舟')
})

test('the way back leads to the reading of the chart that it was, also after a reload', async () => {
  const page = await signedIn()
  const closed = page.locator('#screen-report.active .bj-close-sec')
  for (const id of ['c1', 'c2']) {
    await openChart(page, id)
    await read(page)
    await closed.waitFor()
  }
  await page.reload()
  await started(page)
  // a new page begins at home; the chart of the last reading comes first, then the one before it
  for (const screen of ['paipan-result', 'report']) {
    await page.goBack()
    await page.locator(`#screen-${screen}.active`).waitFor()
  }
  await closed.waitFor()
  expect(await title(page)).toContain('顾兰亭')
  await tap(page, 'qwMyReports')
  // The newest report stands first, which is the one for the second chart.
  await page.locator('[data-tap=qwMrOpen]').first().click()
  await closed.waitFor()
  expect(await title(page)).toContain('沈一舟')
})

test('what fails leads back to the chart, with a sentence that says what to do', async () => {
  const page = await signedIn()
  await openChart(page, 'c1')
  await nextCall(page, 'POST /report/generate', { status: 429, body: {} })
  await read(page)
  await expect.poll(() => toast(page)).toBe('操作太频繁，请稍候一分钟再试')
  await page.locator('#screen-paipan-result.active').waitFor()
  // From here on the calls for reports break off without an answer, as they do with no network.
  // The 429 above was an answer, and so has another sentence.
  await page.route('**/report/**', route => route.abort())
  await read(page)
  await expect.poll(() => toast(page)).toBe('深度解读要联网才能写，连上网再点一次')
})

test('of two readings that somebody wants to send, the one tapped last goes, and its dialog names it', async () => {
  const page = await signedIn()
  for (const id of ['c1', 'c2']) {
    await openChart(page, id)
    await read(page)
    await page.locator('#screen-report.active .bj-close-sec').waitFor()
  }
  await tap(page, 'qwMyReports')
  const send = (name: string) => page.locator('.mr-row', { hasText: name }).locator('[data-tap=qwMrMail]').click()
  // Holds back the next call, which is the one for 沈一舟. The request tapped last can then be ready
  // first, and the dialog has to keep to it when the other one comes.
  await nextCall(page, 'GET /report/item', { delay: 2000 })
  // Set up before the clicks, because it hears only the responses that come after it.
  const late = page.waitForResponse(/report\/item/)
  await send('沈一舟')
  await send('顾兰亭')
  const asked = page.locator('#app-dialog.show .mx-lead')
  await asked.waitFor()
  await late
  await page.waitForTimeout(300)
  expect(await asked.textContent()).toBe('「顾兰亭 · 时间局深度解读 PDF」发到这个邮箱：')
})

test('a kept reading can show, and do nothing', async () => {
  const page = await signedIn()
  await openChart(page, 'c1')
  await read(page)
  await page.locator('#bj-body .bj-close-sec').waitFor()
  await tap(page, 'qwMyReports')
  const contentText = `<style>.bj-wrap { color:red }</style><div class="bj-wrap"><p class="bj-p" style="color:blue">留着的那一份</p>
<svg viewBox="0 0 9 9"><a href="java\tscript:alert(1)"><path d="M0 0h9"/></a><animate attributeName="href" values="javascript:alert(1)"/></svg>
<img src="x" onerror="document.title='ran'"><button data-tap="qcLogout">退出</button><form action="/x"><input></form></div>`
  const body = { id: 'x', chartKey: '', chartName: '', pillars: '', fmt: 'html', contentText }
  await nextCall(page, 'GET /report/item', { status: 200, body })
  await page.locator('[data-tap=qwMrOpen]').click()
  await page.locator('#bj-body').getByText('留着的那一份').waitFor()
  const kept = await page.locator('#bj-body').innerHTML()
  expect(kept).toContain('<style>')
  expect(kept).toContain('style="color:blue"')
  expect(kept).toContain('<path')
  // In the text above \t stands for a real tab that splits the word javascript, so the pattern
  // looks for "script:", which is found in both spellings. The styles and the drawing stay, while
  // the picture, the form, the button and the tap name are gone.
  expect(kept).not.toMatch(/script:|onerror|<img|<form|<input|data-tap|<button/)
})

test('who deletes the only entry of a page comes to the page before', async () => {
  const page = await signedIn()
  const { token } = await page.evaluate(() => JSON.parse(localStorage.getItem('qc_auth')!))
  const about = { chartKey: '', chartName: '顾兰亭', fileName: '', recId: '', input: null, pillars: '' }
  // A page holds 30 entries, so 31 leave a single one on the second page. They are written
  // straight to the service with the account's token, which is quicker than making them by hand.
  for (let n = 0; n < 31; n++) await call('report/log', { kind: 'export', reportType: 'manual', ...about }, token)
  const rows = page.locator('.mr-row')
  await tap(page, 'qwMyReports')
  await page.locator('[data-tap=qwMrPage][data-step="1"]').click()
  await expect.poll(() => rows.count()).toBe(1)
  await page.locator('[data-tap=qwMrDelete]').click()
  await answer(page, '删除')
  await expect.poll(() => rows.count()).toBe(30)
})

test('a request keeps what was typed until it can be sent, and reaches the desk', async () => {
  const page = await signedIn()
  await configure(page, 'expert', { title: { zh: '请教老师' }, duration: { zh: '两天' }, contact: 'phone' })
  // The page has to start again to take up the new settings of the service.
  await page.reload()
  await started(page)
  await openChart(page, 'c1')
  await tap(page, 'qwExpertOpen')
  await page.locator('#xp-contact').fill('12345')
  await page.locator('#xp-q').fill('换工作，还是再等等？')
  await page.getByText('我已知悉').click()
  await page.getByRole('button', { name: '提交预约' }).click()
  await expect.poll(() => toast(page)).toBe('请填写正确的手机号')
  // it stays about the same chart
  await openChart(page, 'c2')
  await expect.poll(() => page.locator('#xp-contact').isVisible()).toBe(true)
  expect(await page.locator('#xp-q').inputValue()).toBe('换工作，还是再等等？')
  await page.locator('#xp-contact').fill('+86（138）0013-8000')
  await page.getByRole('button', { name: '提交预约' }).click()
  await expect.poll(() => toast(page)).toBe('已收到，我们会在 两天 内联系你')
  const { text } = await lastLetter(page, 'desk')
  // Of what was typed, the brackets, the space and the hyphen are gone, and the plus with the
  // country code has stayed.
  expect(text).toContain('+8613800138000')
  expect(text).toContain('庚午')
})

test('saved charts go to an e-mail address, once it is one', async () => {
  const page = await signedIn()
  const to = page.locator('#mx-to')
  const status = () => page.locator('#mx-st').textContent()
  await page.locator('[data-tap=tab][data-tab=records]').click()
  // The time in the address makes it new in each run, so the letter found below cannot be an
  // earlier one. The second round shows that the dialog starts afresh after it was closed.
  for (const address of [1, 2].map(i => `friend-${Date.now()}-${i}@example.com`)) {
    await page.locator('#rec-more').click()
    await page.locator('[data-key=mail]').click()
    // An address whose domain has no dot is turned down in the dialog, and typing on clears the
    // message.
    await to.fill('friend@example')
    await to.press('Enter')
    await expect.poll(status).toBe('邮箱格式不对，请检查')
    await to.fill(address)
    expect(await status()).toBe('')
    await page.locator('#mx-go').click()
    await expect.poll(status).toBe(`已发送到 ${address}，请查收`)
    expect((await lastLetter(page, address)).file!.name).toMatch(/^qingwu-charts-\d{8}\.csv$/)
    await page.getByRole('button', { name: '关闭' }).click()
  }
})

test('who has no reading yet is led to their charts; a button that waits for the service shows it', async () => {
  const page = await signedIn()
  await tap(page, 'qwMyReports')
  await page.locator('#mr-log [data-tap=openRecords]').click()
  await page.locator('#screen-records .rec-row').first().waitFor()
  await openChart(page, 'c1')
  // The handler neither answers nor passes the request on, so it stays open and the button has to
  // go on showing that it waits.
  await page.route(/\/report\/status/, () => {})
  await read(page)
  await page.locator('#screen-paipan-result [data-tap=openBaojie][aria-busy=true]').waitFor()
})
