/** A list of thousands of rows. They are drawn in portions, each when it comes near the window. */
import { type Markup, setHtml } from '../base/html.ts'

export interface Portion {
  /** The letter that it begins with: its element carries it. */
  letter?: string
  /** How many rows it has. */
  rows: number
  draw(): Markup
}

/** Height of a row that nobody has seen yet, in px. */
const ROW = 77

let drawn: readonly Portion[] = []
/** The portions that are still empty, by the elements that keep their place. */
const waiting = new Map<HTMLElement, Portion>()

/** Replaces the list. Portions keep the heights that were measured, so that the page stays where it is. */
export function drawList(box: HTMLElement, portions: readonly Portion[]): void {
  const heights = Array.from(box.children, el => (el as HTMLElement).offsetHeight)
  const rows = drawn.reduce((sum, portion) => sum + portion.rows, 0)
  const row = heights.reduce((sum, height) => sum + height, 0) / rows || ROW
  waiting.clear()
  box.textContent = ''
  portions.forEach((portion, i) => {
    const place = document.createElement('div')
    if (portion.letter) place.dataset.letter = portion.letter
    place.style.height = `${(portion.rows === drawn[i]?.rows && heights[i]) || portion.rows * row}px`
    waiting.set(place, portion)
    box.append(place)
  })
  drawn = portions
  // first what is seen, so that the list follows every key of a search
  drawNear(0)
  clearTimeout(rest)
  rest = window.setTimeout(drawNear, 200)
}

let rest = 0

/** Draws what is at most so many windows away; false when all of that was there. Called on every scroll. */
export function drawNear(windows = 1): boolean {
  const { innerHeight } = window
  const near = Array.from(waiting).filter(([place]) => {
    const { top, bottom } = place.getBoundingClientRect()
    // on a hidden screen nothing has a height
    return bottom > top && bottom > -windows * innerHeight && top < (1 + windows) * innerHeight
  })
  for (const [place, portion] of near) {
    waiting.delete(place)
    setHtml(place, portion.draw())
    place.style.height = ''
  }
  return near.length > 0
}
