/**
 * The moon as it stands on a lunar day, like a block of wood from which the season's drawing is cut. The card and the
 * pictures of a day show the same one.
 */
import { html, type Markup, raw } from '../../base/html.ts'
import { qwDeviceSouth } from '../../engine/hemisphere.ts'
import { type Ctx, disc, drawMotif } from '../../shell/poster/drawing.ts'
import { drawingSvg, MOTIFS } from '../../shell/season/drawing.ts'
import { QW_JQ_MOTIF } from '../../shell/season/motifs.data.ts'
import { qwJqP } from '../../shell/season/season.ts'

/** How strongly the lit part is printed, and the rest. */
const LIT = 0.36
const REST = 0.08
/** The lit side leans as in the evening sky. */
const LEAN = 18

/** The lit part about the middle: from one edge of the disc to the line where the light ends. */
function moonPath(radius: number, lunarDay: number): string {
  const age = (lunarDay - 0.5) / 29.53
  const light = Math.cos(2 * Math.PI * age)
  const waxes = age < 0.5
  const line = Math.max(0.1, Math.abs(light) * radius).toFixed(1)
  const top = `0 ${-radius}`
  return `M${top}A${radius} ${radius} 0 0 ${waxes ? 1 : 0} 0 ${radius}A${line} ${radius} 0 0 ${light > 0 === waxes ? 0 : 1} ${top}Z`
}

/** The moon for the daily card, in a colour of the page. */
export function moonSvg(lunarDay: number, colour: string): Markup {
  const south = qwDeviceSouth() && html` transform="scale(-1 1)"`
  const drawing = raw(drawingSvg(QW_JQ_MOTIF[MOTIFS[qwJqP()]!]!).replace('<svg ', '<svg x="-52" y="-52" '))
  return html`<svg class="dc-moon" viewBox="-52 -52 104 104" aria-hidden="true" focusable="false"><clipPath id="dc-disc"><circle r="52"/></clipPath><g fill="${colour}"${south}><circle r="52" opacity="${REST}"/><path transform="rotate(${LEAN})" opacity="${LIT}" d="${moonPath(52, lunarDay)}"/></g><g clip-path="url(#dc-disc)" style="color:var(--card)">${drawing}</g></svg>`
}

/** The same on a picture. */
export function drawMoon(
  ctx: Ctx,
  [x, y, radius]: readonly [number, number, number],
  lunarDay: number,
  colour: string,
  paper: string,
): void {
  ctx.save()
  ctx.translate(x, y)
  ctx.save()
  if (qwDeviceSouth()) ctx.scale(-1, 1)
  ctx.globalAlpha = REST
  disc(ctx, 0, 0, radius, colour)
  ctx.rotate((LEAN * Math.PI) / 180)
  ctx.globalAlpha = LIT
  ctx.fill(new Path2D(moonPath(radius, lunarDay)))
  ctx.restore()
  ctx.beginPath()
  ctx.arc(0, 0, radius, 0, 2 * Math.PI)
  ctx.clip()
  drawMotif(ctx, MOTIFS[qwJqP()]!, -radius, -radius, 2 * radius, paper, 1)
  ctx.restore()
}
