/** How stems and branches relate: a wheel for each, with everything that a tapped one takes part in. */
import '../pages.css'
import './relations.css'
import { actions } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../../base/html.ts'
import { oneStopEach } from '../../base/walk.ts'
import { isBranch, isStem } from '../../calendar/ganzhi.ts'
import type { Wx } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { QW_LOCAL } from '../../shell/mode.ts'
import { setSeg } from '../../shell/segments.ts'

import type { Part } from '../parts.ts'
import { CHINESE, gzColorStr, inChinese, wxChar } from '../words.ts'
import { branchCard, stemCard } from './cards.ts'
import { CLASSICAL, GZ_REL, type Relation, type RelationGroup, RIZHU } from './relations.ts'
import { cangGanWheelSvg, diZhiTableHtml, dzCangTableHtml, tianGanTableHtml } from './tables.ts'
import { dizhiWheelSvg, tianganWheelSvg } from './wheels.ts'

/**
 * The order is that of the tabs. What is not listed here falls to the branches, so a new relation
 * between stems has to be added or its tab would appear among theirs.
 */
const STEM_KINDS: readonly Relation[] = ['tiangan', 'tianganchong']
/** Hidden combinations are still being tried out. */
const BRANCH_KINDS = Array.from(GZ_REL.keys()).filter(
  kind => !STEM_KINDS.includes(kind) && (kind !== 'anhe' || QW_LOCAL),
)

/**
 * Each part is a function, so nothing is built before its turn, and tab and the other constants
 * further down are set by then. The ids must keep their prefixes tg- and dz-, from which showKind
 * and showCard put them together. The kind that is marked as chosen at first has to match the
 * wheel and the texts drawn with it: tiangan above, liuhe below.
 */
export const PARTS: readonly Part[] = [
  () => html`<h2 class="cap">天 干 关 系</h2>
<p class="note">点页签切换「五合 / 四冲」，圆盘即时连线；点圆盘上天干看其详情</p>
<div class="seg kinds-seg" data-seg="tgrel">${STEM_KINDS.map(kind => tab('tgShow', kind, 'tiangan'))}</div>
<div id="tg-wheel-box">${tianganHePairs()}</div><div id="tg-info" aria-live="polite"></div><div id="tg-text">${textsHtml('tiangan')}</div>
${tianGanTableHtml()}`,
  () => html`<h2 class="cap">地 支 关 系</h2>
<p class="note">点页签切换关系，圆盘即时连线（实心为涉事地支）；点圆盘上地支看其详情</p>
<div class="kinds" data-seg="gzrel">${BRANCH_KINDS.map(kind => tab('gzShow', kind, 'liuhe'))}</div>
<div id="dz-wheel-box">${dizhiWheelSvg('liuhe')}</div><div id="dz-info" aria-live="polite"></div><div id="dz-text">${textsHtml('liuhe')}</div>
${diZhiTableHtml()}`,
  () => html`${cangGanWheelSvg()}${dzCangTableHtml()}
<p class="note foot">刑冲合害为八字进阶，内容供文化学习参考；命局吉凶须合化神得气、通盘而断。</p>`,
]

/**
 * The kind travels in data-v back to tgShow or gzShow. Only the state at the start is written
 * here; later choices go through setSeg.
 */
const tab = (tap: string, kind: Relation, first: Relation) =>
  html`<button class="${kind === first && 'on'}" data-tap="${tap}" data-v="${kind}" aria-pressed="${String(kind === first)}">${segIcon(kind)}${GZ_REL.get(kind)!.name}</button>`

const CIRCLES = '<circle cx="5.7" cy="8" r="4.2"/><circle cx="10.3" cy="8" r="4.2"/>'
const ARROWS = '<path d="M1 8h5M4 5.8L6.2 8 4 10.2M15 8h-5M12 5.8L9.8 8l2.2 2.2"/>'
/**
 * The Record type makes the compiler ask for a shape whenever Relation gains a kind. Coordinates
 * are those of the 16 by 16 box in segIcon.
 */
const SHAPES: Readonly<Record<Relation, string>> = {
  tiangan: CIRCLES,
  tianganchong: ARROWS,
  liuhe: CIRCLES,
  sanhe: '<path d="M8 2.5L14 13H2Z"/>',
  sanhui: '<path d="M2.5 9Q8-.5 13.5 9"/><path d="M3 13h.01M8 13h.01M13 13h.01" stroke-width="2.4"/>',
  liuchong: ARROWS,
  liuhai: '<path d="M1.5 8h13M5 4.5l6 7M11 4.5l-6 7"/>',
  sanxing: '<path d="M3.5 3.5l9 9M12.5 3.5l-9 9"/>',
  lianpo: '<circle cx="8" cy="8" r="6"/><path d="M8 2l-1.6 4 3 2.5L7.5 14"/>',
  anhe: '<circle cx="5.7" cy="8" r="4.2"/><circle cx="10.3" cy="8" r="4.2" stroke-dasharray="2 1.6"/>',
}

/**
 * The shape goes in as markup, not as text, so it should come only from the constants above.
 */
function segIcon(kind: Relation): Markup {
  return html`<svg class="ico" viewBox="0 0 16 16" aria-hidden="true">${raw(SHAPES[kind])}</svg>`
}

/** The combinations of stems as columns: two that meet, and what they become. */
function tianganHePairs(): Markup {
  const stem = (char: string) => html`<button data-tap="tgInfo" data-char="${char}">${gzColorStr(char)}</button>`
  // Exactly two members are read; a third would not be drawn. The cast does not check becomes, so
  // the text file must name a single element there.
  const columns = GZ_REL.get('tiangan')!.groups.map(
    ({ members, becomes }) =>
      html`<div>${stem(members.charAt(0))}<small>${qnT('合', 'Combine')}</small>${stem(members.charAt(1))}<i aria-hidden="true">↓</i>${wxChar(becomes as Wx)}</div>`,
  )
  return html`<div class="pairs" data-walk="-2">${columns}</div><p class="note">二干相合，化成新的五行</p>`
}

/** What is said of a group behind its members. */
function groupTitle(kind: Relation, { becomes, becomesText }: RelationGroup): string {
  // Stems that clash become nothing, so a fixed word takes the place of the title.
  if (kind === 'tianganchong') return qnT('相冲', 'clash')
  // A group that becomes 土 is titled 合化土 on Chinese pages, while English ones show becomesText
  // alone.
  if (kind === 'tiangan' || kind === 'liuhe') return qnT(`合化${becomes}`, becomesText)
  return kind === 'anhe' ? qnT(`暗合　〔${becomes}〕`, becomesText) : becomesText
}

function textsHtml(kind: Relation): Markup {
  // Takes a known kind for granted: showKind asks GZ_REL before it calls this.
  const { intro, groups } = GZ_REL.get(kind)!
  const cards = groups.map(
    group =>
      html`<dt><span ${CHINESE}>${gzColorStr(group.members)}</span><small>${groupTitle(kind, group)}</small></dt><dd>${group.note}</dd>`,
  )
  // False for the other kinds, which leaves out the second list altogether.
  const more =
    kind === 'anhe' &&
    html`<dt>日柱暗合</dt><dd>${RIZHU}</dd><dt>古典溯源 · 合禄 / 合马 / 合贵</dt><dd>${inChinese(CLASSICAL)}</dd>`
  return html`<p class="prose">${intro}</p><dl class="points groups">${cards}</dl>${more && html`<dl class="points">${more}</dl>`}`
}

/** Shows another relation in the part of the page whose ids begin with `part`; the open card stays. */
function showKind(part: 'tg' | 'dz', kind: Relation): void {
  const box = byId(`${part}-wheel-box`)
  // The kind comes from an attribute by way of a mere cast, and the box exists only once its part
  // is drawn. If either is missing, wheel and texts stay as they were.
  if (!box || !GZ_REL.has(kind)) return
  // Left by showCard on the info element, which lies outside the box and so outlives the old
  // wheel. It is undefined until a card has been opened.
  const chosen = byId(`${part}-info`)?.dataset.char
  if (kind === 'tiangan') setHtml(box, tianganHePairs())
  else setHtml(box, part === 'tg' ? tianganWheelSvg(kind, chosen) : dizhiWheelSvg(kind, chosen))
  setHtml(byId(`${part}-text`), textsHtml(kind))
  // The elements in the box are new, so they need the same pass that drawParts gives to each piece
  // it draws.
  oneStopEach(box)
}

function showCard(part: 'tg' | 'dz', char: string, card: Markup): void {
  const info = byId(`${part}-info`)
  if (!info) return
  info.dataset.char = char
  setHtml(info, card)
  // Goes over the whole wheel of this part, so the mark leaves the earlier choice as it reaches
  // the new one. The info element carries data-char too, but lies outside the box.
  for (const button of all(`#${part}-wheel-box [data-char]`)) {
    button.classList.toggle('here', button.dataset.char === char)
  }
}

actions('tap', {
  tgShow({ dataset: { v } }) {
    setSeg('tgrel', v)
    showKind('tg', v as Relation)
  },
  gzShow({ dataset: { v } }) {
    setSeg('gzrel', v)
    showKind('dz', v as Relation)
  },
  // The check narrows the text to a Stem, which stemCard needs for its look-ups; other text opens
  // no card.
  tgInfo({ dataset: { char = '' } }) {
    if (isStem(char)) showCard('tg', char, stemCard(char))
  },
  dzInfo({ dataset: { char = '' } }) {
    if (isBranch(char)) showCard('dz', char, branchCard(char))
  },
})
