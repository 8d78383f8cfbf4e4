/** The bar below the board: a rail over everybody's years, arrows, the year itself, and who changes luck next. */
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { yearPillar } from '../calendar/ganzhi.ts'
import { coloured } from '../chart/pillar_markup.ts'
import { hasYears } from '../engine/match/year_facts.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { patch } from '../shell/patch.ts'
import { draw } from './live.ts'
import { lifeOf } from './person.ts'
import { DB, DB_KEYS, dbNowY } from './state.ts'

/** The years that the rail spans. They stay while it is dragged. */
export function railRange(): readonly [from: number, to: number] {
  const born = DB.people.filter(person => hasYears(lifeOf(person))).map(({ by }) => by!)
  const from = Math.min(born.length ? Math.min(...born) : DB.cursor - 50, DB.cursor - 5)
  return [from, Math.max(from + 100, DB.cursor + 5)]
}

const place = (year: number, [from, to]: readonly [number, number]) =>
  `${Number((((year - from) / (to - from)) * 100).toFixed(2))}%`

/** Those whose years are known, with their letters. */
const lives = () =>
  DB.people.map((person, i) => ({ key: DB_KEYS[i]!, life: lifeOf(person) })).filter(({ life }) => hasYears(life))

/** A line for each life, with a mark where luck changes. */
function railLines(range: readonly [number, number]): Markup {
  const [from, to] = range
  return html`${lives().map(({ key, life }, c) => {
    const starts = life.luck.flatMap(({ y }) => (y !== null && y >= from && y <= to ? [y] : []))
    return html`<i class="k${key}" style="top:${3 + 4 * c}px;left:${place(Math.max(life.born!, from), range)}"></i>${starts.map(
      year => html`<u class="k${key}" style="top:${2 + 4 * c}px;left:${place(year, range)}"></u>`,
    )}`
  })}`
}

/** The ten years of the luck pillar that was tapped. */
function chosenYears(range: readonly [number, number]): Markup | null {
  if (!DB.rng) return null
  const [from, to] = [Math.max(DB.rng.from, range[0]), Math.min(DB.rng.from + 10, range[1])]
  return html`<s style="left:${place(from, range)};width:${place(range[0] + Math.max(0, to - from), range)}"></s>`
}

/** The bar, but for what follows the year. */
function dbYbar([from, to]: readonly [number, number], changes: boolean): Markup {
  const { people, cursor } = DB
  return html`<div id="db-rail" role="slider" tabindex="0" aria-label="${qnT('年份游标', 'Year cursor')}" aria-valuemin="${from}" aria-valuemax="${to}" style="height:${4 + 4 * Math.max(4, people.length)}px"><div id="db-lines" data-own></div>${chosenYears([from, to])}<em></em></div>
<div class="yr"><button class="tap" data-step="-1" data-tap="dbStepY" aria-label="${qnT('上一年', 'Previous year')}">${icon('back')}</button><button class="yb" data-tap="dbYearWheel"><b class="num" data-own></b><span class="wx" data-own></span></button><button class="tap" data-step="1" data-tap="dbStepY" aria-label="${qnT('下一年', 'Next year')}">${icon('go')}</button>${
    cursor === dbNowY()
      ? html`<span class="now">${qnT('今年', 'This year')}</span>`
      : html`<button class="now" data-tap="dbYear" data-year="${dbNowY()}">${qnT('回今年', 'Back to now')}</button>`
  }${changes && html`<p class="nx"><small>${qnT('下次交运', 'Next luck change')}</small><span class="num" data-own></span></p>`}</div>`
}

/** What the bar was when it was drawn as a whole: while a finger moves the year, hardly anything in it changes. */
let whole = ''

export function drawYearBar(bar: HTMLElement, range: readonly [number, number]): void {
  const { people, cursor } = DB
  const next = lives().flatMap(({ key, life }) => {
    const change = life.luck.find(({ y }) => y !== null && y > cursor)
    return change ? [html`<span class="k${key}"><b>${key}</b>${change.y}</span>`] : []
  })
  const markup = html`${people.length > 0 && dbYbar(range, next.length > 0)}`
  if (!bar.firstChild || markup.toString() !== whole) patch(bar, markup)
  whole = markup.toString()
  const rail = byId('db-rail')
  if (!rail) return
  const gz = yearPillar(cursor)
  rail.setAttribute('aria-valuenow', String(cursor))
  rail.setAttribute('aria-valuetext', `${cursor} ${gz}`)
  rail.querySelector('em')!.style.left = place(cursor + 0.5, range)
  draw(byId('db-lines'), railLines(range))
  const year = bar.querySelector('.yb')!
  year.setAttribute('aria-label', `${qwL3('选择年份', 'Choose a year')} ${cursor} ${gz}`)
  draw(year.firstElementChild, String(cursor))
  draw(year.lastElementChild, html`${coloured(gz)}`)
  draw(bar.querySelector('.nx .num'), html`${next}`)
}
