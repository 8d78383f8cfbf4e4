/** Moves the page so that a place in the list stands right below what stays at the top: the bar and the search. */
import { byId } from '../base/dom.ts'
import { drawNear } from './long_list.ts'

/** Where the list begins while the page is scrolled. */
function headBottom(): number {
  const bar = document.querySelector('#screen-records .topbar')?.getBoundingClientRect().bottom ?? 0
  return bar + (byId('rec-find')?.offsetHeight ?? 0)
}

export function scrollTo(el: Element): void {
  // what is drawn on the way moves the place, hence again; and no smooth scrolling, or all before it would be drawn
  do window.scrollBy(0, el.getBoundingClientRect().top - headBottom())
  while (drawNear())
}

/** Back to the first row, when the list is about to become another one. What stands above it is left as it is. */
export function toListStart(): void {
  const beyond = headBottom() - (byId('rec-list')?.getBoundingClientRect().top ?? 0)
  if (beyond > 0) window.scrollBy(0, -beyond)
}
