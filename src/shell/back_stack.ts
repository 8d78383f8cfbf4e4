/** Where the user came from: the back stack of screens, and the browser's history beside it. */
import { qwTabCur, qwTabSwitch, setTabCur, setTabSwitch } from './tabs.ts'

const DEPTH = 40

/** Screen ids, most recent last. */
export let navStack: readonly string[] = []
/** While set, screen changes write no history. */
export let qwHistLock = false

export function setNavStack(ids: readonly string[]): void {
  navStack = ids.slice(-DEPTH)
}

export function setHistLock(on: boolean): void {
  qwHistLock = on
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

/**
 * Runs calls of `show` that redraw without moving the user: history, back stack and tab are afterwards
 * what they were, also when `run` fails.
 */
export function replay<T>(run: () => T): T {
  const kept = { stack: navStack, lock: qwHistLock, tab: qwTabCur, tabSwitch: qwTabSwitch }
  qwHistLock = true
  setTabSwitch(true)
  try {
    return run()
  } finally {
    navStack = kept.stack
    qwHistLock = kept.lock
    setTabSwitch(kept.tabSwitch)
    setTabCur(kept.tab)
  }
}
