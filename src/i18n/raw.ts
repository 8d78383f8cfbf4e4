/** Text of a person: names, notes, places they typed. It is never translated, converted or branded. */
import { html, type Markup } from '../base/html.ts'

/** The text in an element that the languages and the brand leave alone. */
export function qnRaw(text: unknown): Markup {
  return html`<span class="qw-raw">${text == null ? '' : String(text)}</span>`
}
