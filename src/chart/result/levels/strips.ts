/** Rows of cards that scroll sideways. A finger and a trackpad move them by themselves; here are mouse and keys. */
import { all, glides, markCurrent } from '../../../base/dom.ts'

/** Brings the chosen card of each row to its middle, as far as the row reaches. The page itself stays. */
export function ppCenterCur(rows: readonly HTMLElement[], gently = false): void {
  const smooth = gently && glides()
  // all are measured before any is moved, so that the page is laid out once
  const ways = rows.map(row => {
    const card = row.querySelector('.on')?.getBoundingClientRect()
    const { left, width } = row.getBoundingClientRect()
    return card ? card.left + card.width / 2 - left - width / 2 : 0
  })
  rows.forEach((row, i) => {
    const left = row.scrollLeft + ways[i]!
    if (smooth) row.scrollTo({ left, behavior: 'smooth' })
    else row.scrollLeft = left
  })
}

/** Marks the chosen card. It is the only one that the Tab key stops at; arrows lead to the others. */
export function markCard(chosen: HTMLElement): void {
  for (const card of all('button', chosen.parentElement!)) {
    const on = card === chosen
    card.classList.toggle('on', on)
    markCurrent(card, on)
    card.tabIndex = on ? 0 : -1
  }
}

/** Lets the mouse pull the rows inside an element, and keys walk along them. */
export function moveStrips(within: HTMLElement): void {
  const rowOf = ({ target }: Event) => (target instanceof Element ? target.closest<HTMLElement>('.strip') : null)

  let pulled = false
  within.addEventListener('mousedown', down => {
    const row = rowOf(down)
    pulled = false
    if (!row || down.button) return
    const from = row.scrollLeft + down.clientX
    const move = (event: MouseEvent) => {
      if (!event.buttons) end()
      else if (pulled || Math.abs(event.clientX - down.clientX) > 4) {
        pulled = true
        row.scrollLeft = from - event.clientX
      }
    }
    const end = () => {
      window.removeEventListener('mousemove', move)
      window.removeEventListener('mouseup', end)
    }
    window.addEventListener('mousemove', move)
    window.addEventListener('mouseup', end)
  })
  within.addEventListener(
    'click',
    event => {
      // what ends a pull is no tap on a card
      if (pulled && event.detail) event.stopPropagation()
      pulled = false
    },
    true,
  )

  within.addEventListener('keydown', event => {
    const row = rowOf(event)
    if (!row || event.ctrlKey || event.altKey || event.metaKey) return
    const cards = all('button', row)
    const at = cards.indexOf(event.target as HTMLElement)
    const to = { ArrowLeft: at - 1, ArrowRight: at + 1, Home: 0, End: cards.length - 1 }[event.key]
    if (to === undefined) return
    event.preventDefault()
    cards[to]?.focus()
  })
}
