/** The almanac's calendar: which month is shown, which day is selected, and what they are looked through for. */
import { actions } from '../../base/actions.ts'
import { all, byId, markPressed } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { oneStop } from '../../base/walk.ts'
import { addMonths, type Day, lastOfMonth, localDay, sameDay } from '../../calendar/dates.ts'
import { wheelOpen, wsDefer } from '../../chart/wheel/wheel.ts'
import { EN_MONTHS, EN_WD } from '../../i18n/en_names.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { modules } from '../../shell/ports.ts'
import { hlCalHTML, type MonthView } from './grid.ts'
import { hlMonthAnim, hlSwFin, hlSwSync, type Step, startPager } from './pager.ts'

/** What days can be looked through for. */
export const HL_JI: readonly string[] = '嫁娶 纳采 开市 交易 动土 修造 入宅 移徙 安床 出行 祭祀 祈福 安葬 栽种'.split(
  ' ',
)

/** The years that the calendar shows. */
export const YEARS = { from: 1900, to: 2099 }

type Month = Pick<Day, 'y' | 'm'>

let selected: Day = localDay()
let shown: Month = selected
/** The day that is marked as today. */
let marked = selected
let ji = ''
/** Draws what the selected day is about. */
let drawDay: (day: Day) => void

export const selectedDay = (): Day => selected

const view = (): MonthView => ({ selected, today: marked, ji })

/** The calendar's panel. */
export function monthPanel(): Markup {
  const chip = (value: string) =>
    html`<button class="chip" data-tap="hlJiSet" data-v="${value}" aria-pressed="false">${value || '全部'}</button>`
  const years = Array.from({ length: YEARS.to - YEARS.from + 1 }, (_, i) => YEARS.from + i)
  const option = (n: number, text: string) => html`<option value="${n}">${text}</option>`
  return html`<div>
    <div class="hl-nav"><button class="tap" data-tap="hlMonthAnim" data-n="-1" aria-label="上个月">${icon('back')}</button><button class="num" id="hl-ym" data-tap="wheelOpenHL"><b id="hl-ym-txt"></b></button><button class="tap" data-tap="hlMonthAnim" data-n="1" aria-label="下个月">${icon('go')}</button><i></i><button class="tap" data-tap="hlToday">今天</button><button class="tap link" id="hl-live-btn" data-tap="ppInstantPan" data-of-module="live"${modules.qwModOff('live') && html` hidden`}>即时盘</button></div>
    <div hidden><select id="hl-ysel" data-change="hlJump">${years.map(n => option(n, qnT(`${n}年`, String(n))))}</select><select id="hl-msel" data-change="hlJump">${EN_MONTHS.map((name, i) => option(i + 1, qnT(`${i + 1}月`, name)))}</select><select id="hl-dsel" data-change="hlDayPick"></select></div>
    <div class="scroll" id="hl-jichips" data-walk="1">${['', ...HL_JI].map(chip)}</div>
    <p class="note" id="hl-jicount" role="status" hidden></p>
    <div class="week" aria-hidden="true">${Array.from('日一二三四五六', char => html`<span>${qnT(char, EN_WD[char])}</span>`)}</div>
    <div id="hl-calvp"><div id="hl-caltrack"><div class="days" id="hl-cal" data-walk="7"></div></div></div>
  </div>`
}

/** Makes the panel work, once it stands on the page. `draw` shows what the selected day is about. */
export function startMonth(draw: (day: Day) => void): void {
  drawDay = draw
  startPager({
    viewport: byId('hl-calvp')!,
    track: byId('hl-caltrack')!,
    beside(step) {
      const month = hlNb(step)
      return month && hlCalHTML(month.y, month.m, view()).html
    },
    turn: hlMonth,
    shown: () => `${shown.y}-${shown.m}`,
  })
  markChips()
}

/** The month beside the shown one; null outside the calendar's years. */
function hlNb(step: Step, { y, m }: Month = shown): Month | null {
  const month = addMonths({ y, m, d: 1 }, step)
  return month.y < YEARS.from || month.y > YEARS.to ? null : month
}

function hlMonth(step: Step): void {
  shown = hlNb(step) ?? shown
  renderHLCal()
}

/** Selects a day and shows its month. */
export function hlSelect(day: Day): void {
  selected = day
  shown = day
  renderHLCal()
  drawDay(day)
}

export function hlToday(): void {
  hlSelect(localDay())
}

/** Marks the present day and double hour anew. Whoever was reading about today goes on with the new day. */
export function hlNow(): void {
  if (wsDefer('hlNow', hlNow)) return
  const now = localDay()
  if (sameDay(selected, marked)) {
    if (shown.y === selected.y && shown.m === selected.m) shown = now
    selected = now
  }
  renderHLCal()
  drawDay(selected)
}

/** Draws the month. */
export function renderHLCal(): void {
  const { y, m } = shown
  marked = localDay()
  set('hl-ysel', y)
  set('hl-msel', m)
  const d = selected.y === y && selected.m === m && selected.d
  const title = qnEn() ? `${EN_MONTHS[m - 1]} ${y}${d ? ` · ${d}` : ''}` : `${y}年${m}月${d ? `${d}日` : ''}`
  setHtml(byId('hl-ym-txt'), html`${title}`)
  hlSwSync()
  const grid = byId('hl-cal')!
  const focused = grid.contains(document.activeElement)
  const { html: cells, hits } = hlCalHTML(y, m, view())
  setHtml(grid, cells)
  oneStop(grid, grid.querySelector('button:not(.out)'))
  if (focused) grid.querySelector<HTMLElement>('.sel')?.focus({ preventScroll: true })
  const count = byId('hl-jicount')!
  count.hidden = !ji
  const activity = html`<span class="link">${ji}</span>`
  setHtml(
    count,
    qnT(
      html`本月宜「${activity}」共 <b>${hits}</b> 天（金框标出）`,
      html`<b>${hits}</b> days this month favourable for ${activity}\u00a0(gold frame)`,
    ),
  )
}

// ---- The wheel over the date ----

const select = (id: string) => byId<HTMLSelectElement>(id)!

function set(id: string, value: number): void {
  select(id).value = String(value)
}

function wheelOpenHL(): void {
  hlSwFin()
  hlSyncDsel()
  const before = { selected, shown, marked }
  if (selected.y === shown.y && selected.m === shown.m) set('hl-dsel', selected.d)
  if (!select('hl-ysel').value) {
    // the converter can show a month that the list of years lacks
    set('hl-ysel', shown.y < YEARS.from ? YEARS.from : YEARS.to)
    hlJump()
  }
  wheelOpen('选择日期', ['hl-ysel', 'hl-msel', 'hl-dsel'], null, {
    names: [qnT('年', 'Year'), qnT('月', 'Month'), qnT('日', 'Day')],
    cyclic: ['hl-msel', 'hl-dsel'],
    onDone: hlDayPick,
    // turning the wheels back has selected a day in passing
    onCancel() {
      ;({ selected, shown, marked } = before)
      hlNow()
    },
  })
}

/** Offers the days of the shown month; a day that it lacks becomes its last one. */
function hlSyncDsel(): void {
  const days = lastOfMonth(shown.y, shown.m)
  const list = select('hl-dsel')
  const value = Math.min(Number(list.value) || selected.d, days)
  setHtml(
    list,
    html`${Array.from({ length: days }, (_, i) => html`<option value="${i + 1}">${qnT(`${i + 1}日`, String(i + 1))}</option>`)}`,
  )
  list.value = String(value)
}

/** Follows the selects of year and month. */
function hlJump(): void {
  shown = { y: Number(select('hl-ysel').value), m: Number(select('hl-msel').value) }
  hlSyncDsel()
  if (!wsDefer('hlCal', renderHLCal)) renderHLCal()
}

function hlDayPick(): void {
  if (wsDefer('hlDay', hlDayPick)) return
  hlSelect({ ...shown, d: Number(select('hl-dsel').value) })
}

// ---- What the month is looked through for ----

function markChips(): void {
  for (const chip of all('#hl-jichips .chip')) {
    markPressed(chip, chip.dataset.v === ji)
  }
  oneStop(byId('hl-jichips')!)
}

/** Looks for the days that are good for something; the same a second time ends that. */
function hlJiSet(activity: string): void {
  ji = activity === ji ? '' : activity
  markChips()
  renderHLCal()
}

actions('tap', {
  hlMonthAnim: el => hlMonthAnim(el.dataset.n === '1' ? 1 : -1),
  wheelOpenHL,
  hlToday,
  hlJiSet: el => hlJiSet(el.dataset.v ?? ''),
  hlSelect(el) {
    const [y, m, d] = el.dataset.d!.split('-').map(Number) as [number, number, number]
    hlSelect({ y, m, d })
  },
})
actions('change', { hlJump, hlDayPick })
