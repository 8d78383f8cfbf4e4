/** The bar below the board: a rail over everybody's years, arrows, the year itself, and who changes luck next. */
import { html, type Markup } from '../base/html.ts'
import { yearPillar } from '../calendar/pillars.ts'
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

export function dbYbar([from, to]: readonly [number, number] = railRange()): Markup {
  const { people, cursor, rng } = DB
  const at = (year: number) => `${Number((((year - from) / (to - from)) * 100).toFixed(2))}%`
  const lives = people
    .map((person, i) => ({ key: DB_KEYS[i]!, life: lifeOf(person) }))
    .filter(({ life }) => hasYears(life))
  const lines = lives.map(({ key, life }, c) => {
    const starts = life.luck.flatMap(({ y }) => (y !== null && y >= from && y <= to ? [y] : []))
    return html`<i class="k${key}" style="top:${3 + 4 * c}px;left:${at(Math.max(life.born!, from))}"></i>${starts.map(
      year => html`<u class="k${key}" style="top:${2 + 4 * c}px;left:${at(year)}"></u>`,
    )}`
  })
  const chosen =
    rng &&
    html`<s style="left:${at(Math.max(rng.from, from))};width:${Math.max(0, (Math.min(rng.from + 10, to) - Math.max(rng.from, from)) / (to - from)) * 100}%"></s>`
  const gz = yearPillar(cursor)
  const now = cursor === dbNowY()
  const next = lives.flatMap(({ key, life }) => {
    const change = life.luck.find(({ y }) => y !== null && y > cursor)
    return change ? [html`<span class="k${key}"><b>${key}</b>${change.y}</span>`] : []
  })
  return html`<div id="db-rail" role="slider" tabindex="0" aria-label="${qnT('年份游标', 'Year cursor')}" aria-valuemin="${from}" aria-valuemax="${to}" aria-valuenow="${cursor}" aria-valuetext="${cursor} ${gz}" style="height:${4 + 4 * Math.max(4, people.length)}px">${chosen}${lines}<em style="left:${at(cursor + 0.5)}"></em></div>
<div class="yr"><button class="tap" data-step="-1" data-tap="dbStepY" aria-label="${qnT('上一年', 'Previous year')}">${icon('back')}</button><button class="yb" data-tap="dbYearWheel" aria-label="${qnT('选择年份', 'Choose a year')} ${cursor} ${gz}"><b class="num">${cursor}</b><span class="wx">${coloured(gz)}</span></button><button class="tap" data-step="1" data-tap="dbStepY" aria-label="${qnT('下一年', 'Next year')}">${icon('go')}</button>${
    now
      ? html`<span class="now">${qnT('今年', 'This year')}</span>`
      : html`<button class="now" data-tap="dbYear" data-year="${dbNowY()}" data-from="now">${qnT('回今年', 'Back to now')}</button>`
  }${next.length > 0 && html`<p class="nx"><small>${qnT('下次交运', 'Next luck change')}</small><span class="num">${next}</span></p>`}</div>`
}
