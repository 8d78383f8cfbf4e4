/** Without a finger: what the tab key, the arrow keys and screen readers meet. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPage, type PageOptions, started } from './browser.ts'
import { savedChart } from './charts.ts'
import { tap } from './user.ts'

const CHART = savedChart('c1', '沈知白')

/**
 * The options are spread last, so a test that passes its own storage replaces the default one as a
 * whole, the chart included.
 */
async function open(options: PageOptions = {}): Promise<Page> {
  const storage = { qw_site: { auth: { guestApp: true } }, qingwu_charts: [CHART] }
  const page = await openPage({ path: '?app=1', storage, ...options })
  await started(page)
  return page
}

/** Walks with the tab key from the top of the page to the tab bar: the stops on the way, and those that a bar covers. */
async function walk(page: Page): Promise<{ stops: number; covered: string[] }> {
  // With a tabIndex of -1 the body can be focused by script without becoming a stop itself, so the
  // first Tab goes to the first stop of the page.
  await page.evaluate(() => {
    document.body.tabIndex = -1
    document.body.focus()
  })
  const covered: string[] = []
  // The limit ends the walk when the focus is caught somewhere. The count is then infinite, which
  // fails the upper bounds in the test.
  for (let stops = 0; stops < 120; stops++) {
    await page.keyboard.press('Tab')
    const at = await page.evaluate(() => {
      const el = document.activeElement!
      const [top, bottom] = ['.screen.active .topbar', '.tabbar'].map(bar =>
        document.querySelector(bar)!.getBoundingClientRect(),
      )
      const { top: from, bottom: to } = el.getBoundingClientRect()
      // What belongs to the top bar cannot be hidden by it. Anything else must lie wholly between
      // the two bars, with one pixel allowed for rounding.
      const free = el.closest('.topbar') || (from >= top!.bottom - 1 && to <= bottom!.top + 1)
      return { end: el.closest('.tabbar') !== null, covered: free ? '' : el.outerHTML.slice(0, 120) }
    })
    // The stop in the tab bar itself is not counted: if the first Tab already lands there, the
    // result is 0.
    if (at.end) return { stops, covered }
    if (at.covered) covered.push(at.covered)
  }
  return { stops: Number.POSITIVE_INFINITY, covered }
}

test('a chart and a day of the almanac are passed in a few steps, none of them behind a bar; the tab bar comes last', async () => {
  const page = await open()
  // where the page has scrolled, the floating button may step aside just when it gets the focus, and take that along
  await page.addStyleTag({ content: '#qw-fab { display:none !important }' })
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('#pp-result .pillars .kb').first().waitFor()
  const chart = await walk(page)
  expect(chart.covered).toEqual([])
  // The lower bound matters too: a chart whose parts could not be reached by key would otherwise
  // pass as a short way.
  expect(chart.stops).toBeGreaterThan(20)
  expect(chart.stops).toBeLessThan(35)
  await page.locator('.tabbar [data-tab="almanac"]').click()
  await page.locator('#hl-body .gods').waitFor()
  const almanac = await walk(page)
  expect(almanac.covered).toEqual([])
  expect(almanac.stops).toBeGreaterThan(15)
  expect(almanac.stops).toBeLessThan(35)
})

test('arrow keys go from day to day', async () => {
  const page = await open({ path: '?app=1#huangli' })
  const chosen = page.locator('#hl-cal .sel')
  await chosen.focus()
  // Reads the day that has the focus, which differs from the selected one until Enter is pressed.
  const dates = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset.d!)
  // The dates have no leading zeros, so single digits are padded first: 2024-3-5 becomes
  // 2024-03-05. In that form Date.parse takes them as UTC, and the division gives whole days
  // whatever the local clock does.
  const days = (date: string) => Date.parse(date.replace(/\b\d\b/g, '0$&')) / 86_400_000
  // from the first week, so that no edge is met
  await page.keyboard.press('Home')
  const first = days(await dates())
  // One week down and two days to the right: 7 + 1 + 1 = 9.
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowRight']) await page.keyboard.press(key)
  expect(days(await dates()) - first).toBe(9)
  const date = await dates()
  await page.keyboard.press('Enter')
  // The locator is looked up again here, so it finds the newly selected day. The focus must be on
  // that day as well, even if the calendar was drawn anew.
  expect(await chosen.getAttribute('data-d')).toBe(date)
  expect(await dates()).toBe(date)
})

test('an answer of the quiz belongs to its question; who closes the question about going on stays where they were', async () => {
  const page = await open()
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await page.locator('.opt').first().waitFor()
  for (let i = 0; i < 2; i++) {
    const question = (await page.locator('#q-title').textContent())!
    // The group is looked up by the text of the question, so this fails if the answers are not
    // announced together with it.
    const answers = page.getByRole('group', { name: question }).getByRole('button')
    expect(await answers.count()).toBe(5)
    await answers.first().click()
    // Without this wait the next turn could read the old title and click an answer of the question
    // that is just leaving.
    await page.waitForFunction(before => document.getElementById('q-title')!.textContent !== before, question)
  }
  // the keyboard goes along: who enters the new group hears its question
  const group = await page.evaluate(() => document.activeElement?.closest('[role=group]')?.getAttribute('aria-label'))
  expect(group).toBe(await page.locator('#q-title').textContent())
  await page.click('[data-tab="me"]')
  await tap(page, 'qwModGo', { mod: 'quiz' })
  await page.locator('#app-dialog.show').waitFor()
  await page.keyboard.press('Escape')
  // Gives a late change of screen time to happen; only then does staying on the same screen mean
  // something.
  await page.waitForTimeout(300)
  expect(await page.locator('.screen.active').getAttribute('id')).toBe('screen-me')
  // Closing the dialog must not discard the two answers given above.
  expect(await page.evaluate(() => JSON.parse(sessionStorage.getItem('qw_quiz')!).answers.length)).toBe(2)
})

test('with text of twice the size, too, whoever answers by key sees the answer that has the focus next', async () => {
  // A small window and doubled text make the answers long enough to reach under the tab bar if
  // nothing scrolls them into view.
  const page = await open({ width: 360, height: 640 })
  await page.addStyleTag({ content: 'html { font-size:200% }' })
  await tap(page, 'qwModGo', { mod: 'quiz' })
  for (const next of [2, 3, 4]) {
    await page.locator('.opt').first().press('Enter')
    await page.locator('#q-counter', { hasText: `第 ${next} ` }).waitFor()
    // Measured is whatever has the focus after the question has changed, without the test moving
    // it there. Its lower edge must not lie below the upper edge of the tab bar.
    const [bottom, bar] = await page.evaluate(() => [
      document.activeElement!.getBoundingClientRect().bottom,
      document.querySelector('.tabbar')!.getBoundingClientRect().top,
    ])
    expect(bottom).toBeLessThanOrEqual(bar!)
  }
})

test('on an English page pillars are announced as Chinese, and no word of the luck table is parted', async () => {
  const page = await open({ lang: 'en' })
  await tap(page, 'openRecent', { id: 'c1' })
  await page.click('[data-tap="ppTabGo"][data-v="detail"]')
  await page.locator('#pp-dt .pillars').waitFor()
  await page.waitForTimeout(400)
  const { spoken, parted } = await page.evaluate(() => {
    // A range gives a rectangle for each piece of text. Pieces on one line share their rounded
    // top, so the number of different tops is the number of lines.
    const lines = (word: Element) => {
      const range = document.createRange()
      range.selectNodeContents(word)
      return new Set(Array.from(range.getClientRects(), ({ top }) => Math.round(top))).size
    }
    const [table] = document.querySelectorAll('#pp-dt .pillars')
    return {
      spoken: Array.from(table!.querySelectorAll('.big td span'), el => el.getAttribute('lang')),
      parted: Array.from(table!.querySelectorAll('.word'))
        .filter(word => lines(word) > 1)
        .map(word => word.textContent),
    }
  })
  // Comparing sets also fails when no span was found, since an empty set is not the same as one
  // with zh.
  expect(new Set(spoken)).toEqual(new Set(['zh']))
  expect(parted).toEqual([])
})

test('a time zone is found by the name that a traditional page shows', async () => {
  const page = await open({ lang: 'tw', path: '?app=1#huangli' })
  await page.locator('#hl-main [data-v="jq"]').click()
  await tap(page, 'jqTzPick')
  // The name is typed in traditional characters, while the result is checked by its zone id, which
  // does not depend on the language.
  await page.fill('#jq-tzq', '東京')
  await expect.poll(() => page.locator('#jq-tzls [data-tz]').first().getAttribute('data-tz')).toBe('Asia/Tokyo')
})

/** Goes on with the tab key until what has the focus says `name`, as whoever hears the page does. */
async function goTo(page: Page, name: string): Promise<void> {
  const heard: string[] = []
  const focus = page.locator(':focus')
  // Ends a search that leads nowhere after 80 stops. The error then lists what was heard on the
  // way.
  while (heard.length < 80) {
    // between the page's end and its beginning there is nothing
    const [said = ''] = (await focus.count()) ? (await focus.ariaSnapshot()).split('\n') : []
    // Only the first line of the snapshot is compared, which is the focused element itself and not
    // its children. A part is enough, so callers can add the role, as in textbox "姓名".
    if (said.includes(name)) return
    heard.push(said)
    await page.keyboard.press('Tab')
  }
  throw new Error(`nothing says "${name}":\n${heard.join('\n')}`)
}

const press = async (page: Page, name: string) => {
  await goTo(page, name)
  await page.keyboard.press('Enter')
}

/** What whoever hears the page learns once a screen has opened. */
async function arrived(page: Page, title: string, heading = title): Promise<void> {
  // A new screen must change the title and also move the focus into the main part, to something
  // that contains the heading. `heading` is given where the screen's heading says more than its
  // title.
  await expect.poll(() => page.title()).toBe(`${title} · 青梧道`)
  await expect
    .poll(() => page.locator('main:focus, [role=main] :focus').ariaSnapshot())
    .toContain(`heading "${heading}"`)
}

test('by keys and ear alone a chart is cast and read, a note is saved, two people are matched', async () => {
  const page = await open()
  await press(page, '开始排盘')
  await arrived(page, '排盘')
  await goTo(page, 'textbox "姓名"')
  await page.keyboard.type('陆青')
  await press(page, '出生时间')
  // The year field must have the focus before anything is typed, or the digits would go elsewhere.
  await page.getByRole('spinbutton', { name: '年' }).and(page.locator(':focus')).waitFor()
  await page.keyboard.type('1988')
  await page.keyboard.press('Enter')
  // After Enter the focus is back on the field that opened the picker, and that now speaks the
  // chosen year.
  await expect.poll(() => page.locator(':focus').ariaSnapshot()).toContain('出生时间 1988年')
  await press(page, '开始排盘')
  await arrived(page, '时间局')
  const pillars = page.getByRole('table').first()
  expect(await pillars.getByRole('columnheader', { name: '日柱' }).count()).toBe(1)
  // the day is today's: until February it belongs to the year before
  expect(await pillars.getByRole('row', { name: /^天干 [丁戊]/ }).count()).toBe(1)

  await press(page, '笔记')
  await arrived(page, '案主笔记', '陆青 · 案主笔记')
  await goTo(page, 'textbox "一句话断语"')
  await page.keyboard.type('沉得住气')
  // No key for saving is pressed: typing alone must bring the note into the storage.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('qingwu_charts'))).toContain('沉得住气')

  await press(page, '首页')
  await expect.poll(() => page.locator(':focus').ariaSnapshot()).toContain('heading "青梧道"')
  await press(page, '时间局合盘')
  await arrived(page, '时间局合盘')
  // One of the two was cast by key a moment ago, the other was stored from the start; both must be
  // offered for the match.
  for (const name of ['陆青', '沈知白']) {
    await press(page, '选一位')
    await press(page, name)
  }
  await press(page, '开始合盘')
  await arrived(page, '合盘结果')
  // The snapshot holds roles and names as a screen reader gets them, so both people must be named
  // there and not just drawn.
  const result = await page.getByRole('main').ariaSnapshot()
  for (const name of ['陆青', '沈知白']) expect(result).toContain(name)
})
