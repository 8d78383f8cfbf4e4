/** The cover on which the daily sign and the birthday cards lie; one takes the place of the other. */
import { actions } from '../base/actions.ts'
import { cover } from '../shell/cover.ts'
import { CARDS } from './greeting.ts'
import './cards.css'

const cards = cover(CARDS)
export const showCard = cards.show
export const celebClose = cards.close

actions('tap', { celebClose })
// they greet whoever was signed in, and know their people
window.addEventListener('qw:auth', celebClose)
