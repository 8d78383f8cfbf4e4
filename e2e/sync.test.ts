import { randomUUID } from 'node:crypto'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { nextCall } from './service_door.ts'
import { tap } from './user.ts'

const CHARTS = '/api/collections/charts/records'

/** Sign-ins of different people, each with a proven address. */
const sessions: object[] = []

async function call(path: string, body?: unknown) {
  const answer = await fetch(process.env.QW_SERVICE + path, {
    method: body ? 'POST' : 'GET',
    headers: { 'X-Test-Page': 'sync' },
    body: JSON.stringify(body),
  })
  return answer.json()
}

beforeAll(async () => {
  const tokens = await Promise.all(Array.from({ length: 8 }, () => call('acct/reg-token')))
  await new Promise(done => setTimeout(done, 3100))
  for (const { t: ftok } of tokens) {
    const email = `sync-${randomUUID()}@example.com`
    const password = 'correct horse'
    await call('api/collections/users/records', { email, password, passwordConfirm: password, ftok })
    const { otpId } = await call('api/collections/users/request-otp', { email })
    const [{ code }] = await call(`test/letters?to=${encodeURIComponent(email)}`)
    const { token, record } = await call('api/collections/users/auth-with-otp', { otpId, password: code })
    sessions.push({ token, user: record })
  }
})

/** Opens a device on which this person is signed in and has the sync on. */
async function device(session: object, storage: Record<string, unknown> = {}, options: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    service: true,
    path: '#records',
    storage: { qc_auth: session, qc_sync: '1', qw_ns_v: '1', ...storage },
    ...options,
  })
  await started(page)
  return page
}

const names = (page: Page) => page.$$eval('#rec-list .qw-raw.nm, #rec-list .nm', found => found.map(el => el.textContent))

function chart(id: string, name: string): object {
  const birth = { gender: 1, cal: 'solar', y: 1990, m: 5, d: 12, h: 8, mi: 30, place: '北京|116.4|8|0|Asia/Shanghai' }
  return { ...birth, id, name, updatedAt: 1_700_000_000_000, rev: 1 }
}

test('x', async () => {
  const me = sessions.pop()!
  const phone = await device(me, { qingwu_charts: [chart('c1', '白鹭')] })
  await phone.waitForTimeout(3000)
  const laptop = await device(me, {}, { width: 1280, height: 800 })
  await laptop.waitForTimeout(3000)
  await phone.screenshot({ path: '/tmp/phone.png' })
  await laptop.screenshot({ path: '/tmp/laptop.png' })
  console.log(await names(phone), await names(laptop), pageErrors(phone), pageErrors(laptop))
  console.log(await laptop.$eval('#rec-list', el => el.innerHTML.slice(0, 1500)))
  console.log(await phone.evaluate(() => Object.entries(localStorage).map(String).join('\n').slice(0, 3000)))
})
