/**
 * English names for the narrow columns of a pillar table, where a long word would be broken. The card behind a term has
 * its full name.
 */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX, QN_WX_EN } from '../../engine/elements.ts'
import { qnEn } from '../../i18n/lang.ts'
import { TERMS } from '../../terms/keys.ts'

const SHORT: Readonly<Record<string, string>> = {
  伤官: 'Hurting Officer',
  偏财: 'Ind. Wealth',
  七杀: 'Seven Killings',
  偏印: 'Ind. Res.',
  正印: 'Direct Res.',
  沐浴: 'Bathing',
  衰: 'Decline',
  绝: 'Severed',
  胎: 'Womb',
  养: 'Nurture',
}

/** A term as a table of more than four columns names it; a nayin by its element. */
export function shortTerm(term: string): Markup | string {
  if (!qnEn() || !TERMS.has(term)) return term
  const wx = term.length === 3 && QN_WX.find(element => term.endsWith(element))
  const name = SHORT[term] ?? (wx && QN_WX_EN[wx])
  return name ? html`<button class="kb" data-tap="showKB" data-term="${term}">${name}</button>` : term
}
