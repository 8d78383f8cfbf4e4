/** How the five elements feed and curb each other: the emblem of the learn tab. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX, QN_WX_EN, WX_KE, WX_SHENG, type Wx } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { coord, KE_SIGN, keLine, onCircle, place, SHENG_SIGN, shengStroke } from '../drawing.ts'
import { inkOf } from '../words.ts'

const CENTRE = 175
const RING = 138
const ANGLE: Readonly<Record<Wx, number>> = { 火: 0, 土: 72, 金: 144, 水: 216, 木: 288 }
/** Degrees that a stroke leaves free behind and before each character: set by eye, so that the gaps look alike. */
const ROOM: Readonly<Record<Wx, readonly [after: number, before: number]>> = {
  火: [16, 15],
  土: [15, 15],
  金: [16.5, 15],
  水: [16.5, 18.5],
  木: [16.5, 15],
}

export function wuXingDiagramHtml(): Markup {
  const sheng = QN_WX.map((wx, i) => {
    const [from, to] = [ANGLE[wx] + ROOM[wx][0], ANGLE[wx] + 72 - ROOM[WX_SHENG[wx]][1]]
    return html`<path class="sheng" style="--i:${i}" d="${shengStroke(CENTRE, RING + 3, from, to)}"/>`
  })
  const spot = (wx: Wx) => onCircle(CENTRE, RING, ANGLE[wx])
  const ke = QN_WX.map(wx => keLine(spot(wx), spot(WX_KE[wx]), wx === '土' ? 47 : 40, 40))
  const names = QN_WX.map(wx => {
    const [x, y] = spot(wx)
    return html`<text x="${x}" y="${coord(y + 21)}" fill="${inkOf(wx)}">${wx}</text>`
  })
  // between the two lines that leave a character there is room for its English name
  const english = QN_WX.map(wx => {
    const [x, y] = onCircle(CENTRE, 64, ANGLE[wx])
    return html`<span ${place([x, y + 4], 350, 324)}>${QN_WX_EN[wx]}</span>`
  })
  return html`<h2 class="cap">五 行 生 克</h2>
<div class="fig cyc"><svg viewBox="0 -4 350 324" role="img" aria-label="五行生克图">${ke}${sheng}${names}</svg>${qnEn() && english}</div>
<div class="keys"><button data-tap="showKB" data-term="相生">${SHENG_SIGN}<span><span class="kb">${qnT('相生', 'Feeding')}</span> · ${qnT('木火土金水循环', 'Wood→\u200bFire→\u200bEarth→\u200bMetal→\u200bWater')}</span></button><button data-tap="showKB" data-term="相克">${KE_SIGN}<span><span class="kb">${qnT('相克', 'Controlling')}</span> · ${qnT('隔位相制', 'restrains every second element')}</span></button></div>
<p class="note">绿环相生，依次滋养；红虚线相克，彼此制约；两者兼备方平衡。</p>`
}
