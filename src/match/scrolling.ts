/** Long pages are laid out as they are scrolled to, so that they are there at once. */
import { byId, glides } from '../base/dom.ts'

const LATER = 'hp-later'

/** Called when a page was drawn anew. */
export const layOutLater = (page: Element): void => page.classList.add(LATER)

/** Scrolls to a part of such a page. The way there must have its true length before. */
export function scrollToPart(id: string): void {
  const part = byId(id)
  part?.closest(`.${LATER}`)?.classList.remove(LATER)
  part?.scrollIntoView({ behavior: glides() ? 'smooth' : 'auto' })
}
