/** The keys of a menu, the same in every one. */
import { all } from '../base/dom.ts'

/** Arrow keys, Home and End walk through the items; Tab leaves the menu. */
export function menuKeys(menu: HTMLElement, event: KeyboardEvent, leave: () => void): void {
  const items = all('[role="menuitem"]', menu)
  const at = items.indexOf(document.activeElement as HTMLElement)
  const to = { ArrowDown: at + 1, ArrowUp: at - 1, Home: 0, End: -1 }[event.key]
  if (event.key === 'Tab') leave()
  if (to === undefined) return
  event.preventDefault()
  items[(to + items.length) % items.length]?.focus()
}
