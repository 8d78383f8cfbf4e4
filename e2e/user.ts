/** What tests do on the page in place of many taps. */
import type { Page } from 'playwright-core'

/** A birthplace as the form remembers it (`qw_last_place`). */
export const SHANGHAI = { prov: '上海', place: '上海|121.5|8|0|Asia/Shanghai', dist: '' }

/** Runs a tap action as an element of the page would. */
export function tap(page: Page, name: string, data: Record<string, string> = {}): Promise<void> {
  return page.evaluate(
    ([action, values]) => {
      const button = document.createElement('button')
      Object.assign(button.dataset, values, { tap: action })
      document.body.append(button)
      button.click()
      button.remove()
    },
    [name, data] as const,
  )
}

/** Chooses values of hidden selects, by id, as the wheels do. */
export function choose(page: Page, values: Record<string, string | number>): Promise<void> {
  return page.evaluate(chosen => {
    for (const id of Object.keys(chosen)) {
      const select = document.getElementById(id) as HTMLSelectElement
      select.value = String(chosen[id])
      select.dispatchEvent(new Event('change', { bubbles: true }))
    }
  }, values)
}

/** Another tab has signed somebody in, or out: on a page without the service. */
export function present(page: Page, id?: string): Promise<void> {
  return page.evaluate(id => {
    if (id) localStorage.setItem('qc_auth', JSON.stringify({ token: 't', user: { id } }))
    else {
      localStorage.removeItem('qc_auth')
      localStorage.setItem('qw_guest', `#${Date.now()}`)
    }
    window.dispatchEvent(new Event('pageshow'))
  }, id)
}

/** The device's clock is put back by an hour. */
export function clockBack(page: Page): Promise<void> {
  return page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() - 3_600_000
  })
}

/** Presses a button of the dialog that is open. */
export function answer(page: Page, label: string): Promise<void> {
  return page.locator('#app-dialog').getByRole('button', { name: label }).click()
}

/**
 * For `openPage({ before })`: what people have for a while only waits for a busy machine: the bar that takes a change back, an
 * offer, and the app itself for the answer on which it makes one.
 */
export function undoStays(): void {
  const later = window.setTimeout as (run: TimerHandler, ms?: number, ...values: unknown[]) => number
  const SHOWN_MS = [1500, 1800, 20_000]
  Object.assign(window, {
    setTimeout: (run: TimerHandler, ms = 0, ...values: unknown[]) =>
      later(run, SHOWN_MS.includes(ms) ? 600_000 : ms, ...values),
  })
}
