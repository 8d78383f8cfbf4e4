/** Pillars as text in the colours of their elements. */
import { html, type Markup } from '../base/html.ts'
import { isBranch, isStem } from '../calendar/ganzhi.ts'
import { wxColor } from '../engine/elements.ts'

/** A pillar with each character in its colour, for use inside `.wx`; nothing for a text that is no pillar. */
export function ppGZPaintHtml(text: string): Markup | '' {
  const [stem = '', branch = ''] = text
  if (text.length !== 2 || !isStem(stem) || !isBranch(branch)) return ''
  return html`<b>${[stem, branch].map(char => html`<i style="color:${wxColor(char)}">${char}</i>`)}</b>`
}
