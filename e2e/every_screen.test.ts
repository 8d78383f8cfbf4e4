/**
 * Every screen of the page, at its beginning, in its middle and at its end: nothing lies on what is read or tapped, all of
 * it fits, also with large text, and nothing keeps out who hears the page, goes by keys or sees poorly.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, pageErrors, started } from './browser.ts'
import { beenEverywhere, eachScreen, walk } from './everywhere.ts'
import { obstaclesOn } from './obstacles.ts'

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
  const rest = () => document.documentElement.scrollHeight - window.innerHeight
  for (const [where, part] of [
    ['beginning', 0],
    ['middle', 0.5],
    ['end', 1],
  ] as const) {
    if (where === 'middle' && rest() <= 0) continue
    let found: string[] = []
    // a busy machine takes its time until everything is at rest
    for (let wait = 80; wait < 2000; wait *= 2) {
      window.scrollTo(0, part * rest())
      await new Promise(done => setTimeout(done, wait))
      found = look(where === 'end')
      if (!found.length) break
    }
    faults.push(...found.map(fault => `${where}: ${fault}`))
  }
  return faults
}

/** What is wider than the window, and words that are broken inside. Runs in the page. */
function tooWide(): string[] {
  const found = new Set<string>()
  const wide = document.documentElement.scrollWidth
  const scrolls = (el: Element | null): boolean =>
    !!el && (/auto|scroll|hidden/.test(getComputedStyle(el).overflowX) || scrolls(el.parentElement))
  if (wide > window.innerWidth) {
    const within = document.createRange()
    const out = Array.from(document.querySelectorAll('.screen.active *')).find(el => {
      within.selectNodeContents(el)
      const right = Math.max(el.getBoundingClientRect().right, within.getBoundingClientRect().right)
      return right > window.innerWidth + 1 && !scrolls(el) && !el.firstElementChild
    })
    found.add(`the page is ${wide} wide: ${out?.outerHTML.slice(0, 120)}`)
  }
  for (const control of document.querySelectorAll('.screen.active button, .screen.active input, .tabbar button')) {
    const { left, right, width } = control.getBoundingClientRect()
    if (width && (left < -1 || right > window.innerWidth + 1) && !scrolls(control.parentElement))
      found.add(`out of reach: ${control.textContent!.trim().slice(0, 20) || control.outerHTML.slice(0, 60)}`)
  }
  const texts = document.createTreeWalker(document.querySelector('.screen.active')!, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode()) {
    const text = texts.currentNode
    for (const { 0: word, index } of text.nodeValue!.matchAll(/[a-z]{2,}/gi)) {
      range.setStart(text, index)
      range.setEnd(text, index + word.length)
      const lines = new Set(Array.from(range.getClientRects(), ({ top, width }) => width > 1 && Math.round(top)))
      lines.delete(false)
      // the second half of a word that may be parted begins with its hyphen, a line above
      if (text.nodeValue!.charAt(index - 1) === '\u00ad') continue
      const parent = text.parentElement!
      // a long address has no better place
      if (lines.size > 1 && getComputedStyle(parent).hyphens !== 'auto' && !parent.closest('.qw-raw'))
        found.add(`broken: ${word} in ${parent.outerHTML.slice(0, 120)}`)
    }
  }
  return Array.from(found)
}

/** Sets the size of text as the browser's settings do: rules for narrow windows count in it, too. */
async function textSize(page: Page): Promise<(times: number) => Promise<unknown>> {
  const session = await page.context().newCDPSession(page)
  await session.send('Page.enable')
  return times => session.send('Page.setFontSizes', { fontSizes: { standard: times * 16, fixed: times * 16 } })
}

test.concurrent.each([
  {
    lang: 'zh',
    windows: [
      [320, 568, 1],
      [360, 740, 2],
      [390, 844, 1.5],
      [844, 390, 1],
    ],
  },
  {
    lang: 'en',
    windows: [
      [360, 740, 1],
      [320, 568, 1.5],
      [360, 740, 2],
      [390, 844, 1],
    ],
  },
] as const)('nothing is covered, too wide or in the way, $lang', async ({ lang, windows }) => {
  const page = await walk(at => beenEverywhere(lang, at))
  const faults: string[] = []
  await walk(async at => {
    at('the size of text')
    const enlarge = await textSize(page)
    await eachScreen(page, at, async screen => {
      at(`${screen}, obstacles`)
      await enlarge(1)
      await page.setViewportSize({ width: 390, height: 844 })
      for (const fault of await obstaclesOn(page)) faults.push(`${screen} ${fault}`)
      for (const [width, height, times] of windows) {
        const seen = `${screen} ${width}×${height} text ×${times}`
        at(`${seen}, until it has that size`)
        // what is fitted by script follows a new width
        await enlarge(times)
        await page.setViewportSize({ width, height })
        at(`${seen}, what is covered`)
        for (const fault of await page.evaluate(covered)) faults.push(`${seen}, ${fault}`)
        at(`${seen}, what is too wide`)
        for (const fault of await page.evaluate(tooWide)) faults.push(`${seen}, ${fault}`)
      }
    })
  }).catch(error => faults.push(String(error)))
  expect([...faults, ...pageErrors(page)]).toEqual([])
})

// on the web home introduces the app, which it does not in the app itself
test.each(['zh', 'en'] as const)('the first page of the web fits, %s', async lang => {
  const page = await openPage({ lang })
  await started(page)
  const enlarge = await textSize(page)
  for (const [width, times] of [
    [320, 1],
    [360, 1],
    [390, 1.5],
  ] as const) {
    await enlarge(times)
    await page.setViewportSize({ width, height: 740 })
    expect(await page.evaluate(tooWide), `${width}, text ×${times}`).toEqual([])
  }
})
