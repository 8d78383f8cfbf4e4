/** What the pillars of the chart on screen say to each other: their flow, their palaces, the relatives they stand for. */
import './diagram.css'
import { actions } from '../../../base/actions.ts'
import { byId } from '../../../base/dom.ts'
import { guard } from '../../../base/guard.ts'
import { html, type Markup, setHtml } from '../../../base/html.ts'
import { QN_WX_EN, wxColor, wxOf } from '../../../engine/elements.ts'
import { GW } from '../../../engine/readings.ts'
import { qnEn, qnT } from '../../../i18n/lang.ts'
import { qwOnShowAdd, show } from '../../../shell/screens.ts'
import { segVal, setSeg } from '../../../shell/segments.ts'
import { linkifyKB } from '../../../terms/term_card.ts'
import { ppData, type ShownChartData } from '../shown_data.ts'
import { type Flow, flowsOf, relativeOf } from './diagram_rules.ts'
import { FLOW_COLOR, flowDrawingHtml, VERB_EN } from './flow_drawing.ts'

/** Opens the screen on the flow; nothing without a chart. */
function openTuShi(): void {
  if (!ppData) return
  renderTuShi('liutong')
  show('screen-tushi')
  window.scrollTo(0, 0)
}

const VIEWS: Readonly<Record<string, (data: ShownChartData) => Markup>> = {
  liutong: tushiLiuTong,
  gongwei: tushiGongWei,
  liuqin: tushiLiuQin,
}

/** The chart whose diagram stands on the screen. */
let drawn: ShownChartData | null = null

function renderTuShi(view = segVal('tushi') ?? ''): void {
  const body = byId('tushi-body')
  if (!ppData || !body) return
  drawn = ppData
  setSeg('tushi', view)
  const note = qnT(
    '时辰未知：以下只按年、月、日三柱分析，时柱一列不出。',
    'Hour unknown: the analysis below uses only the year, month and day pillars; the hour column is omitted.',
  )
  setHtml(body, html`${ppData.hu && html`<p class="note">${note}</p>`}${(VIEWS[view] ?? tushiLiuTong)(ppData)}`)
  guard('terms', () => linkifyKB(body))
}

/** The stems and branches that are known, with the names of their pillars. */
function known({ gans, zhis, hu }: ShownChartData) {
  const count = hu ? 3 : 4
  const heads = qnEn() ? ['Year', 'Month', 'Day', 'Hour'] : ['年', '月', '日', '时']
  return { heads: heads.slice(0, count), stems: gans.slice(0, count), branches: zhis.slice(0, count) }
}

// ---- Flow ----

function tushiLiuTong(data: ShownChartData): Markup {
  const { heads, stems, branches } = known(data)
  const flows = flowsOf(stems, branches)
  return html`<div class="leaf wx">${flowDrawingHtml(heads, stems, branches, flows)}</div>
${flowHtml('天 干 流 通（相邻）', '天干', flows.stems)}
${flowHtml('地 支 流 通（相邻）', '地支', flows.branches)}
${flowHtml('干 支 同 柱', '各柱', flows.pillars)}
<p class="note wx"><span style="color:${FLOW_COLOR.生}">绿=相生</span>　<span style="color:${FLOW_COLOR.克}">红=相克</span>　<span>灰=同类相助。气流通(生/助)则顺，阻塞(克/冲)则滞。</span></p>`
}

function flowHtml(heading: string, title: string, flows: readonly Flow[]): Markup {
  return html`<h2 class="cap">${heading}</h2>
<div class="rel wx"><b>${title}</b><p>${flows.map(
    flow => html`<span style="color:${FLOW_COLOR[flow.verb]}">${flowText(flow)}</span>`,
  )}</p></div>`
}

function flowText({ from, verb, to }: Flow): string {
  const named = (char: string) => `${char} ${QN_WX_EN[wxOf(char)!]}`
  return qnEn() ? `${named(from)} ${VERB_EN[verb]} ${named(to)}` : `${from}${verb}${to}`
}

// ---- Palaces and relatives ----

const PALACE_ROWS = [
  ['宫位', GW.gong],
  ['时间', GW.shi],
  ['空间', GW.kong],
  ['身体', GW.shen],
  ['人际', GW.ren],
] as const

function tushiGongWei(data: ShownChartData): Markup {
  const { heads, stems, branches } = known(data)
  const rows = [
    rowHtml('天干', stems.map(charHtml), 'big'),
    rowHtml('地支', branches.map(charHtml), 'big'),
    ...PALACE_ROWS.map(([title, row]) => rowHtml(title, row.slice(0, heads.length))),
  ]
  return html`${tableHtml(heads, rows)}
<p class="note">时间：少年1-18 / 青年18-36 / 中年36-48 / 晚年48后。日干为「自己」，日支为配偶宫。</p>`
}

function tushiLiuQin(data: ShownChartData): Markup {
  const { heads, stems, branches } = known(data)
  const { mainStar, hideStar } = data.ex
  const row = (title: string, chars: readonly string[], gods: readonly string[]) =>
    rowHtml(
      title,
      chars.map((char, i) => html`${charHtml(char)}${gods[i]}<small>${relativeOf(gods[i]!, data.gender)}</small>`),
    )
  // a branch stands for what its main hidden stem does, which is the first
  const mainHidden = hideStar.map(([god]) => god!)
  return html`<div class="ts-kin">${tableHtml(heads, [row('天干', stems, mainStar), row('地支', branches, mainHidden)])}</div>
<p class="note">依「十神配六亲」传统取主要关系（地支按本气藏干），本盘按${data.gender ? '男命' : '女命'}。更远的亲戚不在其中。</p>`
}

function tableHtml(heads: readonly string[], rows: readonly Markup[]): Markup {
  const columns = heads.map((head, i) => html`<th scope="col" class="${i === 2 && 'day'}">${head}</th>`)
  return html`<div class="leaf"><table class="pillars wx"><thead><tr><th></th>${columns}</tr></thead><tbody>${rows}</tbody></table></div>`
}

function rowHtml(title: string, cells: readonly (Markup | string)[], cls = ''): Markup {
  return html`<tr class="${cls}"><th scope="row">${title}</th>${cells.map(
    (cell, i) => html`<td class="${i === 2 && 'day'}">${cell}</td>`,
  )}</tr>`
}

function charHtml(char: string): Markup {
  return html`<span class="char" style="color:${wxColor(char)}">${char}</span>`
}

// the way back may lead here with another chart on the result
qwOnShowAdd(id => {
  if (id === 'screen-tushi' && drawn !== ppData) renderTuShi()
})

actions('tap', {
  openTuShi,
  tushiView: ({ dataset }) => renderTuShi(dataset.v ?? ''),
})
