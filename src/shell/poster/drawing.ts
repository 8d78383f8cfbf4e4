/**
 * What all pictures to share are drawn with: their measure, colours and type, the line of their maker, the disc behind
 * the title. Logical units throughout, 690 wide; the device's pixels are a matter of `surface` alone.
 */
import { qwBN, spaced } from '../../i18n/brand.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { QW_JQ_MOTIF } from '../season/motifs.data.ts'

export type Ctx = CanvasRenderingContext2D

export const WIDTH = 690
/** Between the side of a picture and its text. */
export const MARGIN = 58

export const PAPER = '#F4EEDF'
export const INK = '#2E2B26'
export const GREY = '#6B6557'
export const RED = '#A6392C'
export const FRAME = 'rgba(46,43,38,.18)'

/** The page's own type, which goes with its language. */
const typeface = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(name).trim() || 'serif'
export const SERIF = typeface('--serif')
export const SANS = typeface('--sans')

/** The faces of single marks, for which a canvas does not wait. A picture is drawn after them. */
export async function posterFonts(): Promise<void> {
  const faces = Promise.all([document.fonts?.load('16px dot', '·'), document.fonts?.load('16px quotes', '“')])
  await faces.catch(() => {})
}

/** Pixels to the unit: sharp on the device, at least 1080 pixels wide, and no more than 16 megapixels where that allows. */
function qwHiScale(width = WIDTH, height = 0): number {
  const least = 1080 / width
  const scale = Math.max(3, window.devicePixelRatio || 1, least)
  const most = 16_000_000
  return width * scale * height * scale > most ? Math.max(least, Math.sqrt(most / (width * height))) : scale
}

let forScreen = false

/** Draws a picture only as sharp as the preview shows it, which takes a fraction of the time. */
export function drawForScreen<T>(draw: () => T): T {
  forScreen = true
  try {
    return draw()
  } finally {
    forScreen = false
  }
}

/** Pixels to the unit where a picture is shown 400 px wide or, on a phone, as wide as the window. */
const screenScale = (width: number) => (Math.min(400, window.innerWidth) * (window.devicePixelRatio || 1)) / width

/** A canvas for drawing in logical units, filled with paper. */
export function surface(height: number, paper = PAPER, canvas = document.createElement('canvas'), width = WIDTH) {
  const sharp = qwHiScale(width, height)
  const scale = forScreen ? Math.min(sharp, screenScale(width)) : sharp
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const ctx = canvas.getContext('2d')!
  ctx.scale(scale, scale)
  ctx.fillStyle = paper
  ctx.fillRect(0, 0, width, height)
  return { canvas, ctx }
}

/** The fine line around a picture. */
export function frame(ctx: Ctx, height: number): void {
  ctx.lineWidth = 1
  ctx.strokeStyle = FRAME
  ctx.strokeRect(24, 24, WIDTH - 48, height - 48)
}

/** The path of a rectangle with round corners. */
export function roundRect(ctx: Ctx, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath()
  ctx.moveTo(x + r, y)
  ctx.arcTo(x + w, y, x + w, y + h, r)
  ctx.arcTo(x + w, y + h, x, y + h, r)
  ctx.arcTo(x, y + h, x, y, r)
  ctx.arcTo(x, y, x + w, y, r)
  ctx.closePath()
}

/** A dashed rule across the text. */
export function dashes(ctx: Ctx, y: number, end = WIDTH - MARGIN): void {
  ctx.save()
  ctx.setLineDash([5, 5])
  ctx.lineWidth = 1
  ctx.strokeStyle = 'rgba(46,43,38,.22)'
  ctx.beginPath()
  ctx.moveTo(MARGIN, y + 0.5)
  ctx.lineTo(end, y + 0.5)
  ctx.stroke()
  ctx.restore()
}

/** One line of text on its baseline. */
export function line(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  font: string,
  colour: string,
  align: CanvasTextAlign = 'left',
): void {
  ctx.font = font
  ctx.fillStyle = colour
  ctx.textAlign = align
  ctx.fillText(text, x, y)
}

/** Marks that close a clause never begin a line. */
const CLOSING = '，。；：、！？」』）·…'

/**
 * What stays together at the end of a line: a word in Latin letters or a number with its blanks, else a character. One mark
 * may hang out of a full line; several take along what they close.
 */
const WORD = '[!-~\\u00a1-\\u024f\\u2010-\\u201f]+\\s*|[\\s\\S]'
const UNITS = new RegExp(`(?:${WORD})[${CLOSING}]{2,}|${WORD}`, 'gu')

/** The same with its middle at a height. */
export function middle(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  font: string,
  colour: string,
  align: CanvasTextAlign = 'center',
): void {
  ctx.textBaseline = 'middle'
  line(ctx, text, x, y, font, colour, align)
  ctx.textBaseline = 'alphabetic'
}

/** The lines of a text in the present font: each as full as the width allows. */
export function linesOf(ctx: Ctx, text: string, width: number): string[] {
  const fits = (words: string) => ctx.measureText(words.trimEnd()).width <= width
  const lines: string[] = []
  let run = ''
  const units = (text.match(UNITS) ?? []).flatMap(unit => (fits(unit) ? unit : Array.from(unit)))
  for (const unit of units) {
    if (!run || fits(run + unit)) {
      run += unit
    } else if (CLOSING.includes(unit)) {
      lines.push(run + unit)
      run = ''
    } else {
      lines.push(run)
      run = unit
    }
  }
  if (run) lines.push(run)
  return lines.map(words => words.trimEnd())
}

/**
 * Lines of equal length, as many as the text needs: they end where the sense pauses, if any width allows that. `broken` says
 * how a text is broken.
 */
export function evenLines(ctx: Ctx, text: string, width: number, broken = linesOf): string[] {
  let best = broken(ctx, text, width)
  const most = best.length
  let pauses = -1
  for (let narrower = width; most > 1 && narrower > width / 2; narrower -= 6) {
    const lines = broken(ctx, text, narrower)
    if (lines.length > most) break
    const ends = lines.slice(0, -1).filter(words => /[，。；：！？,.;:!?]$/.test(words)).length
    if (ends >= pauses) [best, pauses] = [lines, ends]
  }
  return best
}

/** Draws lines one below the other in the present font and colour; answers the last baseline. */
export function drawLines(ctx: Ctx, lines: readonly string[], x: number, y: number, lineHeight: number): number {
  lines.forEach((words, i) => void ctx.fillText(words, x, y + i * lineHeight))
  return y + Math.max(0, lines.length - 1) * lineHeight
}

/** Text that breaks where its line is full, in the present font and colour; answers the last baseline. */
export function wrapText(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  width: number,
  lineHeight: number,
  align: CanvasTextAlign = 'left',
): number {
  ctx.textAlign = align
  return drawLines(ctx, linesOf(ctx, text, width), x, y, lineHeight)
}

/** The brand's name with air between its characters. */
export function qwBnSp(text: string): string {
  return spaced(qwBN(text))
}

/** The app's name and what it is for, at the foot of pictures. */
export function signature(): string {
  return qwL3(`${qwBnSp('青梧道')} · ${qwBN('借五行，识本心')}`, qwBN('QingWu Dao · Know your heart through Wu Xing'))
}

/** One line that is set smaller where it would be wider than `width`, down to 9 px. */
export function qwBnFill(ctx: Ctx, text: string, x: number, y: number, width = 0): void {
  const font = ctx.font
  const wide = ctx.measureText(text).width
  if (width > 0 && wide > width) {
    ctx.font = font.replace(/([\d.]+)px/g, (_, size) => `${Math.max(9, Math.floor((size * width) / wide))}px`)
  }
  ctx.fillText(text, x, y)
  ctx.font = font
}

/** The app's eye, twice `size` wide; with `light`, a point of that colour on its pupil. */
export function drawEyeMark(ctx: Ctx, cx: number, cy: number, size: number, colour: string, light?: string): void {
  const k = size / 70
  ctx.save()
  ctx.translate(cx - 100 * k, cy - 100 * k)
  ctx.scale(k, k)
  ctx.lineJoin = ctx.lineCap = 'round'
  ctx.strokeStyle = ctx.fillStyle = colour
  ctx.lineWidth = 11
  ctx.stroke(new Path2D('M30 100C70 50 130 50 170 100C130 150 70 150 30 100Z'))
  ctx.lineWidth = 5
  ctx.stroke(new Path2D('M100 46V29M73 52 65 37M127 52 135 37'))
  disc(ctx, 100, 100, 19, colour)
  if (light) disc(ctx, 108, 92, 5, light)
  ctx.restore()
}

export function disc(ctx: Ctx, x: number, y: number, radius: number, colour: string): void {
  ctx.fillStyle = colour
  ctx.beginPath()
  ctx.arc(x, y, radius, 0, 2 * Math.PI)
  ctx.fill()
}

export const maker = () => qwBN(qwL3('漫溯工坊 · 出品', 'by ManSu Studio'))

/** Who made the picture, and the app's mark on a tile of the accent colour. */
export function masthead(
  ctx: Ctx,
  accent: string,
  paper = PAPER,
  { margin = MARGIN, tile = 56, baseline = 86, soft = GREY } = {},
): void {
  line(ctx, maker(), margin, baseline, `15px ${SERIF}`, soft)
  const left = WIDTH - margin - 52
  roundRect(ctx, left, tile, 52, 52, 12)
  ctx.fillStyle = accent
  ctx.fill()
  drawEyeMark(ctx, left + 26, tile + 27, 17, paper, accent)
}

/** The pale disc at the upper right and a season's drawing in front of it; both end at the frame. */
export function emblem(ctx: Ctx, height: number, colour: string, motif: string, ink: string): void {
  ctx.save()
  ctx.beginPath()
  ctx.rect(24.5, 24.5, WIDTH - 49, height - 49)
  ctx.clip()
  ctx.globalAlpha = 0.08
  disc(ctx, 540, 250, 190, colour)
  // what hangs or stands from the top edge begins at the frame
  drawMotif(ctx, motif, 396, motif === 'liu' || motif === 'zhu' ? 24 : 84, 290, ink, 0.9)
  ctx.restore()
}

/** A season's drawing in a square. It changes the context, which the caller saves and restores. */
export function drawMotif(ctx: Ctx, key: string, x: number, y: number, size: number, ink: string, alpha: number): void {
  ctx.translate(x, y)
  ctx.scale(size / 200, size / 200)
  ctx.lineJoin = ctx.lineCap = 'round'
  ctx.strokeStyle = ctx.fillStyle = ink
  for (const [path, width, opacity] of QW_JQ_MOTIF[key] ?? []) {
    ctx.globalAlpha = alpha * opacity
    ctx.lineWidth = width
    if (width) ctx.stroke(new Path2D(path))
    else ctx.fill(new Path2D(path))
  }
}
