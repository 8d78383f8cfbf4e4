/** A card that lies over the whole page, such as the daily sign or a picture: made at first use, then filled anew. */
import { byId, focusBack } from '../base/dom.ts'
import { type Markup, setHtml } from '../base/html.ts'
import { overlay } from './overlays.ts'

export interface Cover {
  /** Shows new content; `first` is what the focus begins at. */
  show(content: Markup, first: string): HTMLElement
  close(): void
}

/** Gives the focus to what nobody has walked to: it shows that only once a key is used. */
function focusQuietly(el: HTMLElement | null): void {
  if (!el) return
  el.classList.add('quiet')
  el.focus({ preventScroll: true })
  const loud = () => el.classList.remove('quiet')
  for (const event of ['keydown', 'blur']) el.addEventListener(event, loud, { once: true })
}

/** The card's own element is a dialog; a tap beside it, Escape and the way back close it. */
export function cover(id: string): Cover {
  /** What had the focus before. */
  let before: Element | null = null
  const isOpen = () => byId(id)?.classList.contains('show') === true

  function make(): HTMLElement {
    const el = document.createElement('div')
    el.id = el.className = id
    el.addEventListener('click', event => event.target === el && self.close())
    document.body.append(el)
    return el
  }

  const self: Cover = {
    show(content, first) {
      const el = byId(id) ?? make()
      setHtml(el, content)
      if (!isOpen()) before = document.activeElement
      // from the look that it has closed, so that it fades in
      void el.offsetWidth
      el.classList.add('show')
      focusQuietly(el.querySelector<HTMLElement>(first))
      return el
    },
    close() {
      if (!isOpen()) return
      byId(id)!.classList.remove('show')
      focusBack(before)
      before = null
    },
  }
  overlay({ id, close: self.close })
  return self
}
