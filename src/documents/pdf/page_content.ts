/** A page in the language of PDF: grounds and borders as shapes, text as text, pictures by name. */
import { EM } from './font.ts'
import { GlyphSet } from './glyphs.ts'
import { type Baseline, MARK_SIZE, type Mark, type PageText, strip, within } from './paint.ts'
import type { Glyph, Rect } from './scan.ts'
import { QW_PDF, TEXT_WIDTH } from './settings.ts'

const num = (n: number) => String(Math.round(n * 100) / 100)
const nums = (...values: number[]) => values.map(num).join(' ')
const hex = (id: number) => id.toString(16).padStart(4, '0')

/** A computed colour; what is half transparent is mixed with the paper. */
function rgb(colour: string): string {
  const [r = 0, g = 0, b = 0, a = 1] = (colour.match(/[\d.]+/g) ?? []).map(Number)
  const parts = colour.startsWith('#')
    ? [1, 3, 5].map(i => Number.parseInt(colour.slice(i, i + 2), 16))
    : [r, g, b].map(part => part * a + 255 * (1 - a))
  return `${parts.map(part => String(Math.round((part / 255) * 1000) / 1000)).join(' ')} rg`
}

/** From the middle of a side to the control point of the quarter circle that follows. */
const ARC = 0.5523

function shape({ x, y, w, h }: Rect, rad: number): string {
  const r = Math.min(rad, w / 2, h / 2)
  if (!r) return `${nums(x, y, w, h)} re f`
  const [k, right, low] = [r * (1 - ARC), x + w, y + h]
  return [
    `${nums(x + r, y)} m ${nums(right - r, y)} l`,
    `${nums(right - k, y, right, y + k, right, y + r)} c ${nums(right, low - r)} l`,
    `${nums(right, low - k, right - k, low, right - r, low)} c ${nums(x + r, low)} l`,
    `${nums(x + k, low, x, low - k, x, low - r)} c ${nums(x, y + r)} l`,
    `${nums(x, y + k, x + k, y, x + r, y)} c f`,
  ].join(' ')
}

/** How a page is drawn: its pictures with their places, or one of the whole page with its text lying over it unseen. */
export type Pictures = readonly Rect[] | 'whole page'

export function pageContent(page: PageText, set: GlyphSet, pictures: Pictures): string {
  const { W, H, MX, MT, K } = QW_PDF
  const { scan } = page
  const whole = pictures === 'whole page'
  const out = [
    whole ? `q ${nums(W, 0, 0, H, 0, 0)} cm /Im0 Do Q` : '',
    ...page.marks.map(mark => markContent(mark, set, whole)),
  ]
  /** How much of the page is filled. */
  let full = 0
  for (const band of page.bands) {
    const { top, bottom } = band
    const seen = within(band)
    // in pixels of the layout, downwards from the top of the document
    out.push(`q ${K} 0 0 ${-K} ${nums(MX, H - MT + (top - full) * K)} cm`)
    if (!whole) {
      out.push(`${nums(-2, top, TEXT_WIDTH + 4, bottom - top)} re W n`)
      for (const { r, bg, rad } of scan.boxes) if (seen(r)) out.push(`${rgb(bg)} ${shape(r, rad)}`)
      for (const line of scan.lines) if (seen(line.r)) out.push(`${rgb(line.c)} ${shape(strip(line), 0)}`)
      for (const [i, r] of pictures.entries())
        if (seen(r)) out.push(`q ${nums(r.w, 0, 0, -r.h, r.x, r.y + r.h)} cm /Im${i} Do Q`)
    }
    out.push(`BT ${whole ? '3 Tr ' : ''}${textContent(scan.texts.filter(seen), page.baseline, set)} ET Q`)
    full += bottom - top
  }
  return out.join('\n')
}

function markContent({ text, y, face, family, c }: Mark, set: GlyphSet, unseen: boolean): string {
  const { W, H, MX } = QW_PDF
  const glyphs = Array.from(text, ch => set.of(ch, { face, family }, MARK_SIZE))
  const width = (glyphs.reduce((sum, glyph) => sum + glyph.width, 0) / EM) * MARK_SIZE
  const part = Math.min(1, (W - 2 * MX) / width)
  const place = `${num(MARK_SIZE * part)} Tf ${nums((W - width * part) / 2, H - y)} Td`
  return `BT ${unseen ? '3 Tr ' : ''}${rgb(c)} /F ${place} <${glyphs.map(({ id }) => hex(id)).join('')}> Tj ET`
}

/** Characters that follow each other on a line are one piece of text. */
function textContent(glyphs: readonly Glyph[], baseline: Baseline, set: GlyphSet): string {
  const parts: string[] = []
  let [colour, font, run] = ['', '', '']
  /** The end of the run, and its baseline. */
  let [end, line] = [Number.NaN, Number.NaN]
  const close = () => {
    if (run) parts.push(`[<${run}>] TJ`)
    run = ''
  }
  for (const glyph of glyphs) {
    const { id, width, coloured } = set.of(glyph.ch, glyph, glyph.size)
    if (coloured) continue
    const y = glyph.y + baseline(glyph)
    const [c, size] = [rgb(glyph.c), num(glyph.size)]
    const space = ((glyph.x - end) / glyph.size) * EM
    const goesOn = c === colour && size === font && Math.abs(y - line) < 0.02 && space > -400 && space < 1200
    if (goesOn) {
      // a blank is written as such, so that it is there when the text is copied
      const blank = glyph.gap && space > 100 ? EM / 4 : 0
      const left = Math.round(space - blank)
      run += (blank ? hex(GlyphSet.BLANK) : '') + (Math.abs(left) > 1 ? `> ${-left} <` : '')
      end += ((Math.abs(left) > 1 ? left : 0) + blank) * (glyph.size / EM)
    } else {
      close()
      if (c !== colour) parts.push((colour = c))
      if (size !== font) parts.push(`/F ${(font = size)} Tf`)
      parts.push(`1 0 0 -1 ${nums(glyph.x, y)} Tm`)
      end = glyph.x
      line = y
    }
    run += hex(id)
    end += width * (glyph.size / EM)
  }
  close()
  return parts.join('\n')
}
