/** A thread-bound book: it stands for a reading wherever one is made, kept or opened. */
import './book.css'
import { html, type Markup } from '../base/html.ts'

const STITCHES = ['16%', '39%', '62%', '85%']

/** `low`: as high as two lines of a list. */
export function book(slip: string, low = false): Markup {
  return html`<span class="bk${low && ' low'}" aria-hidden="true" lang="zh-Hans"><b>${slip}</b><svg aria-hidden="true" focusable="false"><path d="M.5 0V400"/>${STITCHES.map(
    y => html`<line x1="0" x2="100%" y1="${y}" y2="${y}"/>`,
  )}</svg></span>`
}
