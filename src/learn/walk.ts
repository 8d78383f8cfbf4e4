/**
 * Drawings and tables of many buttons are one stop of the tab key; the arrow keys go on inside. `data-walk` says how many
 * buttons stand in a row: 1 where they follow each other, as on a ring; below zero, how many in a column.
 */
import { all } from '../base/dom.ts'

const buttons = (walk: Element) => all<HTMLButtonElement>('button', walk)

/** Makes one stop of each walk on a freshly drawn page. */
export function oneStopEach(page: Element): void {
  for (const walk of all('[data-walk]', page)) {
    buttons(walk).forEach((button, i) => {
      button.tabIndex = i ? -1 : 0
    })
  }
}

document.addEventListener('keydown', event => {
  const from = event.target instanceof Element ? event.target.closest('button') : null
  const walk = from?.closest<HTMLElement>('[data-walk]')
  if (!from || !walk || event.altKey || event.ctrlKey || event.metaKey) return
  const row = Number(walk.dataset.walk)
  const [right, down] = row < 0 ? [-row, 1] : [1, row]
  const list = buttons(walk)
  const at = list.indexOf(from)
  const to = {
    ArrowRight: at + right,
    ArrowLeft: at - right,
    ArrowDown: at + down,
    ArrowUp: at - down,
    Home: 0,
    End: -1,
  }[event.key]
  if (to === undefined) return
  event.preventDefault()
  const next = list[(to + list.length) % list.length]!
  from.tabIndex = -1
  next.tabIndex = 0
  next.focus()
})
