/** What browser tests may do to the cloud service, for one page that was opened with `service: true`. */
import type { Page } from 'playwright-core'
import type { Letter } from '../service/post/letters.ts'
import type { Plan } from '../service/test_door.ts'
import { marksOf } from './browser.ts'

async function send(page: Page, what: string, data: unknown): Promise<void> {
  const answer = await page.request.post(`${process.env.QW_SERVICE}test/${what}`, { data, headers: marksOf(page) })
  if (!answer.ok()) throw new Error(`${what}: ${answer.status()}`)
}

/** Plans the next call of a route (`POST /auth/sms-login`): a failure, a delay, or an answer that gets lost. */
export function nextCall(page: Page, at: string, plan: Plan): Promise<void> {
  return send(page, 'next', { at, plan })
}

/** Puts another configuration in force for this page, also for what the service decides by it. */
export function configure(page: Page, key: string, pub: Record<string, unknown>): Promise<void> {
  return send(page, 'config', { key, pub })
}

/** The last e-mail or SMS to this address or number, with its `code` or `link`; waits until there is one. */
export async function lastLetter(page: Page, to: string): Promise<Letter> {
  for (let i = 0; i < 50; i++) {
    const answer = await page.request.get(`${process.env.QW_SERVICE}test/letters?to=${encodeURIComponent(to)}`)
    const [letter] = (await answer.json()) as Letter[]
    if (letter) return letter
    await page.waitForTimeout(100)
  }
  throw new Error(`no letter to ${to}`)
}
