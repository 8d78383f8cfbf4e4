/** The four pillars on a chart's picture, with their ten gods and hidden stems. */
import { WX_COLOR, wxOf } from '../../engine/elements.ts'
import { qnT, qwL3 } from '../../i18n/lang.ts'
import { i18nText } from '../../i18n/text.ts'
import { type Ctx, FRAME, GREY, INK, middle, SANS, SERIF } from '../../shell/poster/drawing.ts'
import type { PosterChartData, PosterPillar } from './chart_data.ts'

/**
 * Draws the table from the top down: a band of headings, then ROWS, each with its own height and
 * its own way to draw a cell. Cells are placed by the middle of their column and row, while `y`
 * runs down the rows and is answered at the end for whatever comes below. A missing hour takes the
 * same path, with dashes for its characters and no hidden stems.
 */
const LEFT = 46
const WIDTH = 598
/** The names of the rows stand in a column of their own. */
const NAMES = 52
/**
 * (598 - 52) / 4 = 136.5, which puts the first column's middle at 46 + 52 + 68.25 = 166.25.
 */
const COLUMN = (WIDTH - NAMES) / 4

type Draw = (ctx: Ctx, pillar: PosterPillar, x: number, y: number) => void

/**
 * A dash belongs to no element and is drawn in plain ink.
 */
const colourOf = (char: string) => {
  const wx = wxOf(char)
  return wx ? WX_COLOR[wx] : INK
}

const large =
  (part: 'gan' | 'zhi'): Draw =>
  (ctx, pillar, x, y) =>
    middle(ctx, pillar[part], x, y, `600 42px ${SERIF}`, colourOf(pillar[part]))

/**
 * The heights add up to 260, and to 298 with the heading band; the parts below on the picture move
 * with them.
 */
const ROWS: readonly (readonly [zh: string, en: string, height: number, draw: Draw])[] = [
  ['主星', 'Star', 36, (ctx, { star }, x, y) => middle(ctx, i18nText(star), x, y, `14px ${SANS}`, INK)],
  ['天干', 'Stem', 70, large('gan')],
  ['地支', 'Branch', 70, large('zhi')],
  ['藏干', 'Hidden', 84, hidden],
]

/** One below the other about the middle. */
function hidden(ctx: Ctx, { hide }: PosterPillar, x: number, y: number): void {
  // English names are longer, and stem and name stay in their column
  const left = x - qnT(0, 40)
  hide.forEach(([stem, god], i) => {
    // Three stems stand at -26, 0 and 26 from the middle, two at -13 and 13, a single one on it.
    const at = y + 26 * (i - (hide.length - 1) / 2)
    middle(ctx, stem, left - 4, at, `600 16px ${SERIF}`, colourOf(stem), 'right')
    middle(ctx, i18nText(god), left + 2, at, `11.5px ${SANS}`, GREY, 'left')
  })
}

function rule(ctx: Ctx, x: number, y: number, toX: number, toY: number): void {
  ctx.beginPath()
  // The half keeps a line of width 1 on one row of pixels at whole coordinates, instead of
  // blurring it over two.
  ctx.moveTo(x + 0.5, y + 0.5)
  ctx.lineTo(toX + 0.5, toY + 0.5)
  ctx.stroke()
}

/** Answers where it ends. */
export function drawTable(ctx: Ctx, { pillars }: PosterChartData, top: number): number {
  const heads = [qwL3('年柱', 'Year'), qwL3('月柱', 'Month'), qwL3('日柱', 'Day'), qwL3('时柱', 'Hour')]
  const at = (i: number) => LEFT + NAMES + COLUMN * (i + 0.5)
  ctx.fillStyle = 'rgba(46,43,38,.05)'
  ctx.fillRect(LEFT, top, WIDTH, 38)
  heads.forEach((head, i) => void middle(ctx, head, at(i), top + 19, `14px ${SANS}`, GREY))
  let y = top + 38
  ctx.lineWidth = 1
  ctx.strokeStyle = FRAME
  for (const [zh, en, height, draw] of ROWS) {
    rule(ctx, LEFT, y, LEFT + WIDTH, y)
    middle(ctx, qwL3(zh, en), LEFT + NAMES / 2, y + height / 2, `12px ${SANS}`, GREY)
    pillars.forEach((pillar, i) => void draw(ctx, pillar, at(i), y + height / 2))
    y += height
  }
  // The outline waits for the rows, since `y` is their end by now.
  ctx.strokeRect(LEFT + 0.5, top + 0.5, WIDTH - 1, y - top)
  rule(ctx, LEFT + NAMES, top, LEFT + NAMES, y)
  return y
}
