/** The almanac's screen and its three panels: calendar, converter, solar terms. */
import './almanac.css'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { onVisible } from '../base/visible.ts'
import type { Day } from '../calendar/dates.ts'
import { termViews } from '../engine/term_zone.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { setSeg } from '../shell/segments.ts'
import { cvInit } from './converter/converter.ts'
import { renderHuangLi } from './day/day_detail.ts'
import { hlNow, hlSelect, hlToday, monthPanel, renderHLCal, selectedDay, startMonth } from './month/month.ts'
import type { TermLink } from './terms/link.ts'
import { jqOpen } from './terms/term_dialog.ts'
import { jqInit, jqSetYear, jqStopTick, redrawTerms } from './terms/view.ts'
import { jqTzPick } from './terms/zone_picker.ts'
import { jqTzRow } from './terms/zones.ts'
import { wxLoad } from './weather/weather.ts'

const MODES = { cal: '月 历', conv: '历法转换', jq: '节 气' }
export type HlMode = keyof typeof MODES

let mode: HlMode = 'cal'

/** Puts the panels onto the page, once. */
function build(): boolean {
  const main = byId('hl-main')
  if (!main || main.firstChild) return false
  setHtml(
    main,
    html`<div class="seg" data-seg="hlmode">${Object.entries(MODES).map(
      ([id, name]) => html`<button data-tap="hlMode" data-v="${id}" aria-pressed="false">${name}</button>`,
    )}</div><div id="hl-tab-cal">${monthPanel()}<div id="hl-body"></div></div><div id="hl-tab-conv" hidden></div><div id="hl-tab-jq" hidden></div>`,
  )
  startMonth(renderHuangLi)
  setSeg('hlmode', mode)
  return true
}

/** Opens the almanac at today, in the panel that was last used. */
export function openHuangLi(): void {
  build()
  hlToday()
  goOn()
}

/** The screen was entered by a step back or a link: the selected day stays. */
export function hlShown(): void {
  if (build()) hlToday()
  else hlNow()
  goOn()
}

/** Nothing moves while another screen is shown. */
function goOn(): void {
  followHours()
  void wxLoad()
  if (mode === 'jq') jqInit()
}

let turn = 0

/** The page may be left open: the day and its double hours change on the hour. */
function followHours(): void {
  const now = new Date()
  clearTimeout(turn)
  turn = window.setTimeout(onHour, (60 - now.getMinutes()) * 60_000 - now.getSeconds() * 1000)
}

function onHour(): void {
  hlNow()
  followHours()
  if (!document.hidden) void wxLoad()
}

export function hlMode(next: HlMode): void {
  build()
  mode = next
  setSeg('hlmode', mode)
  for (const id of Object.keys(MODES)) byId(`hl-tab-${id}`)!.hidden = id !== mode
  if (mode === 'conv') cvInit(goToDay)
  if (mode === 'jq') jqInit()
  else jqStopTick()
}

/** Shows a term in its year. */
export function openTerm({ term, year }: TermLink): void {
  hlMode('jq')
  jqSetYear(year)
  showTerm(term)
}

function showTerm(term: number): void {
  void jqOpen(term, goToDay)
}

/** Shows a day in the calendar. */
function goToDay(day: Day): void {
  hlMode('cal')
  hlSelect(day)
  window.scrollTo(0, 0)
}

/** Other holidays are in force. */
export function hlHolApply(): void {
  if (!byId('hl-cal')) return
  renderHLCal()
  renderHuangLi(selectedDay())
}

actions('tap', {
  hlMode: el => hlMode(el.dataset.v as HlMode),
  jqOpen: el => showTerm(Number(el.dataset.i)),
  jqTzPick,
})
redraw.provide({
  jqStopTick() {
    clearTimeout(turn)
    jqStopTick()
  },
})
onVisible('almanac', () => activeScreen() === 'screen-huangli' && hlShown())
termViews.provide({ redrawTerms, zoneName: jqTzRow })
