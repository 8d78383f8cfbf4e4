/** A phone of 2018: every screen works and stays in its width where the engine lacks what came later. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { flexGaps, lookBehinds, withoutNewFunctions, withoutNewStyles } from './old_engine.ts'
import { people } from './people.ts'
import { tap } from './user.ts'

const person = (id: string, name: string, y: number) => savedChart(id, name, { y })

/** What lies beyond the page's right edge, though nothing around it can be pulled sideways. */
function beyond(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const pulled = (el: Element | null): boolean =>
      !!el && (/auto|scroll|hidden/.test(getComputedStyle(el).overflowX) || pulled(el.parentElement))
    return Array.from(document.querySelectorAll<HTMLElement>('.screen.active *, #app-dialog.show *'))
      .filter(el => el.getBoundingClientRect().width > 0 && el.getBoundingClientRect().right > window.innerWidth + 1)
      .filter(el => getComputedStyle(el).position !== 'fixed' && !el.closest('svg') && !pulled(el.parentElement))
      .map(el => `${el.tagName}.${el.className}`)
  })
}

/** What is on the page now keeps its distances and its width. */
async function holds(screen: string, page: Page): Promise<void> {
  await withoutNewStyles(page)
  await page.waitForTimeout(150)
  expect(await beyond(page), screen).toEqual([])
  expect(await flexGaps(page), screen).toEqual([])
}

const SCREENS: readonly (readonly [action: string, there: string])[] = [
  ['openPaiPan', '#screen-paipan.active'],
  ['openRecent', '#pp-result .pillars'],
  ['ppHeadNote', '#screen-notes.active #qn-body > *'],
  ['openRecords', '#screen-records.active li'],
  ['openHuangLi', '#hl-body .gods'],
  ['openKnowledge', '#screen-knowledge.active > div:not(:empty)'],
  ['openHeluo', '#screen-heluo.active > div:not(:empty)'],
  ['openYijing', '#screen-yijing.active > div:not(:empty)'],
  ['openGanzhiRel', '#screen-ganzhi.active > div:not(:empty)'],
  ['openBaziJichu', '#screen-bazijichu.active > div:not(:empty)'],
  ['openLibrary', '#screen-library.active > div:not(:empty)'],
  ['openHePan', '#screen-hepan.active > div:not(:empty)'],
  ['openSeals', '#screen-seals.active > div:not(:empty)'],
  ['openDuiBi', '#screen-duibi.active > div:not(:empty)'],
  ['startQuiz', '#screen-quiz.active .opt'],
]

test('no script has a look-behind', async () => {
  const page = await openPage()
  expect(await lookBehinds(page.url())).toEqual([])
})

test.each([320, 390])('at %i px', async width => {
  const storage = {
    qw_site: { auth: { guestApp: true, splash: false } },
    qingwu_charts: [person('c1', '沈知白', 1990), person('c2', '陆青', 1988)],
  }
  const options = { path: '?app=1', width, storage, before: withoutNewFunctions }
  const page = await openPage(options)
  await started(page)
  await holds('home', page)
  for (const [action, there] of SCREENS) {
    if (action === 'openRecent') await page.click('#screen-paipan [data-tap="openRecent"]')
    else await tap(page, action)
    await page.locator(there).first().waitFor()
    await holds(action, page)
  }
  await page.click('.tabbar [data-tab="me"]')
  await holds('me', page)
  await tap(page, 'dailyCard')
  await page.locator('#celeb-ov.show .daily-card').waitFor()
  await holds('daily sign', page)
  await tap(page, 'dailyPoster')
  await page.locator('#dp-ov.show .dp-img').waitFor()
  await holds('picture', page)
  expect(pageErrors(page)).toEqual([])

  const account = await openPage({ ...options, service: true })
  await started(account)
  await tap(account, 'openAccount')
  await account.locator('#acct-body > *').first().waitFor()
  await holds('account', account)
  expect(pageErrors(account)).toEqual([])
})

test('what people are led to at 320 px: a match, a comparison, the quiz, a reading, the assistant, notices', async () => {
  const [me] = await people(1)
  const page = await openPage({
    path: '?app=1',
    width: 320,
    service: true,
    before: withoutNewFunctions,
    storage: {
      qc_auth: me,
      qc_sync_optout: '1',
      qw_ai_ack: '2',
      qw_db_tip: '1',
      [`qingwu_charts@${me!.user.id}`]: [person('c1', '沈知白', 1990), person('c2', '陆青', 1988)],
    },
  })
  await started(page)

  await tap(page, 'openHePan')
  for (const name of ['沈知白', '陆青']) {
    await page.locator('#hp-slots li:not(.on) .hp-in').first().click()
    await page.locator('#hp-shl button', { hasText: name }).click()
  }
  await page.click('#hp-go')
  await page.locator('#screen-hepan-result.active .hp-card').first().waitFor()
  await holds('match', page)
  await page.click('#hp-repgo')
  await page.locator('#screen-hepan-report.active .hpr').waitFor()
  await holds('report of the match', page)

  await tap(page, 'openDuiBi')
  await page.locator('#db-p1 [data-tap="dbPick"]').first().click()
  for (const name of ['沈知白', '陆青']) await page.locator('#hp-shl button', { hasText: name }).click()
  await page.click('#hp-shgo')
  await page.locator('#db-p1 .n').first().waitFor()
  await holds('comparison', page)

  await tap(page, 'startQuiz')
  for (let question = 1; question <= 20; question++) {
    await page.locator('#q-counter', { hasText: new RegExp(`第 ${question} `) }).waitFor()
    // by key: a second click within a moment counts as part of the first
    await page.locator('#screen-quiz .opt').first().press('Enter')
  }
  await page.locator('#screen-result.active .wxov').waitFor()
  await holds('result of the quiz', page)

  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('#screen-paipan-result [data-tap=openBaojie]')
  await page.locator('#bj-body .bj-close-sec').waitFor()
  await holds('deep reading', page)
  await tap(page, 'qwMyReports')
  await page.locator('.mr-row').waitFor()
  await holds('My Reports', page)

  await tap(page, 'qwAiGo')
  await page.fill('#ai-input', '你好')
  await page.click('#ai-send')
  await page.locator('#ai-list .ai-a:not(.typing) .ai-act').waitFor()
  await holds('assistant', page)

  await tap(page, 'tab', { tab: 'me' })
  await page.click('#ntc-bell-me')
  await page.locator('#screen-inbox.active').waitFor()
  await holds('notices', page)
  await tap(page, 'qwFeedbackDialog')
  await page.locator('#app-dialog.show textarea').waitFor()
  await holds('dialog', page)
  expect(pageErrors(page)).toEqual([])
})
