/** How the eight trigrams come about, their two orders around a ring, and what belongs to them. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX_EN } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { onCircle, place } from '../drawing.ts'
import { CHINESE, shortWord, wxWord } from '../words.ts'
import { figure, taiji, yao } from './figures.ts'
import { readingOf, type Trigram, YI_BA, YI_ORD } from './trigrams.ts'

const SIZE = 350
const CENTRE = SIZE / 2

/** Each level has one line more and twice as many figures. */
const LEVELS = [['太极'], ['阳', '阴'], ['老阳', '少阴', '少阳', '老阴'], YI_ORD]
/**
 * Height of the bottom line of the figures, by level. The first value merely sets where the
 * connecting lines leave the taiji: 44 + 14 = 58.
 */
const LEVEL_Y = [44, 122, 206, 296]
/**
 * The widths shrink with the columns: eight figures leave 43.75 for each, and 32 fits in. The zero
 * is not used for drawing, as level 0 is the taiji.
 */
const LEVEL_WIDTH = [0, 60, 44, 32]

export function yiTaijiSvg(): Markup {
  const high = 328
  // Middle of column `i` when the width is shared by 2 ** level figures: level 2, index 1 gives
  // 1.5 * 350 / 4 = 131.25.
  const x = (level: number, i: number) => ((i + 0.5) * SIZE) / 2 ** level
  const levels = LEVELS.map((names, level) => {
    const y = LEVEL_Y[level]!
    return names.map((_, i) => {
      if (!level) return taiji(CENTRE, 20, 17)
      // inherited lines are pale, only the top one is new
      const bits = Array.from({ length: level }, (_, line) => ((i >> (level - 1 - line)) % 2 ? 0 : 1))
      // The highest bit of `i` is the bottom line, and a 0 bit means yang. On level 3, index 3 is
      // binary 011 and gives 1, 0, 0: the lines of 震, which has index 3 in YI_ORD. The words below
      // rely on this match.
      const lines = yao(bits, x(level, i), y, LEVEL_WIDTH[level]!, 8, 3.5)
      const from = LEVEL_Y[level - 1]! + (level > 1 ? 24 : 14)
      // The parent of figure `i` is `i >> 1`, so 6 and 7 both hang from 3. The connecting line
      // ends 16 above the top line of the figure. The last entry of `lines` is the top one and
      // stays outside the pale group.
      return html`<path class="hair" d="M${x(level - 1, i >> 1)} ${from}L${x(level, i)} ${y - 8 - level * 8}"/><g class="old">${lines.slice(0, -1)}</g>${lines.slice(-1)}`
    })
  })
  // Comparing with YI_ORD itself picks out the last level, whose names are marked as Chinese; the
  // names above go through the table of short words.
  const words = LEVELS.map((names, level) =>
    names.map(
      (name, i) =>
        html`<span ${place([x(level, i), level ? LEVEL_Y[level]! + 16 : 50], SIZE, high)} ${names === YI_ORD && CHINESE}>${shortWord(name)}</span>`,
    ),
  )
  return html`<div class="fig tree"><svg viewBox="0 0 ${SIZE} ${high}" role="img" aria-label="太极生八卦">${levels}</svg>${words}</div>`
}

/** Eight trigrams clockwise from the top, their first line inward, around a middle. */
function ring(label: string, order: readonly Trigram[], middle: Markup, words?: Markup, numbers?: readonly number[]) {
  // Each figure is drawn upright at the top and then turned about the centre, 45 degrees per
  // place. Its first line lies 118 from the centre and the others 13 further out each, at 131 and
  // 144.
  const figures = order.map(
    (name, i) =>
      html`<g transform="rotate(${i * 45} ${CENTRE} ${CENTRE})">${yao(YI_BA.get(name)!.b, CENTRE, CENTRE - 118, 66, 13, 5.5)}</g>`,
  )
  const names = order.map((name, i) => {
    const { nat, wx, en } = YI_BA.get(name)!
    // Without `numbers` the small figure beside the name is left out, and on Chinese pages the
    // reading is too.
    const [number, reading] = [numbers?.[i], qnEn() && readingOf(name)]
    const meaning = qnT(` · ${nat} · ${wx}`, ` · ${en[0]} · ${QN_WX_EN[wx]}`)
    // The name sits off the middle of its button, in a box of 98. The negative radius moves it 20
    // towards the centre of the ring, away from the lines outside.
    return html`<button ${place(onCircle(CENTRE, 106, i * 45), SIZE)} data-tap="yiTrigInfo" data-trigram="${name}"><b ${place(onCircle(49, -20, i * 45), 98)} ${CHINESE}>${name}${number && html` <small>${number}</small>`}${reading && html` <small class="reading">${reading}</small>`}</b><span class="sr">${meaning}</span></button>`
  })
  return html`<div class="fig gua-ring" data-walk="1"><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="${label}">${figures}${middle}</svg>${names}${words}</div>`
}

export function yiXiantianSvg(): Markup {
  // Trigrams four places apart face each other and differ in all three lines, such as 乾 and 坤 or 坎
  // and 离.
  return ring('伏羲先天八卦方位图', ['乾', '巽', '坎', '艮', '坤', '震', '离', '兑'], taiji(CENTRE, CENTRE, 44))
}

/** With the numbers of the Luoshu. */
export function yiHoutianSvg(): Markup {
  const middle = html`<circle class="hair" cx="${CENTRE}" cy="${CENTRE}" r="44"/>`
  const words = html`<i ${place([CENTRE, CENTRE], SIZE)}><span>洛书</span><b ${CHINESE}>五</b></i>`
  const order = ['离', '坤', '兑', '乾', '坎', '艮', '震', '巽'] as const
  // The numbers run parallel to `order`, so both must be changed together. Facing numbers add up
  // to 10, as 9 for 离 and 1 for 坎, with the 五 in the middle.
  return ring('文王后天八卦方位图', order, middle, words, [9, 2, 7, 6, 1, 8, 3, 4])
}

export function baGuaLeiXiangHtml(): Markup {
  const heads = ['八卦', '自然', '五行', '人物', '身体', '动物', '性情']
  const rows = YI_ORD.map(name => {
    const { nat, wx, b, lx, en } = YI_BA.get(name)!
    // Both languages are brought into one shape, the image first and then four kinds. With the
    // name and the element, which has a cell of its own, that makes the seven columns of `heads`.
    const [image, ...kinds] = qnT([nat, ...lx], en)
    return html`<tr><th scope="row" ${CHINESE}>${figure(b)}${name}${qnEn() && html`<small>${readingOf(name)}</small>`}</th><td>${image}</td><td class="wx">${wxWord(wx)}</td>${kinds.map(word => html`<td>${word}</td>`)}</tr>`
  })
  return html`<h2 class="cap">八 卦 · 万 物 类 象</h2>
<p class="note">所配依《易·说卦》，五行一栏以字色区分。</p>
<div class="pull" tabindex="0"><table class="ruled bagua"><thead><tr>${heads.map(head => html`<th scope="col">${shortWord(head)}</th>`)}</tr></thead><tbody>${rows}</tbody></table></div>`
}
