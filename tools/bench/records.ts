/**
 * The records screen with 5,000 charts, a quarter with notes, on a phone four times slower than this machine: opening it,
 * each key of a search, the longest frame while a thumb throws the list about, and fifty charts tagged and deleted at once.
 */
import type { Page } from 'playwright-core'
import { openPage, started } from '../../e2e/browser.ts'
import type { Result } from '../bench.ts'
import { frameTimes } from '../frames.ts'
import { oneOfMany } from '../many_charts.ts'

export async function bench(): Promise<Result[]> {
  const opened: number[] = []
  let page!: Page
  for (let run = 0; run < 3; run++) {
    // its upkeep of so many charts would take time from the next one
    if (run) await page.close()
    page = await openPage({
      path: '?app=1',
      slow: 4,
      storage: {
        qw_site: { auth: { guestApp: true } },
        // of thousands somebody has their birthday today
        qw_fest_alarm: '0',
        qingwu_charts: Array.from({ length: 5000 }, (_, i) => chart(i)),
      },
    })
    await started(page)
    await page.waitForTimeout(1500)
    opened.push(await timeOf(page, 'click', () => page.locator('.tabbar [data-tab=records]').click()))
  }
  const field = page.locator('#rec-search')
  await field.click()
  // the phone's keyboard takes its part of the window
  await page.setViewportSize({ width: 390, height: 510 })
  await page.waitForTimeout(500)
  const keys: number[] = []
  for (const word of ['zhangsan', 'lyf', '王', '甲子', '辛丑年']) {
    await field.press('Control+a')
    for (const key of word) {
      keys.push(await timeOf(page, 'input', () => page.keyboard.insertText(key)))
      await page.waitForTimeout(250)
    }
  }
  await page.locator('#rec-clear').click()
  await page.setViewportSize({ width: 390, height: 844 })
  const frame = await longestFrame(page)
  const [tagged, deleted] = await batch(page)
  await page.close()
  return [
    ['records_open', median(opened), 'ms'],
    ['records_key', median(keys), 'ms'],
    ['records_key_slowest', Math.max(...keys), 'ms'],
    ['records_scroll_longest_frame', frame, 'ms'],
    ['records_tag_50', tagged, 'ms'],
    ['records_delete_50', deleted, 'ms'],
  ]
}

/** From an event that something leads to until the page has painted its answer, as the browser itself measures it. */
async function timeOf(page: Page, event: string, act: () => Promise<unknown>): Promise<number> {
  const time = await page.evaluateHandle(
    name => ({
      taken: new Promise<number>(done => {
        const start = (seen: Event) => {
          window.removeEventListener(name, start, true)
          const { timeStamp } = seen
          requestAnimationFrame(() => {
            const { port1, port2 } = new MessageChannel()
            port1.onmessage = () => done(performance.now() - timeStamp)
            port2.postMessage(0)
          })
        }
        window.addEventListener(name, start, true)
      }),
    }),
    event,
  )
  await act()
  return time.evaluate(({ taken }) => taken)
}

/** Throws the list down and up again. */
async function longestFrame(page: Page): Promise<number> {
  const frames = await frameTimes(page)
  const thumb = await page.context().newCDPSession(page)
  for (const yDistance of [-3000, -12000, -12000, 8000, 12000]) {
    await thumb.send('Input.synthesizeScrollGesture', {
      x: 180,
      y: 420,
      yDistance,
      speed: 6000,
      gestureSourceType: 'touch',
    })
  }
  const times = await frames.evaluate(all => all)
  return Math.max(...times.slice(1).map((time, i) => time - times[i]!))
}

/** How long it takes to give the fifty starred charts a tag, and to delete them. */
async function batch(page: Page): Promise<[tagged: number, deleted: number]> {
  const press = (selector: string) => page.locator(selector).click()
  const done = (selector: string) => timeOf(page, 'click', () => press(selector))
  await press('#rec-fbtn')
  await press('#app-dialog [data-v=fav]')
  await press('#app-dialog .primary')
  await press('#rec-selbtn')
  await press('[data-tap=recSelAll]')
  await press('[data-tap=recBatchMark]')
  await press('#app-dialog [data-v=同事]')
  const tagged = await done('#app-dialog .primary')
  await press('[data-tap=recBatchDelete]')
  return [tagged, await done('#app-dialog .danger')]
}

export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[values.length >> 1]!
}

const SURNAMES = '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗'
const NAMES =
  '文明秀英华慧巧美静淑惠珠翠雅芝玉萍红娥玲芬芳燕彩春菊兰凤洁梅琳素云莲真环雪荣爱妹霞香月莺媛艳瑞凡佳嘉琼勤珍贞莉'

export function chart(i: number): Record<string, unknown> {
  const at = (i * 48_271) % 2_147_483_647
  return {
    ...oneOfMany(i),
    name: SURNAMES.charAt(at % 20) + NAMES.charAt(at % 47) + (at % 3 ? NAMES.charAt(at % 53) : ''),
    gender: at % 2,
    y: 1930 + (at % 91),
    m: 1 + (at % 12),
    d: 1 + (at % 28),
    h: at % 23,
    mi: at % 60,
    fav: i % 100 === 7,
    rel: ['', '朋友', '家人', '同事'][at % 4],
    updatedAt: 1_700_000_000_000 - i * 60_000,
    notes:
      i % 4 === 0
        ? {
            v: 1,
            ren: { job: '教师', marriage: '已婚' },
            events: [{ id: 'e1', date: '2010-05', cat: 'study', text: '考上大学，离家去了北京，在那里认识了妻子' }],
          }
        : undefined,
  }
}
