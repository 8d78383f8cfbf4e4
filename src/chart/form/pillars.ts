/**
 * Entering the four pillars in place of a date. Hidden selects hold them, wheels turn them; each change leaves on offer
 * only what can stand together in the chosen year.
 */
import './pillars.css'
import { isDated } from '../../archive/same_chart.ts'
import { seeRecord } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { PILLARS, type Pillar, pillarAt, pillarIndex, type Stem } from '../../calendar/ganzhi.ts'
import { ppCoreOf } from '../../engine/birth_chart.ts'
import { gzMonths, gzPickOrder, gzYearDefault, gzYears, ppGZMonthKey } from '../../engine/cycle.ts'
import { ppGZYearData } from '../../engine/pillar_year.ts'
import { qnT } from '../../i18n/lang.ts'
import { setSeg } from '../../shell/segments.ts'
import { ppGZPaintHtml } from '../pillar_markup.ts'
import { chartCalls } from '../ports.ts'
import { ppEditingId } from '../state.ts'
import { wsCfg, wsDefer } from '../wheel/wheel.ts'
import { pillarMode, select } from './fields.ts'
import { clearedText, countText, fitted, GZ_NAMES, offered, ppGZCount, yearFor } from './pillar_rules.ts'
import { ppPvSync } from './preview.ts'

/** Month pillars are entered and shown as the southern hemisphere has them. */
export let ppGZSouth = false

/** The four pillars as they are entered, empty where none is, and the year they are looked for in. */
export function ppGZGet(): { p: string[]; yr: number } {
  return { p: COLUMNS.map(chosen), yr: Number(chosen('yr')) }
}

/** Pillars as a chart has them. */
export function ppGZParts(pillars: readonly string[]): { gan: string[]; zhi: string[] } {
  return { gan: pillars.map(pillar => pillar.charAt(0)), zhi: pillars.map(pillar => pillar.charAt(1)) }
}

/** Takes in a change. The births are looked up once the wheel over the pillars is closed. */
export function ppGZUpdate(): void {
  ppGZFill()
  ppGZBtns()
  if (!wsCfg?.pillars) chartCalls.ppReverseLookup()
}

/** Enters four pillars, in the year hinted at or the one before it if they occur there. */
export function ppGZSet(pillars: readonly string[], hint: number): void {
  const year = ppGZEl('yr')
  if (!year) return
  const wanted = COLUMNS.map((_, i) => pillars[i] ?? '')
  COLUMNS.forEach((key, i) => {
    ppGZEl(key)!.value = i ? '' : wanted[0]!
  })
  ppGZFill()
  year.value = String(yearFor(wanted, hint, ppGZSouth))
  // each one is on offer only beside those before it
  COLUMNS.forEach((key, i) => {
    if (i) ppGZEl(key)!.value = wanted[i]!
    ppGZFill()
  })
  note('gz-clr', '')
  ppGZBtns()
}

// ---- The selects ----

const COLUMNS = ['y', 'm', 'd', 't'] as const
type Key = (typeof COLUMNS)[number] | 'yr'

function ppGZEl(key: Key): HTMLSelectElement | null {
  return select(`gz-${key}`)
}

const chosen = (key: Key) => ppGZEl(key)?.value ?? ''

const GZ_NONE = html`<option value="">—</option>`

const gzOpts = (texts: readonly (string | number)[]) => html`${texts.map(text => html`<option>${text}</option>`)}`

/** What was written into an element last. */
const filled = new WeakMap<Element, string>()

/** Writes a list anew only when it has changed, so that the focus stays in it. */
function fillList(list: Element | null, content: Markup): void {
  if (!list || filled.get(list) === content.toString()) return
  filled.set(list, content.toString())
  setHtml(list, content)
}

/** Offers options and chooses a value; one that is not among them leaves none chosen. */
function ppGZOpts(key: Key, options: Markup, value: string | number): void {
  const list = ppGZEl(key)
  fillList(list, options)
  if (list) list.value = String(value)
}

/** The months that were offered last: in another year or hemisphere the chosen one keeps its place among them. */
let months: readonly Pillar[] = []

/** Offers what can stand together, and clears what does not fit any more. */
export function ppGZFill(): void {
  if (!ppGZEl('y')) return
  ppGZOpts('y', gzOpts(gzPickOrder('y', PILLARS)), chosen('y') || '甲子')
  const pillar = chosen('y')
  const years = gzYears(pillar)
  const asked = Number(chosen('yr'))
  const year = years.includes(asked) ? asked : gzYearDefault(years)!
  ppGZOpts('yr', gzOpts(years), year)

  const data = ppGZYearData(year)
  const entered = {
    m: months.indexOf(chosen('m') as Pillar),
    d: pillarIndex(chosen('d')),
    t: pillarIndex(chosen('t')),
  }
  const choice = fitted(data.g, entered)
  months = gzMonths(pillar.charAt(0) as Stem, ppGZSouth)
  const { m, d, t } = offered(data, choice, months)
  const text = (index: number) => (index < 0 ? '' : pillarAt(index))
  ppGZOpts('m', html`${GZ_NONE}${gzOpts(m)}`, months[choice.m] ?? '')
  const days = d.map(({ gz, label }) => html`<option value="${gz}">${label}</option>`)
  ppGZOpts('d', html`${GZ_NONE}${days}`, text(choice.d))
  ppGZOpts('t', html`${GZ_NONE}${gzOpts(t)}`, text(choice.t))

  note('gz-cnt', countText(year, ppGZCount(data, choice)))
  if (choice.cleared.length) note('gz-clr', clearedText(choice.cleared))
  else if (ppGZGet().p.every(Boolean)) note('gz-clr', '')
}

function note(id: string, text: string): void {
  const line = byId(id)
  if (!line) return
  line.hidden = !text
  // a text that stays is not read out again
  if (line.textContent !== text) line.textContent = text
}

// ---- What shows them ----

/** Draws the four pillars, and the years that the first one stands for. */
export function ppGZBtns(): void {
  if (wsDefer('gzBtns', ppGZBtns)) return
  for (const key of COLUMNS) ppGZBtnPaint(byId(`gz-${key}-btn`), chosen(key))
  if (pillarMode()) ppPvSync()
  const chips = gzYears(chosen('y')).map(
    year => html`<button data-v="${year}" data-tap="ppGZPickYear" aria-pressed="false">${year}</button>`,
  )
  fillList(byId('gz-yrs'), html`<span>年柱对应年份（立春起）</span>${chips}`)
  setSeg('gzyr', chosen('yr'))
}

function ppGZBtnPaint(button: HTMLElement | null, value: string): void {
  setHtml(button?.querySelector('b'), html`${ppGZPaintHtml(value) || value || '—'}`)
}

// ---- Years and hemisphere ----

function ppGZMoreOpen(): boolean {
  return byId('gz-more')?.hidden === false
}

/** Shows or hides the years and the hemisphere. */
function ppGZMoreToggle(open = !ppGZMoreOpen()): void {
  const panel = byId('gz-more')
  const button = byId('gz-more-btn')
  if (!panel || !button) return
  panel.hidden = !open
  button.textContent = qnT('年份与半球', 'Years & hemisphere') + (open ? ' ▴' : ' ▾')
  button.setAttribute('aria-expanded', String(open))
}

/** Sets the hemisphere; `silent` leaves the pillars and their births as they are for now. */
export function ppGZHemiSet(south: boolean, silent = false): void {
  ppGZSouth = south
  ppGZHemiApply(silent)
}

export function ppGZHemiApply(silent: boolean): void {
  setSeg('gzhemi', ppGZSouth ? 's' : 'n')
  const text = byId('gz-south')
  if (text) text.hidden = !ppGZSouth
  if (ppGZSouth && !ppGZMoreOpen()) ppGZMoreToggle(true)
  if (!silent) ppGZUpdate()
}

// ---- A dated record that is edited ----

/** The record whose pillars may be entered, once. */
let preFor = ''

export function ppGZPreFor(id: string): void {
  preFor = id
}

/** Enters the pillars of the record being edited when the user turns to pillars. */
export function ppGZPrefill(): void {
  if (!preFor || preFor !== ppEditingId) return
  const record = seeRecord(preFor)
  preFor = ''
  const core = record && isDated(record) && ppCoreOf(record)
  if (!core) return
  ppGZHemiSet(core.south, true)
  const [year, month, day, hour] = core.gzNorth
  ppGZSet([year, ppGZMonthKey(month, core.south), day, record.hu ? '' : hour], core.clock.y)
}

/** Called once, when the form is built. */
export function ppBindGZ(): void {
  const button = (key: (typeof COLUMNS)[number]) =>
    html`<button id="gz-${key}-btn" data-tap="wheelOpenGZ"><span>${GZ_NAMES[key]}</span><b class="wx" lang="zh-Hans"></b></button>`
  setHtml(byId('gz-btns'), html`${COLUMNS.map(button)}`)
  ppGZMoreToggle(false)
  ppGZFill()
  ppGZBtns()
}

actions('change', { ppGZUpdate })
actions('tap', {
  ppGZMoreToggle: () => ppGZMoreToggle(),
  ppGZHemi: ({ dataset }) => ppGZHemiSet(dataset.v === 's'),
  ppGZPickYear: ({ dataset }) => {
    ppGZEl('yr')!.value = dataset.v!
    ppGZUpdate()
  },
})
