/** The live chart on home: drawn for the present moment, then kept going by one tick and one timer while it is seen. */
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { wxColor } from '../../engine/elements.ts'
import { qwDeviceSouth } from '../../engine/hemisphere.ts'
import { termZone } from '../../engine/term_zone.ts'
import { APP_LANG, qnEn } from '../../i18n/lang.ts'
import { patch } from '../../shell/patch.ts'
import { activeScreen } from '../../shell/screens.ts'
import { renderHome } from '../home.ts'
import { qwModOff } from '../modules/modules.ts'
import { dayText } from './day_text.ts'
import { drawHoliday } from './holiday_line.ts'
import { clockPillars, qwLiveCore, qwLiveNextFlip } from './live_pillars.ts'
import { clockText, lunarDayText, momentTexts, termLine } from './live_texts.ts'
import { liveBlock } from './today_card.ts'

let tick = 0
let flip = 0
/** The minute and the day of the last drawing, with the hemisphere, which a journey changes. */
let drawnMinute = 0
let drawnDay = ''
/** When the next double hour begins, or 0. */
let flipAt = 0

const minuteOf = (ms: number) => Math.floor(ms / 60_000)

/** Whether somebody can see the live chart. */
function qwLiveOnHome(): boolean {
  return homeSeen() && byId('home-live') !== null
}

function homeSeen(): boolean {
  return activeScreen() === 'screen-cover' && document.visibilityState !== 'hidden'
}

/** Draws what time has changed on home, if home is seen: in the background it costs nothing. */
export function followTime(): void {
  if (homeSeen()) renderHomeLive()
}

/** Draws the day, the solar term and the live chart, and starts their clock. Without the chart the day is the lunar one too. */
export function renderHomeLive(): void {
  const now = new Date()
  const before = drawnDay
  drawnDay = `${now.toDateString()} ${qwDeviceSouth()}`
  if (before && before !== drawnDay) {
    drawHoliday()
    // the card has the hemisphere, too; home comes back here
    renderHome()
    return
  }
  const term = byId('home-jq')
  if (term) guard('solar term', () => patch(term, html`${termLine(now.getTime(), termZone().south, qnEn())}`))
  const box = byId('home-live')
  const day = byId('home-date')
  if (day) guard('day', () => patch(day, html`${(box ? dayText : lunarDayText)(now, APP_LANG)}`))
  if (!box) return
  guard('live chart', () => draw(box, now))
  if (!box.querySelector('time')) return
  drawnMinute = minuteOf(now.getTime())
  startTick()
  startFlip()
}

function draw(box: HTMLElement, now: Date): void {
  try {
    const live = guard('pillars of the moment', () => qwLiveCore(now))
    flipAt = live ? qwLiveNextFlip(live, now.getTime()) : 0
    const pillars = live?.pillars ?? clockPillars(now)
    patch(box, liveBlock(pillars.map(pillarCell), momentTexts(now, pillars, qnEn())))
  } catch (error) {
    patch(box, html`<p>即 时 局${!qwModOff('huangli') && html`<br>点此查看今日黄历`}</p>`)
    throw error
  }
}

/** What a pillar belongs to is heard, while its place shows it. */
function pillarCell(pillar: string, i: number): Markup {
  const chars = Array.from(pillar).map(char => html`<i style="color:${wxColor(char)}">${char}</i>`)
  return html`<span>${chars}<small class="sr">${'年月日时'.charAt(i)}</small></span>`
}

/** Every second, just behind its beginning, so that the clock never drifts. */
function startTick(): void {
  clearTimeout(tick)
  tick = window.setTimeout(onTick, 1015 - (Date.now() % 1000))
}

function onTick(): void {
  const clock = byId('home-live')?.querySelector('time')
  if (!clock || !qwLiveOnHome()) return
  const now = Date.now()
  if (minuteOf(now) !== drawnMinute || (flipAt > 0 && now >= flipAt)) {
    renderHomeLive()
    return
  }
  const text = clockText(new Date(now))
  Array.from(clock.children).forEach((cell, i) => {
    const char = text.charAt(i)
    if (cell.textContent !== char) cell.textContent = char
  })
  startTick()
}

/** Draws at the next double hour, which may begin within a minute. */
function startFlip(): void {
  clearTimeout(flip)
  if (flipAt) flip = window.setTimeout(() => qwLiveOnHome() && renderHomeLive(), flipAt - Date.now() + 300)
}
