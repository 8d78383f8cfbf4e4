/**
 * Drawings, tables and rows of many buttons are one stop of the tab key; the arrow keys go on inside. `data-walk` says how
 * many buttons stand in a row: 1 where they follow each other, as on a ring; below zero, how many in a column.
 */
import { all } from './dom.ts'

const buttons = (walk: Element) => all<HTMLButtonElement>('button:not([disabled])', walk)

/** Makes one stop of a walk: its chosen button, else the given one, else the first. */
export function oneStop(walk: Element, otherwise?: Element | null): void {
  const list = buttons(walk)
  const stop =
    list.find(button => button.getAttribute('aria-pressed') === 'true') ??
    list.find(button => button.hasAttribute('aria-current')) ??
    otherwise ??
    list[0]
  for (const button of list) button.tabIndex = button === stop ? 0 : -1
}

/** Makes one stop of each walk on a freshly drawn page. */
export function oneStopEach(page: Element): void {
  for (const walk of all('[data-walk]', page)) oneStop(walk)
}

/** Lets the arrow keys go on inside each walk. Called once. */
export function startWalks(): void {
  document.addEventListener('keydown', onKey)
}

function onKey(event: KeyboardEvent): void {
  const from = event.target instanceof Element ? event.target.closest('button') : null
  const walk = from?.closest<HTMLElement>('[data-walk]')
  if (!from || !walk || event.altKey || event.ctrlKey || event.metaKey) return
  const row = Number(walk.dataset.walk)
  const [right, down] = row < 0 ? [-row, 1] : [1, row]
  // what is out of sight cannot take the focus
  const list = buttons(walk).filter(button => button === from || getComputedStyle(button).visibility !== 'hidden')
  const at = list.indexOf(from)
  const to = {
    ArrowRight: at + right,
    ArrowLeft: at - right,
    ArrowDown: at + down,
    ArrowUp: at - down,
    Home: 0,
    End: -1,
  }[event.key]
  if (to === undefined) return
  event.preventDefault()
  const next = list[(to + list.length) % list.length]!
  from.tabIndex = -1
  next.tabIndex = 0
  next.focus()
}
