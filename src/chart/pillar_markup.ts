/** Pillars as text in the colours of their elements. */
import { html, type Markup } from '../base/html.ts'
import { isBranch, isStem } from '../calendar/ganzhi.ts'
import { wxColor, wxOf } from '../engine/elements.ts'

/** Whether a text is a stem with a branch. */
export function isPillar([stem = '', branch = '', more]: string): boolean {
  return isStem(stem) && isBranch(branch) && more === undefined
}

/** A pillar with each character in its colour, for use inside `.wx`; nothing for a text that is no pillar. */
export function ppGZPaintHtml(text: string): Markup | '' {
  return isPillar(text) ? html`<b>${coloured(text)}</b>` : ''
}

/** Pillars in ruled columns, for use inside `.gz`; `none` stands where one is missing, `heads` above them. */
export function columnsHtml(pillars: readonly string[], none: Markup, heads: readonly Markup[] = []): Markup {
  return html`${[0, 1, 2, 3].map(i => {
    const pillar = pillars[i] ?? ''
    return html`<span>${heads[i]}${isPillar(pillar) ? coloured(pillar) : none}</span>`
  })}`
}

/** A text with its stems and branches in their colours, for use inside `.wx`. */
export function coloured(text: string): Markup[] {
  return Array.from(text, char => (wxOf(char) ? html`<i style="color:${wxColor(char)}">${char}</i>` : html`${char}`))
}
