/** The picture of a match: the branches on the wheel, the stems below it as lying lines. */
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import type { HePanPair, HePanRef, HePanResult, TwoRelation } from '../../engine/match/types.ts'
import { type Drawn, tieWord, wheel } from '../../people/wheel.ts'

/** What a picture needs of the page's language. */
export interface FigureWords {
  en: boolean
  pos(i: number): string
  /** A relation as text. */
  label(relation: Drawn): string
}

const NO_RELATION = ['没有直接的合冲刑害', 'No direct relations'] as const

function said(relations: readonly Drawn[], { en, label }: FigureWords): string {
  return relations.map(label).join(en ? ', ' : '，') || NO_RELATION[en ? 1 : 0]
}

/** Two people. `stems` are told by the lines below, not by the wheel. */
export function pairFigure({ people }: HePanResult, pair: HePanPair, words: FigureWords): Markup {
  const two = people.filter(({ key }) => key === pair.a || key === pair.b)
  const branches = [...pair.combos, ...pair.zhi]
  return html`${wheel(two, branches, said(branches, words), words)}${pair.gan.length > 0 && html`<div class="ties wx">${pair.gan.map(tie(words))}</div>`}`
}

const tie =
  ({ en, pos }: FigureWords) =>
  ({ cat, a, b, ps }: TwoRelation): Markup => {
    const core = ps.some(([i, j]) => i === 2 && j === 2)
    const word = cat === 'ganhe' ? ['合', 'combine'] : ['冲', 'clash']
    const end = ({ k, ch }: HePanRef, side: 0 | 1) => {
      const at = Array.from(new Set(ps.map(places => places[side])))
      return html`<span><b>${coloured(ch)}</b><small class="k${k}"><b>${k}</b>${at.map(pos)}</small></span>`
    }
    return html`<span class="${cat}${core && ' core'}">${end(a, 0)}${tieWord(word[en ? 1 : 0]!)}${end(b, 1)}</span>`
  }

/** Only what all three have together. */
export function trioFigure({ people, trio }: HePanResult, words: FigureWords): Markup {
  const groups = trio ? [...trio.combos, ...trio.xing] : []
  return wheel(people, groups, said(groups, words), { ...words, trio: true })
}
