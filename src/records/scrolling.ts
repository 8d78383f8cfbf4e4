/** Moves the page so that a place in the list stands right below what stays at the top: the bar and the search. */
import { all, byId } from '../base/dom.ts'
import { drawNear, rowTop } from './long_list.ts'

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

/** Changes the list while what is seen of it stays where it is, also when rows come or go above. */
export function keepPlaces(change: () => void): void {
  const [top, bottom] = [headBottom(), window.innerHeight]
  const places = all('#rec-list .rec-row').map(row => [row, row.getBoundingClientRect().top] as const)
  const seen = places
    .filter(([, y]) => y >= top && y < bottom)
    .map(([{ dataset }, y]) => [dataset.id ?? '', y] as const)
  change()
  // as most of the rows have moved: one of them may have got another place. What is drawn on the way is measured then
  for (let i = 0; i < 3; i++) {
    const moves = seen.map(([id, y]) => (rowTop(id) ?? Number.NaN) - y).filter(by => !Number.isNaN(by))
    const by = Math.round(moves.sort((a, b) => a - b)[moves.length >> 1] ?? 0)
    if (!by) return
    window.scrollBy(0, by)
    drawNear()
  }
}
