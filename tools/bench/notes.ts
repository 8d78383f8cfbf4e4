/**
 * Typing into a note as large as notes may be (60 KB, 200 events), on a chart among 2,000, a quarter of which have notes; on
 * a phone six times slower than this machine. A key is late by the time from its press to the next picture.
 */
import { openPage, started } from '../../e2e/browser.ts'
import { tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'
import { oneOfMany } from '../many_charts.ts'

const EVENTS = 200

export async function bench(): Promise<Result[]> {
  const page = await openPage({
    path: '?app=1',
    slow: 6,
    storage: { qw_site: { auth: { guestApp: true } }, qingwu_charts: charts() },
  })
  await started(page)
  await tap(page, 'openRecent', { id: 'c1' })
  await page.locator('#pp-result .hd-acts').getByText('笔记').click()
  await page.locator('#qn-sum').focus()
  await page.waitForTimeout(1500)
  await page.evaluate(() => {
    const late: number[] = []
    Object.assign(window, { late })
    document.addEventListener(
      'keydown',
      ({ timeStamp }) => requestAnimationFrame(() => setTimeout(() => late.push(performance.now() - timeStamp))),
      true,
    )
  })
  // some keys come while the notes are being saved: 600 ms after the one before
  for (const pause of [120, 120, 120, 120, 605, 120, 120, 120, 610, 120, 120, 615, 120, 120, 620, 120, 120, 630, 120]) {
    await page.keyboard.press('a')
    await page.waitForTimeout(pause)
  }
  await page.waitForTimeout(1000)
  const late = await page.evaluate(() => (window as unknown as { late: number[] }).late.sort((a, b) => a - b))
  await page.context().close()
  return [
    ['notes_key', late[late.length >> 1]!, 'ms'],
    ['notes_key_worst', late[late.length - 1]!, 'ms'],
  ]
}

function charts() {
  const all = Array.from({ length: 2000 }, (_, i) => chart(i))
  Object.assign(all[1000]!, { id: 'c1', notes: longNotes() })
  return all
}

function longNotes() {
  const text =
    '工作室搬到老城河边，收了第三个徒弟，换了一批新的绣架，也第一次自己接下外地来的订单，忙到年底才停。'.repeat(2)
  const events = Array.from({ length: EVENTS }, (_, i) => ({
    id: `e${i}`,
    date: String(1900 + (i % 120)),
    cat: 'career',
    text: text.slice(0, 78),
    hit: i % 3 === 0,
  }))
  return { v: 1, at: 1_700_000_000_000, ren: { job: '教师' }, events, jian: { summary: text } }
}

const chart = (i: number) => ({
  ...oneOfMany(i),
  fav: false,
  rel: '朋友',
  notes:
    i % 4 === 0 ? { ren: { job: '教师', marriage: '已婚' }, events: [{ id: 'e1', date: '2010', text: '升学' }] } : null,
})
