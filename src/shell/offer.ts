/** A text that stays long enough to be read, with something that can be done about it. The page goes on being used meanwhile. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { whenStill } from '../base/press.ts'
import { ON_ITS_WAY } from './toast.ts'

/** Long enough for whoever reads slowly, in ms. Only time in which the page can be seen counts. */
const STAYS = 20_000

type Answer = 'done' | 'passed' | 'replaced'

let settle: (answer: Answer) => void = () => {}

/** Settles when the button `label` was pressed, when the text has had its time or was closed, or when another one came. */
export function appOffer(text: string, label: string): Promise<Answer> {
  settle('replaced')
  const shown = html`<div class="toast show" id="app-offer" role="alert"><p>${text}</p><button data-tap="appOfferDo">${label}</button><button data-tap="appOfferClose">知道了</button></div>`
  document.body.insertAdjacentHTML('beforeend', String(shown))
  // a finger that was on its way reaches what it was aimed at
  const { style } = byId('app-offer')!
  style.pointerEvents = 'none'
  setTimeout(() => whenStill('offer', () => style.removeProperty('pointer-events')), ON_ITS_WAY)
  return new Promise(done => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const begin = () => {
      clearTimeout(timer)
      if (document.visibilityState !== 'hidden') timer = setTimeout(() => settle('passed'), STAYS)
    }
    begin()
    document.addEventListener('visibilitychange', begin)
    settle = answer => {
      settle = () => {}
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', begin)
      byId('app-offer')?.remove()
      done(answer)
    }
  })
}

/** What it speaks of is over. */
export function appOfferOver(): void {
  settle('replaced')
}

actions('tap', {
  appOfferDo: () => settle('done'),
  appOfferClose: () => settle('passed'),
})
