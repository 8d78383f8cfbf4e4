/**
 * When the day's cards may greet: on home, with nothing else open. Otherwise they wait until home has been free for a
 * moment, so that they never come over a sign-in, a form or another dialog.
 */
import { guard } from '../base/guard.ts'
import { qwEscOpen } from '../shell/overlays.ts'
import { activeScreen } from '../shell/screens.ts'

/** Where all of them are shown: a birthday may take the place of the daily sign. */
export const CARDS = 'celeb-ov'

/** Somebody is on the way to another screen, which comes in a moment. */
let heldUntil = 0

export function holdGreetings(ms: number): void {
  heldUntil = performance.now() + ms
}

function homeIsFree(): boolean {
  if (performance.now() < heldUntil) return false
  const splash = document.documentElement.classList.contains('qw-splash-on')
  if (document.hidden || splash || activeScreen() !== 'screen-cover') return false
  return !qwEscOpen().some(({ id }) => id !== CARDS)
}

const waiting = new Set<() => unknown>()
let timer = 0

/** Greets now, or when home is free. The same greeting waits only once. */
export function greet(greeting: () => unknown): void {
  if (!waiting.size && homeIsFree()) {
    greeting()
    return
  }
  waiting.add(greeting)
  if (timer) return
  let free = false
  timer = window.setInterval(() => {
    const before = free
    free = homeIsFree()
    if (!free || !before) return
    clearInterval(timer)
    timer = 0
    const now = Array.from(waiting)
    waiting.clear()
    for (const next of now) guard('greeting', next)
  }, 400)
}
