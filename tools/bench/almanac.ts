/**
 * Turning the almanac's months on a phone four times slower than this machine: how long a month takes to be worked out
 * and drawn while days are looked for, and what a thumb sees that draws the next months in. A frame counts as dropped
 * when the one after it comes a whole frame late.
 */
import { openPage, started } from '../../e2e/browser.ts'
import type { Result } from '../bench.ts'
import { frameTimes } from '../frames.ts'

const FRAME = 1000 / 60
const TURNS = 8

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1#huangli', slow: 4, storage: { qw_site: { auth: { guestApp: true } } } })
  await started(page)
  await page.locator('#hl-jichips [data-v=嫁娶]').click()
  await page.emulateMedia({ reducedMotion: 'reduce' })
  const months = await page.evaluate(() => {
    const next = document.querySelector<HTMLElement>('[data-tap=hlMonthAnim][data-n="1"]')!
    return Array.from({ length: 24 }, () => {
      const start = performance.now()
      next.click()
      document.body.getBoundingClientRect()
      return performance.now() - start
    })
  })
  await page.emulateMedia({ reducedMotion: 'no-preference' })

  const frames = await frameTimes(page)
  const box = (await page.locator('#hl-calvp').boundingBox())!
  const thumb = await page.context().newCDPSession(page)
  const y = box.y + box.height / 2
  for (let turn = 0; turn < TURNS; turn++) {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0) =>
      thumb.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] })
    await touch('touchStart', box.x + 300)
    for (let x = 290; x > 120; x -= 10) await touch('touchMove', box.x + x)
    await touch('touchEnd')
    await page.waitForTimeout(400)
  }
  const times = await frames.evaluate(all => all)
  const late = times.slice(1).filter((time, i) => time - times[i]! > 2 * FRAME)
  months.sort((a, b) => a - b)
  await page.close()
  return [
    ['month', months[months.length >> 1]!, 'ms'],
    ['month_slowest', months[months.length - 1]!, 'ms'],
    ['month_turn_dropped_frames', late.length / TURNS, 'each'],
  ]
}
