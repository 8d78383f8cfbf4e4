/**
 * Writing a large store takes longer than drawing a chart, so a cast is written once the result is painted, and not a
 * moment later: whatever the user does next, and leaving the page, waits for it.
 */
import { guard } from '../../base/guard.ts'
import { qwHistSync, withoutHistory } from '../../shell/back_stack.ts'
import { activeScreen, show } from '../../shell/screens.ts'

let waiting: (() => void)[] = []

/** Runs `work` when the present changes of the page have been painted, or earlier by `settle`. */
export function afterPaint(work: () => void): void {
  waiting.push(work)
  if (waiting.length > 1) return
  const soon = () => setTimeout(settle)
  // a page in the background is not painted
  if (document.hidden) soon()
  else requestAnimationFrame(soon)
}

/** Runs now what waits for the paint. */
export function settle(): void {
  const works = waiting
  waiting = []
  for (const work of works) guard('after paint', work)
}

/**
 * Shows a screen. The browser looks through all fields at a new entry of its history, so that is written after the paint. With
 * `noPush` the way back does not lead to the present screen.
 */
export function showFirst(id: string, noPush = false): void {
  const owed = withoutHistory(() => show(id, noPush))
  if (owed) afterPaint(() => qwHistSync(activeScreen(), noPush))
}

/** Whether something waits for the paint. */
export function waits(): boolean {
  return waiting.length > 0
}

/** Lets every touch and every way out of the page find things settled. Called once. */
export function settleBeforeAll(): void {
  for (const event of ['pointerdown', 'keydown', 'click', 'popstate', 'pagehide', 'beforeunload']) {
    window.addEventListener(event, settle, true)
  }
  document.addEventListener('visibilitychange', settle, true)
}
