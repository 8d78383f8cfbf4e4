/** Notes on a chart, by people who leave in the middle: nothing that was typed is lost. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { activeScreen, stored } from './seen.ts'
import { answer, tap } from './user.ts'

const CHART = savedChart('c1', '顾兰亭', { gender: 0 })

const storage = { qw_site: { auth: { guestApp: true } }, qingwu_charts: [CHART] }

async function openNotes(options: PageOptions = {}): Promise<Page> {
  // Storage comes last and is merged key by key: a test that brings its own qingwu_charts replaces
  // the whole list but keeps qw_site. Spreading the options alone would drop both defaults.
  const page = await openPage({ path: '?app=1', ...options, storage: { ...storage, ...options.storage } })
  await started(page)
  await toNotes(page)
  return page
}

/**
 * Goes through the chart to its notes, as a user does, and returns once the fields are there, so a
 * caller may write at once. The page must have started; the screen it shows does not matter.
 */
async function toNotes(page: Page, id = 'c1'): Promise<void> {
  await tap(page, 'openRecent', { id })
  await page.locator('[data-tap=ppHeadNote]').click()
  await page.locator('#qn-ren').waitFor()
}

/**
 * Looks at the first stored chart alone. Without a chart or notes it gives undefined instead of
 * throwing, so that a poll can go on until the save has happened.
 */
const job = async (page: Page) => (await stored(page))[0]?.notes?.ren.job

/** Writes the occupation, and leaves the cursor there. */
async function write(page: Page, text: string): Promise<void> {
  // Only the beginning of the name is matched, so the button is found whatever follows the label.
  // The text given then replaces what the field held.
  await page.getByRole('button', { name: /^职业/ }).click()
  await page.locator('#qn-ren input').fill(text)
}

const state = (page: Page) => page.locator('#qn-st').textContent()

test('what is typed saves itself, and says so', async () => {
  const page = await openNotes()
  await page.getByRole('button', { name: /^健康/ }).click()
  expect(await page.locator('#qn-ren .nt-cnt').textContent()).toBe('0 / 200')
  await write(page, '教师')
  // Read once, because it must fall into the short time between typing and saving; a poll could
  // come too late and see the finished state.
  expect(await state(page)).toContain('保存中')
  await expect.poll(() => state(page)).toMatch(/已自动保存 \d\d:\d\d/)
  expect(await job(page)).toBe('教师')
  // a call, a reload, the way back: each within the time that a save waits
  await page.locator('#qn-ren input').pressSequentially('，')
  await page.reload()
  await started(page)
  // No poll here: the new page writes nothing of its own, so the comma is there only if the old
  // page saved it while it was leaving.
  expect(await job(page)).toBe('教师，')
  await toNotes(page)
  await write(page, '医生')
  await tap(page, 'goBack')
  expect(await job(page)).toBe('医生')
  await expect.poll(() => page.locator('#pp-notes-slot').textContent()).toContain('其人 医生')
  await tap(page, 'openRecords')
  // The search is typed in traditional characters and has to find the simplified 医生 that was
  // saved.
  await page.locator('#rec-search').fill('醫生')
  await expect.poll(() => page.locator('#rec-list .jl').textContent()).toContain('医生')
  // both tabs of the chart tell it
  await tap(page, 'openRecent', { id: 'c1' })
  await page.getByRole('tab', { name: '详细排盘' }).click()
  expect(await page.locator('#pp-notes-slot2').innerText()).toContain('其人 医生')
  expect(pageErrors(page)).toEqual([])
})

test('whoever has seen their records can write down something about anybody there without a network', async () => {
  const page = await openPage({ path: '?app=1#records', storage })
  await started(page)
  // a moment after the list is shown, the page loads what it leads to
  const loaded = () =>
    page.evaluate(() =>
      performance
        .getEntriesByType('resource')
        .map(({ name }) => name)
        .join(' '),
    )
  // its files are brought first, and then it is imported
  await expect.poll(loaded).toMatch(/(open-[\w-]+\.js).*\1/)
  // The pattern above asks for the same file name twice, by its back reference: once for the file
  // brought ahead, once for the import. Going offline after the first alone could cut off the
  // import. From here on, the chart, its notes and the saving have to do with what is already
  // loaded.
  await page.context().setOffline(true)
  await toNotes(page)
  await write(page, '教师')
  await expect.poll(() => job(page)).toBe('教师')
})

test('a text over its limit is offered at the next start, and joined with what was saved meanwhile', async () => {
  const page = await openNotes()
  // One character over the limit of 200, so the text is not saved and stays behind as a draft.
  await write(page, '字'.repeat(201))
  await expect.poll(() => state(page)).toContain('未保存：「职业」超过 200 字')
  // Plays another writer whose version has health but no job, with a higher rev. It is stored on
  // pagehide by a listener added last, so it runs after those that the page already has on the
  // window, and the next start finds this version.
  await page.evaluate(() => {
    const [chart] = JSON.parse(localStorage.getItem('qingwu_charts')!)
    chart.notes = { ren: { health: '好' } }
    chart.rev++
    window.addEventListener('pagehide', () => localStorage.setItem('qingwu_charts', JSON.stringify([chart])))
  })
  // Set before the reload, so that a question about leaving with unsaved text is accepted and the
  // reload goes on.
  page.once('dialog', dialog => void dialog.accept())
  await page.reload()
  await answer(page, '恢复改动')
  await page.locator('#qn-ren').waitFor()
  await write(page, '教师')
  await expect.poll(() => job(page)).toBe('教师')
  // The short text has replaced the draft of 201 characters, and the health that came from
  // elsewhere has survived the joining.
  expect((await stored(page))[0]?.notes?.ren).toMatchObject({ job: '教师', health: '好' })
  await page.reload()
  await started(page)
  // That something does not appear can't be polled for: the count would be 0 at once, before a
  // dialog had time to open. A draft that was left over would be offered within this pause.
  await page.waitForTimeout(1500)
  expect(await page.locator('#app-dialog.show').count()).toBe(0)
})

test('an event that was being written when the page went is there again', async () => {
  const page = await openNotes()
  await page.locator('#qn-shi').getByText('＋ 记一件事').click()
  await page.locator('#qn-e-t').fill('升职')
  await page.reload()
  await answer(page, '恢复改动')
  // The selector asks for the sheet to be open as well, not just for the text to exist somewhere.
  await expect.poll(() => page.locator('#qn-sheet.show #qn-e-t').inputValue()).toBe('升职')
  await page.locator('#qn-date').click()
  await page.locator('#wheel-sheet').getByText('确定').click()
  await page.getByRole('button', { name: '记下' }).click()
  await expect.poll(async () => (await stored(page))[0]?.notes?.events).toMatchObject([{ text: '升职', hit: false }])
  expect(pageErrors(page)).toEqual([])
})

test('an event is not lost by leaving its sheet in passing, and gone when it is not wanted', async () => {
  const page = await openNotes()
  // The first locator matches the sheet only while it is shown, so a count of 0 means that it is
  // closed.
  const [sheet, text] = [page.locator('#qn-sheet.show'), page.locator('#qn-e-t')]
  await page.locator('#qn-shi').getByText('＋ 记一件事').click()
  await text.fill('升职')
  // Three ways out: a click above the sheet, Escape, and the browser's way back. Each has to ask
  // first, and the answer to go on must leave the text as it was, ready for the next way. The step
  // back waits for commit only, since a step within one page need not bring a load.
  for (const leave of [
    () => page.mouse.click(195, 12),
    () => page.keyboard.press('Escape'),
    () => page.goBack({ waitUntil: 'commit' }),
  ]) {
    await leave()
    await answer(page, '继续写')
    expect(await text.inputValue()).toBe('升职')
  }
  // another screen comes over it, as from a widget
  await tap(page, 'openRecords')
  // Here nobody is asked: the sheet closes at once, and the text is offered again when the notes
  // are next opened.
  await expect.poll(() => sheet.count()).toBe(0)
  await toNotes(page)
  await answer(page, '恢复改动')
  await expect.poll(() => text.inputValue()).toBe('升职')
  // The other answer throws the text away. The empty sheet opened after it closes without a
  // question, which shows that the draft is gone too.
  await page.keyboard.press('Escape')
  await answer(page, '不记了')
  await expect.poll(() => sheet.count()).toBe(0)
  // nothing was written
  await page.locator('#qn-shi').getByText('＋ 记一件事').click()
  await page.keyboard.press('Escape')
  await expect.poll(() => sheet.count()).toBe(0)
  expect(await page.locator('#app-dialog.show').count()).toBe(0)
  expect(pageErrors(page)).toEqual([])
})

test('a word that was not added yet when the phone threw the page away is offered at the next start', async () => {
  const page = await openNotes()
  await page.getByText('＋ 标签').click()
  await page.keyboard.type('慢热')
  // The test can't really put the page in the background, so it overrides document.hidden and
  // sends the event itself. The property has to be configurable, or the second call could not
  // define it again.
  const inBackground = (hidden: boolean) =>
    page.evaluate(hidden => {
      Object.defineProperty(document, 'hidden', { configurable: true, get: () => hidden })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  const drafts = () => page.evaluate(() => localStorage.getItem('qw_note_draft'))
  await inBackground(true)
  await inBackground(false)
  // A draft lies in storage only while the page is hidden. Back in sight, the page takes it away
  // again, or it would be offered at a later start although the word is still being written.
  expect(await drafts()).toBeNull()
  await inBackground(true)
  // nothing that a page does at its end: it hears nothing of it
  const left = await page.evaluate(() => ({ ...localStorage }))
  // A second page starts from the copied storage while the first is still open, as after a phone
  // has dropped a page without telling it.
  const next = await openPage({ path: '?app=1', storage: left })
  await answer(next, '恢复改动')
  await expect.poll(() => next.locator('[data-row=traits] .chip').first().textContent()).toBe('慢热')
  await expect.poll(async () => (await stored(next))[0]?.notes?.ren).toMatchObject({ traits: ['慢热'] })
  // the chart was opened with its notes, and is a step of its own
  for (const to of ['paipan-result', 'cover']) {
    await next.goBack()
    await expect.poll(() => activeScreen(next)).toBe(`screen-${to}`)
  }
})

test('the chart is deleted in another tab while one writes: its notes are saved with it again', async () => {
  const page = await openNotes()
  // A page of the same context shares localStorage with the first, and so stands for a second tab.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await write(page, '教师')
  // a chart that was deleted in an older version would come back
  await expect.poll(() => job(other)).toBe('教师')
  await tap(other, 'ppDelRecord', { id: 'c1' })
  await answer(other, '删除')
  await expect.poll(() => stored(page)).toEqual([])
  // The writer goes on after the deletion has arrived. The chart must not come back by itself: the
  // state line tells that the record is gone, the text stays in the field, and only the button
  // saves it.
  await page.locator('#qn-ren input').pressSequentially('，班主任')
  await expect.poll(() => state(page)).toContain('这条记录已不在')
  expect(await page.locator('#qn-ren input').inputValue()).toBe('教师，班主任')
  await page.getByText('存为新盘').click()
  // The whole text is in the new chart, the part saved before the deletion and the part typed
  // after it.
  await expect.poll(() => job(page)).toBe('教师，班主任')
  expect((await stored(page)).map(({ name }) => name)).toEqual(['顾兰亭'])
})

test('the same field written in two tabs: both texts are kept, and the writer goes on in their own', async () => {
  const page = await openNotes()
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await toNotes(other)
  // who begins before the other text is there, and is saved after it
  await other.evaluate(() => {
    // The original is taken out first; the replacement calls it, and would call itself without end
    // if it read window.setTimeout at that moment.
    const { setTimeout } = window
    const wait = new Promise(done => window.addEventListener('go-on', done))
    // The delay runs as usual, but what should happen after it waits for the event go-on. Timers
    // set after that event behave nearly normally again. The id of the real timer is returned, so
    // clearTimeout still works.
    const held = (run: () => void, ms?: number) => setTimeout(() => void wait.then(run), ms)
    window.setTimeout = held as typeof setTimeout
  })
  // This text is typed first, but its save is held back, so 教师 is stored before it. When the hold
  // ends, the save meets a job that it did not know of, and neither text may overwrite the other.
  await write(other, '医生')
  await write(page, '教师')
  await expect.poll(() => job(page)).toBe('教师')
  await other.evaluate(() => window.dispatchEvent(new Event('go-on')))
  // Sorted, because the order of the two charts in storage is not the point.
  await expect
    .poll(async () => (await stored(page)).map(({ name, notes }) => `${name} ${notes?.ren.job}`).sort())
    .toEqual(['顾兰亭 教师', '顾兰亭（另一版本） 医生'])
  // The tab that came second moves over to the copy that holds its text. What is typed next must
  // land there, giving 医生，外科, and not in the chart with 教师.
  await expect.poll(() => other.locator('#qn-head h1').textContent()).toBe('顾兰亭（另一版本） · 案主笔记')
  await other.locator('#qn-ren input').pressSequentially('，外科')
  await expect.poll(async () => (await stored(page)).map(({ notes }) => notes?.ren.job)).toContain('医生，外科')
})

test('notes that only an earlier page has opened are no empty screen', async () => {
  // The shared defaults are left out on purpose here: the chart is there, but no qw_site.
  const page = await openPage({ path: '?app=1', storage: { qingwu_charts: [CHART] } })
  await started(page)
  // The wait begins before the tap that causes the request; begun after it, it could miss the
  // response.
  const loaded = page.waitForResponse(/assets\/open-.*\.js/)
  await tap(page, 'openRecords')
  await (await loaded).finished()
  // The screen is asked for although this page has opened no notes. It has to lead to the chart
  // instead of showing an empty frame.
  await tap(page, 'showScreen', { screen: 'screen-notes' })
  await page.locator('#screen-paipan-result.active').waitFor()
})

test('whoever goes by keys stays where they are when another tab has written', async () => {
  const page = await openNotes()
  const health = page.getByRole('button', { name: /^健康/ })
  await health.focus()
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await toNotes(other)
  await write(other, '医生')
  await expect.poll(() => page.locator('#qn-ren').textContent()).toContain('医生')
  // The button is looked up anew, so it may have been redrawn in the meantime; what counts is that
  // the one standing there now has the focus.
  expect(await health.evaluate(button => button === document.activeElement)).toBe(true)
})

test('an event that is changed in another tab while its sheet is open: both versions stay', async () => {
  // its category was deleted
  const event = { id: 'e1', date: '2020', cat: 'k1', text: '换工作', hit: false }
  const page = await openNotes({ storage: { qingwu_charts: [{ ...CHART, notes: { events: [event] } }] } })
  await page.locator('.nt-what[data-id=e1]').click()
  // The list has one entry, so there is one such radio, and it is checked: an event whose category
  // is unknown is shown under 其他.
  expect(await page.getByRole('radio', { name: '其他' }).evaluateAll(all => all.map(el => el.ariaChecked))).toEqual([
    'true',
  ])
  const other = await page.context().newPage()
  await other.goto(page.url())
  await started(other)
  await toNotes(other)
  const change = async (tab: Page, text: string) => {
    await tab.locator('#qn-e-t').fill(text)
    await tab.getByRole('button', { name: '完成' }).click()
  }
  // Both sheets are open on the same event, and the other tab finishes first. The change is
  // awaited in the list behind this tab's sheet, so this tab saves in full knowledge of it.
  await other.locator('.nt-what[data-id=e1]').click()
  await change(other, '换工作到杭州')
  await expect.poll(() => page.locator('#qn-shi').textContent()).toContain('换工作到杭州')
  await change(page, '换工作，升职')
  const texts = async () => (await stored(page))[0]?.notes?.events.map(({ text }) => text)
  // The version saved first keeps its place, and the later one is added after it as an event of
  // its own.
  await expect.poll(texts).toEqual(['换工作到杭州', '换工作，升职'])
})

test('a word that is being composed is not disturbed by what arrives from elsewhere', async () => {
  const page = await openNotes()
  // Writing nothing just opens the field and puts the cursor there, where the composition will go.
  await write(page, '')
  // An input method's open word can't be typed with Playwright's keyboard; the DevTools protocol
  // can set it. The selection lies at the end of the text, 4 for jiao and 7 for jiaoshi.
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Input.imeSetComposition', { text: 'jiao', selectionStart: 4, selectionEnd: 4 })
  // A storage event does not reach the document that made the change, so the page meets this
  // version when it next goes to storage itself. The higher rev marks it as newer.
  await page.evaluate(() => {
    const charts = JSON.parse(localStorage.getItem('qingwu_charts')!)
    charts[0].notes = { ...charts[0].notes, ren: { health: '好' } }
    charts[0].rev++
    localStorage.setItem('qingwu_charts', JSON.stringify(charts))
  })
  // saved and joined while the word is still open
  await page.waitForTimeout(800)
  await cdp.send('Input.imeSetComposition', { text: 'jiaoshi', selectionStart: 7, selectionEnd: 7 })
  // Ends the composition: the characters take the place of the Latin letters, none of which may be
  // left in the field.
  await cdp.send('Input.insertText', { text: '教师' })
  await expect.poll(() => job(page)).toBe('教师')
  await expect.poll(() => page.locator('[data-row=health]').textContent()).toBe('好')
  expect(await page.locator('#qn-ren input').inputValue()).toBe('教师')
})

test('the keyboard covers neither the line that is written nor the sheet', async () => {
  const page = await openNotes({ height: 640 })
  const covered = 300
  // No keyboard opens in the test, so the visible height is made 300 px smaller: 640 - 300 = 340.
  // The override sends no event by itself, so resize is sent by hand.
  await page.evaluate(covered => {
    Object.defineProperty(visualViewport, 'height', { get: () => window.innerHeight - covered })
    visualViewport!.dispatchEvent(new Event('resize'))
  }, covered)
  const sight = () =>
    page.evaluate(() => {
      const { top, bottom } = document.activeElement!.getBoundingClientRect()
      // Under the notes' head a line is in sight from 90 px down, and in the sheet from the top.
      // The whole field has to fit between that and the visible height, so with the head it has
      // 250 px.
      const above = document.querySelector('#qn-sheet.show, #qn-head')!.id === 'qn-sheet' ? 0 : 90
      return top >= above && bottom <= visualViewport!.height
    })
  for (const row of ['job', 'family']) {
    await page.locator(`[data-row=${row}] button`).click()
    await expect.poll(sight).toBe(true)
  }
  await page.locator('#qn-sum').click()
  // Each turn adds a line, so the field grows downwards and would slip under the keyboard if the
  // page did not follow the writing.
  for (let line = 0; line < 8; line++) await page.keyboard.type(`${line}\n`)
  await expect.poll(sight).toBe(true)
  await tap(page, 'qwNoteEvEdit')
  await page.locator('#qn-e-t').fill('一\n二\n三\n四\n五\n六')
  await expect.poll(sight).toBe(true)
})

test('events: added, confirmed, gathered below, deleted', async () => {
  const page = await openNotes({ lang: 'en' })
  // Tries without a year first and expects to be refused; the text stays in the sheet, and the
  // second try needs the year alone.
  const add = async (text: string, year: string) => {
    await page.locator('#qn-shi').getByText('+ Add event').click()
    await page.locator('#qn-e-t').fill(text)
    // Without exact the name would also match the button + Add event.
    await page.getByRole('button', { name: 'Add', exact: true }).click()
    await expect.poll(() => page.locator('#qn-e-err').textContent()).toBe('Enter a year (1800–2200)')
    // Sets the value without a change event, so the year must be read from the select when the
    // event is added.
    await page.evaluate(year => {
      ;(document.getElementById('qn-e-y') as HTMLSelectElement).value = year
    }, year)
    await page.getByRole('button', { name: 'Add', exact: true }).click()
  }
  await add('升学', '2008')
  await add('<b>Moved</b>', '2020')
  const rows = page.locator('#qn-shi .nt-ev[id]')
  await expect.poll(() => rows.allTextContents()).toHaveLength(2)
  // The later year stands first, though it was added last too. The tags show up as text, so what a
  // user types is not taken for markup.
  expect((await rows.first().textContent())?.replace(/\s+/g, ' ')).toMatch(/^2020 ?庚子 · age 31.*<b>Moved<\/b>$/)
  // The last row is 2008; once confirmed, it is gathered below without the space and marks of the
  // list.
  await rows.last().getByRole('checkbox').click()
  await expect.poll(() => page.locator('.nt-proof').textContent()).toBe('2008戊子升学')
  await rows.first().click()
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await answer(page, 'Delete')
  // An array has to match in length as well, so the event of 2020 is really gone and the confirmed
  // one is left.
  await expect.poll(async () => (await stored(page))[0]?.notes?.events).toMatchObject([{ date: '2008', hit: true }])
  expect(pageErrors(page)).toEqual([])
})

test('on paper stands all that is written', async () => {
  const page = await openNotes()
  // More lines than a field on the screen would show. Paper can't be scrolled, so the full text
  // has to stand in an element of its own.
  const lines = Array.from({ length: 30 }, (_, i) => `第 ${i + 1} 行`)
  await page.locator('#qn-sum').fill(lines.join('\n'))
  await page.emulateMedia({ media: 'print' })
  expect((await page.locator('#qn-said').innerText()).split('\n')).toEqual(lines)
  expect(await page.locator('#screen-notes button:visible').count()).toBe(0)
  expect(pageErrors(page)).toEqual([])
})

test('a name that is too long is refused, takes no tap away and stays to be shortened', async () => {
  const page = await openNotes()
  await page.getByRole('button', { name: '配置' }).click()
  await page.getByRole('button', { name: '婚恋', exact: true }).click()
  // 17 characters, one more than allowed.
  const name = '一二三四五六七八九十一二三四五六七'
  await page.keyboard.type(name)
  // far below, so that the way back to the name would move the page under the finger
  const last = page.getByRole('switch').last()
  // Pressing the mouse takes the focus from the name, which is when it is refused. If the page
  // moved back to the name before the button is released 80 ms later, the release would miss the
  // switch and no click would come.
  await last.click({ delay: 80 })
  expect(await last.getAttribute('aria-checked')).toBe('false')
  expect(await page.textContent('#app-toast')).toBe('名称最多 16 个字')
  // Only after the tap has done its work does the focus return, with the long name still complete.
  await expect.poll(() => page.evaluate(() => (document.activeElement as HTMLInputElement).value)).toBe(name)
})

test('fields are ordered by hand, renamed, hidden and made', async () => {
  const page = await openNotes()
  const names = () => page.locator('#qn-ren .nt-f > span').allTextContents()
  await page.getByRole('button', { name: '配置' }).click()
  const grip = (id: string) => page.locator(`.nt-row[data-id=${id}] .grip`).first()
  await grip('job').waitFor()
  // the sheet must have come to rest before places on it are measured
  await page.evaluate(() => Promise.all(document.getAnimations().map(animation => animation.finished)))
  await grip('job').hover()
  const to = await grip('wealth').boundingBox()
  await page.mouse.down()
  // The target lies 35 px below the top of the wealth grip, far enough to pass that row, so 职业
  // ends up after 经济. The steps give the page moves on the way and not just a jump.
  await page.mouse.move(to!.x + 15, to!.y + 35, { steps: 8 })
  await page.mouse.up()
  await page.getByRole('switch', { name: '在笔记里显示 学历' }).click()
  // The name is clicked and typed over without being cleared: the old one must be replaced, not
  // added to.
  await page.getByRole('button', { name: '婚恋', exact: true }).click()
  await page.keyboard.type('感情经历')
  await page.keyboard.press('Enter')
  // a tap takes some time: what it hits must still be there at its end
  await page.getByText('＋ 自定义一项').click({ delay: 80 })
  await page.locator('#qn-f-name').fill('住址')
  await page.getByRole('radio', { name: '选项' }).click()
  // Both the comma and the mark 、 separate the options, so 乡下 becomes a choice of its own.
  await page.locator('#qn-f-opts').fill('城里，乡下、城里')
  await page.getByRole('button', { name: '添加', exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  // The result of all the steps: 职业 has gone below 经济, 学历 is hidden, 婚恋 has its new name, and the
  // new field stands at the end.
  expect(await names()).toEqual(['经济', '职业', '感情经历', '健康', '家人', '性情', '住址'])
  await page.getByRole('radio', { name: '乡下' }).click()
  // Fields that the user has made are stored under x. Their keys don't matter here, so the values
  // alone are compared.
  await expect.poll(async () => Object.values((await stored(page))[0]?.notes?.ren.x ?? {})).toEqual(['乡下'])
  expect(pageErrors(page)).toEqual([])
})
