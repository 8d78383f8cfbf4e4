/*
 * Opens the app in a browser as a signed-in person with one chart, walks through a talk about that
 * chart and saves a picture of each stage in /tmp/ai. The service must already listen on port
 * 4791, or the first request ends the script. The person is kept in a file, so that later runs go
 * on with the same account.
 */
import { writeFileSync, readFileSync, existsSync } from 'node:fs'
// Set before the two imports below, which are dynamic for this reason: static ones would be loaded
// before this line runs.
process.env.QW_URL = process.env.QW_SERVICE = 'http://127.0.0.1:4791/'
const { openPage, started, closeBrowser, pageErrors } = await import('../e2e/browser.ts')
const { people } = await import('../e2e/people.ts')
const which = process.argv[2] ?? 'all'
const chart = { gender: 1, cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, place: '杭州|120.2|8|0|Asia/Shanghai', prov: '浙江', id: 'c1', name: '白鹭', createdAt: 1, updatedAt: 1, rev: 1 }
const file = '/tmp/ai/person.json'
let [person] = existsSync(file) ? [JSON.parse(readFileSync(file, 'utf8'))] : await people(1)
const ok = await fetch('http://127.0.0.1:4791/ai/quota?v=2', { headers: { Authorization: person.token } })
// A kept person whose token the service no longer accepts is replaced by a new one.
if (ok.status === 401) [person] = await people(1)
// The folder must exist, as writing does not create it.
writeFileSync(file, JSON.stringify(person))
/**
 * The chart is stored both under the person's own key and under the plain one. What is in `more`
 * comes last, so a `storage` given there replaces all of this one.
 */
export const open = async (more: object = {}) => {
  const page = await openPage({ service: true, storage: { qc_auth: person, [`qingwu_charts@${person.user.id}`]: [chart], qingwu_charts: [chart], qw_ai_ack: '2' }, ...more } as never)
  await started(page)
  await page.waitForTimeout(800)
  return page
}
/**
 * Clicks a button made for the moment, so an action can be started without finding its control on
 * the screen. This reaches only listeners further up the page, to which the click bubbles before
 * the button is removed.
 */
const tap = (page: any, name: string, data: object = {}) => page.evaluate(([name, data]: any) => { const b = document.createElement('button'); Object.assign(b.dataset, data, { tap: name }); document.body.append(b); b.click(); b.remove() }, [name, data])
const shot = (page: any, name: string) => page.screenshot({ path: `/tmp/ai/${name}.png` })
if (which === 'flow' || which === 'all') {
  const page = await open({ path: '?app=1' })
  await shot(page, 'home')
  await tap(page, 'openRecent', { id: 'c1' })
  await page.waitForTimeout(700)
  await page.locator('[data-tap="qwAiGo"]').scrollIntoViewIfNeeded()
  await shot(page, 'result')
  await page.click('[data-tap="qwAiGo"]')
  await page.waitForTimeout(1200)
  await shot(page, 'new')
  await page.click('#ai-quick button')
  // Short on purpose: the picture is meant to catch the answer half written, and the longer wait
  // after it the finished one.
  await page.waitForTimeout(250)
  await shot(page, 'writing')
  await page.waitForTimeout(1500)
  await shot(page, 'talk')
  await page.fill('#ai-input', '慢慢说：明年想换个城市工作，从这张盘看，要先想清楚哪几件事？')
  await shot(page, 'typed')
  await page.click('#ai-send')
  await page.waitForTimeout(600)
  await shot(page, 'thinking')
  await page.waitForTimeout(4500)
  await page.click('[data-tap="qwAiListOpen"]')
  await page.waitForTimeout(600)
  await shot(page, 'threads')
  console.log(pageErrors(page))
}
await closeBrowser()
process.exit(0)
