/** Trigrams, hexagrams and the taiji, drawn: many phones lack their characters. Yang is red, yin is ink. */
import { html, type Markup } from '../../base/html.ts'
import { coord } from '../drawing.ts'

/** Lines from the bottom up around `x`, `step` apart; a yin line leaves `gap` free on either side of its middle. */
export function yao(bits: readonly number[], x: number, y: number, width: number, step: number, gap: number): Markup[] {
  const half = width / 2
  return bits.map((bit, i) => {
    const high = coord(y - i * step)
    return bit
      ? html`<path class="yang" d="M${coord(x - half)} ${high}H${coord(x + half)}"/>`
      : html`<path class="yin" d="M${coord(x - half)} ${high}H${coord(x - gap)}M${coord(x + gap)} ${high}H${coord(x + half)}"/>`
  })
}

/** A figure of its own, for tables, dialogs and lines of text. */
export function figure(bits: readonly number[]): Markup {
  const high = bits.length * 4
  return html`<svg class="gua" viewBox="0 0 24 ${high}" aria-hidden="true">${yao(bits, 12, high - 2, 24, 4, 2)}</svg>`
}

export function taiji(x: number, y: number, r: number): Markup {
  const [half, eye] = [r / 2, coord(r / 7)]
  return html`<g class="taiji"><circle cx="${x}" cy="${y}" r="${r}"/><path d="M${x} ${y - r}A${r} ${r} 0 0 1 ${x} ${y + r}A${half} ${half} 0 0 1 ${x} ${y}A${half} ${half} 0 0 0 ${x} ${y - r}Z"/><circle cx="${x}" cy="${y - half}" r="${eye}"/><circle class="eye-yang" cx="${x}" cy="${y + half}" r="${eye}"/></g>`
}
