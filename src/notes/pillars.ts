/** Pillars in the colours of their elements, small enough for a line of text. */
import { html, type Markup } from '../base/html.ts'
import { ppGZPaintHtml } from '../chart/pillar_markup.ts'

export function pillarsHtml(...pillars: readonly string[]): Markup {
  return html`<span class="nt-gz wx">${pillars.map((pillar, i) => html`${i > 0 && ' '}${ppGZPaintHtml(pillar) || pillar}`)}</span>`
}
