/** The cards below the pillars: portrait, basic facts, climate stems. */
import { html, type Markup } from '../../base/html.ts'
import { tiaoHou } from '../../engine/climate.ts'
import { QN_WX_EN, WX_VAR, type Wx, wxColor, wxOf } from '../../engine/elements.ts'
import { ELEMENTS } from '../../engine/profiles.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { dayMaster } from '../form/preview_texts.ts'
import { signsText } from './header_texts.ts'
import type { ShownChartData, ShownExtra } from './shown_data.ts'

/** The strongest element as a kind of person; for a dated chart with what does the weakest one good. */
export function portraitHtml({ dom, weak, gzMode }: Pick<ShownExtra, 'dom' | 'weak' | 'gzMode'>): Markup {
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

export function factsHtml({ gz4, ex }: ShownChartData): Markup {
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
export function tiaoHouHtml(dayStem: string, monthBranch: string): Markup {
  const wx = wxOf(dayStem)
  const master = qnT(
    `${dayStem}${wx ?? ''} 日 · ${monthBranch}月`,
    `${dayStem} ${wx ? QN_WX_EN[wx] : ''} day · ${monthBranch} month`,
  )
  const stems = tiaoHou(dayStem, monthBranch).split('')
  return html`<h3 class="cap">调 候 用 神 · 穷通宝鉴</h3>
<dl class="card pad facts wx"><dt>日主 / 月令</dt><dd>${master}</dd><dt>调候用神</dt><dd class="stems">${
    stems.length
      ? stems.map((stem, i) => html`${i > 0 && '　'}<span style="color:${wxColor(stem)}">${stem}</span>`)
      : '—'
  }</dd></dl>`
}
