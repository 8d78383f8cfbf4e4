/** The second page: some years side by side, and what each of them is for whom. */
import { html, type Markup } from '../base/html.ts'
import { HIDDEN_STEMS, isBranch, yearPillar } from '../calendar/ganzhi.ts'
import { coloured, isPillar } from '../chart/pillar_markup.ts'
import { diShi, type ShiShen, shiShen } from '../engine/elements.ts'
import { type YearFacts, yearFacts } from '../engine/match/year_facts.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { headHtml, pillarHtml } from './band.ts'
import { layoutOf } from './page1.ts'
import { type BoardPerson, lifeOf } from './person.ts'
import { roomFor } from './room.ts'
import { DB } from './state.ts'
import { agesOf, cellTags, dbSsTx, dbStg, typeTag, unborn } from './words.ts'

/** How many years are side by side: as many before the middle one as after it. */
export function yearsWide(): number {
  const fit = roomFor(qnEn() ? 9 : 11)
  // Makes the number odd, so that there is a middle year: room for 11 gives 11, room for 10 gives
  // 9.
  return fit - 1 + (fit % 2)
}

/** The years: they stay while the cursor is among them. */
function dbWin(): number[] {
  const wide = yearsWide()
  // With nine years and the cursor at 2024 the row starts at 2020 and stays up to 2028; a step to
  // 2029 centres it again, from 2025. The start is kept in `DB.w0`, so the head and the bands,
  // which both call this, get the same years.
  if (DB.w0 === null || DB.cursor < DB.w0 || DB.cursor >= DB.w0 + wide) DB.w0 = DB.cursor - (wide - 1) / 2
  const first = DB.w0
  return Array.from({ length: wide }, (_, i) => first + i)
}

/** The ten god of a branch: that of its main hidden stem. */
export function dbSsZ(day: string, branch: string): ShiShen | '' {
  // Whatever is not a branch gives an empty string instead of a failing lookup.
  return isBranch(branch) ? shiShen(day, HIDDEN_STEMS[branch][0]!) : ''
}

/** The years and their pillars, which stay in sight. */
export function dbYHead(): Markup {
  const years = dbWin().map(year => {
    const now = year === DB.cursor
    // The tap is the same `dbYear` as in the ten years of the first page; `data-from` tells that
    // it came from the head.
    return html`<button class="${now && 'cur'}"${now && html` aria-current="true"`} tabindex="${now ? 0 : -1}" data-tap="dbYear" data-year="${year}" data-from="head"><small class="num">${year}</small><b>${pillarHtml(yearPillar(year))}</b></button>`
  })
  return html`<div class="db-yh wx" data-walk="1" style="--y:${yearsWide()}">${years}</div>`
}

export function dbPage2(): Markup {
  const years = dbWin()
  // `--y` equals the number set in `dbYHead`, which keeps the columns of the bands in step with
  // the years above them.
  return html`<div style="--y:${years.length}">${DB.people.map((person, i) => dbBand2(person, i, years))}${dbLegend()}</div>`
}

/**
 * The facts are worked out once per year and used for both the luck row and the cells. The name
 * gets an id with `db-m`, as `db-n` belongs to the first page, which is in the document at the
 * same time.
 */
function dbBand2(person: BoardPerson, i: number, years: readonly number[]): Markup {
  const day = person.gz[2]!.charAt(0)
  const facts = years.map(year => yearFacts(lifeOf(person), year))
  const natal = person.gz.map(
    pillar => html`<span>${isPillar(pillar) ? coloured(pillar) : html`<i class="none">—</i>`}</span>`,
  )
  const about = html`<span class="wx dm1">${qnT('日主 ', 'Day ')}<b>${coloured(day)}</b></span><span class="wx np">${natal}</span>`
  return html`<section class="db-band two k${'ABCDE'.charAt(i)}" role="group" aria-labelledby="db-m${i}">${headHtml(person, i, about, `db-m${i}`)}<div class="db-lr wx">${luckRow(facts)}</div><div class="db-cs" data-walk="1">${facts.map(fact => cell(person, i, fact))}</div></section>`
}

/** Years with the same luck pillar, or without one for the same reason, are one piece. */
function luckRow(facts: readonly YearFacts[]): Markup[] {
  // Only neighbours are joined. Steps 2, 2, 2, 3, 3, 3, 3, 3, 3 become pieces of three and six
  // columns; the spans add up to the number of years, so the row stays level with the cells.
  const pieces: YearFacts[][] = []
  for (const fact of facts) {
    const last = pieces[pieces.length - 1]
    if (last && last[0]!.step === fact.step) last.push(fact)
    else pieces.push([fact])
  }
  return pieces.map(piece => {
    // The first fact speaks for the whole piece, and its year lets `inLuck` see whether the pillar
    // begins there.
    const [{ step, luck, year }] = piece as [YearFacts]
    const now = luck !== null && piece.some(fact => fact.year === DB.cursor)
    return html`<span style="grid-column:span ${piece.length}" class="${now && 'cur'}">${luck ? inLuck(luck, year, piece.length) : whyNone(step, piece.length)}</span>`
  })
}

function inLuck({ g, a, y }: NonNullable<YearFacts['luck']>, year: number, wide: number): Markup {
  // A pillar that began before the first year in sight gets no sign: one from 2020 has none when
  // the row starts at 2022.
  const begins = y === year
  // Ages need three columns and a known starting age.
  const ages = wide >= 3 && a !== null && qnT(` 运 ${agesOf(a)}`, ` ${agesOf(a)}`)
  // In a single column the sign takes the room of one character, so only the stem is written
  // beside it.
  return html`${begins && html`<em>${qnT('交', '▸')}</em>`}<b>${coloured(begins && wide === 1 ? g.charAt(0) : g)}</b>${ages}`
}

/**
 * A missing birth time is told at any width; the other reasons need two columns, and a single one
 * stays blank.
 */
function whyNone(step: YearFacts['step'], wide: number): string {
  if (step === 'nob') return qnT('无出生时间', 'No birth time')
  if (wide < 2) return ''
  if (step === 'unborn') return unborn()
  return step === 'pre' ? qnT('未起运', 'Pre-luck') : '—'
}

function cell(person: BoardPerson, i: number, { year, gz, step, age, ofYear }: YearFacts): Markup {
  const day = person.gz[2]!.charAt(0)
  const now = year === DB.cursor
  // The chosen range covers ten years with both ends: from 2014 it marks 2014 to 2023, and only
  // for the person it was chosen for.
  const on = DB.rng?.who === i && year >= DB.rng.from && year <= DB.rng.from + 9
  // Stem above branch, as the legend says. The third line is left out from four people on, where
  // `layoutOf` gives 4.
  const gods = html`<span>${dbSsTx(shiShen(day, gz.charAt(0)))}</span><span>${dbSsTx(dbSsZ(day, gz.charAt(1)))}</span>${
    layoutOf(DB.people.length) < 4 && html`<span>${dbStg(diShi(day, gz.charAt(1)))}</span>`
  }${cellTags(ofYear)}`
  // An unborn year keeps its button with a dash, so later years do not slide into its column.
  // Without a birth time the age alone is missing.
  const content =
    step === 'unborn' ? html`<span>—</span>` : html`${step !== 'nob' && html`<small class="num">${age}</small>`}${gods}`
  return html`<button class="${now && 'cur'}${on && ' on'}${step === 'unborn' && ' dim'}"${now && html` aria-current="true"`} tabindex="${now ? 0 : -1}" data-tap="dbCellPop" data-i="${i}" data-year="${year}"><span class="sr">${year} ${gz}</span>${content}</button>`
}

/**
 * The English list also spells out the short names of the ten gods, which the Chinese one does not
 * need. Items with a tag are built with `html`, since a plain template string would turn the
 * markup into ordinary text.
 */
function dbLegend(): Markup {
  const [he, chong, bingling, benming] = [typeTag('he'), typeTag('chong'), typeTag('bingling'), typeTag('benming')]
  const items = qnEn()
    ? [
        'Ten Gods: top = year stem · bottom = branch main qi',
        'F Friend · RW Rob Wealth · EG Eating God · HO Hurting Officer · IW Indirect Wealth',
        'DW Direct Wealth · 7K Seven Killings · DO Direct Officer · IR Indirect Resource',
        html`DR Direct Resource · ${he} ${chong} Pun · Harm · Brk + natal pillar Y M D H`,
        html`${bingling} year = luck · ${benming} natal year branch · FuYin same · FanYin clashing pillar`,
      ]
    : [
        '十神：上 = 流年干 · 下 = 支本气',
        html`${he} ${chong} +原局柱位`,
        html`${bingling} 岁运并临`,
        html`${benming} 值太岁`,
      ]
  return html`<p class="db-lg">${items.map(item => html`<span>${item}</span>`)}</p>`
}
