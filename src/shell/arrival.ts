/** Whoever hears the page, or goes by keys, learns which screen has opened: by the page's title and by the focus. */
import { byId, focusBack, focusedByKey } from '../base/dom.ts'
import { titlePage } from '../i18n/page.ts'
import { qwEscOpen } from './overlays.ts'
import { screenName } from './top_bar.ts'

/** What led away from each screen by key. Where a finger or a mouse has been, its place in the page is enough. */
const ways = new Map<string, Element>()

/** To be called as soon as a screen is shown; `back` when the way back has led there. */
export function arrive(id: string, back: boolean): void {
  titlePage(screenName(id))
  const from = document.activeElement
  const left = from?.closest('.screen:not(.active)')
  if (left && focusedByKey(from!)) ways.set(left.id, from!)
  // until then a dialog that has led here is closed, and the new bar is in its language
  setTimeout(() => {
    const screen = byId(id)
    const there = () => screen!.contains(document.activeElement)
    if (!screen?.classList.contains('active') || there() || qwEscOpen().length) return
    if (back) focusBack(ways.get(id))
    ways.delete(id)
    if (there()) return
    const title = screen.querySelector<HTMLElement>('.topbar h1, .topbar [aria-current], h1, h2')
    if (!title) return
    title.tabIndex = -1
    title.focus({ preventScroll: true })
  })
}
