/** Where the user came from: the back stack of screens, and the browser's history beside it. */
import { qwTabCur, qwTabSwitch, setTabCur, setTabSwitch } from './tabs.ts'

const DEPTH = 40

/** Screen ids, most recent last. */
export let navStack: readonly string[] = []
/** While set, screen changes write no history. */
export let qwHistLock = false
/** Whether this page has written history since it was loaded. */
let qwHistReady = false

export function setNavStack(ids: readonly string[]): void {
  navStack = ids.slice(-DEPTH)
}

export function setHistLock(on: boolean): void {
  qwHistLock = on
}

/** Writes the history entry of a screen change. The first one after the page has loaded takes the place of the page's own. */
export function qwHistSync(id: string, replace = false): void {
  if (qwHistLock) return
  try {
    if (replace || !qwHistReady) history.replaceState({ qw: id }, '')
    else if (history.state?.qw !== id) history.pushState({ qw: id }, '')
    qwHistReady = true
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
