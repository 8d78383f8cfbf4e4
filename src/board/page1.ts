/**
 * The first page: pillars and luck of everybody, in columns that all share. Here stands what holds in every year; what follows
 * the cursor (`data-own`) is drawn by `page1_year.ts`.
 */
import { html, type Markup } from '../base/html.ts'
import { isPillar } from '../chart/pillar_markup.ts'
import { agesNote } from '../chart/result/pillar_table.ts'
import { gzPillarCol } from '../engine/birth_chart.ts'
import { xunKong } from '../engine/cycle.ts'
import { QN_WX, QN_WX_EN, shiShen, WX_VAR, type Wx, wxColor, wxOf } from '../engine/elements.ts'
import { hasYears, type Life, type YearFacts, yearFacts } from '../engine/match/year_facts.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { headHtml, pillarLine } from './band.ts'
import { type BoardPerson, lifeOf } from './person.ts'
import { roomFor } from './room.ts'
import { DB, DB_KEYS, DB_MAX, DB_Y1 } from './state.ts'
import { dbAgeTx, dbNy, dbQyTx, dbSsTx, dbStg } from './words.ts'

/** How much is shown of each: everything of two people, less of three, the least of four and five. */
export type Layout = 2 | 3 | 4
export const layoutOf = (people: number): Layout => (people <= 2 ? 2 : people === 3 ? 3 : 4)

export function dbPage1(): Markup {
  const { people } = DB
  const add = (label: string, cls = '') =>
    html`<button class="btn wide ${cls}" data-tap="dbPick">${icon('plus')}${label}</button>`
  const [first, second] = [qnT('选第一位', 'Choose the first person'), qnT('选第二位', 'Choose the second person')]
  if (!people.length) {
    const lead = qnT(
      `选 2–${DB_MAX} 位，拨一个年份，所有人一起跳`,
      `Pick 2–${DB_MAX} people to see their luck side by side; move one year, all jump`,
    )
    return html`<p class="db-lead">${lead}</p>${add(first, 'big')}${add(second, 'big')}`
  }
  const layout = layoutOf(people.length)
  const more =
    people.length === 1
      ? html`<p class="note db-one">${qnT('再选一位才能对比', 'Add one more person to compare')}</p>${add(second)}`
      : people.length < DB_MAX && add(qnT(`加一位（最多 ${DB_MAX} 位）`, `Add a person (up to ${DB_MAX})`), 'more')
  return html`${dbColH(layout)}${people.map((person, i) => dbBand1(person, i, layout))}${more}${people.some(person => hasYears(lifeOf(person))) && html`<p class="note foot">${agesNote()}</p>`}`
}

/** The heads of the columns, the year, and the way to the second page. */
function dbColH(layout: Layout): Markup {
  const heads = qnT(['年', '月', '日', '时'], ['Yr', 'Mo', 'Day', 'Hr']).map(head => html`<span>${head}</span>`)
  const about = layout === 2 ? qnT('关系', '') : qnT('岁运对原局', 'vs natal')
  const way = layout === 2 ? qnT('流年 ›', 'Years ›') : qnT('左滑看流年 ›', 'Swipe for years ›')
  return html`<div class="db-col"><div class="db-ps">${heads}<i class="sep"></i><span class="l">${qnT('运', 'Luck')}</span><span class="y">${qnT('岁', 'Year')}</span></div><p><b class="num" data-own></b> ${about}${
    DB.people.length > 1 && html`<button data-tap="dbGoPage" data-page="1">${way}</button>`
  }</p></div>`
}

function dbBand1(person: BoardPerson, i: number, layout: Layout): Markup {
  const born = layout === 2 ? [person.date || person.by, person.tm].filter(Boolean).join(' ') : person.by
  const about = hasYears(lifeOf(person))
    ? html`<span class="num">${born} · <b class="age" data-own></b></span>${layout !== 2 && person.qy && html`<span class="qy num">${dbQyTx(person)}</span>`}`
    : html`<span class="num">${qnT('无出生时间', 'No birth time')}</span>`
  const rel = (cls: string) =>
    html`<button class="${cls}" tabindex="-1" data-tap="dbRelPop" data-i="${i}" data-own></button>`
  const row = (cls: string, sign: string) =>
    html`<button class="rr" tabindex="-1" data-tap="dbRelPop" data-i="${i}"><em class="${cls}">${sign}</em><span data-own></span></button>`
  return html`<section class="db-band k${DB_KEYS[i]}" role="group" aria-labelledby="db-n${i}">${headHtml(person, i, about)}<div class="db-row wx" data-walk="1"><div class="db-ps">${natal(person, i, layout)}<i class="sep"></i>${rel('luck')}${rel('year')}</div><div class="rz">${layout === 2 && factsBlock(person)}${row('y', qnT('岁', 'Y'))}${row('l', qnT('运', 'L'))}</div></div>${dbDyStrip(person, i, layout)}${layout === 2 && html`<div class="db-yrs wx" data-own></div>`}</section>`
}

/** A pillar with what stands above and below it. */
export function column(day: string, pillar: string, head: string, layout: Layout): Markup {
  return html`${head}${pillarLine(pillar)}${layout < 4 && below(day, pillar, layout)}`
}

function below(day: string, pillar: string, layout: Layout): Markup {
  const { hide, hideStar, xingYun, nayin } = gzPillarCol(day, pillar.charAt(0), pillar.charAt(1))
  const hidden = hide.map(
    (stem, n) => html`<span><em style="color:${wxColor(stem)}">${stem}</em>${dbSsTx(hideStar[n]!)}</span>`,
  )
  return html`<span class="hs">${hidden}</span>${
    layout === 2 && html`<small class="st">${dbStg(xingYun)}</small><small class="st">${dbNy(nayin)}</small>`
  }`
}

function natal(person: BoardPerson, i: number, layout: Layout): Markup[] {
  const day = person.gz[2]!.charAt(0)
  const self = qnT(person.gender ? '元男' : '元女', 'Self')
  const names = qnT(['年柱', '月柱', '日柱', '时柱'], ['Year pillar', 'Month pillar', 'Day pillar', 'Hour pillar'])
  return person.gz.map((pillar, at) => {
    const none = html`<i class="none">—</i>`
    if (!isPillar(pillar)) return html`<span><small></small><b>${none}${none}</b></span>`
    const head = at === 2 ? self : dbSsTx(shiShen(day, pillar.charAt(0)))
    return html`<button tabindex="${at ? -1 : 0}" data-tap="dbPillarPop" data-i="${i}" data-at="${at}" aria-label="${names[at]} ${pillar}">${column(day, pillar, head, layout)}</button>`
  })
}

/** When luck begins, the void branches, and how often each element occurs. */
function factsBlock(person: BoardPerson): Markup {
  const start = dbQyTx(person)
  const [, , day = ''] = person.gz
  const count = (wx: Wx) => Array.from(person.gz.join('')).filter(char => wxOf(char) === wx).length
  const elements = QN_WX.map(
    wx =>
      html`<span class="${!count(wx) && 'zero'}"><i style="color:${WX_VAR[wx]}">${qnT<string>(wx, QN_WX_EN[wx].slice(0, 2))}</i>${count(wx)}</span>`,
  )
  return html`<p class="fx">${start && html`${start}<br>`}${qnT('空亡 ', 'Void ')}<b>${xunKong(day.charAt(0), day.charAt(1))}</b><br><span class="els num">${elements}</span></p>`
}

/** How many luck pillars are in sight. */
export const luckWide = (layout: Layout): number => roomFor(layout === 2 ? 10 : 8)

/**
 * By how many places the luck pillars of somebody are moved in a year, and which of them are then in sight: the year stands at
 * the same place for everybody.
 */
export function luckShift({ luck }: Life, { year, step }: YearFacts, layout: Layout) {
  const wide = luckWide(layout)
  const runs = typeof step === 'number'
  const past = runs ? (year - luck[step]!.y! + 0.5) / 10 : 0
  const shift = runs ? 1.5 - step - past : step === 'beyond' ? Math.min(0, wide - luck.length) : 0
  return { runs, shift, inSight: (at: number) => at + shift > -1 && at + shift < wide }
}

/** The luck pillars of a life, as far as years can be looked at. Those out of sight are filled when the year moves there. */
function dbDyStrip(person: BoardPerson, i: number, layout: Layout): Markup {
  const life = lifeOf(person)
  const wide = luckWide(layout)
  const reached = life.luck.filter(({ y }) => y === null || y <= DB_Y1).length
  const { inSight } = luckShift(life, yearFacts(life, DB.cursor), layout)
  const places = life.luck.slice(0, Math.max(reached, wide + 1)).map((_, at) => {
    const cell = inSight(at) && luckCell(person, at, layout)
    return html`<button class="out" tabindex="-1" data-tap="dbDyTap" data-i="${i}" data-at="${at}">${cell}</button>`
  })
  return html`<div class="db-dy wx" style="--n:${wide}"><div data-walk="1">${places}</div><u></u></div>`
}

/** One of them, in few elements, for there are many. In English only the one in force has room for the word. */
export function luckCell(person: BoardPerson, at: number, layout: Layout): Markup {
  const life = lifeOf(person)
  const { g, a, y } = life.luck[at]!
  const dated = hasYears(life)
  const god = layout < 4 && html`<small>${dbSsTx(shiShen(person.gz[2]!.charAt(0), g.charAt(0)))}</small>`
  return html`${dated && qnT<Markup | string>(dbAgeTx(a), html`<i>age </i>${a}`)}${pillarLine(g)}${god}${dated && y}`
}
