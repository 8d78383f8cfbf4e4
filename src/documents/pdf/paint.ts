/** Paints pages, or parts of them, in pixels: for pictures, and where text cannot be had as outlines. */
import { roundRect } from '../../shell/poster/drawing.ts'
import type { PdfImage } from './file.ts'
import type { Glyph, PdfScan, Rect } from './scan.ts'
import { QW_PDF, TEXT_WIDTH } from './settings.ts'

type Ctx = CanvasRenderingContext2D

/** Pictures that are ready to be drawn, by their elements. */
export type Rasters = ReadonlyMap<Element, CanvasImageSource>

/** From the top of the box around a character to its baseline. */
export type Baseline = (glyph: Glyph) => number

const STYLED =
  'fill stroke stroke-width stroke-dasharray stroke-linecap stroke-linejoin opacity fill-opacity stroke-opacity stop-color stop-opacity font-size font-family font-weight font-style text-anchor dominant-baseline letter-spacing'.split(
    ' ',
  )

/** A drawing as a picture of its own, in the colours that it has on the page; null when that takes too long. */
export function qwPdfSvgImg(svg: Element, w: number, h: number): Promise<HTMLImageElement | null> {
  return new Promise(resolve => {
    const copy = svg.cloneNode(true) as SVGElement
    const copies = [copy, ...Array.from(copy.querySelectorAll<SVGElement>('*'))]
    for (const [i, el] of [svg, ...Array.from(svg.querySelectorAll('*'))].entries()) {
      const style = getComputedStyle(el)
      const values = STYLED.map(name => [name, style.getPropertyValue(name)]).filter(([, value]) => value)
      copies[i]!.setAttribute('style', values.map(([name, value]) => `${name}:${value}`).join(';'))
    }
    copy.setAttribute('xmlns', 'http://www.w3.org/2000/svg')
    copy.setAttribute('width', String(w))
    copy.setAttribute('height', String(h))
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => resolve(null)
    setTimeout(() => resolve(null), 4000)
    image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`
  })
}

/** Grounds, borders and pictures within a band of the document, in the order in which they lie over each other. */
export function paintGround(ctx: Ctx, { boxes, lines, imgs }: PdfScan, rasters: Rasters, band: Band): void {
  const seen = within(band)
  for (const { r, bg, rad } of boxes) {
    if (!seen(r)) continue
    ctx.fillStyle = bg
    if (rad) {
      roundRect(ctx, r.x, r.y, r.w, r.h, Math.min(rad, r.h / 2, r.w / 2))
      ctx.fill()
    } else ctx.fillRect(r.x, r.y, r.w, r.h)
  }
  for (const line of lines) {
    if (!seen(line.r)) continue
    const { x, y, w, h } = strip(line)
    ctx.fillStyle = line.c
    ctx.fillRect(x, y, w, h)
  }
  for (const { el, r } of imgs) {
    const raster = rasters.get(el)
    if (raster && seen(r)) ctx.drawImage(raster, r.x, r.y, r.w, r.h)
  }
}

/** A border as the strip that it fills along its side. */
export function strip({ r, sd, w }: PdfScan['lines'][number]): Rect {
  const upright = sd === 'Left' || sd === 'Right'
  return {
    x: sd === 'Right' ? r.x + r.w - w : r.x,
    y: sd === 'Bottom' ? r.y + r.h - w : r.y,
    ...(upright ? { w, h: r.h } : { w: r.w, h: w }),
  }
}

export interface Band {
  top: number
  bottom: number
}
export const within =
  ({ top, bottom }: Band) =>
  ({ y, h }: Pick<Rect, 'y' | 'h'>): boolean =>
    y < bottom && y + h > top

export interface PageText {
  scan: PdfScan
  rasters: Rasters
  baseline: Baseline
  /** The parts of the document that stand on the page, below each other: the head of a table that goes on, and the text. */
  bands: readonly Band[]
  /** What stands above and below the text. */
  marks: readonly Mark[]
}

/** A line in the margin, centred on the page; `y` is its baseline in points from the top. */
export interface Mark {
  text: string
  y: number
  face: string
  family: string
  c: string
}
export const MARK_SIZE = 8.5

/** A whole page on a canvas that is `scale` pixels to the point. */
export function qwPdfPaint(canvas: HTMLCanvasElement, page: PageText, scale: number): void {
  const { W, H, MX, MT, K } = QW_PDF
  const { scan, rasters, baseline, bands, marks } = page
  canvas.width = Math.round(W * scale)
  canvas.height = Math.round(H * scale)
  const ctx = canvas.getContext('2d')!
  ctx.fillStyle = '#fff'
  ctx.fillRect(0, 0, canvas.width, canvas.height)
  ctx.scale(scale, scale)
  ctx.textAlign = 'center'
  for (const { text, y, face, family, c } of marks) {
    ctx.font = `${face} ${MARK_SIZE}px ${family}`
    ctx.fillStyle = c
    ctx.fillText(text, W / 2, y, W - 2 * MX)
  }
  ctx.textAlign = 'left'
  ctx.translate(MX, MT)
  ctx.scale(K, K)
  for (const band of bands) {
    const { top, bottom } = band
    ctx.save()
    ctx.translate(0, -top)
    ctx.beginPath()
    ctx.rect(-2, top, TEXT_WIDTH + 4, bottom - top)
    ctx.clip()
    paintGround(ctx, scan, rasters, band)
    let font = ''
    for (const glyph of scan.texts.filter(within(band))) {
      const own = `${glyph.face} ${glyph.size}px ${glyph.family}`
      if (own !== font) ctx.font = font = own
      ctx.fillStyle = glyph.c
      ctx.fillText(glyph.ch, glyph.x, glyph.y + baseline(glyph))
    }
    ctx.restore()
    ctx.translate(0, bottom - top)
  }
}

/** A canvas as JPEG; throws where the browser makes none. The canvas is given back. */
export function qwPdfJpeg(canvas: HTMLCanvasElement, quality: number): PdfImage {
  const { width: w, height: h } = canvas
  const [head, data = ''] = canvas.toDataURL('image/jpeg', quality).split(',')
  canvas.width = canvas.height = 0
  if (!head!.startsWith('data:image/jpeg')) throw new Error('no_jpeg')
  return { jpg: Uint8Array.from(atob(data), char => char.charCodeAt(0)), w, h }
}

const TALLEST = 16_000

/** All pages below each other as one PNG. */
export async function qwPdfLongImage(
  pages: readonly HTMLCanvasElement[],
): Promise<{ png: Blob; w: number; h: number }> {
  const total = pages.reduce((sum, { height }) => sum + height, 0)
  const scale = Math.min(1, TALLEST / total)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(pages[0]!.width * scale)
  canvas.height = Math.round(total * scale)
  const ctx = canvas.getContext('2d')!
  let y = 0
  for (const page of pages) {
    ctx.drawImage(page, 0, y, canvas.width, page.height * scale)
    y += page.height * scale
  }
  const png = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!png) throw new Error('no_png')
  return { png, w: canvas.width, h: canvas.height }
}
