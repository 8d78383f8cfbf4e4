/** Where the user came from: the back stack of screens, and the browser's history beside it. */

const DEPTH = 40

/** Screen ids, most recent last. */
export let navStack: readonly string[] = []
/** While set, screen changes write no history. */
let qwHistLock = false

export function setNavStack(ids: readonly string[]): void {
  navStack = ids.slice(-DEPTH)
}

/** Runs a change of screen that writes no history; answers whether it would have written some. */
export function withoutHistory(run: () => void): boolean {
  const before = qwHistLock
  qwHistLock = true
  try {
    run()
  } finally {
    qwHistLock = before
  }
  return !before
}

/**
 * Writes the history entry of a screen change. The shell writes the first screen's own when it starts, so that the way
 * back leads to that screen before it leaves the page.
 */
export function qwHistSync(id: string, replace = false): void {
  if (qwHistLock) return
  try {
    if (replace) history.replaceState({ qw: id }, '')
    else if (history.state?.qw !== id) history.pushState({ qw: id }, '')
  } catch {
    // a browser that refuses to write history still shows the screen
  }
}
