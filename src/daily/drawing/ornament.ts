/** The ornament of a person on pictures, as `qwS5Orn` has it on the page: diamonds for a man, flowers for a woman. */
import type { Gender } from '../../engine/chart_input.ts'
import { type Ctx, disc } from '../../shell/poster/drawing.ts'

/** Draws it in the middle of a place. */
export function drawOrnament(ctx: Ctx, gender: Gender, x: number, y: number, colour: string): void {
  ctx.save()
  ctx.fillStyle = ctx.strokeStyle = colour
  const draw = gender ? diamonds : flower
  draw(ctx, x - 32, y - 5, 18)
  draw(ctx, x + 32, y - 5, 18)
  if (gender) disc(ctx, x, y - 5, 1.8, colour)
  else flower(ctx, x, y - 5, 12)
  ctx.restore()
}

/** Four of them as a cross, `size` wide. */
function diamonds(ctx: Ctx, x: number, y: number, size: number): void {
  const [out, half] = [0.33 * size, 0.15 * size]
  ctx.beginPath()
  for (const [dx, dy] of [
    [0, -out],
    [0, out],
    [-out, 0],
    [out, 0],
  ] as const) {
    ctx.moveTo(x + dx, y + dy - half)
    ctx.lineTo(x + dx + half, y + dy)
    ctx.lineTo(x + dx, y + dy + half)
    ctx.lineTo(x + dx - half, y + dy)
    ctx.closePath()
  }
  ctx.fill()
}

function flower(ctx: Ctx, x: number, y: number, size: number): void {
  ctx.lineWidth = 0.06 * size
  for (let petal = 0; petal < 5; petal++) {
    const angle = ((72 * petal - 90) * Math.PI) / 180
    ctx.beginPath()
    ctx.arc(x + 0.22 * size * Math.cos(angle), y + 0.22 * size * Math.sin(angle), 0.13 * size, 0, 2 * Math.PI)
    ctx.stroke()
  }
  ctx.beginPath()
  ctx.arc(x, y, 0.06 * size, 0, 2 * Math.PI)
  ctx.fill()
}
