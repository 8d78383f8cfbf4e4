/** Every screen of the page, at its beginning, in its middle and at its end: nothing lies on what is read or tapped. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { people } from './people.ts'
import { choose, tap } from './user.ts'

/** The quiz of somebody who has answered it. */
function quizDone(): void {
  const question = { q: '风起时，你先看见什么？', opts: [{ e: '火', t: '一盏灯' }] }
  sessionStorage.setItem('qw_quiz', JSON.stringify({ set: [question], answers: ['火'], en: false }))
}

/** Somebody with two charts, who has been everywhere: what a screen shows when it is asked for stays there. */
async function beenEverywhere(lang: 'zh' | 'en'): Promise<Page> {
  const [me] = await people(1)
  const charts = [savedChart('c1', '沈知白'), savedChart('c2', '陆青', { y: 1988 })]
  const page = await openPage({
    service: true,
    path: '?app=1',
    lang,
    before: quizDone,
    storage: {
      qc_auth: me,
      qc_sync_optout: '1',
      qw_ai_ack: '2',
      qw_db_tip: '1',
      [`qingwu_charts@${me!.user.id}`]: charts,
    },
  })
  await started(page)
  await tap(page, 'openPaiPan')
  await page.click('[data-tap=ppCal][data-v=ganzhi]')
  await choose(page, { 'gz-y': '甲子', 'gz-m': '丙寅', 'gz-d': '丙申' })
  await tap(page, 'openHePan')
  for (const { name } of charts) {
    await page.locator('#hp-slots li:not(.on) .hp-in').first().click()
    await page.locator('#hp-shl button', { hasText: name }).click()
  }
  await page.click('#hp-go')
  await page.click('#hp-repgo')
  await page.locator('#screen-hepan-report.active .hpr').waitFor()
  await tap(page, 'qwModGo', { mod: 'read' })
  await page.locator('#screen-cread.active .ct-acts').waitFor()
  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('#screen-paipan-result [data-tap=openBaojie]')
  await page.locator('#bj-body .bj-close-sec').waitFor()
  return page
}

/** What lies at rest under something that floats, or at the end of the page under a bar. Runs in the page. */
async function covered(): Promise<string[]> {
  const screen = document.querySelector<HTMLElement>('.screen.active')!
  const lids = (end: boolean) =>
    Array.from(document.querySelectorAll('#qw-fab, .tabbar, .screen.active *')).filter(el => {
      const { visibility, position } = getComputedStyle(el)
      const { width, height } = el.getBoundingClientRect()
      return position === 'fixed' && visibility !== 'hidden' && height > 0 && (end || width < window.innerWidth)
    })
  const look = (end: boolean): string[] => {
    const found = new Set<string>()
    const over = lids(end).map(lid => ({ lid, box: lid.getBoundingClientRect() }))
    const under = (el: Element, { left, top, right, bottom }: DOMRect) => {
      for (const { lid, box } of over) {
        const [x, y] = [Math.max(left, box.left), Math.max(top, box.top)]
        const [w, h] = [Math.min(right, box.right) - x, Math.min(bottom, box.bottom) - y]
        if (w < 1 || h < 1 || lid.contains(el)) continue
        // what is cut off by the box that holds it is not there
        if (!document.elementsFromPoint(x + w / 2, y + h / 2).includes(el)) continue
        found.add(`${lid.id || lid.className} on ${el.id || el.textContent!.trim().slice(0, 20)}`)
      }
    }
    const texts = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT)
    const range = document.createRange()
    while (over.length && texts.nextNode()) {
      if (!texts.currentNode.nodeValue!.trim()) continue
      range.selectNodeContents(texts.currentNode)
      for (const line of range.getClientRects()) under(texts.currentNode.parentElement!, line)
    }
    for (const control of over.length ? screen.querySelectorAll('button, a, input, [data-tap], [role=button]') : [])
      under(control, control.getBoundingClientRect())
    return Array.from(found)
  }
  const faults: string[] = []
  for (const [where, part] of [
    ['beginning', 0],
    ['middle', 0.5],
    ['end', 1],
  ] as const) {
    let found: string[] = []
    // a busy machine takes its time until everything is at rest
    for (let wait = 80; wait < 2000; wait *= 2) {
      window.scrollTo(0, part * (document.documentElement.scrollHeight - window.innerHeight))
      await new Promise(done => setTimeout(done, wait))
      found = look(where === 'end')
      if (!found.length) break
    }
    faults.push(...found.map(fault => `${where}: ${fault}`))
  }
  return faults
}

test.each([
  {
    lang: 'zh',
    windows: [
      [320, 568, 1],
      [390, 844, 1.5],
      [844, 390, 1],
    ],
  },
  {
    lang: 'en',
    windows: [
      [360, 740, 1],
      [320, 568, 1.5],
      [390, 844, 1],
    ],
  },
] as const)('nothing is covered, $lang', async ({ lang, windows }) => {
  const page = await beenEverywhere(lang)
  const faults: string[] = []
  // what fades would be looked at half faded
  await page.addStyleTag({ content: '* { transition:none !important; animation:none !important }' })
  for (const screen of await page.$$eval('.screen', all => all.map(({ id }) => id))) {
    await tap(page, 'showScreen', { screen })
    // more than its bar: whatever fills it has come
    const filled = (id: string) => {
      const [all, bar] = [`#${id}.active`, `#${id} .topbar`].map(part => document.querySelector<HTMLElement>(part))
      return !!all && all.textContent.trim().length > (bar?.textContent.trim().length ?? 0) + 4
    }
    await page.waitForFunction(filled, screen, { timeout: 5000 }).catch(() => faults.push(`${screen} is empty`))
    await page.waitForTimeout(100)
    for (const [width, height, times] of windows) {
      await page.setViewportSize({ width, height })
      await page.evaluate(by => document.documentElement.style.setProperty('font-size', `${by * 100}%`), times)
      for (const fault of await page.evaluate(covered))
        faults.push(`${screen} ${width}×${height} text ×${times}, ${fault}`)
    }
  }
  expect(faults).toEqual([])
  expect(pageErrors(page)).toEqual([])
})
