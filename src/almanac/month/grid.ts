/** The days of a month in weeks from Sunday to Saturday, with what is printed under each. */
import { html, type Markup } from '../../base/html.ts'
import { isGoodFor, termOn } from '../../calendar/almanac/day.ts'
import { lunarFestival, solarFestival } from '../../calendar/almanac/festivals.ts'
import { addDays, type Day, lastOfMonth, sameDay, weekday, weekdayName } from '../../calendar/dates.ts'
import { dayName, type LunarDate, lunarOf, monthName } from '../../calendar/lunar.ts'
import { termEn } from '../../calendar/terms.ts'
import { EN_MONTHS, EN_WD } from '../../i18n/en_names.ts'
import { qnT } from '../../i18n/lang.ts'
import { hlHolOn } from '../holidays/holidays.ts'

export interface MonthView {
  selected: Day
  today: Day
  /** The activity whose days are marked; empty for none. */
  ji: string
}

/** The cells of a month, and how many of its days are good for the activity that is looked for. */
export function hlCalHTML(y: number, m: number, view: MonthView): { html: Markup; hits: number } {
  const before = weekday({ y, m, d: 1 })
  const weeks = Math.ceil((before + lastOfMonth(y, m)) / 7)
  let hits = 0
  const cells = Array.from({ length: weeks * 7 }, (_, i) => {
    const day = addDays({ y, m, d: 1 }, i - before)
    const inside = day.m === m
    const hit = inside && view.ji !== '' && isGoodFor(view.ji, day.y, day.m, day.d)
    if (hit) hits++
    return cell(day, inside, hit, i % 7 === 0 || i % 7 === 6, view)
  })
  return { html: html`${cells}`, hits }
}

function cell(day: Day, inside: boolean, hit: boolean, weekend: boolean, { selected, today, ji }: MonthView): Markup {
  const { y, m, d } = day
  const { t, c } = hlCellSub(day, lunarOf(y, m, d))
  const [holiday] = inside ? hlHolOn(y, m, d) : []
  const badge =
    holiday && (holiday.off ? html`<sup>${qnT('休', 'Off')}</sup>` : html`<sup class="work">${qnT('班', 'Work')}</sup>`)
  const chosen = sameDay(day, selected)
  const now = sameDay(day, today)
  const week = weekdayName(day)
  const marks = [!inside && 'out', weekend && 'we', hit && 'hit', now && 'today', chosen && 'sel'].filter(Boolean)
  return html`<button class="${marks.join(' ')}" data-tap="hlSelect" data-d="${y}-${m}-${d}"${chosen && html` aria-pressed="true"`}${now && html` aria-current="date"`}><span class="sr">${qnT(`${m}月${d}日 星期${week} `, `${EN_MONTHS[m - 1]} ${d}, ${EN_WD[week]} `)}</span>${badge}<b aria-hidden="true">${d}</b><small class="${c}">${t}</small>${hit && html`<span class="sr"> ${qnT(`宜${ji}`, 'favourable')}</span>`}</button>`
}

/** What stands under a day, and whether it is a festival, a term or a month's beginning, or just a day. */
function hlCellSub(day: Day, lunar: LunarDate): { t: string; c: 'fs' | 'jq' | '' } {
  const festival = lunarFestival(lunar)
  if (festival) return { t: festival.slice(0, 4), c: 'fs' }
  const term = termOn(day.y, day.m, day.d)
  // its longest words may be parted
  if (term) return { t: qnT(term.name, termEn(term.name).replace(/(Awak|Bright)/, '$1\u00ad')), c: 'jq' }
  const solar = solarFestival(day)
  if (solar) return { t: solar.slice(0, 4), c: 'fs' }
  if (lunar.day !== 1) return { t: qnT(dayName(lunar.day), String(lunar.day)), c: '' }
  const name = qnT(monthName(lunar.month, lunar.leap), `${lunar.leap ? 'Leap ' : 'Month '}${lunar.month}`)
  return { t: qnT(`${name}月`, name), c: 'jq' }
}
