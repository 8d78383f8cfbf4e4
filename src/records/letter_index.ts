/** The strip of letters beside records that are sorted by name: a tap leads to the names of that letter. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { REC_LETTERS } from './order.ts'
import { scrollTo } from './scrolling.ts'

/** Shows the strip with these letters in use; without any it is hidden. */
export function recIdxRender(letters: readonly string[] = []): void {
  const strip = byId('rec-idx')
  if (!strip || (strip.hidden && !letters.length)) return
  strip.hidden = !letters.length
  setHtml(
    strip,
    html`${strip.hidden || REC_LETTERS.map(letter => html`<button data-tap="recIdxGo" data-letter="${letter}"${!letters.includes(letter) && html` disabled`}>${letter}</button>`)}`,
  )
}

function recIdxGo(letter: string | undefined): void {
  const group = all('#rec-list [data-group]').find(({ dataset }) => dataset.group === letter)
  if (group) scrollTo(group)
}

actions('tap', { recIdxGo: ({ dataset }) => recIdxGo(dataset.letter) })
