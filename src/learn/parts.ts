/** A long page is drawn from top to bottom in parts, between which a slow phone paints and answers taps. */
import type { Markup } from '../base/html.ts'
import { oneStopEach } from '../base/walk.ts'

export type Part = () => Markup

/** Draws the parts into an empty element, the first one at once. Whoever empties it meanwhile ends that. */
export function drawParts(body: HTMLElement, parts: readonly Part[]): void {
  let last: Node | null = null
  const draw = (i: number) => {
    const part = parts[i]
    if (!part || last?.isConnected === false) return
    const piece = document.createElement('div')
    piece.innerHTML = part().toString()
    oneStopEach(piece)
    while (piece.firstChild) last = body.appendChild(piece.firstChild)
    // a page in the background paints nothing
    if (document.hidden) draw(i + 1)
    else requestAnimationFrame(() => setTimeout(() => draw(i + 1)))
  }
  draw(0)
}
