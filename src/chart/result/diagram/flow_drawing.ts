/**
 * The pillars with an arrow for every flow between neighbours. Places along the width are shares of it and sizes are
 * fixed, so that type and strokes are the same on every screen.
 */
import { html, type Markup } from '../../../base/html.ts'
import { wxColor } from '../../../engine/elements.ts'
import { APP_LANG, qnEn, qnT } from '../../../i18n/lang.ts'
import type { Flow, Flows } from './diagram_rules.ts'

export const FLOW_COLOR: Readonly<Record<Flow['verb'], string>> = {
  生: 'var(--wx-mu)',
  克: 'var(--wx-huo)',
  助: 'var(--ink-soft)',
}

export const VERB_EN: Readonly<Record<Flow['verb'], string>> = { 生: 'feeds', 克: 'controls', 助: 'helps' }

/** Heights of the heads, the stems and the branches, in px. */
const [HEAD, STEM, BRANCH] = [20, 60, 148]
/** From the middle of a character to the arrow beside it, as a share of its column, and to the one below it in px. */
const [BESIDE, BELOW] = [0.31, 25]

export function flowDrawingHtml(
  heads: readonly string[],
  stems: readonly string[],
  branches: readonly string[],
  flows: Flows,
): Markup {
  const column = 100 / stems.length
  const middle = (i: number) => `${(i + 0.5) * column}%`
  const char = (text: string, i: number, y: number) =>
    html`<text class="char" x="${middle(i)}" y="${y}" fill="${wxColor(text)}">${text}</text>`
  /** An arrow from the character `i` of a row to the next one, or back. */
  const across = (row: readonly string[], y: number) => (flow: Flow, i: number) => {
    const ends = [(i + 0.5 + BESIDE) * column, (i + 1.5 - BESIDE) * column].map(x => `${x}%`) as [string, string]
    const [x1, x2] = flow.from === row[i] ? ends : [ends[1], ends[0]]
    return html`<line x1="${x1}" x2="${x2}" y1="${y}" y2="${y}" ${stroke(flow)}/>${word(flow, `${(i + 1) * column}%`, y - (qnEn() ? 22 : 12))}`
  }
  const down = (flow: Flow, i: number) => {
    const ends = [STEM + BELOW, BRANCH - BELOW] as const
    const [y1, y2] = flow.from === stems[i] ? ends : [ends[1], ends[0]]
    return html`<line x1="${middle(i)}" x2="${middle(i)}" y1="${y1}" y2="${y2}" ${stroke(flow)}/>${word(flow, middle(i), (y1 + y2) / 2, 13)}`
  }
  return html`<svg class="ts-flow" lang="zh-Hans" aria-hidden="true" height="184">
<defs>${(['生', '克'] as const).map(
    verb =>
      html`<marker id="${TIP[verb]}" viewBox="0 0 8 8" refX="7" refY="4" markerWidth="8" markerHeight="8" markerUnits="userSpaceOnUse" orient="auto"><path d="M0 0l8 4-8 4z" fill="${FLOW_COLOR[verb]}"/></marker>`,
  )}</defs>
<rect x="${2 * column}%" width="${column}%" height="100%" fill="var(--paper)"/>
${heads.map((head, i) => html`<text class="head" x="${middle(i)}" y="${HEAD}">${head}</text>`)}
${stems.map((stem, i) => char(stem, i, STEM))}${branches.map((branch, i) => char(branch, i, BRANCH))}
${flows.stems.map(across(stems, STEM))}${flows.branches.map(across(branches, BRANCH))}${flows.pillars.map(down)}
</svg>`
}

/** The tips of the arrows. Help goes both ways and has none. */
const TIP = { 生: 'ts-sheng', 克: 'ts-ke' } as const

function stroke({ verb }: Flow): Markup {
  return html`stroke="${FLOW_COLOR[verb]}" ${verb !== '助' && html`marker-end="url(#${TIP[verb]})"`}`
}

function word({ verb }: Flow, x: string, y: number, dx = 0): Markup {
  const place = qnEn() ? dx > 0 && html`class="upon"` : html`dx="${dx}"`
  return html`<text x="${x}" y="${y}" ${place} fill="${FLOW_COLOR[verb]}">${APP_LANG === 'tw' && verb === '克' ? '剋' : qnT(verb, VERB_EN[verb])}</text>`
}
