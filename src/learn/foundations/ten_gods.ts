/** The ten gods: how they feed and curb each other around the day master, and what each one is like. */
import { html, type Markup } from '../../base/html.ts'
import { STEMS } from '../../calendar/ganzhi.ts'
import { type ShiShen, shiShen } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { SHISHEN } from '../../terms/ten_gods.ts'
import { between, coord, KE_SIGN, keLine, onCircle, type Point, place, SHENG_SIGN, shengStroke } from '../drawing.ts'
import { CHINESE, shortWord } from '../words.ts'

/**
 * The five groups as they feed each other, each with its relation to the day master and its two gods. The second name of
 * a god is the one that the wheel uses.
 */
const GROUPS: readonly (readonly [key: string, rel: string, en: string, ...gods: (readonly [ShiShen, string])[]])[] = [
  ['印枭', '生我', 'feeds me', ['正印', '正印'], ['偏印', '枭神']],
  ['比劫', '同我', 'same as me', ['比肩', '比肩'], ['劫财', '劫财']],
  ['食伤', '我生', 'I feed', ['食神', '食神'], ['伤官', '伤官']],
  ['财才', '我克', 'I control', ['正财', '正财'], ['偏财', '偏才']],
  ['官杀', '克我', 'controls me', ['正官', '正官'], ['七杀', '七杀']],
]
/** The gods of the same polarity as the day master: 甲 is yang, and so is every second stem. */
const SAME = STEMS.filter((_, i) => i % 2 === 0).map(stem => shiShen('甲', stem))

/**
 * The side of the square drawing. `place` gets it too, so that the HTML labels and the SVG lines
 * share one set of coordinates.
 */
const SIZE = 360
const CENTRE = SIZE / 2
/**
 * Groups stand 72 degrees apart, clockwise from the top. `aside` turns a point further by some
 * degrees, which sets the two gods of a group on either side of it.
 */
const spot = (group: number, r = 96, aside = 0) => onCircle(CENTRE, r, group * 72 + aside)

/**
 * The lines are SVG, while names, gods and signs are HTML laid over it. Radii and angles therefore
 * occur in both halves and have to change together: the links end at radius 152, 20 degrees aside,
 * where the buttons stand at 153.
 */
function bzShiShenSvg(): Markup {
  const self: Point = [CENTRE, CENTRE]
  const lines = GROUPS.map((_, g) => {
    const links = [-20, 20].map(aside => between(spot(g), spot(g, 152, aside), 24, 21))
    return html`<path class="hair spoke" d="${between(self, spot(g), 27, 24)}"/><path class="hair" d="${links}"/>`
  })
  // Two steps on is the group that is controlled, and the five lines make a star. For 官杀, group 4,
  // `g + 2` is 6, or 432 degrees, which is the place of group 1, 比劫; so no remainder is needed.
  const ke = GROUPS.map((_, g) => keLine(spot(g), spot(g + 2), 29, 29))
  const sheng = GROUPS.map(
    (_, g) => html`<path class="sheng" d="${shengStroke(CENTRE, 98, g * 72 + 20, g * 72 + 52, 0.72)}"/>`,
  )
  const names = GROUPS.map(([key, rel, en, ...gods], g) => {
    // The first name is the key for `showKB`, `SAME` and `SHISHEN`, the second is only shown: 枭神
    // is looked up as 偏印. A key that `SHISHEN` lacks would throw on Chinese pages too, as both
    // arguments of `qnT` are worked out.
    const around = gods.map(
      ([god, name], i) =>
        html`<button ${place(spot(g, 153, i ? 20 : -20), SIZE)} data-tap="showKB" data-term="${god}" ${CHINESE}>${name}<small>${qnT(SAME.includes(god) ? '同' : '异', SHISHEN.find(({ n }) => n === god)!.name)}</small></button>`,
    )
    return html`<b ${place(spot(g), SIZE)}><span ${CHINESE}>${key}</span><small>${qnT(rel, en)}</small></b>${around}`
  })
  const words = GROUPS.map((_, g) => {
    const [from, to] = [spot(g), spot(g + 2)]
    // The sign stands 76 % of the way to the controlled group, past the last crossing of the star
    // at about 62 %, so it belongs to one line only. From group 0 at (180, 84) to group 2 at about
    // (236, 258) that is about (223, 216).
    const onKe: Point = [coord(from[0] * 0.24 + to[0] * 0.76), coord(from[1] * 0.24 + to[1] * 0.76)]
    return html`<i class="on-sheng" ${place(spot(g, 117, 36), SIZE)} ${CHINESE}>生</i><i class="on-ke" ${place(onKe, SIZE)} ${CHINESE}>${shortWord('克')}</i>`
  })
  return html`<div class="fig shens" data-walk="1"><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="十神生克关系图">${lines}${ke}${sheng}</svg>${names}${words}<i class="stamp" ${place(self, SIZE)} ${CHINESE}>日元</i></div>`
}

/**
 * Picked once when the module loads, unlike the words inside the functions, which are picked at
 * each call.
 */
const SIGNS = qnT(
  html`「同」是与日主阴阳相同，「异」是不同：印枭一组里，正印为异，枭神为同。五组依次相生：印 → 比劫 → 食伤 → 财 → 官杀 → 印；隔一组相克。`,
  html`Each group has one god of the Day Master’s polarity and one of the other. Clockwise each group feeds the next, and controls the one after that.`,
)

/** The pairs, their group and what they stand for. */
const PAIRS = [
  ['比肩 / 劫财', '比劫', '与日主同类。同性为比肩，异性为劫财。主自我、同辈、竞争与分担。'],
  ['食神 / 伤官', '食伤', '日主所生。同性为食神，异性为伤官。主才华、表达、享受与晚辈。'],
  ['正财 / 偏财', '财', '日主所克。异性为正财，同性为偏财。主钱财、务实、经营与情缘。'],
  ['正官 / 七杀', '官杀', '克制日主。异性为正官，同性为七杀。主规矩、责任、名位与压力。'],
  ['正印 / 偏印', '印', '生扶日主。异性为正印，同性为偏印。主学问、庇护、名誉与长辈。'],
]

export function bzShiShenHtml(): Markup {
  return html`<h2 class="cap">十 神 生 克</h2>
<p class="prose">日主就是日干，图中写作「日元」。其余干支与它只有五种关系，各按阴阳同异分出两位，合为十神。</p>
${bzShiShenSvg()}
<p class="keys signs"><span>${SHENG_SIGN}<span>外圈·相生</span></span><span>${KE_SIGN}<span>内星·相克</span></span><span>中心虚线 = 日元与各神关系</span></p>
<p class="note">${SIGNS}</p>
<dl class="points">${PAIRS.map(([pair, group, text]) => html`<dt ${CHINESE}>${pair}　〔${group}〕</dt><dd>${text}</dd>`)}</dl>
<p class="note">时间局各柱的十神，见排盘时间局页标注。</p>`
}

export function shiShenDetailHtml(): Markup {
  // The note above the list tells readers the order of these parts, so the two must change
  // together.
  const cards = SHISHEN.map(
    ({ n, name, rel, one, g, bad, q }) =>
      html`<li><b ${CHINESE}>${n}</b>${name && html`<b>${name}</b>`}<small>${rel}</small><p>${one}</p><p class="pm"><span><b class="on-sheng">＋</b> ${g}</span><span><b class="on-ke">－</b> ${bad}</span></p><p class="note">${qnT('六亲', 'Kin')} · ${q}</p></li>`,
  )
  return html`<h2 class="cap">十 神 · 详 解</h2>
<p class="note">十神由日主与其他干支的生克而来。每条依次是：关系、大意、长处与过旺、六亲。</p>
<ul class="shen">${cards}</ul>`
}
