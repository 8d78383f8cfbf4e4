/**
 * Draws the board in place. While the year moves, only what is in sight follows it; the rest is drawn once it rests, or as soon
 * as it is asked for.
 */
import { all, byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { yearFacts } from '../engine/match/year_facts.ts'
import { qnRaw } from '../i18n/raw.ts'
import { patch } from '../shell/patch.ts'
import { qwTrack } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { yearWheel } from './figure.ts'
import { orderList } from './order.ts'
import { dbPage1, layoutOf } from './page1.ts'
import { drawYear1 } from './page1_year.ts'
import { dbPage2, dbYHead } from './page2.ts'
import { lifeOf } from './person.ts'
import { measureRoom } from './room.ts'
import { DB } from './state.ts'
import { saidYear } from './words.ts'
import { drawYearBar, railRange } from './year_bar.ts'

export const SCREEN = 'screen-duibi'
export const dbActive = (): boolean => activeScreen() === SCREEN

/** Whether the years can be looked at side by side. */
export const hasPage2 = (): boolean => DB.people.length > 1 && !DB.edit

/** The rail as it was when it was pressed. */
let rail: readonly [number, number] | undefined
export function holdRail(range?: readonly [number, number]): void {
  rail = range
}

/** Whether the first page stands there, but for what follows the year. */
let drawn = false
let counted = 0
let rest = 0

/** Draws all of it. */
export function dbRender(): void {
  const { people } = DB
  if (!hasPage2()) DB.page = 0
  measureRoom()
  const screen = byId(SCREEN)!
  for (const n of [2, 3, 4]) screen.classList.toggle(`n${n}`, layoutOf(people.length) === n)
  screen.classList.toggle('db-5', people.length === 5)
  if (people.length > 1 && people.length !== counted) qwTrack.feature(`duibi_run_${people.length}`)
  counted = people.length
  dbSegSync()
  drawn = false
  drawYear()
}

/** The year was moved: what is in sight shows it at once. */
export function drawYear(): void {
  drawPage(DB.page)
  clearTimeout(rest)
  rest = window.setTimeout(drawRest, 160)
}

/** Draws what waits for the year to rest. */
export function drawRest(): void {
  clearTimeout(rest)
  rest = 0
  drawPage(DB.page ? 0 : 1)
  patch(byId('db-fig')!, html`${!DB.edit && yearWheel()}`)
  tell()
}

/** What is drawn later is there before the pages move. */
export function drawBeforeMove(): void {
  if (rest) drawRest()
}

function drawPage(page: 0 | 1): void {
  const bar = byId('db-yb')!
  bar.hidden = !DB.people.length
  if (page === DB.page) drawYearBar(bar, rail ?? railRange())
  if (page === 0) {
    const p1 = byId('db-p1')!
    // while only the year moves, most of the page stays
    if (!drawn) {
      patch(p1, DB.edit ? orderList() : dbPage1())
      drawn = true
      unfit()
    }
    drawYear1(p1)
    if (DB.page === 0) dbFit()
  } else {
    const there = hasPage2()
    patch(byId('db-years')!, html`${there && dbYHead()}`)
    patch(byId('db-p2')!, html`${there && dbPage2()}`)
  }
}

/** The buttons of the pages, and which of them is seen. */
export function dbSegSync(): void {
  byId('db-pages')!.dataset.page = String(DB.page)
  all<HTMLButtonElement>('#db-seg button').forEach((button, page) => {
    const on = page === DB.page
    button.classList.toggle('on', on)
    button.setAttribute('aria-selected', String(on))
    button.disabled = page === 1 && !hasPage2()
  })
}

/** The room in px that the number of what is left out needs, with its margins. */
const NUMBER = 28

/** Tags that find no room in their row become a number. */
function dbFit(): void {
  if (!dbActive()) return
  const rows = all('#db-p1 .rr > span:last-child')
  const cuts = rows.map(row => {
    const tags = all('.tg', row)
    // what was fitted before stays so until its tags change
    if (tags.length < 2 || row.querySelector('.left')) return 0
    const { right, bottom } = row.parentElement!.getBoundingClientRect()
    const boxes = tags.map(tag => tag.getBoundingClientRect())
    const fits = (box: DOMRect, room: number) => box.right <= right - room + 1 && box.bottom <= bottom + 1
    if (boxes.every(box => fits(box, 0))) return 0
    let seen = boxes.length - 1
    while (seen > 1 && !fits(boxes[seen - 1]!, NUMBER)) seen--
    return seen
  })
  rows.forEach((row, n) => {
    const seen = cuts[n]!
    if (!seen) return
    const tags = all('.tg', row)
    for (const tag of tags.slice(seen)) tag.hidden = true
    row.insertAdjacentHTML('beforeend', `<span class="tg no left">+${tags.length - seen}</span>`)
  })
}

/** Shows all tags again: their rows may have more room now, or less. */
function unfit(): void {
  for (const number of all('#db-p1 .rr .left')) number.remove()
  for (const tag of all('#db-p1 .rr [hidden]')) tag.hidden = false
}

/** Whoever hears the page learns what the year is for everybody. */
function tell(): void {
  const people = dbActive() && !DB.edit ? DB.people : []
  const told = people.map(person => {
    const [before, after] = saidYear(yearFacts(lifeOf(person), DB.cursor))
    return html`<p>${before}${qnRaw(person.name)}${after}</p>`
  })
  patch(byId('db-told')!, html`${told}`)
}
