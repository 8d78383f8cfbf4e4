/** The almanac: its months under the thumb, a day, the solar terms, the converter, the weather. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, pageErrors, started } from './browser.ts'
import { answer, choose, tap } from './user.ts'

/**
 * The caller's options come after the defaults and win, even when they are undefined: open({ time:
 * undefined }) leaves the page without the fixed evening, so that a test can install its own
 * clock. Storage is merged separately and only at its top level, so passing another key keeps
 * qw_site, while passing qw_site itself replaces it whole.
 */
async function open({ storage, ...options }: PageOptions = {}): Promise<Page> {
  const page = await openPage({
    path: '?app=1#huangli',
    time: '2026-06-21T21:36:00+08:00',
    without: /\/v1\/forecast/,
    ...options,
    storage: { qw_site: { auth: { guestApp: true } }, ...storage },
  })
  await started(page)
  return page
}

/**
 * The text has a day in it only while one is chosen: 2026年6月21日 with a day, 2026年7月 after merely
 * turning the page.
 */
const title = (page: Page) => page.locator('#hl-ym-txt').innerText()
/**
 * The date is written without zeros, such as 7-3, and the year is fixed, so this finds cells of
 * 2026 only.
 */
const day = (page: Page, date: string) => page.locator(`#hl-cal [data-d="2026-${date}"]`)

/** Moves a finger over the month by so many px. */
async function drag(page: Page, dx: number, dy = 3): Promise<void> {
  // The touches go in through the DevTools protocol, which Playwright offers for Chromium only.
  // They are real input, so the browser itself decides whether to scroll or to leave the finger to
  // the page.
  const finger = await page.context().newCDPSession(page)
  const { x, y, width, height } = (await page.locator('#hl-calvp').boundingBox())!
  // The promise is wrapped in an object because evaluateHandle would otherwise wait for it, and
  // the finger that settles it has not gone down yet. This way the listeners are in place before
  // the first touch.
  const seen = await page.evaluateHandle(() => ({
    end: new Promise<string>(done => {
      // Whichever event comes first settles the promise. Listening on the window in the capture
      // phase hears it even if a handler further down stops it.
      for (const way of ['touchend', 'touchcancel'])
        window.addEventListener(way, () => done(way), { capture: true, once: true })
    }),
  }))
  // The events carry their own times, 16 ms apart and in seconds, so the speed of the finger does
  // not depend on how fast the test machine sends them.
  let clock = Date.now() / 1000
  // Part 0 puts the finger down in the middle, 1 to 4 move it by a quarter each, and undefined
  // lifts it. With dx = -120 it is at 0, -30, -60, -90 and -120 px. The protocol wants an empty
  // list of points for the lift.
  for (const part of [0, 1, 2, 3, 4, undefined]) {
    await finger.send('Input.dispatchTouchEvent', {
      type: part === 0 ? 'touchStart' : part === undefined ? 'touchEnd' : 'touchMove',
      timestamp: (clock += 0.016),
      touchPoints:
        part === undefined ? [] : [{ x: x + width / 2 + (dx * part) / 4, y: y + height / 2 + (dy * part) / 4 }],
    })
  }
  // a browser that had to wait for the page takes a finger away from it, and people try again
  const end = await seen.evaluate(({ end }) => end)
  // Only a mostly sideways drag is repeated. For a steep one such as -30, 80 a touchcancel is a
  // proper end, because the browser takes the finger for scrolling.
  if (Math.abs(dx) > Math.abs(dy) && end === 'touchcancel') await drag(page, dx, dy)
}

test('today with its holiday, and another day', async () => {
  const page = await open()
  expect(await title(page)).toBe('2026年6月21日')
  const body = page.locator('#hl-body')
  for (const text of [
    '五月初七',
    '节气：夏至（06-21）～ 小暑（07-07）',
    '端午节 · 中国大陆',
    '黄帝纪元 四千七百二十三 年',
  ]) {
    expect(await body.innerText()).toContain(text)
  }
  // 21:36 lies in 亥, the double hour from 21:00 to 23:00.
  expect(await body.locator('.hours .now').innerText()).toContain('亥')
  // a day of the next month brings its month along
  await day(page, '7-3').click()
  // Another day has its hours too, but none of them may be marked as the current one.
  expect([await title(page), await body.locator('.hours .now').count()]).toEqual(['2026年7月3日', 0])
  await page.getByRole('button', { name: '今天' }).click()
  expect(await title(page)).toBe('2026年6月21日')
  expect(pageErrors(page)).toEqual([])
})

test('a page that is left open goes on with the day', async () => {
  const page = await open({ time: undefined })
  // The clock is installed first and the page loaded again, so that its scripts start with this
  // time and their timers obey runFor. 20:58 is two minutes before 戌 gives way to 亥.
  await page.clock.install({ time: new Date('2026-06-30T20:58:00+08:00') })
  await page.reload()
  await tap(page, 'openHuangLi')
  const now = page.locator('.hours .now')
  await expect.poll(() => now.innerText()).toContain('戌')
  await page.getByRole('button', { name: '共 57 项' }).click()
  await page.clock.runFor('03:00')
  expect(await now.innerText()).toContain('亥')
  // what was opened stays open
  expect(await page.getByRole('button', { name: '共 57 项' }).count()).toBe(0)
  // From 21:01 three hours lead to 00:01 on 1 July, so day, month and double hour all change in
  // one run.
  await page.clock.runFor('03:00:00')
  expect([await title(page), await now.innerText()]).toEqual(['2026年7月1日', expect.stringContaining('子')])
  // another day stays
  await day(page, '7-3').click()
  // It is now 00:01 on 2 July: the mark of today moves on to 2, while the chosen 3 July keeps its
  // place in the title.
  await page.clock.runFor('24:00:00')
  expect([await title(page), await page.locator('#hl-cal .today b').innerText()]).toEqual(['2026年7月3日', '2'])
})

test('a finger turns the months', async () => {
  const page = await open()
  // Neither of these two may turn the month: the first is too short, the second goes more down
  // than sideways.
  await drag(page, -40)
  await drag(page, -30, 80)
  // That nothing happens cannot be polled for, since it is true from the start. The wait gives a
  // wrong turn the time to show.
  await page.waitForTimeout(400)
  expect(await title(page)).toBe('2026年6月21日')
  await drag(page, -120)
  await expect.poll(() => title(page)).toBe('2026年7月')
  // No .ghost element may be left behind once the turn is over.
  expect(await page.locator('.ghost').count()).toBe(0)
  // one tap right behind the other
  const back = page.getByRole('button', { name: '上个月' })
  await back.click()
  await back.click()
  // Two steps back from July give May. If the second tap were lost while the first turn is still
  // moving, the title would stop at June.
  await expect.poll(() => title(page)).toBe('2026年5月')
  // the calendar ends
  await choose(page, { 'hl-ysel': 2099, 'hl-msel': 12 })
  await drag(page, -120)
  await page.waitForTimeout(400)
  expect(await title(page)).toBe('2099年12月')
})

test('days that are good for something; the wheel over the date', async () => {
  const page = await open()
  await page.locator('#hl-jichips').getByRole('button', { name: '嫁娶' }).click()
  // The number told and the days marked are compared with each other as well as with 6, so neither
  // can drift alone.
  const count = Number(await page.locator('#hl-jicount b').innerText())
  expect([count, await page.locator('#hl-cal .hit').count()]).toEqual([6, 6])
  // The same chip pressed again switches the search off.
  await page.locator('#hl-jichips').getByRole('button', { name: '嫁娶' }).click()
  expect(await page.locator('#hl-jicount').isVisible()).toBe(false)

  await page.locator('#hl-ym').click()
  // The keys start on the year. ArrowRight goes over to the month and ArrowDown raises it from 6
  // to 7, which 取消 must then throw away.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowDown')
  await expect.poll(() => page.locator('#hl-msel').inputValue()).toBe('7')
  await page.getByRole('button', { name: '取消' }).click()
  expect(await title(page)).toBe('2026年6月21日')
  await page.locator('#hl-ym').click()
  // Opened again, the wheel is back on the year, so the same key now leads from 2026 to 2027.
  // Month and day stay.
  await page.keyboard.press('ArrowDown')
  await page.getByRole('button', { name: '确定' }).click()
  expect(await title(page)).toBe('2027年6月21日')
  // right behind an arrow the wheel begins with the month that comes
  await page.getByRole('button', { name: '下个月' }).click()
  await page.locator('#hl-ym').click()
  await page.getByRole('button', { name: '确定' }).click()
  expect(await title(page)).toBe('2027年7月21日')
})

test('solar terms count on, in any zone and both hemispheres', async () => {
  const page = await open()
  await page.getByRole('button', { name: '节 气' }).click()
  const count = () => page.locator('.jq-then .jq-count').innerText()
  // Fifteen days from 21 June 21:36 is 6 July 21:36, and 12:2x more leads to about ten in the
  // morning of 7 July, when 小暑 begins. The pattern ends at the tens of minutes because the count
  // runs on during the test.
  expect(await count()).toMatch(/^还有 15 天 12:2/)
  // the counts go on after the screen was left
  await page.locator('[data-tab=records]').click()
  await page.locator('[data-tab=almanac]').click()
  const before = await count()
  // Any change of the text will do: it shows that the count is ticking again after the tab was
  // left.
  await expect.poll(count).not.toBe(before)

  await page.getByRole('button', { name: '南半球' }).click()
  const now = page.locator('.jq-now')
  expect(await now.innerText()).toContain('北半球 · 夏至时节')
  expect(await page.locator('#jq-tz-txt').innerText()).toBe('悉尼 · 澳东 / 墨尔本')
  await page.locator('#jq-tzbtn').click()
  // Small letters and stray spaces in front, between and behind must not keep the search from
  // finding the city.
  await page.locator('#jq-tzq').fill(' new  york ')
  await page.locator('#jq-tzls').getByRole('button', { name: '美东' }).click()
  // UTC−4 is the summer time of New York, as fits June, and not the −5 of its winter.
  expect([await now.locator('h2').innerText(), await page.locator('#jq-tz-off').innerText()]).toEqual(['夏至', 'UTC−4'])

  // in New York it is still the day before
  await page.getByRole('button', { name: /^大暑/ }).click()
  expect(await page.locator('#ad-msg').innerText()).toContain('北京时间 2026-07-23 03:13:05')
  await answer(page, '查看当日黄历')
  // 03:13:05 on 23 July in Beijing is 15:13:05 on 22 July in New York. The almanac opens on the
  // day of the chosen zone, although the message tells the time of Beijing.
  expect(await title(page)).toBe('2026年7月22日')
  expect(pageErrors(page)).toEqual([])
})

test('the count ends with the second in which a term begins, also in a year that began meanwhile', async () => {
  // 小寒 2027 begins at 22:09:58 in Beijing
  const page = await open({ time: undefined })
  await page.clock.install({ time: new Date('2026-12-28T22:00:00+08:00') })
  await page.reload()
  await page.getByRole('button', { name: '节 气' }).click()
  // The clock stands still from here, half a second before the term. Left running, it could pass
  // the border between two readings.
  await page.clock.pauseAt(new Date('2027-01-05T22:09:57.500+08:00'))
  const counts = () => page.locator('.jq-count').allInnerTexts()
  // What remains is rounded up: half a second is shown as 00:00:01, so the count reaches zero only
  // when the term is there.
  expect(await counts()).toEqual(['已 14 天 17:19:43', '还有 00:00:01'])
  await page.clock.runFor(600)
  // 600 ms later it is 22:09:58.1. The term that was awaited is now the current one with 00:00:00
  // behind it, and the count has gone over to the next.
  expect(await counts()).toEqual(['已 00:00:00', '还有 14 天 17:19:53'])
  // The grid has moved on to the terms of 2027 without a reload. The s flag lets the pattern reach
  // over line breaks.
  expect(await page.locator('#jq-grid .now').innerText()).toMatch(/^小寒.*22:09:58$/s)
  // a year that was chosen stays
  await page.locator('#jq-y').selectOption('2030')
  await page.clock.runFor('30:00')
  expect(await page.locator('#jq-y').inputValue()).toBe('2030')
})

test('an address opens a term, once', async () => {
  const page = await open({ path: '?app=1&jq=lichun&y=2024' })
  await page.locator('#app-dialog.show').waitFor()
  expect(await page.locator('#ad-title').innerText()).toBe('立春 · 2024')
  // The term and its year are gone from the address once the dialog is open, so loading the page
  // again does not open it a second time.
  expect(new URL(page.url()).search).toBe('?app=1')
  await page.keyboard.press('Escape')
  expect(await page.locator('#jq-y').inputValue()).toBe('2024')
})

test('dates go from one calendar to the other, and on to the chart form', async () => {
  const page = await open()
  await page.getByRole('button', { name: '历法转换' }).click()
  const result = page.locator('#cv-res')
  expect(await result.innerText()).toContain('二〇二六年 五月初七')
  // February 2026 has 28 days. A date that does not exist gets a message and is not moved to a day
  // in March.
  await choose(page, { 'cv-m': 2, 'cv-d': 30 })
  expect(await result.innerText()).toBe('该日期不存在：该月只有 28 天')
  await page.getByRole('button', { name: '阴历 → 阳历' }).click()
  // A negative month is a leap month: -6 is the second sixth month of 2025, which begins on 25
  // July.
  await choose(page, { 'cv-y': 2025, 'cv-m': -6, 'cv-d': 1 })
  expect(await result.innerText()).toContain('2025-07-25')
  // 2026 has no leap sixth month, so the choice cannot be kept and falls back to the first day of
  // the first month.
  await choose(page, { 'cv-y': 2026 })
  expect(await page.locator('#cv-date-txt').innerText()).toBe('2026年 正月初一')
  // The twelfth month of lunar 2099 begins in solar 2100, so the form must take a date beyond the
  // last year that the almanac shows.
  await choose(page, { 'cv-y': 2099, 'cv-m': 12 })
  await page.locator('.cv-go').getByRole('button', { name: '用这一天排盘' }).click()
  expect(await page.locator('#pp-date-txt').innerText()).toContain('2100年 1月10日')
})

test('the weather of the place, and none without an answer', async () => {
  const page = await open({ path: '?app=1' })
  await page.locator('[data-tab=almanac]').click()
  await page.locator('#hl-body').waitFor()
  expect(await page.locator('#hl-wx').isVisible()).toBe(false)
  // The third day is no date, and other fields hold markup or null. Only the two real days may
  // become rows, and the bad fields must not spoil the good ones next to them.
  const days = ['2026-06-21', '2026-06-22', '<img src=x onerror=alert(1)>']
  const hours = [13, 14].map(hour => `2026-06-21T${hour}:00`)
  // Each request is noted, so the length of the list tells how often the page has asked.
  const asked: string[] = []
  await page.unroute(/\/v1\/forecast/)
  await page.route(/\/v1\/forecast/, route => {
    asked.push(route.request().url())
    return route.fulfill({
      json: {
        current: { time: '2026-06-21T14:15', temperature_2m: 26.4, weather_code: 2, relative_humidity_2m: '<b>' },
        daily: {
          time: days,
          weather_code: [2, 4, 0],
          temperature_2m_max: [29.4, 27, 1],
          temperature_2m_min: [22, 21, 0],
          precipitation_probability_max: [20, null, '<b>x</b>'],
        },
        hourly: { time: hours, weather_code: [0, 61], temperature_2m: [25, 24.4] },
      },
    })
  })
  const again = async () => {
    await page.locator('[data-tab=home]').click()
    await page.locator('[data-tab=almanac]').click()
  }
  // also whoever goes on to the solar terms opens the almanac once
  await page.locator('[data-tab=home]').click()
  await tap(page, 'homeTerm')
  await page.locator('#hl-wx').waitFor()
  await again()
  // One entry in the list means one request, although the almanac was opened twice.
  expect(asked.map(url => /latitude=([^&]+)&longitude=([^&]+)/.exec(url)!.slice(1))).toEqual([['31.23', '121.47']])
  expect(await page.locator('#hl-wx').innerText()).toMatch(/26°\s*上海 ›/)
  // whoever comes back to the page later hears of the weather anew
  await page.evaluate(() => {
    const before = Date
    // The original Date is kept in before, since now would otherwise call itself without end. Only
    // Date.now is moved by 31 minutes; new Date() still gives the old time.
    const now = () => before.now() + 31 * 60_000
    window.Date = new Proxy(before, { get: (_, name) => (name === 'now' ? now : Reflect.get(before, name)) })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(() => asked.length).toBe(2)
  await page.locator('#hl-wx').click()
  const rows = page.locator('.wx-rows button')
  expect(await rows.allInnerTexts()).toHaveLength(2)
  // The second day has null as its chance of rain, which is shown as a dash.
  expect(await rows.last().innerText()).toContain('—')
  await rows.first().click()
  // the hour of the place, wherever the device is
  expect(await page.locator('.wx-hours .now').innerText()).toMatch(/14:00 ·今/)
  expect(pageErrors(page)).toEqual([])
})

test('gods of which the glossary has none stand side by side in English', async () => {
  const page = await open({ lang: 'en', time: '2027-04-03T08:00:00+08:00' })
  await expect.poll(() => page.locator('.gods').innerText()).toMatch(/Four Losses\s+Arms at Rest/)
})
