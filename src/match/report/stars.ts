/** The stars that two people's pillars are for each other. */
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { basisInEnglish } from '../../engine/star_options.ts'
import { QWShenSha, type ShenShaStar } from '../../engine/stars.ts'
import type { Book, PairFacts } from './book.ts'
import { fact, list, note, source, sub, tableHtml } from './kit.ts'
import { posOf, type Voice } from './voice.ts'

/**
 * One line of the table: the pillar belongs to other, and the stars in it are stars for base.
 * Positions are a list because equal pillars are merged.
 */
interface Row {
  base: string
  other: string
  at: number[]
  pillar: string
  stars: ShenShaStar[]
}

/** Pillars with the same text and the same stars share a row. */
function rowsFor({ context }: Book, base: HePanPerson, other: HePanPerson): Row[] {
  // The Map keeps rows in the order in which their pillars first appear. A missing result from
  // starsFor counts as no stars.
  const rows = new Map<string, Row>()
  ;(context.starsFor(base, other) ?? []).forEach((stars, pos) => {
    if (!stars.length) return
    const pillar = other.gz[pos]!
    // Text and star ids together form the key. If 甲子 stands in both the year and the hour with the
    // same stars, one row has the positions 0 and 3; with different stars there are two rows.
    const key = [pillar, ...stars.map(({ id }) => id)].join()
    const row = rows.get(key)
    if (row) row.at.push(pos)
    else rows.set(key, { base: base.key, other: other.key, at: [pos], pillar, stars })
  })
  return Array.from(rows.values())
}

/**
 * Falls back to the Chinese name where the table has no English one.
 */
const nameOf = ({ t }: Voice, { id, name }: ShenShaStar) => t(name, QWShenSha.EN[id] ?? name)

/** How a star is looked up, as a reader can follow it: notes for those who keep the tables stay out. */
function lookup({ say }: Voice, id: string): string {
  if (id === 'yangren') return say('note yangren')
  const src = QWShenSha.RULES.find(known => known.id === id)?.src ?? ''
  // The source text is split at Chinese and Latin semicolons, and a part containing a Latin letter
  // is dropped. An unknown star, or one with no part left, gives empty text and thus no source
  // line.
  return src
    .split(/[；;]/)
    .filter(part => !/[a-z]/i.test(part))
    .join('；')
}

export function starsSection(book: Book, { a, b }: PairFacts): Markup {
  const { voice } = book
  const { en, t, say, sayOf } = voice
  // Both directions are needed, as a star depends on whose chart is the base: first the second
  // person's pillars for the first, then the reverse.
  const rows = [...rowsFor(book, a, b), ...rowsFor(book, b, a)]
  const cells = rows.map(({ base, other, at, pillar, stars }) => [
    html`${other}${t('', ' ')}${at.map(pos => posOf(voice, pos)).join(t('、', ' & '))}${t('柱', '')} <b class="serif">${coloured(pillar)}</b>`,
    base,
    html`${stars.map(star => html`<span class="hpr-nw"><b class="hpr-ss">${nameOf(voice, star)}</b> <small>${en ? basisInEnglish(star.basis) : star.basis}</small></span> `)}`,
  ])
  const heads = [t('谁的哪一柱', 'Whose pillar'), t('是谁的', 'For'), t('神煞（查法）', 'Star (lookup)')]
  // The day pillar of the person the star is for, not of the one who carries it.
  const dayOf = (key: string) => (key === a.key ? a : b).gz[2]!
  const met = new Map<string, { star: ShenShaStar; row: Row }>()
  // A star's meaning is told once, with the first row that has it, even if it appears for both
  // people.
  for (const row of rows) for (const star of row.stars) if (!met.has(star.id)) met.set(star.id, { star, row })
  const meanings = Array.from(met.values(), ({ star, row }) => {
    const rule = en ? '' : lookup(voice, star.id)
    return html`<b>${nameOf(voice, star)}</b>${t('：', ': ')}${sayOf(`star ${star.id}`, row.pillar, dayOf(row.base))}${rule && source(`依据：${rule}`)}`
  })
  // Without an hour there is no fourth pillar to look in, so the note names these people and the
  // list is not taken as complete.
  const unknown = [a, b].filter(({ hu }) => hu).map(({ key }) => key)
  return html`${rows.length ? tableHtml('hpr-tb3 hpr-tbss', heads, cells) : fact(say('note noStars'))}${
    meanings.length > 0 && html`${sub(t('各星传统取象', 'What each star traditionally means'))}${list(meanings)}`
  }${unknown.length > 0 && note(say('note noHourStars', { keys: unknown.join(t('、', ', ')) }))}${note(say('note starsHow'))}`
}
