/** The tab of the luck pillars, with the places that the lower levels fill. */
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { wxColor } from '../../engine/elements.ts'
import type { LuckWrapper } from '../../engine/pillar_wrappers.ts'
import { qnT } from '../../i18n/lang.ts'
import { linkifyKB } from '../../terms/term_card.ts'
import { ppRefitHead } from './fit.ts'
import { ppPreYunCardHtml } from './levels/level_cards.ts'
import { presentOf } from './levels/level_rules.ts'
import { centreRows, ppLiuNian } from './levels/levels.ts'
import { agesNote } from './pillar_table.ts'
import { ppData, type ShownChartData } from './shown_data.ts'
import { slots } from './slots.ts'

/** As many luck pillars as are offered. */
const LUCK_PILLARS = 24

/** The chart that the tab was drawn for. */
let drawn: ShownChartData | null = null

/** Draws the tab for the chart on screen, unless it stands there already. It takes longer than the rest of the result. */
export function drawDetail(): void {
  const pane = byId('pp-detail')
  if (!pane || !ppData || ppData.ex.gzMode || (drawn === ppData && pane.firstChild)) return
  drawn = ppData
  setHtml(pane, detailHtml(ppData))
  linkifyKB(pane)
  // a copy: the card in the other tab may be under a finger
  const notes = byId('pp-notes-slot')?.cloneNode(true).childNodes ?? []
  byId('pp-notes-slot2')?.append(...Array.from(notes))
  ppLiuNian(luckOf(ppData))
}

/** The tab comes into view. */
export function showDetail(): void {
  drawDetail()
  centreRows()
  ppRefitHead()
}

function detailHtml(data: ShownChartData): Markup {
  const { daYun, ex } = data
  const { startYear = 0, startMonth = 0, startDay = 0 } = ex.yunR ?? {}
  const way = ex.yunR?.forward ? qnT('大运·顺行', 'Luck · forward') : qnT('大运·逆行', 'Luck · reverse')
  return html`<div id="pp-dt"></div><div id="pp-yunpan"></div>
<h3 class="cap">${way}</h3>
<div class="card flat"><div class="strip wx" id="pp-dayun">${ppPreYunCardHtml(data.pre)}${daYun.slice(0, LUCK_PILLARS).map(luckCard)}</div></div>
<p class="note pp-qynote">起运：出生后 ${startYear} 年 ${startMonth} 个月 ${startDay} 天起运。已自动定位到<b>当下</b>的大运/流年/流月/流日/流时/流分（上方「动态盘」即此刻运限，精确到 10 分钟）；点任意层可自由切换。</p>
<p class="note">${agesNote()}</p>
<div id="pp-liunian"></div><div id="pp-liuyue"></div><div id="pp-liuri"></div><div id="pp-liushi"></div><div id="pp-liufen"></div>
<div id="pp-notes-slot2"></div>
${slots.ppDtXpHtml()}`
}

function luckCard(luck: LuckWrapper, i: number): Markup {
  const chars = luck.getGanZhi().split('')
  return html`<button id="du-${i}" data-tap="ppLiuNian" data-i="${i}">${luck.getStartAge()}岁<b>${chars.map(
    char => html`<i style="color:${wxColor(char)}">${char}</i>`,
  )}</b>${luck.getStartYear()}</button>`
}

/** The luck pillar of a year: `x` for the span before the first one, else the first when none holds the year. */
export function luckOf({ pre, daYun }: Pick<ShownChartData, 'pre' | 'daYun'>, year = presentOf().year): number | 'x' {
  const first = daYun[0]
  if (pre && first && year < first.getStartYear()) return 'x'
  return Math.max(
    0,
    daYun.slice(0, LUCK_PILLARS).findIndex(luck => luck.getStartYear() <= year && year < luck.getStartYear() + 10),
  )
}
