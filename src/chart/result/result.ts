/**
 * The result: puts a chart there, draws it and publishes what was drawn. It does not show the screen. Drawing a chart anew
 * changes neither the chart nor its record.
 */
import './result.css'
import { enteredPillars } from '../../archive/summary.ts'
import { tapAction } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { hm, hms, ymd } from '../../calendar/date_text.ts'
import type { DateFace } from '../../calendar/dates.ts'
import { type PlaceSummary, ppCorrSecOf, type TrueSolarResult } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { tiaoHou } from '../../engine/climate.ts'
import { animalOf, QN_WX_EN, WX_VAR, type Wx, wxColor, wxOf } from '../../engine/elements.ts'
import { ELEMENTS } from '../../engine/profiles.ts'
import { ppRecNoPlace } from '../../engine/record_input.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { QW_APP } from '../../shell/mode.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { linkifyKB } from '../../terms/term_card.ts'
import { dayMaster } from '../form/preview_texts.ts'
import { isPillar } from '../pillar_markup.ts'
import { chartCalls } from '../ports.ts'
import { ganZhiRelHtml } from '../stars_card.ts'
import { chartFor, newShown, ppFamousView, ppLastInput } from '../state.ts'
import { ppHuJieDay, ppHuLab } from '../unknown_hour.ts'
import { datedChart, pillarsChart } from './chart_values.ts'
import { drawDetail } from './detail.ts'
import { ppRefitHead } from './fit.ts'
import { ppHeadActsHtml, ppInfoBtnHtml, ppNamePopClose } from './header.ts'
import {
  bornHtml,
  lunarHtml,
  ppHeadTitleHtml,
  ppHuNoteHtml,
  ppNoPlaceTx,
  ppNpLab,
  ppQiHtml,
  ppQiyunRowHtml,
  ppTstNoteHtml,
  ppTstPinNoteHtml,
  ppTstRowHtml,
  ppTstSwHtml,
  signsText,
  skippedHtml,
  solarRowHtml,
} from './header_texts.ts'
import { natalColumns, pillarTableHtml } from './pillar_table.ts'
import { ppLastRender, type ShownChartData, type ShownExtra, setShownData } from './shown_data.ts'
import { slots } from './slots.ts'
import { ppTabCur, ppTabsHtml } from './tabs.ts'

/** Milliseconds after which a tab that is not in view is drawn too: the page stands by then, and no tap has to wait. */
const SOON = 400

interface Shown {
  /** The saved record that the chart belongs to. */
  ppShownId?: string | null
  shownFamous?: string
  ppAutoName?: string
  /** The chart, when it was worked out already. */
  chart?: TrueSolarResult | null
  /** Runs before the chart is drawn, and may find its record. */
  keep?: () => void
}

/** Puts another chart on the result. False when there is none of such a date or such pillars: then the one before stays. */
export function showOnResult(input: ChartInput, { chart, keep, ...about }: Shown): boolean {
  const dated = input.cal !== 'ganzhi'
  const cast = dated ? (chart ?? chartFor(input, about.shownFamous)) : null
  const pillars = enteredPillars(input)
  if (dated ? !cast : pillars.length !== 4 || !pillars.every(isPillar)) return false
  newShown({ ...about, ppLastInput: input })
  chartCalls.ppShownSync()
  keep?.()
  if (cast) renderPaiPan(cast)
  else renderPaiPanGZ()
  setTimeout(() => guard('report badge', redraw.qwRqHeadBadge))
  return true
}

/** Draws the dated chart on the result; `chart` is what `ppTstOf` makes of it. */
export function renderPaiPan(chart: TrueSolarResult): void {
  const { name = '', gender = 0, hu: noHour, np } = ppLastInput!
  const hu = !!noHour && !ppFamousView
  const { solar, bj, place, core } = chart
  const data = datedChart(chart, gender, hu)
  setShownData(data, { type: 'solar', solar, name, gender, bjSolar: bj, place, south: core.south, core, hu })

  const clock = data.ex.civ!
  const rows = html`${solarRowHtml(clock, hu, bornHtml(place, np))}
${ppTstRowHtml(place, faceText(solar, place, hu), hu)}${slots.ppFamNoteHtml(core)}
<div class="pp-beside"><p class="pp-line">${lunarHtml(clock)}</p><span>${ppTstSwHtml(core)}${ppInfoBtnHtml()}</span></div>
${ppQiyunRowHtml(data.ex.yunR, data.daYun.length)}`
  const onClock = core.tstMode === 'clock'
  const notes = html`${hu ? '' : skippedHtml(core)}${ppTstNoteHtml(place)}${ppTstPinNoteHtml(core)}${hu && ppHuNoteHtml(ppHuJieDay(clock), onClock)}`
  fill(html`${ppNoPlaceBar(ppLastInput, place)}${headHtml(data, name, rows, notes)}
${ppTabsHtml()}
<div id="pp-panes" data-tab="${ppTabCur}">
<div id="pp-base" role="tabpanel">${tableHtml(data)}${portraitHtml(data.ex)}${factsHtml(data)}${belowHtml(data)}</div>
<div id="pp-detail" role="tabpanel"></div>
</div>
${slots.qwSvcHtml({ deep: true })}${endHtml(!ppFamousView)}`)
  if (ppTabCur === 'detail') drawDetail()
  else setTimeout(() => guard('luck pillars', drawDetail), SOON)
}

/** Draws the chart on the result when only its pillars are known. */
function renderPaiPanGZ(): void {
  const { gan = [], zhi = [], name = '', gender = 0, prov = '', place = '', dist = '' } = ppLastInput!
  const { np = { prov, place, dist } } = ppLastInput!
  const data = pillarsChart(gan, zhi, gender)
  setShownData(data, { type: 'gz', gan: [...gan], zhi: [...zhi], name, gender })
  const noted = ppNpLab(np)
  const born = noted && html`${qnT(' · 出生地 ', ' · Born in ')}<b>${noted}</b>`
  const row = html`<div class="pp-beside"><p class="pp-line">输入方式：<b>干支直接输入</b>${born}</p>${ppInfoBtnHtml()}</div>`
  fill(html`${headHtml(data, name, row, html``)}
<div class="pp-only">${tableHtml(data)}${portraitHtml(data.ex)}${belowHtml(data)}
<p class="note">※ 干支直接输入：无具体出生时间，故不提供大运 / 流年 / 真太阳时 / 胎元命宫。需要这些请用「公历 / 农历」输入。</p></div>
${slots.qwSvcHtml({ deep: false })}${endHtml(false)}`)
}

/** Draws the chart on the result again, as it was cast last; false when there is none. */
export function redrawResult(): boolean {
  const state = ppLastRender
  if (!state || !byId('pp-result')?.firstChild) return false
  if (state.type === 'gz') renderPaiPanGZ()
  else {
    const { solar, bjSolar: bj, place, core } = state
    renderPaiPan({ solar, bj, place, core, corr: core.corrMin, corrSec: ppCorrSecOf(core) })
  }
  return true
}

/** The screen may still be the form: the page is laid out once, when the result is shown. */
function fill(content: Markup): void {
  ppNamePopClose()
  const result = byId('pp-result')
  if (!result) return
  setHtml(result, content)
  guard('terms', () => linkifyKB(result))
  guard('notes card', redraw.qwNoteCardRender)
  if (activeScreen() === 'screen-paipan-result') ppRefitHead()
}

/** The time on the face that day and hour were read on. */
function faceText(face: Readonly<DateFace>, place: PlaceSummary | null, hu: boolean): string {
  if (hu) return ppHuLab()
  return `${ymd(face)} ${place?.famClock ? hm(face) : hms(face)}`
}

function headHtml({ gz4, gender, hu, ex }: ShownChartData, name: string, rows: Markup, notes: Markup): Markup {
  const title = { name, gender, dayPillar: gz4[2]!, rel: ppLastInput?.rel, famous: ppFamousView }
  return html`<div class="pp-head">
<div class="hd">${ppHeadTitleHtml(title)}${ppHeadActsHtml()}</div>
<div class="hd-rows num">${rows}</div>
<div id="pp-info" hidden><div class="note">${notes}</div>${ppQiHtml(ex.cnt, hu)}</div>
</div>`
}

function tableHtml(data: ShownChartData): Markup {
  const known = data.hu ? 3 : 4
  return html`<div class="leaf">${pillarTableHtml(natalColumns(data))}</div>
<p class="note">${qnT('点一个字或名字，看它的意思。旧名字有的吓人，点开就不吓人了。', 'Tap a character or a name to see what it means. Some old names sound worse than they are.')}</p>
${ganZhiRelHtml(data.gans.slice(0, known), data.zhis.slice(0, known))}`
}

/** What follows the facts on both kinds of page. */
function belowHtml({ dayGan, zhis }: ShownChartData): Markup {
  return html`${tiaoHouHtml(dayGan, zhis[1]!)}
${tapAction('openTuShi') && html`<button class="btn wide pp-tushi" data-tap="openTuShi">干支分析 · 流通 / 宫位 / 六亲 ›</button>`}${slots.qwAiChartBtnHtml()}
<div id="pp-notes-slot"></div>`
}

/** The end of the page. In a browser the main actions stand here once more. */
function endHtml(save: boolean): Markup {
  const label = chartCalls.ppBtnLab()
  const buttons = html`${save && html`<button class="btn pp-save-btn" data-tap="ppHeadAction" data-lab="${label}">${label}</button>`}<button class="btn" data-tap="goBack">返回上一页</button>`
  return html`${!QW_APP && html`<div class="pp-end">${buttons}</div>`}
<p class="note foot">平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考</p>`
}

// ---- The cards below the pillars ----

/** The strongest element as a kind of person; for a dated chart with what does the weakest one good. */
function portraitHtml({ dom, weak, gzMode }: Pick<ShownExtra, 'dom' | 'weak' | 'gzMode'>): Markup {
  const { portrait, pros } = ELEMENTS[dom]
  const [element, role] = [qnT(dom, QN_WX_EN[dom]), roleOf(dom)]
  const lead = qnEn()
    ? html`<b>${element}</b> weighs most in this chart: the ${role} type.`
    : html`时间局五行以「<b>${element}</b>」为重，偏向 <b>${role}</b> 型：`
  return html`<h3 class="cap">青 梧 道 · 五 行 人 格</h3>
<div class="card pad portrait wx" style="border-color:${WX_VAR[dom]}">
<span class="dm" style="background:${WX_VAR[dom]}">${element} · ${role}</span>
<p class="note lead">${lead}</p>
<p class="portrait-text">${portrait}</p>
<div class="rel"><b>天赋</b><p>${pros.map(text => html`<span>${text}</span>`)}</p></div>
${!gzMode && nourishHtml(weak)}
</div>`
}

function nourishHtml(weak: Wx): Markup {
  const [element, role] = [qnT(weak, QN_WX_EN[weak]), roleOf(weak)]
  return html`<div class="nourish"><p class="note">${qnT(`偏弱 · ${element}（${role}）· 可滋养`, `Weaker · ${element} (${role}) · worth nourishing`)}</p><p>${ELEMENTS[weak].nourish}</p></div>`
}

/** The role of an element in the page's language. */
function roleOf(wx: Wx): string {
  return qnT(ELEMENTS[wx].role, ELEMENTS[wx].roleEn)
}

function factsHtml({ gz4, ex }: ShownChartData): Markup {
  const rows = [
    ['生肖 / 星座', ex.civ && signsText(ex.civ)],
    ['日主', dayMaster(gz4[2])?.name],
    ['胎元', ex.taiYuan],
    ['命宫', ex.mingGong],
    ['身宫', ex.shenGong],
  ] as const
  return html`<h3 class="cap">基 本 信 息</h3>
<dl class="card pad facts">${rows.map(([label, value]) => html`<dt>${label}</dt><dd>${value || '—'}</dd>`)}</dl>`
}

/** The card of the stems that balance the day stem in its month. */
function tiaoHouHtml(dayStem: string, monthBranch: string): Markup {
  const wx = wxOf(dayStem)
  const master = qnT(
    `${dayStem}${wx ?? ''} 日 · ${monthBranch}月`,
    `${dayStem} ${wx ? QN_WX_EN[wx] : ''} day · ${animalOf(monthBranch)} month`,
  )
  const stems = tiaoHou(dayStem, monthBranch).split('')
  return html`<h3 class="cap">调 候 用 神 · 穷通宝鉴</h3>
<dl class="card pad facts wx"><dt>日主 / 月令</dt><dd>${master}</dd><dt>调候用神</dt><dd class="stems">${
    stems.length
      ? stems.map((stem, i) => html`${i > 0 && '　'}<span style="color:${wxColor(stem)}">${stem}</span>`)
      : '—'
  }</dd></dl>`
}

// ---- A chart without a birthplace ----

/** The bar for the chart on screen; nothing when it has a birthplace. */
function ppNoPlaceBar(input: ChartInput | null, place: PlaceSummary | null): Markup {
  if (ppFamousView || !ppRecNoPlace(input)) return html``
  return html`<p class="pp-noplace note"><span>${ppNoPlaceTx(place)}</span><button class="btn low" data-tap="ppPlaceFix">${qnT('补填出生地', 'Add birthplace')}</button></p>`
}
