/** Parts of the board that follow the year by themselves (`data-own`): whoever draws the page around them leaves them alone. */
import { Markup } from '../base/html.ts'

/** What each part shows: one that looks the same is left alone. */
const drawn = new WeakMap<Element, string>()

export function draw(part: Element | null | undefined, markup: Markup | string): void {
  const text = markup.toString()
  if (!part || (drawn.get(part) === text && part.firstChild)) return
  drawn.set(part, text)
  if (markup instanceof Markup) part.innerHTML = text
  else part.textContent = text
}
