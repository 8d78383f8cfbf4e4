/** The strip of letters beside records that are sorted by name: a tap leads to the names of that letter. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { drawNear } from './long_list.ts'
import { REC_LETTERS } from './order.ts'

/** Shows the strip with these letters in use; without any it is hidden. */
export function recIdxRender(letters: readonly string[] = []): void {
  const strip = byId('rec-idx')
  if (!strip) return
  strip.hidden = !letters.length
  setHtml(
    strip,
    html`${strip.hidden || REC_LETTERS.map(letter => html`<button data-tap="recIdxGo" data-letter="${letter}"${!letters.includes(letter) && html` disabled`}>${letter}</button>`)}`,
  )
}

function recIdxGo(letter: string | undefined): void {
  const group = all('#rec-list [data-letter]').find(({ dataset }) => dataset.letter === letter)
  const bar = document.querySelector('#screen-records .topbar')
  if (!group || !bar) return
  // what is drawn on the way moves the group, hence again; and no smooth scrolling, or all before it would be drawn
  do window.scrollBy(0, group.getBoundingClientRect().top - bar.getBoundingClientRect().bottom)
  while (drawNear())
}

actions('tap', { recIdxGo: ({ dataset }) => recIdxGo(dataset.letter) })
