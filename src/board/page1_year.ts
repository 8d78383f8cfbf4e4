/** What on the first page follows the year: it is drawn with every picture while a finger moves the year. */
import { all, markCurrent } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { yearPillar } from '../calendar/ganzhi.ts'
import { shiShen } from '../engine/elements.ts'
import { type Fact, type YearFacts, yearFacts } from '../engine/match/year_facts.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { pillarHtml } from './band.ts'
import { draw } from './live.ts'
import { column, type Layout, layoutOf, luckCell, luckShift, luckWide } from './page1.ts'
import { type BoardPerson, lifeOf } from './person.ts'
import { DB } from './state.ts'
import { dbAgeTx, dbSsTx, firstTag, lookOf, mergedTags, noTag, tag, unborn } from './words.ts'

/**
 * Writes the attribute only when the text differs, since this runs with every picture and even an
 * equal write counts as a change to the page.
 */
function label(part: Element, text: string): void {
  if (part.getAttribute('aria-label') !== text) part.setAttribute('aria-label', text)
}

/** Brings the page to the year of the cursor. */
export function drawYear1(page: HTMLElement): void {
  const layout = layoutOf(DB.people.length)
  draw(page.querySelector('.db-col .num'), String(DB.cursor))
  // Bands and people are paired by index alone, so the page must have been built by `dbPage1` for
  // the present people; a band without a person is skipped.
  all('.db-band', page).forEach((band, i) => {
    const person = DB.people[i]
    if (person) drawBand(band, person, i, layout)
  })
}

/**
 * Works out the facts of the cursor's year once and gives the same result to the pillars, the
 * tags, the luck strip and the list of ten years, so they cannot disagree.
 */
function drawBand(band: HTMLElement, person: BoardPerson, i: number, layout: Layout): void {
  const facts = yearFacts(lifeOf(person), DB.cursor)
  const { gz, luck, step, age, ofYear, ofLuck } = facts
  const day = person.gz[2]!.charAt(0)
  band.classList.toggle('dim', step === 'unborn')
  // Somebody without years has no `.age` in the band; `draw` accepts the null.
  draw(band.querySelector('.age'), step === 'unborn' ? unborn() : dbAgeTx(age))
  // The search stays inside `.db-ps` because the cells of the luck strip carry `data-at` too. A
  // missing pillar is a span without it and is never marked.
  for (const pillar of all('[data-at]', band.querySelector('.db-ps')!)) {
    const look = hit(ofYear, Number(pillar.dataset.at))
    if (pillar.className !== look) pillar.className = look
  }

  // Both lists rely on the order in which `dbBand1` writes them: luck before year among the
  // columns, but year before luck in the rows below.
  const [inLuck, inYear] = all('.db-ps > [data-tap="dbRelPop"]', band)
  const [yearRow, luckRow] = all('.rr > span', band)
  const god = (pillar: string) => dbSsTx(shiShen(day, pillar.charAt(0)))
  const none = step === 'pre' ? qwL3('未起运', 'Pre-luck') : '—'
  label(inLuck!, `${qwL3('大运', 'Luck')} ${luck?.g ?? none}`)
  label(inYear!, `${qwL3('流年', 'Year')} ${gz}`)
  draw(inLuck, luck ? column(day, luck.g, god(luck.g), layout) : html`<span class="word">${none}</span>`)
  draw(inYear, column(day, gz, god(gz), layout))
  const tags = (told: readonly Fact[]) => {
    // Before birth the facts are dropped, so both rows show the sign for no tags.
    const merged = step === 'unborn' ? [] : mergedTags(told)
    return merged.length ? html`${merged.map(({ look, text }) => tag(look, text))}` : noTag()
  }
  draw(yearRow, tags(ofYear))
  draw(luckRow, tags(ofLuck))
  moveStrip(band, person, i, facts, layout)
  if (layout === 2) draw(band.querySelector('.db-yrs'), luckYears(person, facts))
}

/** The ground of a pillar that the year touches. */
function hit(facts: readonly Fact[], at: number): string {
  // When several facts touch the same pillar, the first in the list gives the look.
  const fact = facts.find(other => other.at === at)
  return fact ? `hit ${lookOf(fact)}` : ''
}

/** Moves the luck pillars to the year. Only those in sight can be reached. */
function moveStrip(band: HTMLElement, person: BoardPerson, i: number, facts: YearFacts, layout: Layout): void {
  const life = lifeOf(person)
  const { runs, shift, inSight } = luckShift(life, facts, layout)
  const strip = band.querySelector<HTMLElement>('.db-dy')!
  const cells = strip.firstElementChild as HTMLElement
  // `shift` counts places, and the transform wants a percentage of the moved element's width: with
  // ten places in sight, -1.95 becomes -19.50%.
  cells.style.transform = `translateX(${((shift * 100) / luckWide(layout)).toFixed(2)}%)`
  strip.classList.toggle('runs', runs)
  const { rng } = DB
  // With no pillar in force, before luck begins for instance, the tab key stops at the first cell
  // in sight.
  const stop = typeof facts.step === 'number' ? facts.step : life.luck.findIndex((_, at) => inSight(at))
  Array.from(cells.children).forEach((cell, at) => {
    // Stands before the early return below, because a cell can become the stop without its class
    // changing.
    setStop(cell as HTMLElement, at === stop)
    const on = rng?.who === i && rng.from === life.luck[at]!.y
    const seen = inSight(at)
    const look = [at === facts.step && 'cur', on && 'on', !seen && 'out'].filter(Boolean).join(' ')
    // The class holds both `cur` and `out`, so an equal class means that filling the cell and
    // marking it as current can be skipped as well.
    if (cell.className === look) return
    cell.className = look
    // A cell is filled once, when it first comes into sight; what `luckCell` writes does not
    // depend on the cursor.
    if (seen && !cell.firstChild) setHtml(cell, luckCell(person, at, layout))
    markCurrent(cell, at === facts.step)
  })
}

/** Of each row of buttons the tab key stops at one. */
function setStop(cell: HTMLElement, stop: boolean): void {
  const index = stop ? 0 : -1
  if (cell.tabIndex !== index) cell.tabIndex = index
}

/** The ten years of the luck pillar in force. */
function luckYears(person: BoardPerson, { luck }: YearFacts): Markup {
  // Without a luck pillar or a known first year there is nothing to count from, and the block
  // becomes empty.
  if (!luck?.y) return html``
  const { g, y: from } = luck
  const day = person.gz[2]!.charAt(0)
  // A pillar from 1994 gives 1994 to 2003. Facts are worked out anew for each of these years, as
  // those passed in belong to the cursor's year alone.
  const years = Array.from({ length: 10 }, (_, n) => {
    const year = from + n
    const gz = yearPillar(year)
    const now = year === DB.cursor
    const { ofYear } = yearFacts(lifeOf(person), year)
    return html`<button class="${now && 'cur'}"${now && html` aria-current="true"`} tabindex="${now ? 0 : -1}" data-tap="dbYear" data-year="${year}"><small class="num">${year}</small><b>${pillarHtml(gz)}</b><small>${dbSsTx(shiShen(day, gz.charAt(0)))}</small>${firstTag(ofYear)}</button>`
  })
  const pillar = html`<b>${pillarHtml(g)}</b>`
  const head = qnT(
    html`本运流年 · ${pillar}运 ${from}–${from + 9}`,
    html`Years in this luck · ${pillar} ${from}–${from + 9}`,
  )
  return html`<p><em>${head}</em><span>${qnT('点一年 = 移动游标', 'Tap a year to move the cursor')}</span></p><div data-walk="1">${years}</div>`
}
