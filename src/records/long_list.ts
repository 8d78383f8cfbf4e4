/**
 * A list of thousands of rows. They are drawn in portions, each when it comes near the window, and taken out of the page
 * again far from it.
 */
import { html, type Markup, setHtml } from '../base/html.ts'

export interface ListGroup<T> {
  /** What the group is found by (`data-group`). */
  key: string
  /** Stands above the group while its rows pass below it. */
  head?: Markup
  items: readonly T[]
}

export interface ListRows<T> {
  draw(item: T): Markup
  /** How high a row is that nobody has seen yet, in px. */
  height(item: T): number
}

interface Portion {
  /** It holds the rows, or keeps their place. */
  el: HTMLElement
  items: readonly unknown[]
  drawn: boolean
  draw(): Markup
}

const PORTION = 10
/** So many portions may be drawn before those far away are taken out. */
const MANY = 40

let portions: Portion[] = []
let rest = 0

/**
 * Replaces the list. Portions keep the heights that they had, so that the page stays where it is. With `goesOn` it is the
 * present list with more rows, and what is the same is not drawn again.
 */
export function drawList<T>(
  box: HTMLElement,
  groups: readonly ListGroup<T>[],
  rows: ListRows<T>,
  goesOn = false,
): void {
  const heights = portions.map(({ el, drawn }) => (drawn ? el.offsetHeight : 0))
  const old = portions
  portions = []
  const page = document.createDocumentFragment()
  for (const { key, head, items } of groups) {
    const group = document.createElement('section')
    group.dataset.group = key
    if (head) setHtml(group, head)
    for (let from = 0; from < items.length; from += PORTION) {
      const part = items.slice(from, from + PORTION)
      const i = portions.length
      const portion = goesOn && old[i] && isSame(old[i]!.items, part) ? old[i]! : place(part, rows)
      if (portion !== old[i]) {
        const height = (old[i]?.items.length === part.length && heights[i]) || 0
        portion.el.style.height = `${height || part.reduce((sum, item) => sum + rows.height(item), 0)}px`
      }
      portions.push(portion)
      group.append(portion.el)
    }
    page.append(group)
  }
  box.textContent = ''
  box.append(page)
  // first what is seen, so that the list follows every key of a search
  drawNear(0)
  clearTimeout(rest)
  rest = window.setTimeout(() => drawNear(), 200)
}

function place<T>(items: readonly T[], { draw }: ListRows<T>): Portion {
  return { el: document.createElement('ul'), items, drawn: false, draw: () => html`${items.map(draw)}` }
}

const isSame = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((item, i) => item === b[i])

/** Draws what is at most so many windows away; false when all of that was there. Called on every scroll. */
export function drawNear(windows = 1): boolean {
  const { innerHeight } = window
  const top = -windows * innerHeight
  const bottom = (1 + windows) * innerHeight
  const near: Portion[] = []
  for (let i = firstBelow(top); i < portions.length; i++) {
    const box = portions[i]!.el.getBoundingClientRect()
    // on a hidden screen nothing has a height
    if (box.top >= bottom || box.height === 0) break
    if (!portions[i]!.drawn) near.push(portions[i]!)
  }
  for (const portion of near) {
    portion.drawn = true
    setHtml(portion.el, portion.draw())
    portion.el.style.height = ''
  }
  if (near.length && portions.filter(({ drawn }) => drawn).length > MANY) clearFar()
  return near.length > 0
}

/** The first portion that ends below a height of the window. */
function firstBelow(height: number): number {
  let [from, to] = [0, portions.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (portions[middle]!.el.getBoundingClientRect().bottom > height) to = middle
    else from = middle + 1
  }
  return from
}

/** Takes rows out of the page that are far away, but not from under the focus. */
function clearFar(): void {
  const far = 6 * window.innerHeight
  const cleared = portions
    .filter(({ el, drawn }) => drawn && !el.contains(document.activeElement))
    .map(portion => ({ portion, box: portion.el.getBoundingClientRect() }))
    .filter(({ box }) => box.bottom < -far || box.top > far)
  for (const { portion, box } of cleared) {
    portion.drawn = false
    portion.el.style.height = `${box.height}px`
    portion.el.textContent = ''
  }
}
