/** The leaf of a chart on the page and on pictures: as large as its box allows, in the middle of it. */
import { html, type Markup } from '../../base/html.ts'
import { WX_COLOR, WX_VAR, type Wx } from '../../engine/elements.ts'
import { type Ctx, INK, SERIF } from '../../shell/poster/drawing.ts'
import { type Counts, type Leaf, leafOf } from './leaf.ts'

/** Where the veins meet, and how many units of the box are one of the leaf. */
interface Place {
  x: number
  y: number
  scale: number
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** `label`: the size of the words at the tips, which need room at the sides and above. */
function placeIn({ reach }: Leaf, { x, y, width, height }: Box, label = 0, side = 3.4): Place {
  const [across, tall] = [reach.left + reach.right, reach.up + reach.down]
  const above = 1.5 * label
  const scale = Math.min((width - 2 * side * label) / across, (height - above) / tall)
  return {
    x: x + (width - across * scale) / 2 + reach.left * scale,
    y: y + (height - above - tall * scale) / 2 + above + reach.up * scale,
    scale,
  }
}

/** The leaf for the page, in the colours that it has now; `no` tells several of them apart. */
export function leafSvg(counts: Counts, no = 0): Markup {
  const leaf = leafOf(counts)
  const { x, y, scale } = placeIn(leaf, { x: 0, y: 0, width: 308, height: 256 })
  const lobes = leaf.lobes.map(
    ({ wx, vein, veins, weight }) =>
      html`<g style="color:${WX_VAR[wx]}"><path d="${vein}" fill="currentColor"/><path d="${veins}" fill="none" stroke="currentColor" stroke-width="${((0.94 * weight) / scale).toFixed(2)}"/></g>`,
  )
  return html`<svg class="bd-leaf wx" viewBox="0 0 308 256" aria-hidden="true" focusable="false"><clipPath id="bd-rim${no}"><path d="${leaf.rim}"/></clipPath><g transform="translate(${x} ${y}) scale(${scale})" stroke-linecap="round" stroke-linejoin="round"><path d="${leaf.stem}" fill="var(--ink)"/><g clip-path="url(#bd-rim${no})">${lobes}</g><path d="${leaf.rim}" fill="none" stroke="var(--ink)" stroke-width="${(1.1 / scale).toFixed(1)}"/></g></svg>`
}

export interface LeafLook {
  ink?: string
  /** The colours of the lobes, and of the words at their tips. */
  colours?: Readonly<Record<Wx, string>>
  labels?: Readonly<Record<Wx, string>>
  /** What stands at a tip, and how large. */
  say?(wx: Wx): string
  size?: number
}

/** Draws the leaf of a chart into a box of a picture, with its counts at the tips. */
export function drawLeafIn(ctx: Ctx, counts: Counts, box: Box, look: LeafLook & { size: number; side?: number }): void {
  const leaf = leafOf(counts)
  drawLeaf(ctx, leaf, placeIn(leaf, box, look.size, look.side), { say: wx => `${wx} ${counts[wx]}`, ...look })
}

export function drawLeaf(ctx: Ctx, leaf: Leaf, { x, y, scale }: Place, look: LeafLook = {}): void {
  const { ink = INK, colours = WX_COLOR, labels = colours, say, size = 0 } = look
  const rim = new Path2D(leaf.rim)
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(scale, scale)
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.fillStyle = ctx.strokeStyle = ink
  ctx.fill(new Path2D(leaf.stem))
  ctx.save()
  ctx.clip(rim)
  for (const { wx, vein, veins, weight } of leaf.lobes) {
    ctx.fillStyle = ctx.strokeStyle = colours[wx]
    ctx.lineWidth = (0.94 * weight) / scale
    ctx.fill(new Path2D(vein))
    ctx.stroke(new Path2D(veins))
  }
  ctx.restore()
  ctx.lineWidth = 1.1 / scale
  ctx.stroke(rim)
  ctx.restore()
  if (!say) return
  ctx.font = `600 ${size}px ${SERIF}`
  for (const { wx, tip } of leaf.lobes) {
    const far = Math.hypot(...tip)
    const beyond = (1.15 * size) / scale / far
    ctx.fillStyle = labels[wx]
    ctx.textAlign = wx === '土' ? 'center' : tip[0] < 0 ? 'right' : 'left'
    ctx.fillText(say(wx), x + tip[0] * (1 + beyond) * scale, y + tip[1] * (1 + 0.9 * beyond) * scale + 0.36 * size)
  }
}
