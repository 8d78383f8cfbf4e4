/** The solar terms of a year in a time zone and hemisphere, and how far the present and the next one are. */
import './terms.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { hms } from '../../calendar/date_text.ts'
import { jqCurTerm, jqNextTerm, jqYearTerms, type SolarTermEntry } from '../../calendar/terms.ts'
import { WX_VAR } from '../../engine/elements.ts'
import { jqDeviceTz, jqTzSouthEff } from '../../engine/hemisphere.ts'
import { jqFmt, jqTzOffset, jqZoneInfo, setTermZone, termZone } from '../../engine/term_zone.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { qwTrack } from '../../shell/ports.ts'
import { setSeg } from '../../shell/segments.ts'
import { YEARS } from '../month/month.ts'
import { jqShare, termDrawing } from './pictures.ts'
import { dayLabel, jqBjMin, jqMonthGZ } from './shown_term.ts'
import { termNames } from './term_names.ts'

const thisYear = () => new Date().getFullYear()

/** The year that is shown: the present one, until another is chosen. */
export let jqY = 0
let chosen = false
let tick = 0

/** The zone that was last used in each hemisphere. */
const used: { n?: Choice; s?: Choice } = {}
type Choice = { tz: string; auto: boolean }
type Hemisphere = keyof typeof used

const hemisphere = (): Hemisphere => (termZone().south ? 's' : 'n')

/** Shows the terms, and keeps the counts going until `jqStopTick`. */
export function jqInit(): void {
  const panel = byId('hl-tab-jq')
  if (!panel) return
  if (!panel.firstChild) setHtml(panel, controls())
  redrawTerms()
  tickOn()
}

/** Follows the device's clock from one whole second to the next. */
function tickOn(): void {
  jqStopTick()
  tick = window.setTimeout(onTick, 1015 - (Date.now() % 1000))
}

function onTick(): void {
  tickOn()
  jqTickOnce()
}

export function jqStopTick(): void {
  clearTimeout(tick)
}

function controls(): Markup {
  const years = Array.from({ length: YEARS.to - YEARS.from + 1 }, (_, i) => YEARS.from + i)
  const step = (n: number, label: string) =>
    html`<button class="tap" data-tap="jqYear" data-n="${n}" aria-label="${label}">${icon(n < 0 ? 'back' : 'go')}</button>`
  return html`<div class="jq-ctl">${step(-1, '上一年')}<select id="jq-y" data-change="jqYear" aria-label="年份">${years.map(
    y => html`<option value="${y}">${qnT(`${y} 年`, String(y))}</option>`,
  )}</select>${step(1, '下一年')}<button class="tap" data-tap="jqYear" data-n="0">今年</button><div class="seg" data-seg="jq-hemi" role="group"><button data-tap="jqSetHemi" data-v="n" aria-pressed="false">北半球</button><button data-tap="jqSetHemi" data-v="s" aria-pressed="false">南半球</button></div></div>
    <button class="jq-tz" id="jq-tzbtn" data-tap="jqTzPick">${icon('lang')}<span id="jq-tz-txt"></span><span class="num" id="jq-tz-off"></span>${icon('down')}</button>
    <div class="jq-next" id="jq-next"></div>
    <div class="jq-grid" id="jq-grid"></div>
    <p class="note jq-foot">${FOOTNOTE}</p>`
}

const FOOTNOTE =
  '交节时刻是太阳到达相应黄经的瞬间，精确到秒；过去的时刻经两套天文计算核对一致，未来的因地球自转只能外推，到本世纪末可能相差数秒至两分钟。按所选时区显示，夏令时自动换算；南半球四季与北半球相反，同一瞬间北半球立春、南半球正入秋。点任一节气看释义、三候与古籍说法，并可跳到黄历的那一天。'

/** Draws all that hangs on zone and hemisphere, if the view is there. */
export function redrawTerms(): void {
  if (!byId('jq-grid')) return
  const { tz, label } = jqZoneInfo(qnEn())
  byId('jq-tz-txt')!.textContent = label
  byId('jq-tz-off')!.textContent = jqTzOffset(tz)
  setSeg('jq-hemi', hemisphere())
  jqRender()
}

// ---- The year ----

/** Shows a year; one beyond the calendar is passed over. */
export function jqSetYear(year: number): void {
  if (year < YEARS.from || year > YEARS.to) return
  jqY = year
  chosen = year !== thisYear()
  jqRender()
}

function jqRender(): void {
  const grid = byId('jq-grid')
  if (!grid) return
  if (!chosen) jqY = thisYear()
  byId<HTMLSelectElement>('jq-y')!.value = String(jqY)
  const terms = jqYearTerms(jqY)
  const now = Date.now()
  const current = jqCurTerm(now)
  const row = (term: SolarTermEntry) => {
    const { label, season, otherShort } = termNames(term)
    const at = jqFmt(term.ms, termZone().tz)
    const present = term.i === current.i && term.y === current.y
    const past = term.ms <= now && jqY === thisYear()
    return html`<button class="${present ? 'now' : past ? 'past' : ''}" data-tap="jqOpen" data-i="${term.i}"><i style="background:${WX_VAR[SEASON_WX[season]]}"></i><b>${label}</b>${
      present && html`<span class="tag">当前</span>`
    }${termZone().south && html`<small>${otherShort}</small>`}<small class="num">${dayLabel(at)} <b>${at.time}</b></small></button>`
  }
  const cells = terms.filter(({ jie }) => jie)
  setHtml(
    grid,
    html`${cells.map(
      term =>
        html`<div><h3>${qnT('月建', 'Month')} <b>${jqMonthGZ(term)}</b></h3>${row(term)}${row(terms[term.i + 1]!)}</div>`,
    )}`,
  )
  drawn = ''
  jqTickOnce()
}

const SEASON_WX = { 春: '木', 夏: '火', 秋: '金', 冬: '水' } as const

// ---- Now and next ----

/** The terms and the year that the box was drawn for. */
let drawn = ''

/** Every second only the two counts change; the box is built anew when a term or a year begins. */
function jqTickOnce(): void {
  const box = byId('jq-next')
  if (!box) return
  // whole seconds: the clock and what is left then add up to the term's moment
  const now = Math.floor(Date.now() / 1000) * 1000
  const [current, next] = [jqCurTerm(now), jqNextTerm(now)]
  const key = `${current.ms} ${next.ms} ${thisYear()}`
  if (key !== drawn) {
    const began = drawn !== ''
    drawn = key
    setHtml(box, termBox(current, next))
    // the grid marks the present term too
    if (began) jqRender()
  }
  const [since, until] = Array.from(box.querySelectorAll('.jq-count b'))
  since!.textContent = countText(now - current.ms)
  until!.textContent = countText(next.ms - now)
}

/** 15 天 03:14:48. */
function countText(ms: number): string {
  const seconds = Math.floor(ms / 1000)
  const days = Math.floor(seconds / 86_400)
  const clock = hms({ h: Math.floor(seconds / 3600) % 24, mi: Math.floor(seconds / 60) % 60, s: seconds % 60 })
  return `${days ? `${days} ${qnT('天', 'd')} ` : ''}${clock}`
}

function termBox(current: SolarTermEntry, next: SolarTermEntry): Markup {
  const { tz, label, south } = jqZoneInfo(qnEn())
  const [here, then] = [termNames(current), termNames(next)]
  const when = (term: SolarTermEntry) => {
    const at = jqFmt(term.ms, tz)
    const beijing =
      tz !== 'Asia/Shanghai' && html` · <span>${qnT('北京时间 ', 'Beijing ')}${jqBjMin(term).slice(5)}</span>`
    return html`<p class="jq-when num"><span>${dayLabel(at)} <b>${at.time}</b></span> · <span>${label}</span>${beijing}</p>`
  }
  const tag = (text: string) => south && html`<p class="jq-when">${text}</p>`
  const count = (zh: string, en: string) => html`<span class="jq-count num">${qnT(zh, en)} <b></b></span>`
  const share = qnT('分享', 'Share')
  return html`${termDrawing(here.idx)}
    <div class="jq-now"><p class="note">当前节气</p><h2>${here.label}</h2>${tag(here.otherTag)}${count('已', 'since')}${when(current)}</div>
    <div class="jq-then"><div><p class="note">下一节气</p><h2>${then.label}</h2>${count('还有', 'in')}${tag(then.otherTag)}${when(next)}</div><button class="jq-share" data-tap="jqShare" data-i="${next.i}" data-y="${next.y}" aria-label="${share}" title="${share}">${icon('share')}</button></div>`
}

// ---- Zone and hemisphere ----

/** Shows the terms in a zone; `auto` when it follows the device. */
export function jqSetTz(tz: string, auto: boolean): void {
  setTermZone({ tz, auto, south: jqTzSouthEff(tz), ownHemi: false })
  used[hemisphere()] = { tz, auto }
  redrawTerms()
}

/** Reads the terms in a hemisphere: in the zone that was last used there, else in Sydney or Beijing. */
function jqSetHemi(wanted: Hemisphere): void {
  const { tz, auto } = termZone()
  const changed = wanted !== hemisphere()
  const south = wanted === 's'
  if (changed) {
    used[hemisphere()] = { tz, auto }
    let choice: Choice = { tz, auto }
    if (jqTzSouthEff(tz) !== south) {
      const before = used[wanted]
      choice =
        before && jqTzSouthEff(before.tz) === south
          ? before
          : { tz: south ? 'Australia/Sydney' : 'Asia/Shanghai', auto: false }
    }
    setTermZone({ ...choice, south, ownHemi: !(choice.auto && choice.tz === jqDeviceTz()) })
    qwTrack.feature(`jieqi_hemi_${wanted}`)
  }
  redrawTerms()
}

actions('tap', {
  jqYear({ dataset }) {
    const step = Number(dataset.n)
    jqSetYear(step ? jqY + step : thisYear())
  },
  jqSetHemi: el => jqSetHemi(el.dataset.v === 's' ? 's' : 'n'),
  jqShare: ({ dataset }) => jqShare(Number(dataset.i), Number(dataset.y)),
})
actions('change', { jqYear: el => jqSetYear(Number((el as HTMLSelectElement).value)) })
