/** Matching: two or three people are chosen, matched, changed and found again. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { people as signIn } from './people.ts'
import { activeScreen } from './seen.ts'
import { configure } from './service_door.ts'
import { answer, present, SHANGHAI, tap } from './user.ts'

/**
 * All share one day and hour and differ by year. The extra fields are spread last, so they can add
 * to the birth or replace parts of it.
 */
const born = (id: string, name: string, y: number, more: object = {}) =>
  savedChart(id, name, { y, m: 2, d: 24, h: 19, mi: 15, ...more })
/** Names and ids from elsewhere are text, whatever stands in them. */
const ODD = `c"><img src=x onerror=alert(1)>`
/**
 * The second chart has an odd id, markup in its name and no known hour; its $& would be replaced
 * by the matched text if the name were passed to replace() as a pattern. The last chart has only
 * its pillars and no date of birth.
 */
const CHARTS = [
  born('c1', '张三', 1940),
  born(ODD, '<b>$& 李四</b>', 1942, { gender: 0, hu: true }),
  born('c3', '王五', 1955),
  { id: 'c4', name: '四柱', gender: 0, cal: 'ganzhi', gan: [...'庚辛丙壬'], zhi: [...'午巳子辰'], rev: 1 },
]

async function open(options: PageOptions = {}): Promise<Page> {
  // The charts are there by default, and a test can add other stored values beside them or replace
  // them under the same key.
  const page = await openPage({ path: '?app=1', ...options, storage: { qingwu_charts: CHARTS, ...options.storage } })
  await started(page)
  await page.locator('#home-mods [data-mod="hepan"]').click()
  return page
}

const saved = (page: Page): Promise<{ id: string; name: string; rev: number; people: { name: string }[] }[]> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_hepan') ?? '[]'))
/**
 * Limited to the active screen, so the same helper reads the people of the choice and of the
 * result, depending on where the page stands.
 */
const people = (page: Page) => page.locator('.screen.active .n .qw-raw').allInnerTexts()
const row = (page: Page, name: string) => page.locator('#hp-shl button', { hasText: name })

async function choose(page: Page, ...names: string[]): Promise<void> {
  for (const name of names) {
    // Takes the first place that is still free on each turn, so the names fill the places in the
    // order given, also when some are taken already.
    await page.locator('#hp-slots li:not(.on) .hp-in').first().click()
    await row(page, name).click()
  }
}

/**
 * Adds the names to whoever is chosen already, so after clearing one place a single name is
 * enough. It returns without waiting for the result.
 */
async function match(page: Page, ...names: string[]): Promise<void> {
  await choose(page, ...names)
  // a quick second tap at the same place is none
  await page.locator('#hp-go').press('Enter')
  await page.locator('#hp-prog').dispatchEvent('click')
}

test('two people are matched, a third joins, and each match is kept once', async () => {
  const page = await open()
  await match(page, '张三', '李四')
  expect(await people(page)).toEqual(['张三', '<b>$& 李四</b>'])
  // An image in the result would mean that a name or an id had been read as markup.
  expect(await page.locator('#hp-res img').count()).toBe(0)
  // an unknown hour is nowhere
  expect(await page.locator('.hp-card').nth(1).locator('.gz > span').last().innerText()).toBe('时\n—\n—')

  await page.locator('.hp-add').click()
  // Somebody who is in the match cannot be picked a second time; the poll allows for the list
  // still being drawn.
  await expect.poll(() => row(page, '李四').isDisabled()).toBe(true)
  await row(page, '王五').click()
  expect(await people(page)).toHaveLength(3)
  await page.locator('.hp-fig .seg button').nth(2).click()
  expect(await page.locator('#hp-pic .ring').getAttribute('aria-label')).toContain('合')

  // somebody leaves again: the first match is the latest once more
  await page.locator('.hp-hd').nth(2).click()
  await page.getByRole('button', { name: '移除这一位' }).click()
  // Leaving the trio brings back the first pair, which is saved under its old entry: its rev goes
  // from 1 to 2, it moves to the front, and no third entry appears.
  await expect
    .poll(async () => (await saved(page)).map(({ name, rev }) => [name, rev]))
    .toEqual([
      ['张三 · <b>$& 李四</b>', 2],
      ['张三 · <b>$& 李四</b> · 王五', 1],
    ])
  expect(pageErrors(page)).toEqual([])
})

test('sheets hold names as text and give the focus back', async () => {
  const page = await open()
  await match(page, '李四', '四柱')
  // Three kinds of openers are tried in turn. Each is opened by the keyboard, so that there is a
  // focus for Escape to give back.
  for (const opener of ['.hp-cnt button:enabled', '.hp-card:nth-child(2) .dys button', '.hp-hd']) {
    const button = page.locator(opener).first()
    await button.focus()
    await page.keyboard.press('Enter')
    const sheet = page.locator('.hp-veil.show')
    expect(await sheet.locator('.sh').innerText()).toContain('<b>$& 李四</b>')
    // The name appears in the sheet's head as characters; an image would come from the odd id
    // having been read as markup.
    expect(await sheet.locator('img').count()).toBe(0)
    await page.keyboard.press('Escape')
    expect(await sheet.count()).toBe(0)
    expect(await button.evaluate(el => el === document.activeElement)).toBe(true)
  }
})

test('when the session ends in another tab, nobody who was chosen is in sight', async () => {
  const page = await open({ storage: { qc_auth: { token: 't', user: { id: 'u1' } } } })
  await choose(page, '张三')
  // Leaves a list of people open over the screen where 张三 is already chosen. Both show names, and
  // both have to be empty of them afterwards.
  await page.locator('#hp-slots .hp-in').nth(1).click()
  await row(page, '王五').waitFor()
  await present(page)
  expect(await page.locator('.hp-veil.show').count()).toBe(0)
  expect(await page.locator('#screen-hepan').innerText()).not.toContain('张三')
  expect(pageErrors(page)).toEqual([])
})

test('a chart that is cast on the way comes to its place', async () => {
  const page = await open({ storage: { qw_last_place: SHANGHAI } })
  await choose(page, '张三')
  // Opens the second place and leaves for the cast form. From here on the match waits for a chart,
  // until one comes or the reader goes back.
  const castNew = async () => {
    await page.locator('#hp-slots .hp-in').nth(1).click()
    await page.locator('[data-tap="hpPickNew"]').click()
  }
  // who goes back has given it up: the next chart that is opened is only looked at
  await castNew()
  await page.goBack()
  await expect.poll(() => activeScreen(page)).toBe('screen-hepan')
  // Opening a saved chart would have filled the place if the match were still waiting; now it has
  // to show its own result.
  await tap(page, 'openRecent', { id: 'c3' })
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  await page.goBack()
  await expect.poll(() => activeScreen(page)).toBe('screen-hepan')

  await castNew()
  // Only the name is filled in: the place comes from storage, and the birth stays as the form
  // offers it.
  await page.locator('#pp-name').fill('新人')
  await page.locator('#pp-cta .btn').click()
  await expect.poll(() => people(page)).toEqual(['张三', '新人'])
  expect(await activeScreen(page)).toBe('screen-hepan')
  // One step leads from the match to the cover, so the cast form on the way must have left no
  // entry of its own in the history.
  await page.goBack()
  await expect.poll(() => activeScreen(page)).toBe('screen-cover')
  // it was saved as any other, and the next cast shows its result again
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('qingwu_charts')!).length)).toBe(5)
  // A cast begun outside the match has to end on its own result. The loop below walks back from
  // there through the form to the cover.
  await tap(page, 'openPaiPan')
  await page.locator('#pp-name').fill('后来')
  await page.locator('#pp-cta .btn').click()
  for (const to of ['paipan-result', 'paipan', 'cover']) {
    await expect.poll(() => activeScreen(page)).toBe(`screen-${to}`)
    await page.goBack()
  }
  // home is the end: nothing leads back into the match from there
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('saved matches are found, renamed, opened and deleted', async () => {
  const page = await open()
  await match(page, '张三', '王五')
  await page.locator('.screen.active .tb-keep').click()
  await page.locator('.cmb [data-tap="cmbRename"]').click()
  await page.locator('#ad-input').fill('<i>老友</i>')
  await answer(page, '确定')
  await page.locator('#rec-search').fill('老友')
  await expect.poll(() => page.locator('.cmb-t').allInnerTexts()).toEqual(['<i>老友</i>'])

  // its chart is gone meanwhile: the match still opens
  await page.evaluate(() => localStorage.setItem('qingwu_charts', '[]'))
  await page.locator('.cmb-t').click()
  await expect.poll(() => people(page)).toEqual(['张三', '王五'])
  await tap(page, 'goBack')
  await page.locator('.cmb [data-tap="cmbDel"]').click()
  await answer(page, '删除')
  await expect.poll(() => saved(page)).toEqual([])
})

test('the report leads to its chapters and back to the result', async () => {
  const page = await open({ lang: 'en' })
  await match(page, '张三', '李四', '四柱')
  await page.locator('#hp-repgo').click()
  const contents = page.locator('.hpr-toc button')
  // Three people were matched, and the test relies on the order of the entries: the third names
  // 李四, the sixth leads to the chapter on all three.
  expect(await contents.count()).toBe(8)
  expect(await contents.nth(2).innerText()).toContain('<b>$& 李四</b>')
  await contents.nth(5).click()
  const chapter = () => page.locator('#hpr-trio').evaluate(el => Math.round(el.getBoundingClientRect().top))
  // Polled because the page may take a while to scroll. The top edge below 100 px means that the
  // chapter has come to the head of the screen.
  await expect.poll(chapter).toBeLessThan(100)
  // Looks for the traces of a failed translation: a missing value, a placeholder in braces left
  // unfilled, or Chinese punctuation.
  expect(await page.locator('#hp-rep').innerText()).not.toMatch(/undefined|\{\w+\}|[，。；：]/)
  await tap(page, 'goBack')
  expect(await activeScreen(page)).toBe('screen-hepan-result')
  expect(pageErrors(page)).toEqual([])
})

test('in English, too, the smallest phone shows the whole overview of a report, and no head is broken inside a word', async () => {
  const page = await open({ lang: 'en', width: 320 })
  await match(page, '张三', '李四', '王五')
  await page.locator('#hp-repgo').click()
  const seen = await page.locator('.hpr-tw', { has: page.locator('.hpr-tbov') }).evaluate(box => {
    // Reads the text node of each head directly, because a Range counts characters only inside
    // such a node.
    const heads = Array.from(box.querySelectorAll('thead th'), ({ firstChild }) => firstChild as Text)
    const broken = heads.flatMap(text =>
      Array.from(text.data.matchAll(/\S+/g)).flatMap(({ 0: word, index }) => {
        const range = document.createRange()
        range.setStart(text, index)
        range.setEnd(text, index + word.length)
        // A range has one rectangle for each line it touches, so a word with two of them has been
        // broken in the middle.
        return range.getClientRects().length > 1 ? [word] : []
      }),
    )
    return { broken, heads: heads.length, beyond: box.scrollWidth - box.clientWidth }
  })
  // The number of heads guards against an empty pass: with none found, no word could be broken.
  // Zero beyond means that the table does not scroll sideways.
  expect(seen).toEqual({ broken: [], heads: 6, beyond: 0 })
})

test('the way back leads to the match that was there, also on a page that was loaded anew', async () => {
  const page = await open()
  await match(page, '张三', '王五')
  await tap(page, 'hpChange')
  // Empties the place of 张三 and keeps 王五, so the single name chosen next makes the second pair, 李四
  // and 王五.
  await page.locator('[data-tap="hpClear"]').first().click()
  await match(page, '李四')
  await page.locator('#hp-repgo').click()
  const [first, second] = [
    ['张三', '王五'],
    ['<b>$& 李四</b>', '王五'],
  ]
  await tap(page, 'goBack')
  expect(await people(page)).toEqual(second)
  // Two steps of the app's own back action lead from the second result to the first, which has to
  // show its own people and not the latest ones.
  for (let i = 0; i < 2; i++) await tap(page, 'goBack')
  expect(await people(page)).toEqual(first)

  await page.reload()
  await started(page)
  // The reload has emptied the page's memory, so the match has to be restored from what the
  // browser kept. This time the browser's back is used, not the app's.
  await page.goBack()
  await expect.poll(() => people(page)).toEqual(second)
  expect(await activeScreen(page)).toBe('screen-hepan-result')
})

test('whoever leaves while a match is worked out is left in peace', async () => {
  const page = await open()
  await choose(page, '张三', '王五')
  // Pressed directly and not through match, whose extra click on the progress display is no part
  // of this case.
  await page.locator('#hp-go').press('Enter')
  await expect.poll(() => page.locator('#hp-prog').isVisible()).toBe(true)
  await page.goBack()
  await expect.poll(() => page.locator('#hp-prog').isVisible()).toBe(false)
  // Gives a result that was not called off time to come through. It would then change the screen
  // or leave an entry, and both are checked together.
  await page.waitForTimeout(2200)
  expect([await activeScreen(page), await saved(page)]).toEqual(['screen-cover', []])
})

test('a match made on one device is there on the other, with its new name, until it is deleted', async () => {
  const [me] = await signIn(1)
  const device = async (charts: unknown[]) => {
    // Both devices use the same account and differ only in their charts. The tablet has none, so
    // the people of the match have to arrive with the match.
    const account = { qc_auth: me, qc_sync: '1', qw_ns_v: '1', qingwu_charts: charts }
    const page = await openPage({ service: true, path: '?app=1', storage: account })
    await started(page)
    return page
  }
  // Opens the list anew at each call, so that polling it shows entries that have arrived since the
  // last look.
  const listed = async (page: Page) => {
    await tap(page, 'openHePanRecs')
    return page.locator('.cmb-t').allInnerTexts()
  }
  const backedUp = (page: Page) => page.locator('.cmb [title="已备份到云端"]').count()
  const phone = await device(CHARTS)
  await phone.locator('#home-mods [data-mod="hepan"]').click()
  await match(phone, '张三', '李四', '四柱')
  await expect.poll(() => people(phone)).toHaveLength(3)
  await listed(phone)
  // The tablet may be opened only after this mark is there; before that, the match would exist on
  // the phone alone.
  await expect.poll(() => backedUp(phone)).toBe(1)

  const tablet = await device([])
  await expect.poll(() => listed(tablet)).toEqual(['3 人合盘'])
  await tablet.locator('.cmb-t').click()
  await expect.poll(() => people(tablet)).toEqual(['张三', '<b>$& 李四</b>', '四柱'])
  await listed(tablet)
  await tablet.locator('.cmb [data-tap="cmbRename"]').click()
  await tablet.locator('#ad-input').fill('一家人')
  await answer(tablet, '确定')

  // each looks for news when the app is opened
  const again = async (page: Page) => {
    await page.reload()
    await started(page)
  }
  // The new name must have reached the service before the phone is loaded again, as the phone
  // looks for news only at its start.
  await expect.poll(() => backedUp(tablet)).toBe(1)
  await again(phone)
  await expect.poll(() => listed(phone)).toEqual(['一家人'])
  await phone.locator('.cmb [data-tap="cmbDel"]').click()
  await answer(phone, '删除')
  // The key holds what still has to be sent for this account. Only when it is gone does the
  // deletion count as delivered, and the tablet can learn of it.
  await expect.poll(() => phone.evaluate(id => localStorage.getItem(`qc_cpend@${id}`), me!.user.id)).toBeNull()
  await again(tablet)
  await expect.poll(() => listed(tablet)).toEqual([])
  expect([...pageErrors(phone), ...pageErrors(tablet)]).toEqual([])
})

test('whoever may not see saved matches is asked where they are, and keeps the result', async () => {
  // There is a service but no stored session, so making a match works while opening the saved ones
  // asks for a sign-in.
  const page = await openPage({ path: '?app=1', service: true, storage: { qingwu_charts: CHARTS } })
  await started(page)
  await page.locator('#home-mods [data-mod="hepan"]').click()
  await match(page, '张三', '王五')
  await page.locator('.screen.active [data-tap="openHePanRecs"]').click()
  await page.locator('#app-dialog.show', { hasText: '需要登录' }).waitFor()
  expect(await activeScreen(page)).toBe('screen-hepan-result')
})

test('somebody who is in the match already does not join it again by being cast anew; pinyin finds them', async () => {
  const page = await open({ storage: { qw_last_place: SHANGHAI } })
  await choose(page, '张三')
  await page.locator('#hp-slots li:not(.on) .hp-in').first().click()
  // The reading is typed without tones and with a space, and has to find the name written in
  // characters.
  await page.locator('#hp-shq').fill('wang wu')
  await expect.poll(() => page.locator('#hp-shl b').allInnerTexts()).toEqual(['王五'])
  await page.locator('[data-tap="hpPickNew"]').click()
  // 张三 comes back as the answer to the open place. The match refuses the second entry with a
  // message and returns to the choice, still with one person.
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('#app-toast', { hasText: '已经在合盘里' }).waitFor()
  expect(await activeScreen(page)).toBe('screen-hepan')
  expect(await people(page)).toEqual(['张三'])
})

test('the result follows when the service takes the report down, and offers it again', async () => {
  const page = await openPage({ path: '?app=1', service: true, storage: { qingwu_charts: CHARTS } })
  await started(page)
  await tap(page, 'openHePan')
  await match(page, '张三', '李四')
  const button = page.locator('#hp-repgo')
  await button.waitFor()
  // First the report is switched off by an entry, then the entry is taken away. Without any entry
  // the report is on, so the button has to return.
  for (const items of [[{ id: 'hepan_report', on: false }], []]) {
    await configure(page, 'features', { live: { items } })
    await page.evaluate(() => {
      // as after a while in another app
      const now = Date.now
      // Moves the clock two minutes ahead before the page is told that it is visible again. The
      // second round wraps the first, so the time moves on by two more minutes.
      Date.now = () => now() + 120_000
      document.dispatchEvent(new Event('visibilitychange'))
    })
    await expect.poll(() => button.count()).toBe(items.length ? 0 : 1)
  }
  await button.click()
  await tap(page, 'hpRepMenu')
  await page.locator('#hp-repm.show').waitFor()
  // a step back closes the menu, and nothing else
  await page.goBack()
  await page.locator('#hp-repm.show').waitFor({ state: 'detached' })
  expect(await activeScreen(page)).toBe('screen-hepan-report')
})
