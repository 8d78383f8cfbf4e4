import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'

const SERVICE = /\/(api|auth|acct|sms)\//

test('a first start asks the service for its configuration and for codes by SMS, once each, and home waits for neither', async () => {
  const page = await openPage({ service: true, path: 'privacy.html' })
  const asked: string[] = []
  let answer = () => {}
  const held = new Promise<void>(done => {
    answer = done
  })
  await page.route(SERVICE, async route => {
    asked.push(route.request().url())
    await held
    await route.continue()
  })
  await page.goto(process.env.QW_SERVICE!)
  await started(page)
  await page.click('[data-mod="paipan"]')
  await page.waitForSelector('#screen-paipan.active')
  answer()
  await page.waitForFunction(() => localStorage.getItem('qw_site'))
  expect(asked.length).toBe(2)

  // what was received holds at the next start, which asks both once again
  await page.reload()
  await started(page)
  await page.waitForTimeout(300)
  expect(asked.length).toBe(4)
  expect(pageErrors(page)).toEqual([])
})
