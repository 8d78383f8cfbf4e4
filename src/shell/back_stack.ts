/**
 * Where the user came from: the back stack of screens, and the browser's history beside it. A screen that shows one of many
 * things, such as a chart, is one step for each of them: the way back leads to the same one.
 */

const DEPTH = 40

/** What a screen shows, as plain data: it is kept in the browser's history, too. */
export interface Shown {
  /** Tells it from others of its kind. */
  key: string
  /** What is needed to show it again, where the key is not enough. */
  data?: unknown
}

/** Who shows things of one kind on some screens. */
export interface Showing {
  screens: readonly string[]
  /** What is shown now. */
  now(): Shown | undefined
  /** Stays as long as the same is shown, where its key may change meanwhile: a chart gets another one when it is saved. */
  mark?(): unknown
  /** Shows it again: the way back leads there, and the screen is entered next. */
  again(shown: Shown): unknown
  /** Whether it can be shown still: the history of the browser also knows what another user has seen. */
  there(shown: Shown): boolean
  /** Something would be lost by showing it. True when it has taken over, and will call `retry` itself. */
  holds?(shown: Shown, retry: () => void): boolean
}

const kinds: Showing[] = []

/** Lets the way back keep what these screens show. */
export function keepOnWayBack(kind: Showing): void {
  kinds.push(kind)
}

/** Who knows what a screen shows. */
export const showingOf = (id: string) => kinds.find(({ screens }) => screens.includes(id))

export interface Step {
  /** The screen's id. */
  id: string
  of?: Shown
  /** How far it was scrolled when it was left. */
  top?: number
  /** The number of the browser's history entry on which it was left. */
  entry?: number
}

/** Most recent last. */
export let navStack: readonly Step[] = []
/** While set, screen changes write no history. */
let qwHistLock = false

export function setNavStack(steps: readonly Step[]): void {
  navStack = steps.slice(-DEPTH)
}

/** The screen to which one step back leads. */
export const screenBefore = () => navStack[navStack.length - 1]?.id

/** Whether two steps lead to the same; one that does not say what it shows leads to whatever its screen shows. */
export const sameStep = (a: Step, b: Step) => a.id === b.id && (!a.of || !b.of || a.of.key === b.of.key)

/** The screen in sight with what it shows. */
let here: Step = { id: '' }

/** The step that leads back to the screen in sight. What has just been made ready for the next screen is not it. */
export function stepHere(id: string): Step {
  return here.id === id ? here : { id }
}

/** The number of the browser's history entry in sight: tells which way a step goes. */
export let entry = 0

const numberOf = (state: unknown) => Number((state as { n?: number } | null)?.n) || 0

const entryOf = ({ id, of }: Step) => ({ qw: id, ...(of && { of }), n: entry })

/** Adds an entry to the browser's history that leads to this step. */
export function pushEntry(step: Step): void {
  notReturned()
  entry++
  history.pushState(entryOf(step), '')
}

/** The browser is on its way back to the entry in sight (`stayOn`). */
export let returns = false

/**
 * The browser has gone to another entry, but the screen stays: so the browser returns to the one that it has left. If one were
 * added without a tap, Chromium's Back button would leave the page, past all of its entries.
 */
export function stayOn(left: number): void {
  if (left === entry) {
    // nothing to return to, as from a new fragment
    pushEntry(here)
    return
  }
  history.go(left - entry)
  entry = left
  returns = true
}

/** Whether a step in the browser's history is only that return. A quick second step back may have come before it. */
export function returned(state: unknown): boolean {
  const was = returns
  returns = false
  return was && numberOf(state) === entry
}

/** Something is written before the browser has returned, which now cannot: the entries up to there are added again. */
function notReturned(): void {
  if (!returns) return
  returns = false
  const left = entry
  entry = numberOf(history.state)
  while (entry < left) pushEntry(navStack.find(step => step.entry === entry + 1) ?? here)
}

/** The browser has gone to another entry of its history: how many steps back, if any. One without a state is a new fragment. */
export function stepsBack(state: unknown): number {
  if (!state) return 0
  const before = entry
  entry = numberOf(state)
  return Math.max(0, before - entry)
}

/** Something is about to happen on a screen: takes in what it shows, which may have changed since it was entered. */
export function noteHere(id: string): void {
  const before = here
  here = { id, of: showingOf(id)?.now() }
  if (!here.of || JSON.stringify(here.of) === JSON.stringify(before.of)) return
  if (history.state?.qw === id) qwHistSync(id, true)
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
  here = { id, of: showingOf(id)?.now() }
  if (qwHistLock) return
  try {
    notReturned()
    // a page that has just come has no state yet: its first entry stays marked, for before it nothing is ours
    const first = history.state ? history.state.first : true
    entry = numberOf(history.state)
    if (replace || history.state?.qw === id) history.replaceState({ ...entryOf(here), first }, '')
    else pushEntry(here)
  } catch {
    // a browser that refuses to write history still shows the screen
  }
}
