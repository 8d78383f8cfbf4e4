/** All 64 hexagrams: as a circle around a square, and as a table to look them up. */
import { html, type Markup } from '../../base/html.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { coord, onCircle } from '../drawing.ts'
import { CHINESE } from '../words.ts'
import { figure } from './figures.ts'
import { type Hexagram, linesOf, readingOf, YI_BA, YI_BASE, YI_ORD, yiFind, yiFullName, yiXt64 } from './trigrams.ts'

const SIZE = 390
const CENTRE = SIZE / 2
/** Degrees from one hexagram of the circle to the next. */
const STEP = 360 / 64
const CELL = 24

/** From the top: 1 to 32 go down on the left, 33 to 64 on the right. */
const angleOf = (xt: number) => (xt <= 32 ? 0.5 - xt : xt - 32.5) * STEP

/** Clockwise from the top, as the arrow keys go. */
const AROUND = [...YI_BASE].sort((a, b) => ((angleOf(yiXt64(a)) + 360) % 360) - ((angleOf(yiXt64(b)) + 360) % 360))

/** What a hexagram is called on English pages, to be heard and for the mouse. */
const inEnglish = ({ number, en }: Hexagram) => qnEn() && html`aria-label="${number} ${en}" title="${en}"`

/** Two paths with all lines are much lighter than one path for each. */
interface Paths {
  yang: string
  yin: string
}

function circlePaths(): Paths {
  const paths = { yang: '', yin: '' }
  const arc = (r: number, from: number, to: number) =>
    `M${onCircle(CENTRE, r, from).join(' ')}A${r} ${r} 0 0 1 ${onCircle(CENTRE, r, to).join(' ')}`
  for (const hexagram of YI_BASE) {
    const angle = angleOf(yiXt64(hexagram))
    linesOf(hexagram).forEach((line, i) => {
      const r = coord(139 + i * 4.9)
      const [from, to] = [angle - 2.05, angle + 2.05]
      if (line) paths.yang += arc(r, from, to)
      else paths.yin += arc(r, from, angle - 0.5) + arc(r, angle + 0.5, to)
    })
  }
  return paths
}

/** Rows are upper trigrams from 坤 down to 乾, columns lower ones from 乾 on. */
const SQUARE = YI_ORD.map((_, row) => YI_ORD.map(lower => yiFind(lower, YI_ORD[7 - row]!)))

function squarePaths(): Paths {
  const paths = { yang: '', yin: '' }
  const corner = CENTRE - 4 * CELL
  SQUARE.forEach((row, r) => {
    row.forEach((hexagram, c) => {
      const x = coord(corner + (c + 0.5) * CELL)
      linesOf(hexagram).forEach((line, i) => {
        const y = coord(corner + r * CELL + 12.5 - i * 2)
        if (line) paths.yang += `M${coord(x - 7.5)} ${y}h15`
        else paths.yin += `M${coord(x - 7.5)} ${y}h6.3M${coord(x + 1.2)} ${y}h6.3`
      })
    })
  })
  return paths
}

const drawn = ({ yang, yin }: Paths) => html`<path class="yang" d="${yang}"/><path class="yin" d="${yin}"/>`

export function yiYuanSvg(): Markup {
  const around = AROUND.map(hexagram => {
    const angle = angleOf(yiXt64(hexagram))
    return html`<button style="transform:rotate(${coord(angle)}deg)" data-tap="yiHexDetail" data-n="${hexagram.number}" ${inEnglish(hexagram)}><span class="${Math.abs(angle) > 90 && 'flip'}">${hexagram.name}</span></button>`
  })
  const inside = SQUARE.map(row =>
    row.map(
      hexagram =>
        html`<button data-tap="yiHexDetail" data-n="${hexagram.number}" ${inEnglish(hexagram)}><span>${hexagram.name}</span></button>`,
    ),
  )
  return html`<div class="fig yuan" ${CHINESE}><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="伏羲六十四卦方圆图">${drawn(circlePaths())}<g class="fine">${drawn(squarePaths())}</g></svg><div class="spokes" data-walk="1">${around}</div><div class="earth" data-walk="8">${inside}</div></div>`
}

export function yiLookupTable(): Markup {
  const heads = YI_ORD.map((name, i) => {
    const { b, nat } = YI_BA.get(name)!
    return html`<small>${'一二三四五六七八'.charAt(i)}</small>${figure(b)}${name}<small>(${qnT(nat, readingOf(name))})</small>`
  })
  const rows = YI_ORD.map((lower, i) => {
    const cells = YI_ORD.map(upper => {
      const hexagram = yiFind(lower, upper)
      return html`<td><button data-tap="yiHexDetail" data-n="${hexagram.number}" ${inEnglish(hexagram)}><span>${figure(linesOf(hexagram))}<small class="num">${hexagram.number}</small></span><b>${yiFullName(hexagram)}</b></button></td>`
    })
    return html`<tr><th scope="row">${heads[i]}</th>${cells}</tr>`
  })
  return html`<h2 class="cap">六 十 四 卦 速 查</h2>
<p class="note">横看上卦、竖看下卦，交点即重卦（卦象 · 卦名 · 卦序）；点任一卦看卦辞爻辞</p>
<div class="pull"><table class="ruled seek"><thead><tr><th><small>上卦›</small><small>下卦﹀</small></th>${heads.map(head => html`<th scope="col" ${CHINESE}>${head}</th>`)}</tr></thead><tbody data-walk="8" ${CHINESE}>${rows}</tbody></table></div>`
}
