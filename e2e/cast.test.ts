/** From the form to a chart that is kept: cast, seen, changed, taken back, left, deleted, restored. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { activeScreen, type Stored, stored, toast } from './seen.ts'
import { answer, choose, SHANGHAI, tap, undoStays } from './user.ts'

/**
 * The caller's own `storage` is merged over the remembered place, so a test can add keys without
 * losing it, while a given `path` replaces `?app=1` altogether.
 */
async function open({ storage, ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    path: '?app=1',
    storage: { qw_last_place: SHANGHAI, ...storage },
    ...options,
  })
  // Taps before this point could come too early: the second part of the app may not be loaded yet.
  await started(page)
  return page
}

/** Fills in the form as the wheels do. */
async function fill(page: Page, name: string, values: Record<string, string | number>): Promise<void> {
  await page.locator('#pp-name').fill(name)
  await choose(page, values)
}

/**
 * A morning in 1990 at 08:30. Tests that need a neighbouring chart spread this and change single
 * wheels.
 */
const BIRTH = { 'pp-y': 1990, 'pp-m': 5, 'pp-d': 12, 'pp-h': 8, 'pp-mi': 30 }

/**
 * Returns right after the click and waits for neither the result nor the record, so callers poll
 * for what is stored. `values` takes the place of `BIRTH` as a whole; a partial set leaves the
 * other wheels as the form has them.
 */
async function cast(page: Page, name = '沈知白', values: Record<string, string | number> = BIRTH): Promise<void> {
  await tap(page, 'openPaiPan')
  await fill(page, name, values)
  await page.locator('#pp-cta .btn').click()
}

/**
 * A locator looks the button up anew at each use, so it stays good when the app draws the head
 * again.
 */
const saveButton = (page: Page) => page.locator('.hd-acts .pp-save-btn')
/** A chart that was cast just now is saved once it is seen; until then the button offers to save it. */
const edit = (page: Page) => saveButton(page).filter({ hasText: '修改' }).click()

test('a chart is in the records as soon as it is seen, once, and still there after a reload', async () => {
  const page = await open()
  await cast(page)
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  expect(await page.locator('#pp-name-t').innerText()).toBe('沈知白')
  await expect.poll(() => toast(page)).toContain('已自动保存到「排盘记录」')
  expect(await saveButton(page).innerText()).toBe('修改')
  // Kept whole, to be compared with what is stored after the reload.
  const [first] = await stored(page)

  // the same birth again is the same chart, another one is not
  await cast(page)
  // Only the minute differs, 31 instead of 30, and that is enough for a second record. The name is
  // taken, so this one becomes 「沈知白 2」, and the cast before it has added nothing.
  await cast(page, '沈知白', { ...BIRTH, 'pp-mi': 31 })
  await expect.poll(() => toast(page)).toContain('已有同名记录，已存为「沈知白 2」')
  expect(await page.locator('#pp-name-t').innerText()).toBe('沈知白 2')
  expect((await stored(page)).map(({ name, mi }) => [name, mi])).toEqual([
    ['沈知白 2', 31],
    ['沈知白', 30],
  ])
  // The seed goes only into an empty storage, so the records survive this.
  await page.reload()
  await started(page)
  await tap(page, 'openPaiPan')
  await page.locator(`[data-tap=openRecent][data-id="${first!.id}"]`).click()
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  // The newest record comes first, which puts the older one at index 1. The comparison is of the
  // whole record: opening it must not touch its revision or time of change.
  expect((await stored(page))[1]).toEqual(first)
  expect(pageErrors(page)).toEqual([])
})

test('a page that is closed with the tap still keeps the chart, and the change of one', async () => {
  const page = await open()
  // Casts and reloads in one go. Whatever is stored afterwards was written during the click itself
  // or while the page was leaving.
  const castAndGo = async (values: Record<string, string | number>) => {
    await fill(page, '沈知白', values)
    // The wait begins before the reload is asked for, and is awaited only later; otherwise the
    // event could pass unheard.
    const loaded = page.waitForEvent('load')
    await page.evaluate(() => {
      // the page is gone before anything is painted
      window.requestAnimationFrame = () => 0
      // Click and reload share one script run, so no timer of the page gets a turn between them.
      // The new document has its own `requestAnimationFrame` again.
      document.querySelector<HTMLElement>('#pp-cta .btn')!.click()
      window.location.reload()
    })
    await loaded
    await started(page)
  }
  await tap(page, 'openPaiPan')
  await castAndGo(BIRTH)
  expect(await stored(page)).toMatchObject([{ name: '沈知白', mi: 30 }])
  await tap(page, 'openPaiPan')
  await page.locator('[data-tap=openRecent]').click()
  await edit(page)
  // From here on a browser dialog is accepted, so that none can hold up the reload.
  page.on('dialog', dialog => dialog.accept())
  // Only the minute is chosen: the form is editing the record and holds the rest of the birth. One
  // record with minute 45 must come out, not a second beside the one with 30.
  await castAndGo({ 'pp-mi': 45 })
  expect(await stored(page)).toMatchObject([{ name: '沈知白', mi: 45 }])
})

test('an edited chart is saved by itself, and that can be taken back', async () => {
  const page = await open({ before: undoStays })
  await cast(page)
  await edit(page)
  expect(await page.locator('#pp-edit-banner').innerText()).toContain('正在修改：沈知白')
  await fill(page, '沈知白', { 'pp-mi': 45 })
  await page.locator('#pp-cta .btn').click()
  await page.locator('#pp-undo button').click()
  await expect.poll(() => toast(page)).toBe('已撤销，记录恢复到修改前')
  // Taking back is a change of its own: the cast is revision 1, the edit 2, and the undo writes
  // minute 30 again as 3. Saving once more below makes it 4.
  expect((await stored(page)).map(({ mi, rev }) => [mi, rev])).toEqual([[30, 3]])

  // the chart on screen is the changed one still: now it is unsaved
  expect(await saveButton(page).innerText()).toBe('保存')
  await tap(page, 'ppHeadAction')
  await expect.poll(() => toast(page)).toContain('已保存修改')
  expect((await stored(page)).map(({ mi, rev }) => [mi, rev])).toEqual([[45, 4]])
  expect(await saveButton(page).innerText()).toBe('修改')
})

// Runs without `?app=1`, as an ordinary page whose history belongs to the browser.
test('the browser’s step back leads where the app’s own does, and past a form that is done with', async () => {
  const page = await open({ path: '' })
  await cast(page)
  await expect.poll(() => stored(page)).toHaveLength(1)
  const go = (to: string) => tap(page, 'showScreen', { screen: `screen-${to}` })
  for (const to of ['records', 'me', 'records', 'huangli']) await go(to)
  // The way so far is cover, form, result, records, me, records, huangli. Two steps back end on
  // me, and huangli is then opened from there, so the browser has to lead to me, records, result,
  // form and cover.
  for (let i = 0; i < 2; i++) await tap(page, 'goBack')
  await go('huangli')
  const back = async (to: string) => {
    await page.goBack()
    // The screen follows the history a little later than `goBack` returns, hence the poll.
    await expect.poll(() => activeScreen(page)).toBe(`screen-${to}`)
  }
  for (const to of ['me', 'records', 'paipan-result', 'paipan', 'cover']) await back(to)

  await cast(page, '林小满')
  await expect.poll(() => stored(page)).toHaveLength(2)
  await page.reload()
  await started(page)
  // After the reload neither the form nor the result may lie between the records and the cover.
  await go('records')
  await back('cover')
  await page.goBack()
  // The tab was blank before the app was opened. Arriving there with a single step from the cover
  // shows that no entry of the app is left over.
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('the next person on a form that still edits the last one does not take that one’s place', async () => {
  const page = await open()
  await cast(page, '沈知黑')
  await edit(page)
  await choose(page, { 'pp-mi': 45 })
  await page.locator('#pp-cta .btn').click()
  // The edit has to be stored before the renaming starts, or the two changes could overlap.
  await expect.poll(() => stored(page)).toMatchObject([{ mi: 45 }])
  await page.locator('.pp-name').click()
  await page.locator('#ad-input').fill('沈知白')
  await page.locator('#ad-input').press('Enter')
  await expect.poll(() => toast(page)).toBe('已改名为「沈知白」')
  await page.goBack()
  await expect.poll(() => activeScreen(page)).toBe('screen-paipan')
  // The form was filled under the old name; its banner has to follow the renaming done on the
  // result.
  expect(await page.locator('#pp-edit-banner b').innerText()).toBe('沈知白')
  // Enters another person while the form still edits the record, and stops at the question which
  // of the two is meant.
  const next = async () => {
    await fill(page, '林小满', { 'pp-y': 1992 })
    await page.locator('#pp-cta .btn').click()
    await expect.poll(() => page.locator('#app-dialog.show').innerText()).toContain('正在修改的是「沈知白」')
  }
  await next()
  await answer(page, '取消')
  // Cancelling neither renames the record nor adds one.
  expect((await stored(page)).map(({ name }) => name)).toEqual(['沈知白'])
  await next()
  await answer(page, '存成新的一张')
  // The new person comes first as a record of their own, and the edited one keeps its place and
  // name.
  await expect.poll(async () => (await stored(page)).map(({ name }) => name)).toEqual(['林小满', '沈知白'])
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  expect(pageErrors(page)).toEqual([])
})

test('nobody leaves a changed chart without a decision', async () => {
  const page = await open()
  await cast(page)
  // Changes the gender on the result. Unlike an edit through the form this is not saved by itself,
  // which the button shows by offering to save.
  const flip = async () => {
    await tap(page, 'ppFlipGender')
    await answer(page, '确定更改')
    await expect.poll(() => saveButton(page).innerText()).toBe('保存')
  }
  // The seal may break its two characters over lines, so white space is dropped before comparing.
  const seal = async () => (await page.locator('.sexseal').innerText()).replace(/\s/g, '')
  await flip()
  await tap(page, 'tabHome')
  await answer(page, '继续修改')
  // Staying keeps both the screen and the unsaved change: the chart was cast as 乾男 and now reads
  // 坤女.
  expect([await activeScreen(page), await seal()]).toEqual(['screen-paipan-result', '坤女'])
  await tap(page, 'tabHome')
  await answer(page, '放弃修改')
  // Leaving without the change leaves the stored gender at 1.
  expect([await activeScreen(page), (await stored(page))[0]!.gender]).toEqual(['screen-cover', 1])

  // the result has kept the chart as it is stored
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })
  expect(await seal()).toBe('乾男')
  await flip()
  await page.goBack()
  await answer(page, '保存并离开')
  await expect.poll(() => activeScreen(page)).toBe('screen-cover')
  // Revision 2 and not 3: the flip that was given up never reached the storage.
  expect((await stored(page)).map(({ gender, rev }) => [gender, rev])).toEqual([[0, 2]])

  // back to the form that holds the chart there is no question: the change goes along
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })
  await flip()
  await tap(page, 'showScreen', { screen: 'screen-paipan' })
  expect(await page.locator('#pp-edit-banner').isVisible()).toBe(true)
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })
  // The record now says 0, so this flip shows 乾男 again. It is still unsaved after the way to the
  // form and back.
  expect([await seal(), await saveButton(page).innerText()]).toEqual(['乾男', '保存'])
  expect(pageErrors(page)).toEqual([])
})

test('what the question holds up follows as it was asked for, or not at all', async () => {
  const page = await open()
  await cast(page)
  await tap(page, 'ppFlipGender')
  await answer(page, '确定更改')
  // The unsaved change goes along to the form without a question, and the steps below meet it
  // there.
  await tap(page, 'showScreen', { screen: 'screen-paipan' })
  // a match asks for a new person, who is not wanted after all
  await tap(page, 'openHePan')
  await page.locator('[data-tap=hpPick]').first().click()
  await page.locator('[data-tap=hpPickNew]').click()
  // Staying drops the request for a new person; it must not be carried out later, when another
  // question is answered.
  await answer(page, '继续修改')
  await tap(page, 'openHuangLi')
  await page.locator('#hl-body .hl-date').waitFor()
  await tap(page, 'hlMode', { v: 'conv' })
  await choose(page, { 'cv-y': 2001, 'cv-m': 2, 'cv-d': 3 })
  await tap(page, 'cvGoPaiPan')
  // Giving up the change lets the held-up request go on, with its date: the form shows 3 February
  // 2001.
  await answer(page, '放弃修改')
  expect(await page.locator('#pp-date-txt').textContent()).toContain('2001年 2月3日')
  await page.locator('#pp-name').fill('林小满')
  await page.locator('#pp-cta .btn').click()
  expect(await activeScreen(page)).toBe('screen-paipan-result')
})

test('a deleted chart can be restored, with its notes', async () => {
  const page = await open()
  await cast(page)
  await expect.poll(() => stored(page)).toHaveLength(1)
  // The notes are written straight into the storage, past the app. They reach the trash only if
  // deleting takes the record as it is stored at that moment.
  await page.evaluate(() => {
    const records = JSON.parse(localStorage.getItem('qingwu_charts')!)
    records[0].notes = { v: 1, events: [{ id: 'e1', text: '搬家' }] }
    localStorage.setItem('qingwu_charts', JSON.stringify(records))
  })
  const [{ id }] = (await stored(page)) as [Stored]
  await tap(page, 'ppDelRecord', { id })
  await answer(page, '删除')
  await expect.poll(() => stored(page)).toEqual([])
  // the chart that is still on the result has no record any more: it can be saved again
  await tap(page, 'tabHome')
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })
  expect(await saveButton(page).innerText()).toBe('保存')
  expect(await stored(page, 'qingwu_charts_trash')).toMatchObject([{ id, notes: { v: 1 } }])
  await tap(page, 'ppOpenTrash')
  await page.locator('[data-tap=ppRestore]').click()
  // The record returns under its old id, with its notes, and not as a new chart.
  await expect.poll(() => stored(page)).toMatchObject([{ id, name: '沈知白', notes: { v: 1 } }])
})

test('a full storage loses nothing and reports nothing as saved', async () => {
  const page = await open({
    // Runs in the page, so it can use nothing from this file. Only writes of the chart list fail,
    // and only while `full` is set; other keys are still written.
    before: () => {
      const write = Storage.prototype.setItem
      Storage.prototype.setItem = function (key, text) {
        if (key === 'qingwu_charts' && (window as { full?: boolean }).full) {
          throw new DOMException('no room', 'QuotaExceededError')
        }
        write.call(this, key, text)
      }
    },
  })
  // Switches the failure on and off in the running page. The flag lives on `window` and would not
  // outlast a reload.
  const full = (on: boolean) =>
    page.evaluate(value => {
      Object.assign(window, { full: value })
    }, on)
  await full(true)
  await cast(page)
  await page.locator('#app-dialog.show').waitFor()
  expect(await page.locator('#ad-title').innerText()).toBe('本机存储已满')
  await answer(page, '知道了')
  // Leaves time for a late message, since the next check is that none speaks of saving.
  await page.waitForTimeout(500)
  expect(await page.locator('#app-toast.show', { hasText: '保存' }).count()).toBe(0)
  expect([await saveButton(page).innerText(), await stored(page)]).toEqual(['保存', []])
  // whoever makes room first finds it on the form
  const onForm = async () => {
    await tap(page, 'openRecords')
    await tap(page, 'openPaiPan')
    return page.locator('#pp-name').inputValue()
  }
  expect(await onForm()).toBe('沈知白')
  await full(false)
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })
  await tap(page, 'ppFlipGender')
  await answer(page, '确定更改')
  await saveButton(page).click()
  await expect.poll(() => toast(page)).toContain('已保存到「排盘记录」')
  expect(await stored(page)).toHaveLength(1)
  expect(await onForm()).toBe('')
  await tap(page, 'showScreen', { screen: 'screen-paipan-result' })

  // a change that finds no room stays unsaved
  await full(true)
  await page.waitForTimeout(700) // a double tap on the button counts once
  await saveButton(page).click()
  await fill(page, '沈知白', { 'pp-mi': 45 })
  await page.locator('#pp-cta .btn').click()
  await expect.poll(() => toast(page)).toContain('没有保存')
  // The failed write leaves the old record whole: minute 30 is stored, although the screen shows
  // the chart with 45.
  expect([await saveButton(page).innerText(), (await stored(page))[0]!.mi]).toEqual(['保存', 30])
  await tap(page, 'tabHome')
  expect(await page.locator('#ad-title').innerText()).toBe('修改还没保存')
})

test('a day that never was is not cast, a time that the clocks skipped is', async () => {
  const page = await open()
  await cast(page, '甲', { ...BIRTH, 'pp-m': 2, 'pp-d': 30 })
  await expect.poll(() => toast(page)).toBe('日期无效，请检查（如该农历月没有这一天）')
  // The app stays on the form and stores nothing, not even a draft among the records.
  expect([await activeScreen(page), await stored(page)]).toEqual(['screen-paipan', []])
  // clocks in China went from 2 to 3 that night
  await cast(page, '甲', { 'pp-y': 1986, 'pp-m': 5, 'pp-d': 4, 'pp-h': 2, 'pp-mi': 30 })
  expect(await activeScreen(page)).toBe('screen-paipan-result')
  await page.locator('.pp-info-btn').click()
  expect(await page.locator('#pp-info').innerText()).toContain('没有 02:30 这一刻，已按 03:30 计算')
})

test('an instant chart is one record, cast again once the position is known', async () => {
  const page = await open()
  await page.context().grantPermissions(['geolocation'])
  // The negative latitude puts the device in the southern hemisphere, which is what makes the
  // month pillar change.
  await page.context().setGeolocation({ longitude: 151.2, latitude: -33.9 })
  await tap(page, 'ppInstantPan')
  await expect.poll(() => toast(page)).toContain('已按所在半球调整月柱')
  const [record, ...others] = await stored(page)
  // The chart is stored at once as revision 1, and the position then changes that same record to
  // revision 2. `others` has to be empty, or the second cast would have made a record of its own.
  expect([others, record]).toMatchObject([[], { src: 'now', prov: '当前位置', rev: 2 }])
  expect(await page.locator('#pp-born').innerText()).toContain('当前位置')
  expect(pageErrors(page)).toEqual([])
})

// No permission is given here, so the position stays unknown and London comes from the time zone
// of the browser context. Revision 1 shows that nothing was cast a second time.
test('without a position the instant chart stands for the time zone', async () => {
  const page = await open({ timezone: 'Europe/London' })
  await tap(page, 'ppInstantPan')
  await expect.poll(() => toast(page)).toBe('未获取到定位 · 已按设备时区起盘')
  expect(await stored(page)).toMatchObject([{ src: 'now', rev: 1, place: expect.stringContaining('伦敦') }])
  expect(await page.locator('#pp-born').innerText()).toContain('手机时区')
})

test('opening a record changes nothing in it and shows the pillars of the list', async () => {
  // Each record below spreads this first and overrides what it needs. Revision 4 and time 5 are
  // easy to recognise: a write on opening would alter them.
  const base = { gender: 1, cal: 'solar', y: 1995, m: 3, d: 6, h: 5, mi: 40, dst: false, rev: 4, updatedAt: 5 }
  // Each record is a special case, such as a leap month, an unknown hour or a birth in the south.
  // The last one brings its pillars along, 乙亥 戊寅 丙申 辛卯.
  const records = [
    {
      ...base,
      id: 'c1',
      name: '闰二月',
      cal: 'lunar',
      y: 2023,
      m: 2,
      d: 11,
      leap: true,
      prov: '浙江',
      place: '杭州|120.2|8|0|Asia/Shanghai',
      dist: '西湖区|120.13',
    },
    {
      ...base,
      id: 'c2',
      name: '时辰未知',
      hu: true,
      h: 12,
      mi: 0,
      prov: '上海',
      place: '上海|121.5|8|0|Asia/Shanghai',
    },
    { ...base, id: 'c3', name: '旧地名', prov: '旧省', place: '县城|87.6|8|0|Asia/Shanghai', tstMode: 'clock' },
    { ...base, id: 'c4', name: '南半球', prov: '未知地', place: '', south: true, tzid: 'Australia/Sydney' },
    {
      ...base,
      id: 'c5',
      name: '夏令时',
      y: 1988,
      m: 7,
      h: 0,
      dst: false,
      prov: '北京',
      place: '北京|116.4|8|0|Asia/Shanghai',
    },
    {
      ...base,
      id: 'c6',
      name: '反推',
      src: 'ganzhi',
      gan: [...'乙戊丙辛'],
      zhi: [...'亥寅申卯'],
      tstMode: 'clock',
      prov: '未知地',
      place: '',
    },
  ]
  const page = await open({ storage: { qingwu_charts: records } })
  for (const { id } of records) {
    await tap(page, 'openPaiPan')
    const row = page.locator(`[data-tap=openRecent][data-id="${id}"]`)
    const listed = (await row.locator('.gz').innerText()).replace(/\s/g, '')
    await row.click()
    const cells = await page.locator('#pp-base tr.big td').allInnerTexts()
    // The row holds four stems and then four branches, so cell 0 belongs to cell 4, cell 1 to cell
    // 5, and so on. An unknown hour gives two dashes here and one in the list, hence the
    // replacement.
    const shown = [0, 1, 2, 3]
      .map(i => cells[i]! + cells[i + 4]!)
      .join('')
      .replace('——', '—')
    // The id is compared along with the pillars so that a failure names its record.
    expect([id, shown]).toEqual([id, listed])
    expect([id, await saveButton(page).innerText()]).toEqual([id, '修改'])
  }
  // Leaving must raise no question, as nothing was changed; after that the whole list has to be as
  // it was seeded, order included.
  await tap(page, 'tabHome')
  expect(await stored(page)).toEqual(records)
  expect(pageErrors(page)).toEqual([])
})
