/** The cover on which the daily sign and the birthday cards lie; one takes the place of the other. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { cover } from '../shell/cover.ts'
import { CARDS } from './greeting.ts'
import './cards.css'

const cards = cover(CARDS)
export const showCard = cards.show
export const celebClose = cards.close

/** For a message: it would cover the card's buttons. */
export function afterCards(action: () => unknown): void {
  if (byId(CARDS)?.classList.contains('show')) setTimeout(() => afterCards(action), 400)
  else action()
}

actions('tap', { celebClose })
// they greet whoever was signed in, and know their people
window.addEventListener('qw:auth', celebClose)
