/** Texts stay in their boxes: on narrow phones, in every language, and when the phone enlarges them. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { tap } from './user.ts'

/**
 * Both tests that open a chart spread this record into a new object, so what one adds, such as
 * notes or another name, does not reach the other.
 */
const CHART = savedChart('c1', '沈知白')
const NOTES = {
  ren: { job: '苏绣工作室主理', edu: '大专', wealth: 3, marriage: '已婚', traits: ['稳重', '好强', '敏感'] },
  events: [
    { id: 'e1', date: '2013-04-02', cat: 'family', text: '与师妹合开绣坊，接下第一批屏风订单。', hit: true },
    { id: 'e2', date: '2001', cat: 'study', text: 'Worcestershire' },
  ],
  jian: { strength: 5, patterns: ['正印格', '木火通明'], xi: ['水', '木'], ji: ['土', '火', '金'], summary: '晚成。' },
}

/** Enlarges all text, as the setting of a browser does. */
async function enlarge(page: Page, times: number): Promise<void> {
  // The percentage is set on the root, so it reaches sizes that depend on the root's font size;
  // 1.5 becomes 150%. The style lasts until the page is loaded again, so call this after the last
  // load.
  await page.addStyleTag({ content: `html { font-size:${times * 100}% }` })
  // what is fitted by script follows a new width
  const { width, height } = page.viewportSize()!
  // Going from 320 to 328 and back to 320 ends at the same width but gives the page two changes to
  // react to. The pause after each lets its scripts finish.
  for (const to of [width + 8, width]) {
    await page.setViewportSize({ width: to, height })
    await page.waitForTimeout(100)
  }
}

/** Texts that stick out of the card, button or cell that holds them, or out of the page; not those that end in "…". */
function sticksOut(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>()
    // text-overflow is not inherited, so the ancestors are asked one by one until one cuts with an
    // ellipsis or the root has no parent left.
    const isCut = (el: Element | null): boolean =>
      el !== null && (getComputedStyle(el).textOverflow === 'ellipsis' || isCut(el.parentElement))
    // Walking text nodes instead of elements measures the words themselves, not the often wider
    // element around them.
    const texts = document.createTreeWalker(document.querySelector('.screen.active')!, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const text = texts.currentNode.nodeValue!
      // Blank nodes have to go first: for them the search for a visible character below gives -1,
      // which a range does not accept as its start.
      if (!text.trim()) continue
      const el = texts.currentNode.parentElement!
      // only heard
      if (el.closest('.sr')) continue
      // The nearest of these holds the text; null means that it stands freely on the page.
      const box = el.closest('.card, .leaf, .btn, .chip, button, td, th')
      const range = document.createRange()
      // a space at the end of a line hangs beyond it, unseen
      range.setStart(texts.currentNode, text.search(/\S/))
      // For "  ab " the range goes from 2 to 4 and so covers just the letters.
      range.setEnd(texts.currentNode, text.trimEnd().length)
      const { left, right, width } = range.getBoundingClientRect()
      // what can be pulled sideways may go on beyond the edge
      const pulled = (box ?? el).closest('.strip, .scroll, .pull, .db-dy')
      // Free text is measured against the window, from 0 to its width.
      const edges = box?.getBoundingClientRect() ?? { left: 0, right: window.innerWidth }
      // Two pixels beyond the box are let through: in a button that ends at 100, text up to 102
      // passes and 103 does not. At the window's right edge there is no such margin, so in a
      // window of 320 a text that ends at 321 is reported even if its box ends at 319.
      const out = right > edges.right + 2 || left < edges.left - 2 || (!pulled && right > window.innerWidth)
      // Text that is not displayed has a rectangle without width and is passed over. The set names
      // a text once, however often it sticks out.
      if (width > 1 && out && !isCut(el)) found.add(text.trim())
    }
    return Array.from(found)
  })
}

test.each([
  ['en', 320, 1],
  ['zh', 360, 1],
  ['tw', 360, 1.15],
  ['en', 390, 1.15],
  ['zh', 390, 1.5],
  ['zh', 390, 2],
  ['en', 390, 2],
] as const)('%s at %i px, texts × %f', async (lang, width, times) => {
  const storage = {
    qw_site: { auth: { guestApp: true, splash: false } },
    qingwu_charts: [{ ...CHART, notes: NOTES }],
  }
  const page = await openPage({ path: '?app=1', lang, width, storage })
  await started(page)
  await enlarge(page, times)
  expect(await sticksOut(page)).toEqual([])
  // From here the walk goes from home to the form, the chart, its detail tab and its notes.
  // Something on each is waited for before measuring, because a screen without text would pass.
  await page.click('.tile.hero')
  await page.locator('#screen-paipan.active').waitFor()
  expect(await sticksOut(page)).toEqual([])
  await page.click('#screen-paipan [data-tap="openRecent"]')
  await page.locator('#pp-result .pillars').first().waitFor()
  await page.waitForTimeout(400) // until the head is fitted
  await expect.poll(() => sticksOut(page)).toEqual([])
  await page.click('[data-tap="ppTabGo"][data-v="detail"]')
  await page.locator('#pp-dt .pillars').waitFor()
  await page.waitForTimeout(400) // until the tab has come in
  await expect.poll(() => sticksOut(page)).toEqual([])
  await page.click('[data-tap="ppHeadNote"]')
  await page.locator('#qn-jian').waitFor()
  expect(await sticksOut(page)).toEqual([])
  for (const action of ['openKnowledge', 'openHeluo', 'openYijing', 'openGanzhiRel', 'openBaziJichu']) {
    await tap(page, action)
    // An empty screen has nothing that sticks out, so a filled part has to be there before the
    // check means anything.
    await page.locator('.screen.active > div:not(:empty)').waitFor()
    expect(await sticksOut(page), action).toEqual([])
  }
  await page.click('.tabbar [data-tab="records"]')
  expect(await sticksOut(page), 'records').toEqual([])
  await page.click('#rec-selbtn')
  expect(await sticksOut(page), 'choosing records').toEqual([])
  await tap(page, 'openHuangLi')
  await page.locator('#hl-body .gods').waitFor()
  for (const mode of ['cal', 'conv', 'jq']) {
    await page.click(`[data-tap="hlMode"][data-v="${mode}"]`)
    expect(await sticksOut(page), mode).toEqual([])
  }
  await tap(page, 'startQuiz')
  await page.locator('.opt').first().waitFor()
  expect(await sticksOut(page), 'quiz').toEqual([])
})

test.each([
  ['en', 1.3],
  ['en', 2],
  ['zh', 2],
] as const)(
  'the form, its wheels and a chart with its trail stay within a narrow window, %s, texts × %f',
  async (lang, times) => {
    // A long Latin name without a space gives the line no place to break.
    const storage = { qingwu_charts: [{ ...CHART, name: 'Christopher' }] }
    const page = await openPage({ lang, width: 320, storage })
    await started(page)
    await enlarge(page, times)
    // Unlike sticksOut this measures elements, with or without text. The document's scroll width
    // is part of the maximum, so a page that fits gives about 320, and an element that reaches 325
    // gives 325 and fails. The limit of 321 leaves one pixel for rounding.
    const widest = (within: string) =>
      page.$$eval(`${within} *`, all => {
        const seen = all.filter(el => !el.closest('.strip, .ws-dec, .sr'))
        return Math.max(document.documentElement.scrollWidth, ...seen.map(el => el.getBoundingClientRect().right))
      })
    await tap(page, 'openPaiPan')
    for (const wheels of ['wheelOpenDate', 'wheelOpenPlace', 'wheelOpenGZ']) {
      // The wheel for pillars comes last because the form has to be switched to 干支 for it; the
      // form is then measured again in that state.
      if (wheels === 'wheelOpenGZ') await page.click('[data-tap=ppCal][data-v=ganzhi]')
      expect(await widest('#screen-paipan'), 'form').toBeLessThanOrEqual(321)
      await tap(page, wheels)
      expect(await widest('#wheel-sheet'), wheels).toBeLessThanOrEqual(321)
      // The sheet is closed again so that the next round measures the form and opens its own
      // wheel.
      await tap(page, 'wheelCancel')
    }
    await page.click('#screen-paipan [data-tap="openRecent"]')
    await page.waitForTimeout(400) // until the head is fitted
    await expect.poll(() => widest('#pp-result'), { message: 'chart' }).toBeLessThanOrEqual(321)
    await tap(page, 'openTuShi')
    expect(await widest('#screen-tushi .topbar'), 'trail').toBeLessThanOrEqual(321)
  },
)

/**
 * What varies is derived from the year: 1940 is even and gives gender 0, 1929 gives 1. An empty
 * fourth pillar sets hu. The ten entries of dy lie ten years apart; for 1940 they run from a 9, y
 * 1948 to a 99, y 2038, and their three pillars repeat in turn.
 */
const sitting = (name: string, gz: string[], by: number) => ({
  rid: `c${name}`,
  name,
  gender: by % 2,
  gz,
  hu: !gz[3],
  date: `${by}-05-04`,
  by,
  qy: { y: 8, m: 10, d: 2 },
  tm: '03:15',
  dy: Array.from({ length: 10 }, (_, i) => ({ g: ['丁亥', '庚寅', '甲子'][i % 3], a: 9 + 10 * i, y: by + 8 + 10 * i })),
})
/**
 * The order counts, as the cases take the first n. Just the cases with five people reach the
 * fourth, whose name has 42 characters and whose last pillar is empty.
 */
const FIVE = [
  sitting('李小龙', ['庚辰', '丁亥', '甲戌', '戊辰'], 1940),
  sitting('奥黛丽·赫本', ['己巳', '戊辰', '己酉', '丙寅'], 1929),
  sitting('Marilyn Monroe', ['丙寅', '癸巳', '辛酉', '癸巳'], 1926),
  sitting('名字有四十个字'.repeat(6), ['壬辰', '癸丑', '庚辰', ''], 1953),
  sitting('乔布斯', ['乙未', '戊寅', '丙辰', '丁酉'], 1955),
]

test.each([
  ['en', 320, 1, 5],
  ['en', 320, 1.3, 5],
  ['en', 320, 2, 5],
  ['en', 320, 2, 2],
  ['zh', 390, 1.5, 3],
] as const)('saved comparisons and the board, %s at %i px, texts × %f, %i people', async (lang, width, times, n) => {
  const board = {
    id: 'd1',
    name: '家里的人 and their friends',
    named: 1,
    rel: '家人',
    rels: ['家人', '朋友', '同事'],
    sig: '',
  }
  const page = await openPage({
    path: '?app=1',
    lang,
    width,
    storage: { qw_db_tip: '1', qingwu_duibi: [{ ...board, people: FIVE.slice(0, n), cursor: 2026, rev: 1 }] },
  })
  await started(page)
  await tap(page, 'openDuiBiRecs')
  await page.locator('.cmb').waitFor()
  // The text is enlarged once, after the list has come; the steps after it stay on the same page,
  // so the board is measured enlarged too.
  await enlarge(page, times)
  expect(await sticksOut(page), 'saved').toEqual([])
  await page.locator('.cmb .cmb-t').click()
  await page.locator('#db-fig .ring').waitFor()
  expect(await sticksOut(page), 'pillars').toEqual([])
  await page.locator('#db-seg1').click()
  // While the pages slide, positions lie somewhere in between, so this waits until the class
  // moving is gone and the second page has content.
  await page.locator('#db-pages:not(.moving) #db-p2 .db-cs').first().waitFor()
  expect(await sticksOut(page), 'years').toEqual([])
  await tap(page, 'dbMoreMenu')
  await page.locator('#db-pop .row').nth(1).click()
  await page.locator('#db-el').waitFor()
  expect(await sticksOut(page), 'order').toEqual([])
})
