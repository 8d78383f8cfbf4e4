/** The foot of pictures that are as high as their text: whose they are, a word of their own, and a code. */
import { qwL3 } from '../../i18n/lang.ts'
import { type Ctx, INK, line, MARGIN, qwBnFill, RED, SERIF, signature, WIDTH } from './drawing.ts'
import { qwDrawQR } from './qr.ts'

/** Its height. */
export const FOOT = 190

export function drawFoot(ctx: Ctx, top: number, words: string, address: string, accent = RED): void {
  Object.assign(ctx, { font: `17px ${SERIF}`, fillStyle: INK, textAlign: 'left' })
  qwBnFill(ctx, signature(), MARGIN, top + 86, WIDTH - 2 * MARGIN - 120)
  line(ctx, words, MARGIN, top + 114, `13px ${SERIF}`, accent)
  qwDrawQR(ctx, WIDTH - MARGIN - 92, top + 34, 92, address, qwL3('扫码 · 领你的一签', 'Scan for your own'))
}

/** Lines at the left of a code, each smaller where it finds no room. */
export function footLines(
  ctx: Ctx,
  [x, width]: readonly [number, number],
  lines: readonly (readonly [text: string, y: number, font: string, colour: string])[],
): void {
  ctx.textAlign = 'left'
  for (const [text, y, font, fillStyle] of lines) {
    Object.assign(ctx, { font, fillStyle })
    qwBnFill(ctx, text, x, y, width)
  }
}
