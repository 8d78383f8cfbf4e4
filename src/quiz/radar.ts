/** The five counts as a pentagon: wood on top, then clockwise in the order of production. */
import type { Wx } from '../engine/elements.ts'
import { ELEMENTS, ORDER } from '../engine/profiles.ts'
import { type Ctx, disc, GREY, INK, SANS, SERIF } from '../shell/poster/drawing.ts'

export type ElementCounts = Readonly<Record<Wx, number>>

interface RadarOptions {
  dotR?: number
  /** From the outer ring to the labels. */
  labelDist?: number
  labelSize?: number
}

/** In which colours it is drawn. */
interface Inks {
  grid: string
  gridAlpha: number
  fillAlpha: number
  line: string
  count: string
  /** The colour of an element's character. */
  name(wx: Wx): string
}

const ON_PAPER: Inks = {
  grid: INK,
  gridAlpha: 0.13,
  fillAlpha: 0.1,
  line: INK,
  count: GREY,
  name: wx => ELEMENTS[wx].color,
}

/** Draws it on a picture. */
export function drawRadarOn(
  ctx: Ctx,
  cx: number,
  cy: number,
  R: number,
  counts: ElementCounts,
  options: RadarOptions = {},
  inks = ON_PAPER,
): void {
  const { dotR = 4, labelDist = 22, labelSize = 18 } = options
  const most = Math.max(1, ...ORDER.map(wx => counts[wx]))
  const at = (k: number, radius: number): [number, number] => {
    const angle = ((72 * k - 90) * Math.PI) / 180
    return [cx + radius * Math.cos(angle), cy + radius * Math.sin(angle)]
  }
  const pentagon = (radius: (wx: Wx) => number) => {
    ctx.beginPath()
    ORDER.forEach((wx, k) => void ctx.lineTo(...at(k, radius(wx))))
    ctx.closePath()
  }
  // an element without answers keeps a corner, so that the shape never folds into its centre
  const reach = (wx: Wx) => R * (0.12 + (0.88 * counts[wx]) / most)

  ctx.save()
  ctx.lineJoin = 'round'
  ctx.lineWidth = 1
  ctx.strokeStyle = inks.grid
  ctx.globalAlpha = inks.gridAlpha
  for (const share of [0.25, 0.5, 0.75, 1]) {
    pentagon(() => R * share)
    ctx.stroke()
  }
  ctx.beginPath()
  for (let k = 0; k < 5; k++) {
    ctx.moveTo(cx, cy)
    ctx.lineTo(...at(k, R))
  }
  ctx.stroke()

  pentagon(reach)
  ctx.fillStyle = ctx.strokeStyle = inks.line
  ctx.globalAlpha = inks.fillAlpha
  ctx.fill()
  ctx.globalAlpha = 1
  ctx.lineWidth = 1.6
  ctx.stroke()

  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ORDER.forEach((wx, k) => {
    disc(ctx, ...at(k, reach(wx)), dotR, ELEMENTS[wx].color)
    const [x, y] = at(k, R + labelDist)
    ctx.font = `600 ${labelSize}px ${SERIF}`
    ctx.fillStyle = inks.name(wx)
    ctx.fillText(wx, x, y - 7)
    ctx.font = `12px ${SANS}`
    ctx.fillStyle = inks.count
    ctx.fillText(String(counts[wx]), x, y + 10)
  })
  ctx.restore()
}

/** The names under which the quiz's styles have the elements' colours for words. */
const NAMES: Readonly<Record<Wx, string>> = { 木: '--mu-t', 火: '--huo-t', 土: '--tu-t', 金: '--jin-t', 水: '--shui-t' }

/** Draws it on the canvas of the result screen, in the theme's inks. */
export function drawRadar(counts: ElementCounts): void {
  const canvas = document.getElementById('radar') as HTMLCanvasElement | null
  const ctx = canvas?.getContext('2d')
  if (!canvas || !ctx) return
  const scale = window.devicePixelRatio || 1
  canvas.width = canvas.height = Math.round(300 * scale)
  canvas.style.width = canvas.style.height = '300px'
  ctx.scale(scale, scale)
  const style = getComputedStyle(canvas)
  const colour = (name: string, otherwise: string) => style.getPropertyValue(name).trim() || otherwise
  const soft = colour('--ink-soft', GREY)
  drawRadarOn(ctx, 150, 156, 98, counts, undefined, {
    grid: soft,
    gridAlpha: 0.22,
    fillAlpha: 0.12,
    line: colour('--ink', INK),
    count: soft,
    name: wx => colour(NAMES[wx], ELEMENTS[wx].color),
  })
}
