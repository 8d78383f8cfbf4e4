/** Pillars as text in the colours of their elements. */
import { html, type Markup } from '../base/html.ts'
import { isBranch, isStem } from '../calendar/ganzhi.ts'
import { wxColor } from '../engine/elements.ts'

/** Whether a text is a stem with a branch. */
export function isPillar([stem = '', branch = '', more]: string): boolean {
  return isStem(stem) && isBranch(branch) && more === undefined
}

/** A pillar with each character in its colour, for use inside `.wx`; nothing for a text that is no pillar. */
export function ppGZPaintHtml(text: string): Markup | '' {
  return isPillar(text) ? html`<b>${coloured(text)}</b>` : ''
}

/** Pillars in ruled columns, for use inside `.gz`; `none` stands where one is missing. */
export function columnsHtml(pillars: readonly string[], none: Markup): Markup {
  return html`${[0, 1, 2, 3].map(i => {
    const pillar = pillars[i] ?? ''
    return html`<span>${isPillar(pillar) ? coloured(pillar) : none}</span>`
  })}`
}

function coloured(pillar: string): Markup[] {
  return pillar.split('').map(char => html`<i style="color:${wxColor(char)}">${char}</i>`)
}
