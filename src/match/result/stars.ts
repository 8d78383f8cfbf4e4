/** The symbolic stars of a match: on everybody's own pillars, and on those of the others. */
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import { ppShenSha, ppSsName } from '../../chart/stars_card.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import type { ShenShaStar } from '../../engine/stars.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { chip, hpPosTxt } from '../../people/words.ts'
import { starsFor } from '../stars.ts'
import { heading, headOf, hpTable } from './tables.ts'

/**
 * From the tone of a star to the tone of its chip; `hpTrioTable` uses the same three chip tones.
 */
const TONES = { 吉: 'he', 凶: 'cl', 中: 'nu' } as const

const chips = (stars: readonly ShenShaStar[]) => html`${stars.map(star => chip(TONES[star.tone], ppSsName(star)))}`

export function hpSsTables(people: readonly HePanPerson[]): Markup {
  // Read as `own[person][pos]`. Somebody with `hu` set gets an empty list, so each of their cells
  // becomes a dash.
  const own = people.map(({ hu, gz, gender }) => (hu ? [] : ppShenSha(gz, gender)))
  // A pillar without a list and a pillar with an empty one both end as a dash.
  const row = (pos: number, zh: string, palace: string, en: string) => [
    qnEn() ? en : html`${zh}<small>${palace}</small>`,
    ...own.map(pillars => (pillars[pos]?.length ? chips(pillars[pos]) : '—')),
  ]
  // Each two people are taken in both directions: the pillars of B for A, and those of A for B. A
  // row names the owner of the pillar first and then `base`, for whom the star counts. `starsFor`
  // gives null when the hour of `base` is unknown; that direction then adds no rows, while the
  // opposite one still can.
  const between = people.flatMap(base =>
    people
      .filter(other => other !== base)
      .flatMap(other =>
        (starsFor(base, other) ?? []).flatMap((stars, pos) =>
          stars.length
            ? [[html`${other.key}${hpPosTxt(pos)} <b>${coloured(other.gz[pos]!)}</b>`, base.key, chips(stars)]]
            : [],
        ),
      ),
  )
  // Only positions 0 and 2 are shown here; stars on somebody's own month and hour pillars do not
  // appear in this table.
  const rows = [row(0, '年柱', '（祖辈宫）', 'Year'), row(2, '日柱', '（夫妻宫）', 'Day')]
  return html`${heading('神 煞 参 数', 'STARS')}${hpTable(['', ...people.map(headOf)], rows, 't-stars')}${
    between.length > 0 &&
    html`${heading('神 煞 互 见', 'STARS BETWEEN YOU')}${hpTable(
      [qnT('谁的哪一柱', 'Whose pillar'), qnT('是谁的', 'For'), qnT('神煞', 'Star')],
      between,
      't-inter',
    )}`
  }`
}
