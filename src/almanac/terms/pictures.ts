/** What is drawn of a solar term: the drawing behind its name, and the picture to share. */
import { html, type Markup, raw } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { withPart } from '../../shell/part.ts'
import { drawingSvg, MOTIFS } from '../../shell/season/drawing.ts'
import { QW_JQ_MOTIF } from '../../shell/season/motifs.data.ts'

/** The drawing that belongs to a term as it is read. */
export function termDrawing(shown: number): Markup {
  return html`<span class="jq-art" aria-hidden="true">${raw(drawingSvg(QW_JQ_MOTIF[MOTIFS[shown]!]!))}</span>`
}

const poster = loadOnce(() => import('./poster.ts'))

/** Makes the picture of a term (0 to 23) of a year and shows it. */
export function jqShare(term: number, year: number): void {
  void withPart(poster, ({ jqShare }) => jqShare(term, year))
}
