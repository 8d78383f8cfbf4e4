/** Visits every screen that the page has, none of them empty. */
import type { Page } from 'playwright-core'
import { openPage, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { people } from './people.ts'
import { choose, tap } from './user.ts'

/** Says which step of a walk begins. */
type At = (step: string) => void

/** Ends a walk whose step takes longer than a minute, and names the step: for some answers the driver would wait without end. */
export function walk<T>(run: (at: At) => Promise<T>): Promise<T> {
  return new Promise((done, fail) => {
    let timer: NodeJS.Timeout | undefined
    let late: Error | undefined
    const at: At = step => {
      // what hung may go on after all
      if (late) throw late
      clearTimeout(timer)
      timer = setTimeout(() => {
        late = new Error(`${step}: took longer than a minute`)
        fail(late)
      }, 60_000)
    }
    run(at)
      .finally(() => clearTimeout(timer))
      .then(done, fail)
  })
}

/** The quiz of somebody who has come to its last question. */
function quizBegun(): void {
  const question = { q: '风起时，你先看见什么？', opts: [{ e: '火', t: '一盏灯' }] }
  sessionStorage.setItem('qw_quiz', JSON.stringify({ set: [question, question], answers: ['火'], en: false }))
}

/** Somebody with two charts, who has been everywhere: what a screen shows when it is asked for stays there. */
export async function beenEverywhere(lang: 'zh' | 'en', at: At): Promise<Page> {
  at('home, until somebody has signed in')
  const [me] = await people(1)
  const charts = [savedChart('c1', '沈知白'), savedChart('c2', '陆青', { y: 1988 })]
  at('home, until it has started')
  const page = await openPage({
    service: true,
    path: '?app=1',
    lang,
    before: quizBegun,
    storage: {
      qc_auth: me,
      qc_sync_optout: '1',
      qw_ai_ack: '2',
      qw_db_tip: '1',
      [`qingwu_charts@${me!.user.id}`]: charts,
    },
  })
  await started(page)
  at('screen-paipan, pillars')
  await tap(page, 'openPaiPan')
  await page.click('[data-tap=ppCal][data-v=ganzhi]')
  await choose(page, { 'gz-y': '甲子', 'gz-m': '丙寅', 'gz-d': '丙申' })
  at('screen-hepan, two charts')
  await tap(page, 'openHePan')
  for (const { name } of charts) {
    await page.locator('#hp-slots li:not(.on) .hp-in').first().click()
    await page.locator('#hp-shl button', { hasText: name }).click()
  }
  at('screen-hepan-report')
  await page.click('#hp-go')
  await page.click('#hp-repgo')
  await page.locator('#screen-hepan-report.active .hpr').waitFor()
  at('screen-cread')
  await tap(page, 'qwModGo', { mod: 'read' })
  await page.locator('#screen-cread.active .ct-acts').waitFor()
  at('screen-duibi')
  await tap(page, 'qwModGo', { mod: 'duibi' })
  await page.locator('#db-p1 [data-tap=dbPick]').first().waitFor()
  at('screen-notes')
  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('[data-tap=ppHeadNote]')
  await page.locator('#qn-ren').waitFor()
  at('screen-report')
  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('#screen-paipan-result [data-tap=openBaojie]')
  await page.locator('#bj-body .bj-close-sec').waitFor()
  at('screen-quiz')
  await tap(page, 'showScreen', { screen: 'screen-quiz' })
  await page.locator('#screen-quiz .opt').waitFor()
  return page
}

/** Shows one screen after the other, at rest and filled. */
export async function eachScreen(page: Page, at: At, look: (screen: string) => Promise<void>): Promise<void> {
  at('all screens')
  // what fades would be looked at half faded
  await page.addStyleTag({ content: '* { transition:none !important; animation:none !important }' })
  for (const screen of await page.$$eval('.screen', all => all.map(({ id }) => id))) {
    at(`${screen}, until it is filled`)
    await tap(page, 'showScreen', { screen })
    // more than its bar: whatever fills it has come
    const filled = (id: string) => {
      const [all, bar] = [`#${id}.active`, `#${id} .topbar`].map(part => document.querySelector<HTMLElement>(part))
      return !!all && all.textContent.trim().length > (bar?.textContent.trim().length ?? 0) + 4
    }
    await page.waitForFunction(filled, screen)
    await page.waitForTimeout(100)
    await look(screen)
    // the result comes next
    if (screen === 'screen-quiz') await page.click('#screen-quiz .opt')
  }
}
