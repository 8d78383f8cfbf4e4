/** The page of the two number diagrams that the numbers and directions of the elements come from. */
import './pages.css'
import './heluo.css'
import { html, type Markup } from '../base/html.ts'
import { qnT } from '../i18n/lang.ts'
import { coord, onCircle, type Point, place } from './drawing.ts'
import type { Part } from './parts.ts'
import { gzColorStr, inkOf } from './words.ts'

export const PARTS: readonly Part[] = [
  () => html`<h2 class="cap">河 图</h2>
${yiHetuSvg()}
<p class="prose">一六水居北，二七火居南，三八木居东，四九金居西，五十土居中。奇数属天，偶数属地。</p>
<p class="prose">空心为阳、为天数，实心为阴、为地数；一到五是生数，在内，六到十是成数，在外。<b>五行的数与方位，都从这张图来。</b></p>`,
  () => html`<h2 class="cap">洛 书</h2>
${yiLuoshuSvg()}
<p class="prose">戴九履一，左三右七，二四为肩，六八为足，五居中宫。<b>横、竖、斜每行三数相加，都是十五。</b></p>
<p class="prose">洛书就是九宫，是后天八卦与飞星的底子。河图为体，洛书为用，同是五行与易的源头。</p>
<p class="note foot">「河出图，洛出书，圣人则之。」——《易·系辞上》<br>河洛为传统数理图式，内容供文化学习参考。</p>`,
]

/** From one dot to the next. */
const STEP = 17

/** A number as dots around a point: up to five in one row, else in two rows that stand `apart`. */
function hlDots(n: number, cx: number, cy: number, apart = STEP): Markup {
  const rows = n <= 5 ? 1 : 2
  const full = Math.ceil(n / rows)
  const kind = n % 2 ? 'odd' : 'even'
  return html`${Array.from({ length: rows }, (_, row) => {
    const count = row < rows - 1 ? full : n - full * (rows - 1)
    const y = coord(cy + (row - (rows - 1) / 2) * apart)
    const x = (i: number) => coord(cx + (i - (count - 1) / 2) * STEP)
    const dots = Array.from({ length: count }, (_, i) => html`<circle class="${kind}" cx="${x(i)}" cy="${y}" r="5.6"/>`)
    return html`<path class="thread" d="M${x(0)} ${y}H${x(count - 1)}"/>${dots}`
  })}`
}

const SIZE = 350
const CENTRE = SIZE / 2

/** Each side of the Hetu: its name and where that stands, the turn of the drawing, the inner and the outer number. */
const SIDES: readonly (readonly [name: string, spot: Point, turn: number, inner: number, outer: number])[] = [
  ['火 · 南', onCircle(CENTRE, 163, 0), 0, 2, 7],
  ['金 · 西', [304, 104], 90, 4, 9],
  ['水 · 北', onCircle(CENTRE, 163, 180), 180, 1, 6],
  ['木 · 东', [46, 104], 270, 3, 8],
]
const SIDES_EN: Readonly<Record<string, string>> = {
  '火 · 南': 'Fire · S',
  '金 · 西': 'Metal · W',
  '水 · 北': 'Water · N',
  '木 · 东': 'Wood · E',
  '土 · 中': 'Earth · Centre',
}

/** South is at the top. The two rows of ten lie around the five. */
function yiHetuSvg(): Markup {
  const sides = SIDES.map(
    ([name, , turn, inner, outer]) =>
      html`<g transform="rotate(${turn} ${CENTRE} ${CENTRE})"><path class="tie" stroke="${inkOf(name.charAt(0))}" d="M${CENTRE} 91V63"/>${hlDots(inner, CENTRE, 100)}${hlDots(outer, CENTRE, 46)}</g>`,
  )
  return html`<div class="fig heluo"><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="河图">${sides}${hlDots(5, CENTRE, CENTRE)}${hlDots(10, CENTRE, CENTRE, 50)}</svg>${SIDES.map(([name, spot]) => sideName(name, spot))}${sideName('土 · 中', [238, 222])}</div>`
}

function sideName(name: string, spot: Point): Markup {
  const element = name.charAt(0)
  const words = html`${gzColorStr(element)}<small>${name.slice(1)}</small>`
  return html`<span ${place(spot, SIZE)}>${qnT(words, html`<small style="color:${inkOf(element)}">${SIDES_EN[name]}</small>`)}</span>`
}

/** Every row, column and diagonal adds up to fifteen. */
const LUOSHU = [4, 9, 2, 3, 5, 7, 8, 1, 6]

function yiLuoshuSvg(): Markup {
  const middle = (i: number): Point => [(i % 3) * 112 + 63, Math.floor(i / 3) * 112 + 63]
  const dots = LUOSHU.map((n, i) => hlDots(n, middle(i)[0], middle(i)[1] - 17))
  const numbers = LUOSHU.map((n, i) => html`<b ${place([middle(i)[0], middle(i)[1] + 24], SIZE)}>${n}</b>`)
  return html`<div class="fig heluo luo"><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="洛书"><path class="heart" d="M119 119H231V231H119Z"/><path class="hair" d="M119 7V343M231 7V343M7 119H343M7 231H343"/>${dots}</svg>${numbers}</div>`
}
