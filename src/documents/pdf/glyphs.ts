/**
 * The characters of a document as outlines, whatever fonts the device has: each is drawn once, large, and its edge is
 * followed. So text stays sharp at any size, and can be searched and copied.
 */
import { EM, type FontGlyph } from './font.ts'
import { type Glyph, LONG_DASH } from './scan.ts'
import { type OutlinePoint, traceOutline } from './trace.ts'

export type Face = Pick<Glyph, 'face' | 'family'>

/** How large characters are drawn, in px: those of the text, and those that stand out on a page. */
const [TEXT, LARGE] = [64, 96]
/** From this size on a character stands out. */
const STANDS_OUT = 19
/** In parts of the size: the cell around a character, and from its corner to the start of the baseline. */
const [CELL, LEFT, BASE] = [1.5625, 0.25, 1.125]
/** Cells in a row and in a column of a sheet. */
const ROW = 8

interface Known {
  id: number
  ch: string
  face: Face
  size: typeof TEXT | typeof LARGE
  width: number
  /** It has colours of its own, as an emoji: no outline can show that. */
  coloured?: boolean
}

/** Characters that fill a square in every font. */
const HAN = /^[\u3400-\u9fff]$/

export class GlyphSet {
  private readonly known = new Map<string, Known>()
  readonly glyphs: FontGlyph[] = [
    { width: EM, outlines: [] },
    { width: EM / 4, outlines: [] },
  ]
  /** The text of each glyph, for searching and copying. */
  readonly texts: string[] = ['', ' ']
  static readonly BLANK = 1
  private readonly ctx = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!

  /** The glyph of a character; `draw` has to give it an outline before the font is made. */
  of(ch: string, { face, family }: Face, px: number): Known {
    const size = px < STANDS_OUT ? TEXT : LARGE
    const key = `${face}|${family}|${size}|${ch}`
    let glyph = this.known.get(key)
    if (!glyph) {
      const id = this.glyphs.length
      const width = HAN.test(ch) ? EM : this.widthOf(ch, `${face} ${LARGE}px ${family}`)
      glyph = { id, ch, face: { face, family }, size, width }
      this.known.set(key, glyph)
      this.glyphs.push({ width, outlines: [] })
      this.texts.push(ch === LONG_DASH ? '—' : ch)
    }
    return glyph
  }

  private widthOf(ch: string, font: string): number {
    if (font !== this.font) this.ctx.font = this.font = font
    return Math.round((this.ctx.measureText(ch).width / LARGE) * EM)
  }

  private font = ''

  /** Whether the page may read what it draws. Some browsers answer with noise. */
  readable(): boolean {
    const { ctx } = this
    ctx.clearRect(0, 0, 16, 16)
    ctx.fillStyle = '#000'
    ctx.fillRect(4, 4, 8, 8)
    const { data } = ctx.getImageData(0, 0, 16, 16)
    for (let i = 0; i < 256; i++) {
      const [x, y] = [i % 16, i >> 4]
      const covered = x >= 4 && x < 12 && y >= 4 && y < 12
      if (Math.abs(data[i * 4 + 3]! - (covered ? 255 : 0)) > 8) return false
    }
    return true
  }

  /** Gives every glyph its outline, a sheet of them at a time; gives the part that is done. */
  *draw(): Generator<number> {
    const all = Array.from(this.known.values())
    let done = 0
    for (const size of [TEXT, LARGE]) {
      const glyphs = all.filter(glyph => glyph.size === size)
      for (let from = 0; from < glyphs.length; from += ROW * ROW) {
        const sheet = glyphs.slice(from, from + ROW * ROW)
        const pixels = drawSheet(this.ctx, sheet, size)
        for (const [i, glyph] of sheet.entries()) {
          if (i % 8 === 0) yield done / all.length
          const outlines = outlinesIn(pixels, i, size)
          if (outlines) this.glyphs[glyph.id]!.outlines = outlines
          else glyph.coloured = true
          done++
        }
      }
    }
  }
}

function drawSheet(ctx: CanvasRenderingContext2D, sheet: readonly Known[], size: number): ImageData {
  const cell = size * CELL
  const [width, height] = [cell * ROW, cell * Math.ceil(sheet.length / ROW)]
  // sets everything back, too
  ctx.canvas.width = width
  ctx.canvas.height = height
  ctx.fillStyle = '#000'
  let font = ''
  sheet.forEach(({ ch, face }, i) => {
    const own = `${face.face} ${size}px ${face.family}`
    if (own !== font) ctx.font = font = own
    ctx.fillText(ch, (i % ROW) * cell + LEFT * size, Math.floor(i / ROW) * cell + BASE * size)
  })
  return ctx.getImageData(0, 0, width, height)
}

const cover = new Uint8Array((LARGE * CELL) ** 2)

/** The outlines in a cell of a sheet, in units of the font; null for a drawing with colours. */
function outlinesIn({ data, width }: ImageData, i: number, size: number): OutlinePoint[][] | null {
  const cell = size * CELL
  const [left, top] = [(i % ROW) * cell, Math.floor(i / ROW) * cell]
  for (let y = 0, to = 0; y < cell; y++) {
    let at = ((top + y) * width + left) * 4
    for (let x = 0; x < cell; x++, at += 4) {
      const alpha = data[at + 3]!
      cover[to++] = alpha
      if (alpha > 200 && data[at]! + data[at + 1]! + data[at + 2]! > 90) return null
    }
  }
  const unit = EM / size
  return traceOutline({ width: cell, height: cell, data: cover }).map(outline =>
    outline.map(({ x, y, smooth }) => ({
      x: (x + 0.5) * unit - LEFT * EM,
      y: BASE * EM - (y + 0.5) * unit,
      smooth,
    })),
  )
}
