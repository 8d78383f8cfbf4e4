/** The bar below the board: a rail over everybody's years, arrows, the year itself, and who changes luck next. */
import { html, type Markup } from '../base/html.ts'
import { yearPillar } from '../calendar/ganzhi.ts'
import { coloured } from '../chart/pillar_markup.ts'
import { hasYears } from '../engine/match/year_facts.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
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
export function railLines(range: readonly [number, number]): Markup {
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

export function dbYbar(range: readonly [number, number]): Markup {
  const { people, cursor } = DB
  const gz = yearPillar(cursor)
  const next = lives().flatMap(({ key, life }) => {
    const change = life.luck.find(({ y }) => y !== null && y > cursor)
    return change ? [html`<span class="k${key}"><b>${key}</b>${change.y}</span>`] : []
  })
  return html`<div id="db-rail" role="slider" tabindex="0" aria-label="${qnT('年份游标', 'Year cursor')}" aria-valuemin="${range[0]}" aria-valuemax="${range[1]}" aria-valuenow="${cursor}" aria-valuetext="${cursor} ${gz}" style="height:${4 + 4 * Math.max(4, people.length)}px"><div id="db-lines" data-own></div>${chosenYears(range)}<em style="left:${place(cursor + 0.5, range)}"></em></div>
<div class="yr"><button class="tap" data-step="-1" data-tap="dbStepY" aria-label="${qnT('上一年', 'Previous year')}">${icon('back')}</button><button class="yb" data-tap="dbYearWheel" aria-label="${qnT('选择年份', 'Choose a year')} ${cursor} ${gz}"><b class="num">${cursor}</b><span class="wx">${coloured(gz)}</span></button><button class="tap" data-step="1" data-tap="dbStepY" aria-label="${qnT('下一年', 'Next year')}">${icon('go')}</button>${
    cursor === dbNowY()
      ? html`<span class="now">${qnT('今年', 'This year')}</span>`
      : html`<button class="now" data-tap="dbYear" data-year="${dbNowY()}">${qnT('回今年', 'Back to now')}</button>`
  }${next.length > 0 && html`<p class="nx"><small>${qnT('下次交运', 'Next luck change')}</small><span class="num">${next}</span></p>`}</div>`
}
