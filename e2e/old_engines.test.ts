/** A phone of 2018: every screen works and stays in its width where the engine lacks what came later. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { flexGaps, withoutNewFunctions, withoutNewStyles } from './old_engine.ts'
import { tap } from './user.ts'

const person = (id: string, name: string, y: number) => ({
  ...{ id, name, y, m: 5, d: 12, h: 8, mi: 30, gender: 1, cal: 'solar', rev: 1 },
  ...{ prov: '北京', place: '北京|116.4|8|0|Asia/Shanghai' },
})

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

test.each([320, 390])('at %i px', async width => {
  const storage = {
    qw_site: { auth: { guestApp: true, splash: false } },
    qingwu_charts: [person('c1', '沈知白', 1990), person('c2', '陆青', 1988)],
  }
  const options = { path: '?app=1', width, storage, before: withoutNewFunctions }
  const page = await openPage(options)
  await started(page)
  const holds = async (screen: string, on: Page) => {
    await withoutNewStyles(on)
    await on.waitForTimeout(150)
    expect(await beyond(on), screen).toEqual([])
    expect(await flexGaps(on), screen).toEqual([])
  }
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
