/** The chart form: what a person enters, and what the form says to it before anything is cast. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { choose, present, SHANGHAI, tap } from './user.ts'

/** Opens the form for a new chart in Shanghai. */
async function open({ storage, ...options }: PageOptions = {}): Promise<Page> {
  // Storage is taken out of the options and merged, so a caller can add keys or replace the place
  // without losing the rest. Spreading the options last lets them replace the path.
  const page = await openPage({
    path: '?app=1',
    storage: { qw_last_place: SHANGHAI, ...storage },
    ...options,
  })
  await showForm(page)
  return page
}

/**
 * Kept apart from open because a page that was reloaded has to be brought to the form again
 * without opening a new one.
 */
async function showForm(page: Page): Promise<void> {
  await started(page)
  await tap(page, 'showScreen', { screen: 'screen-paipan' })
}

/**
 * Gives the fields by their ids, as choose takes them; without a time it is noon.
 */
const on = (y: number, m: number, d: number, h = 12, mi = 0) => ({
  'pp-y': y,
  'pp-m': m,
  'pp-d': d,
  'pp-h': h,
  'pp-mi': mi,
})
const text = (page: Page, id: string) => page.locator(`#${id}`).innerText()
/**
 * This answers at once and is false for an element that does not exist, too. Where something may
 * still be on its way, it has to be polled or waited for.
 */
const isShown = (page: Page, id: string) => page.locator(`#${id}`).isVisible()
/**
 * The exact name keeps a button whose longer label merely contains it from matching.
 */
const calendar = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

test('a date stays the same day in the other calendar, also in a leap month', async () => {
  const page = await open()
  await choose(page, on(2023, 4, 1))
  // The preview reads stem over branch, from year to hour: 癸卯, 乙卯, 己丑, 庚午.
  expect(await text(page, 'pp-gzpv')).toBe('癸\n卯\n乙\n卯\n己\n丑\n庚\n午')
  await calendar(page, '农历')
  // 1 April 2023 is the eleventh of the leap second month. The text shows no leap, so the checkbox
  // is what tells it from 2 March, the eleventh of the regular one.
  expect(await text(page, 'pp-date-txt')).toBe('2023年 二月十一 · 12时 00分')
  expect(await page.locator('#pp-leap').isChecked()).toBe(true)
  // the regular month of the same name is thirty days earlier
  await page.getByText('闰月', { exact: true }).click()
  await calendar(page, '公历')
  expect(await text(page, 'pp-date-txt')).toBe('2023年 3月2日 · 12时 00分')
  // pillars in between change nothing
  await calendar(page, '农历')
  await calendar(page, '干支')
  // Pillars hide the date but keep the place; the date has to survive unseen until the calendar is
  // switched back.
  expect([await isShown(page, 'pp-date-txt'), await isShown(page, 'pp-place-txt')]).toEqual([false, true])
  await calendar(page, '公历')
  expect(await text(page, 'pp-date-txt')).toBe('2023年 3月2日 · 12时 00分')
  expect(pageErrors(page)).toEqual([])
})

test('the form says which dates there never were, and how a skipped time is read', async () => {
  const page = await open()
  await choose(page, on(2025, 2, 30))
  expect(await text(page, 'pp-date-bad')).toBe('2025年2月只有28天，请重选日期')
  // The sheet repeats the complaint. It is cancelled so that the impossible date stays in the form
  // for the switch of calendars below.
  await page.locator('[data-tap=wheelOpenDate]').click()
  expect(await text(page, 'ws-gz')).toContain('2025年2月只有28天')
  await page.locator('[data-tap=wheelCancel]').click()
  await calendar(page, '农历')
  // numbers that mean no day are kept and read in the new calendar
  expect(await text(page, 'pp-date-bad')).toBe('农历2025年二月只有29天，请重选日期')
  await calendar(page, '公历')
  // clocks in China went from 2 to 3 that night
  await choose(page, on(1986, 5, 4, 2, 30))
  expect(await text(page, 'pp-date-bad')).toContain('没有 02:30 这一刻，已按 03:30 计算')
  // The minutes stay at 30, so the time is now 03:30, which did exist that night, and the note has
  // to go.
  await choose(page, { 'pp-h': 3 })
  expect(await isShown(page, 'pp-date-bad')).toBe(false)
})

test('daylight saving is found, and a tap says that the clock was not put forward', async () => {
  const page = await open()
  await choose(page, on(1988, 7, 15))
  const note = page.locator('#pp-dst-note')
  expect(await note.innerText()).toBe('※ 出生地当时实行夏令时（UTC+9），已自动校正 （点此取消）')
  // Twelve o'clock on a clock put forward is 11:00 in standard time. Shanghai's place east of the
  // 120° meridian adds about six minutes, and in mid July the equation of time takes about as many
  // away. The seconds are left open.
  expect(await text(page, 'pp-tst')).toMatch(/^真太阳时 11:00:\d\d /)
  await note.click()
  expect(await note.innerText()).toContain('已被你取消校正')
  expect(await text(page, 'pp-tst')).toMatch(/^真太阳时 12:00:\d\d /)
  // that answer stays with the chart: in another minute, saved and opened again, after a reload
  await choose(page, { 'pp-mi': 1 })
  await page.locator('#pp-name').fill('小林')
  await tap(page, 'ppStartPaiPan')
  // The steps after this tap go on in the form, so the note read next is that of the chart just
  // cast.
  await page.locator('#pp-result .hd-acts .pp-save-btn').tap()
  expect(await note.innerText()).toContain('已被你取消校正')
  await page.locator('#pp-name').tap()
  // The name is changed but not cast, so the reload has to bring back an unfinished change
  // together with the answer about the clock.
  await page.locator('#pp-name').fill('大林')
  await page.reload()
  await started(page)
  expect(await note.innerText()).toContain('已被你取消校正')
  await choose(page, { 'pp-mi': 2 })
  expect(await text(page, 'pp-tst')).toMatch(/^真太阳时 12:02:\d\d /)
  // a date without daylight saving is looked at afresh, and so is what comes after it
  await choose(page, { 'pp-y': 2000 })
  expect(await note.isVisible()).toBe(false)
  // Back in 1988 the box is ticked again: the earlier refusal did not outlive the year without
  // daylight saving.
  await choose(page, { 'pp-y': 1988 })
  expect(await page.locator('#pp-dst').isChecked()).toBe(true)
})

const IN_SHANGHAI = { 'pp-prov': SHANGHAI.prov, 'pp-place': SHANGHAI.place }

// All three have to end in 辰, the hours from 7 to 9. Told 9:10 becomes 8:10 once daylight saving
// is taken off; uncorrected it would be 巳. The third was told as a pillar, with 7:00 standing for
// it, and must not be corrected, as 6:00 would be 卯.
test.each([
  ['the birthplace', { h: 9, mi: 10 }, IN_SHANGHAI],
  ['the hour', { hu: true, ...SHANGHAI }, { 'pp-h': 9, 'pp-mi': 10 }],
  ['the birthplace of whom the hour pillar was told', { h: 7, mi: 0, tstMode: 'clock' }, IN_SHANGHAI],
])('%s is added to an imported chart: daylight saving counts where a time was told', async (_, told, added) => {
  // The base has neither place nor daylight saving; what was told is laid over it, and the test
  // adds what is still lacking.
  const born = { y: 1988, m: 7, d: 15, h: 12, mi: 0, dst: false, prov: '', place: '' }
  const page = await openPage({
    path: '?app=1',
    storage: { qingwu_charts: [savedChart('c1', '林二', { ...born, ...told })] },
  })
  await started(page)
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('#pp-result .hd-acts .pp-save-btn').tap()
  // Where the hour is marked unknown, that mark is taken off and confirmed in the sheet before an
  // hour can be chosen.
  if ('hu' in told) {
    await page.locator('[data-tap=wheelOpenDate]').click()
    await page.locator('#ws-hu').click()
    await page.locator('[data-tap=wheelDone]').click()
  }
  await choose(page, added)
  // The last character of the preview is the branch of the hour.
  expect((await text(page, 'pp-gzpv')).slice(-1)).toBe('辰')
})

test('without the hour there are three pillars, and cancelling brings the hour back', async () => {
  const page = await open()
  await choose(page, on(2000, 1, 1, 8, 30))
  // Opens the sheet and ticks the unknown hour, but leaves it open, so that the caller decides
  // between cancelling and confirming.
  const tick = async () => {
    await page.locator('[data-tap=wheelOpenDate]').click()
    await page.locator('#ws-hu').click()
    await expect.poll(() => page.locator('#ws-gz').getAttribute('data-gz')).toBe('己卯 丙子 戊午 —')
  }
  await tick()
  await page.locator('[data-tap=wheelCancel]').click()
  expect(await text(page, 'pp-date-txt')).toBe('2000年 1月1日 · 08时 30分')
  // This also proves the cancelling: had the tick been kept, the second click would take it away
  // and the dash for the hour would not come.
  await tick()
  await page.locator('[data-tap=wheelDone]').click()
  expect(await text(page, 'pp-date-txt')).toBe('2000年 1月1日 · 时辰未知')
  expect(await text(page, 'pp-pv-ph')).toBe('己\n卯\n丙\n子\n戊\n午\n·\n·')
})

test('a new form begins with the place used last, else with what the device knows', async () => {
  const used = await open({
    storage: { qw_last_place: { ...SHANGHAI, dist: '黄浦区|121.49' }, qingwu_charts: [savedChart('c1', '白鹭')] },
  })
  expect(await text(used, 'pp-place-txt')).toBe('上海 · 黄浦区')
  // districts arrive later, and take nothing away
  await used.waitForFunction(() => document.querySelectorAll('#pp-dist option').length > 10)
  expect(await text(used, 'pp-place-txt')).toBe('上海 · 黄浦区')
  expect(await text(used, 'pp-place-pre')).toContain('上次用过')
  // that of somebody who was only looked at is not theirs
  for (const look of ['openRecent', 'ppInstantPan']) {
    // Two ways of looking at a saved chart, each followed by a new form, which has to show the
    // place used last and not that of the chart.
    await tap(used, look, { id: 'c1' })
    await tap(used, 'openPaiPan')
    expect(await text(used, 'pp-place-txt')).toBe('上海 · 黄浦区')
  }

  // The text null replaces the Shanghai that open puts in, so there is no last place and the
  // browser's time zone decides.
  const page = await open({ timezone: 'Europe/London', storage: { qw_last_place: 'null' } })
  expect(await text(page, 'pp-place-txt')).toContain('伦敦')
  expect(await text(page, 'pp-place-pre')).toContain('Europe/London')
  // the position is asked for at the start once it was allowed
  await page.context().grantPermissions(['geolocation'])
  // The permission comes after the first form was read, so that one had to go by the time zone;
  // the reload then starts with it granted.
  await page.context().setGeolocation({ longitude: -3.19, latitude: 55.95 })
  await page.reload()
  await showForm(page)
  await expect.poll(() => text(page, 'pp-place-txt')).toBe('当前位置')
  // A negative longitude is written as degrees west.
  expect(await text(page, 'pp-tst')).toContain('西经 3.19°')
})

test('a form that is being filled in is there again after a reload', async () => {
  const page = await open()
  const type = async (name: string) => {
    await page.locator('#pp-name').tap()
    await page.locator('#pp-name').fill(name)
  }
  // The banner tells the change of a saved chart from a new one, which the name alone would not.
  const reload = async () => {
    await page.reload()
    await started(page)
    return [await page.locator('#pp-name').inputValue(), await isShown(page, 'pp-edit-banner')]
  }
  await type('小林')
  await page.locator('[data-tap=ppGender][data-v="0"]').tap()
  await calendar(page, '农历')
  // After the switch to 农历 these numbers are a lunar date, so the calendar has to survive the
  // reload too.
  await choose(page, on(1990, 5, 30, 23))
  const all = async () => [await text(page, 'pp-pv'), await text(page, 'pp-card-who'), await text(page, 'pp-card-time')]
  // Taken before the reload, to be compared with the same three texts after it.
  const entered = await all()
  expect(await reload()).toEqual(['小林', false])
  expect(await all()).toEqual(entered)
  // the change of a saved chart stays one
  await tap(page, 'ppStartPaiPan')
  await page.locator('#pp-result .hd-acts .pp-save-btn').tap()
  await type('大林')
  expect(await reload()).toEqual(['大林', true])
  await tap(page, 'ppStartPaiPan')
  // The list has to hold just the new name: the change replaces the saved chart and adds no second
  // one.
  await expect
    .poll(() => page.evaluate(() => JSON.parse(localStorage.qingwu_charts).map(({ name }: { name: string }) => name)))
    .toEqual(['大林'])
  // nothing is left of a form that was cast
  await page.reload()
  await started(page)
  expect(await isShown(page, 'screen-paipan')).toBe(false)
  expect(pageErrors(page)).toEqual([])
})

test('a chart that was begun waits while somebody else is looked up and corrected', async () => {
  const charts = [savedChart('c1', '白鹭')]
  const page = await open({ storage: { qw_site: { auth: { guestApp: true } }, qingwu_charts: charts } })
  const name = () => page.locator('#pp-name').inputValue()
  // Polled after going back, as the screen may change a little later than the address.
  const shown = () => page.evaluate(() => document.querySelector('.screen.active')?.id)
  const tab = (to: string) => page.locator(`.tabbar [data-tab=${to}]`).tap()
  await tap(page, 'openPaiPan')
  await page.locator('#pp-name').tap()
  // Typing goes to whatever has the focus, hence the tap before it, and adds to the text that is
  // there, where fill would replace it.
  await page.keyboard.type('小林')
  await tab('records')
  await page.goBack()
  await expect.poll(shown).toBe('screen-paipan')
  expect([await name(), await isShown(page, 'pp-begun')]).toEqual(['小林', true])

  // the hour of somebody else is corrected on the same form
  await tab('records')
  await page.locator('#rec-list .rec-in').tap()
  await page.locator('#pp-result .hd-acts .pp-save-btn').tap()
  // The same fields now hold the saved chart, and the hint about a begun one is gone. What was
  // typed for 小林 has to be kept elsewhere meanwhile.
  expect([await name(), await isShown(page, 'pp-begun')]).toEqual(['白鹭', false])
  await choose(page, { 'pp-h': 20 })
  await tap(page, 'ppStartPaiPan')
  await expect.poll(shown).toBe('screen-paipan-result')
  // Casting the corrected chart leaves the way back as it was: first the records, then the form
  // with 小林.
  for (const step of ['screen-records', 'screen-paipan']) {
    await page.goBack()
    await expect.poll(shown).toBe(step)
  }
  expect(await name()).toBe('小林')

  // the change of a saved chart stays, too, and can be dropped
  await tap(page, 'ppFormDrop')
  expect([await name(), await isShown(page, 'pp-begun')]).toEqual(['', false])
  await page.locator('#pp-name').tap()
  await page.keyboard.type('小周')
  await tab('records')
  await page.locator('#rec-list .rec-in').tap()
  await page.locator('#pp-result .hd-acts .pp-save-btn').tap()
  await page.locator('#pp-name').tap()
  // Typed behind the name that is there: 白鹭 becomes 白鹭鸶.
  await page.keyboard.type('鸶')
  await tab('home')
  await tap(page, 'openPaiPan')
  expect([await name(), await isShown(page, 'pp-edit-banner')]).toEqual(['白鹭鸶', true])
  expect(await page.title()).toBe('编辑排盘 · 青梧道')
  // This drops the change of the saved chart; 小周, begun before it, has to be found again below.
  await page.locator('#pp-begun button').tap()
  expect([await name(), await isShown(page, 'pp-edit-banner')]).toEqual(['', false])
  expect(await page.title()).toBe('排盘 · 青梧道')
  // what was begun before is not dropped with it
  await tab('home')
  await tap(page, 'openPaiPan')
  expect(await name()).toBe('小周')
  expect(pageErrors(page)).toEqual([])
})

test('whose session ends while they fill in the form finds it again, and nobody else does', async () => {
  const page = await open({ storage: { qw_site: { auth: { guestApp: true } } } })
  const name = () => page.locator('#pp-name').inputValue()
  await present(page, 'u1')
  await page.locator('#pp-name').tap()
  await page.keyboard.type('小林')
  await choose(page, { 'pp-prov': '新疆' })
  // Gathered over the three rounds and compared at the end. The province is read besides the name,
  // so a form handed over in part would show as well.
  const found: [string, boolean][] = []
  for (const id of [undefined, 'u2', 'u1']) {
    await present(page, id)
    await tap(page, 'openPaiPan')
    found.push([await name(), (await text(page, 'pp-place-txt')).startsWith('新疆')])
    // it also outlives the page
    await page.reload()
    await started(page)
  }
  expect(found).toEqual([
    ['', false],
    ['', false],
    ['小林', true],
  ])
  expect(pageErrors(page)).toEqual([])
})

test('everything can be chosen by keys', async () => {
  const page = await open({ width: 1280, height: 800, path: '' })
  await page.locator('#pp-name').focus()
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  // The keys follow the order of focus from the name: two steps to the gender, two more to the
  // tag. A control put in between changes where Enter and Space land.
  await press('Tab', 'Tab', 'Enter', 'Tab', 'Tab', 'Space')
  const pressed = () => page.$$eval('#pp-card-who [aria-pressed=true]', all => all.map(el => el.getAttribute('data-v')))
  expect(await pressed()).toEqual(['0', '家人'])
  // the same again takes the tag away
  await press('Space')
  expect(await pressed()).toEqual(['0'])
  await page.locator('[data-tap=wheelOpenPlace]').focus()
  await press('Enter')
  expect(await isShown(page, 'wheel-sheet')).toBe(true)
  await press('Escape')
  expect(await isShown(page, 'wheel-sheet')).toBe(false)
})

test.each(['zh', 'tw', 'en'] as const)('nothing is cut on a narrow phone (%s)', async lang => {
  // A name of one long word, which offers no place for a line to break.
  const record = {
    id: 'c1',
    name: 'Wolfeschlegelsteinhausen',
    cal: 'solar',
    y: 1990,
    m: 5,
    d: 12,
    h: 8,
    mi: 0,
    rel: '家人',
  }
  const page = await open({ width: 320, height: 600, lang, storage: { qingwu_charts: [record] } })
  // A day with daylight saving, so the note about it has to fit as well.
  await choose(page, on(1988, 7, 15))
  await page.locator('.pp-info').click()
  // Elements that are not displayed have no offsetParent and are left out. Half a pixel is let
  // through for rounding: at 320 an edge at 320.5 passes. The id, class or tag makes a failure
  // readable.
  const cut = await page.$$eval('#screen-paipan *', all =>
    all
      .filter(el => (el as HTMLElement).offsetParent && el.getBoundingClientRect().right > innerWidth + 0.5)
      .map(el => el.id || el.className || el.tagName),
  )
  expect(cut).toEqual([])
  // Also catches what lies outside the form and widens the page.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(320)
})
