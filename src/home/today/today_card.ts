/** The card of the day on home: the pillars of this moment, the solar term, a holiday. */
import { html, type Markup } from '../../base/html.ts'
import { asRecord } from '../../base/storage.ts'
import { QC } from '../../cloud/client.ts'
import { qwDeviceSouth } from '../../engine/hemisphere.ts'
import { APP_LANG, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { qwModOff } from '../modules/modules.ts'
import { dayText } from './day_text.ts'

/** What home shows of the day. */
export function qwTodayCfg() {
  const today = asRecord(QC.layout()?.today)
  const on = (key: string, module: string) => today[key] !== false && !(module && qwModOff(module))
  return {
    live: on('live', 'live'),
    jq: on('jq', 'huangli'),
    hol: on('hol', 'huangli'),
    daily: on('daily', 'daily'),
    stream: on('stream', ''),
  }
}

/** What stands beside the pillars of this moment. */
export interface Moment {
  /** The lunar and the solar date. */
  dates: readonly [lunar: string, solar: string]
  /** The double hour. */
  hour: string
  clock: string
}

/** What stands there until the calendar is loaded. */
const NOT_YET: Moment = { dates: ['—', '—'], hour: '—', clock: '—' }
const NO_PILLARS = Array<Markup>(4).fill(html`<span class="none"><i>—</i><i>—</i></span>`)

export function liveBlock(pillars = NO_PILLARS, { dates, hour, clock } = NOT_YET): Markup {
  // stems and branches are Chinese in every language
  return html`<div><div class="gz wx qw-raw" lang="zh-Hans">${pillars}</div><p class="note num">${dates[0]}<br>${dates[1]}</p></div><div class="side"><b>${hour}</b><time aria-hidden="true">${clockCells(clock)}</time><button class="btn low" data-tap="ppInstantPan">即时排盘</button></div>`
}

/** Every digit in a cell of its own: the clock keeps its width whatever it shows. The dates beside it say the time too. */
function clockCells(clock: string): Markup {
  return html`${Array.from(clock).map(char => html`<i>${char}</i>`)}`
}

/** The card; `app` with the lines that the web page does not have. */
export function todayCard(app: boolean, now = new Date()): Markup {
  const { live: wanted, jq, hol } = qwTodayCfg()
  const live = wanted || !app
  const tap = !qwModOff('huangli') && html` data-tap="qwModGo" data-mod="${app ? 'huangli' : 'live'}"`
  const south = live && qwDeviceSouth() && html`<span class="tag">南半球</span>`
  const title = html`<b>${live ? qnT('即 时 局 · 此 刻', 'NOW · THIS MOMENT') : qnT('今 天', 'TODAY')}</b>`
  // the whole card can be tapped; its title is what the keyboard and screen readers find
  const head = html`<div class="th">${tap ? html`<button${tap}>${title}</button>` : title}${south}<span class="num" id="home-date">${dayText(now, APP_LANG)}</span></div>`
  return html`<div class="card today"${tap}>${head}${live && html`<div id="home-live" data-own>${liveBlock()}</div>`}${
    app &&
    jq &&
    html`<button class="row" data-tap="homeTerm">${icon('sun')}<span id="home-jq" data-own>—</span>${icon('go', 'go')}</button>`
  }${
    app && hol && html`<button class="row" id="home-holiday" data-own data-tap="qwModGo" data-mod="huangli"></button>`
  }</div>`
}
