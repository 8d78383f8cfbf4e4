/**
 * Makes a PDF of a document without a print dialog: lays it out beside the page, reads what has been laid out, parts it into
 * pages and writes them.
 */
import './stage.css'
import { type Markup, setHtml } from '../../base/html.ts'
import { inSlices } from '../../base/slices.ts'
import { downloadFile } from '../../shell/download.ts'
import { QWDOC_SANS } from '../measure.ts'
import { headAgain, qwPdfBreaks } from './breaks.ts'
import { type PdfPage, qwPdfBuild } from './file.ts'
import { GlyphSet } from './glyphs.ts'
import { pageContent } from './page_content.ts'
import {
  type Baseline,
  MARK_SIZE,
  type Mark,
  type PageText,
  paintGround,
  qwPdfJpeg,
  qwPdfLongImage,
  qwPdfPaint,
  qwPdfSvgImg,
  type Rasters,
  within,
} from './paint.ts'
import { type Glyph, type PdfScan, qwPdfScan, type Rect } from './scan.ts'
import { QW_PDF, TEXT_HEIGHT } from './settings.ts'

export interface PdfMakeOptions {
  /** What stands at the top of each page. */
  head?: string | undefined
  /** The first page has no head, and no number. */
  noHead1?: boolean | undefined
  noFoot1?: boolean | undefined
  /** The file is handed back and not saved. */
  blob?: boolean | undefined
  /** Of its pictures, up to 1. */
  quality?: number | undefined
  /** Learns which part is done, from 0 to 1. */
  seen?: ((part: number) => void) | undefined
  /** Ends the work as soon as it says so. */
  stopped?: (() => boolean) | undefined
}

export type PdfMakeResult =
  | { ok: true; via?: 'file'; pages: number; bytes: number; blob?: Blob }
  | { ok: true; via: 'file'; image: true; pages: number; w: number; h: number }
  | { ok: false; error: string }

/** Whether this browser can draw texts and hand pictures out. */
export function qwPdfCanvasOk(): boolean {
  try {
    const canvas = document.createElement('canvas')
    const ctx = canvas.getContext('2d')
    return typeof ctx?.fillText === 'function' && canvas.toDataURL().startsWith('data:image/')
  } catch {
    return false
  }
}

/** Runs a step after two pictures of the page, or after 300 ms: a hidden page draws none. */
export function qwRaf2(step: () => void): void {
  let done = false
  const once = () => {
    if (!done) step()
    done = true
  }
  requestAnimationFrame(() => requestAnimationFrame(once))
  setTimeout(once, 300)
}

/** Whoever holds the page may take the file instead of the browser's downloads. */
function qwPdfSave(file: Blob, name: string): void {
  const { __qwPdfHook: hook } = window as { __qwPdfHook?: (file: Blob, name: string) => void }
  if (hook) hook(file, name)
  else downloadFile(file, name)
}

/** `title` is the file's name without its ending. Whatever goes wrong is told by the result. */
export async function qwPdfMake(content: Markup, title: string, options: PdfMakeOptions = {}): Promise<PdfMakeResult> {
  if (!qwPdfCanvasOk()) return { ok: false, error: 'no_canvas' }
  const stage = document.createElement('div')
  stage.id = 'qw-pdf-stage'
  stage.setAttribute('aria-hidden', 'true')
  try {
    setHtml(stage, content)
    document.body.append(stage)
    return await made(stage, title, options)
  } catch (error) {
    return { ok: false, error: (error as Error | null)?.message || String(error) }
  } finally {
    stage.remove()
  }
}

async function made(stage: HTMLElement, title: string, options: PdfMakeOptions): Promise<PdfMakeResult> {
  const { blob, quality = QW_PDF.Q, seen, stopped } = options
  /** Runs a part of the work that ends at `to`. */
  const run = <T>(steps: Generator<number, T>, from: number, to: number): Promise<T> =>
    inSlices(steps, part => {
      if (stopped?.()) throw new Error('stopped')
      seen?.(from + part * (to - from))
    })
  // the layout asks for its faces
  stage.getBoundingClientRect()
  await document.fonts?.ready.catch(() => {})
  await new Promise<void>(qwRaf2)

  const scan = await run(qwPdfScan(stage), 0, 0.4)
  const cuts = qwPdfBreaks(scan, Math.ceil(stage.scrollHeight), TEXT_HEIGHT)
  const shared = { scan, rasters: await rastersOf(scan), baseline: baselines(scan.texts, stage) }
  // all of it is read: the page need not paint it along
  stage.remove()
  const pages = cuts.slice(1).map((bottom, i): PageText => {
    const top = cuts[i]!
    const head = headAgain(scan, top)
    const bands = [...(head ? [{ top: head.y, bottom: head.y + head.h }] : []), { top, bottom }]
    return { ...shared, bands, marks: marksOf(i, cuts.length - 1, options) }
  })
  const result = { pages: pages.length, ...(!blob && { via: 'file' as const }) }
  try {
    const file = await run(written(pages, title, quality), 0.4, 1)
    if (!blob) qwPdfSave(file, `${title}.pdf`)
    return { ok: true, ...result, bytes: file.size, ...(blob && { blob: file }) }
  } catch (error) {
    if (stopped?.()) throw error
    if (blob) return { ok: false, error: 'no_pdf' }
  }
  const painted = pages.map(page => {
    const canvas = document.createElement('canvas')
    qwPdfPaint(canvas, page, 1 / QW_PDF.K)
    return canvas
  })
  const { png, w, h } = await qwPdfLongImage(painted)
  qwPdfSave(png, `${title}.png`)
  return { ok: true, via: 'file', image: true, pages: pages.length, w, h }
}

/** The file. Where characters cannot be had as outlines, each page is a picture with its text lying over it unseen. */
function* written(pages: readonly PageText[], title: string, quality: number): Generator<number, Blob> {
  const set = new GlyphSet()
  for (const { marks } of pages) for (const mark of marks) for (const ch of mark.text) set.of(ch, mark, MARK_SIZE)
  for (const glyph of pages[0]?.scan.texts ?? []) set.of(glyph.ch, glyph, glyph.size)
  const sharp = set.readable()
  if (sharp) for (const part of set.draw()) yield part * 0.7
  const finished: PdfPage[] = []
  for (const page of pages) {
    finished.push(sharp ? drawn(page, set, quality) : painted(page, set, quality))
    yield 0.7 + (finished.length / pages.length) * 0.25
  }
  return qwPdfBuild(finished, title, set, document.documentElement.lang || 'zh-Hans')
}

function painted(page: PageText, set: GlyphSet, quality: number): PdfPage {
  const canvas = document.createElement('canvas')
  qwPdfPaint(canvas, page, QW_PDF.S)
  return { draw: pageContent(page, set, 'whole page'), images: [qwPdfJpeg(canvas, quality)] }
}

/** Pixels of a picture to a pixel of the layout. */
const FINE = 3

function drawn(page: PageText, set: GlyphSet, quality: number): PdfPage {
  const { scan, rasters, baseline, bands } = page
  const onPage = (r: Rect) => bands.some(band => within(band)(r))
  // an emoji has no outline that would show it
  const coloured = scan.texts.filter(
    glyph => onPage({ ...glyph, w: 0 }) && set.of(glyph.ch, glyph, glyph.size).coloured,
  )
  const places = [
    ...scan.imgs.filter(({ el, r }) => rasters.has(el) && onPage(r)).map(({ r }) => r),
    ...coloured.map(({ x, y, h, size }) => ({ x: x - 1, y, w: size * 1.4 + 2, h })),
  ]
  const images = places.map(({ x, y, w, h }) => {
    const canvas = document.createElement('canvas')
    canvas.width = Math.ceil(w * FINE)
    canvas.height = Math.ceil(h * FINE)
    const ctx = canvas.getContext('2d')!
    ctx.fillStyle = '#fff'
    ctx.fillRect(0, 0, canvas.width, canvas.height)
    ctx.scale(canvas.width / w, canvas.height / h)
    ctx.translate(-x, -y)
    paintGround(ctx, scan, rasters, { top: y, bottom: y + h })
    for (const glyph of coloured) {
      ctx.font = `${glyph.face} ${glyph.size}px ${glyph.family}`
      ctx.fillText(glyph.ch, glyph.x, glyph.y + baseline(glyph))
    }
    return qwPdfJpeg(canvas, quality)
  })
  return { draw: pageContent(page, set, places), images }
}

async function rastersOf({ imgs }: PdfScan): Promise<Rasters> {
  const rasters = new Map<Element, CanvasImageSource>()
  for (const { el, r } of imgs) {
    if (el instanceof HTMLCanvasElement || (el instanceof HTMLImageElement && el.complete)) rasters.set(el, el)
    if (!(el instanceof SVGElement)) continue
    const image = await qwPdfSvgImg(el, r.w * FINE, r.h * FINE)
    if (image) rasters.set(el, image)
  }
  return rasters
}

const fontOf = ({ face, size, family }: Glyph) => `${face} ${size}px ${family}`

/** Where the baseline lies in each font, as the page itself sets it. */
function baselines(texts: readonly Glyph[], stage: HTMLElement): Baseline {
  const probes = new Map<string, HTMLElement>()
  const host = document.createElement('div')
  for (const glyph of texts) {
    const font = fontOf(glyph)
    if (probes.has(font)) continue
    const line = document.createElement('div')
    line.className = 'qw-raw'
    line.style.font = font
    line.append('国', Object.assign(document.createElement('i'), { style: 'display:inline-block' }))
    host.append(line)
    probes.set(font, line)
  }
  stage.append(host)
  const range = document.createRange()
  const depths = new Map<string, number>()
  for (const [font, line] of probes) {
    range.selectNodeContents(line.firstChild!)
    depths.set(font, line.lastElementChild!.getBoundingClientRect().bottom - range.getBoundingClientRect().top)
  }
  host.remove()
  return glyph => depths.get(fontOf(glyph))!
}

function marksOf(page: number, pages: number, { head, noHead1, noFoot1 }: PdfMakeOptions): Mark[] {
  const font = { face: 'normal 400', family: `dot, ${QWDOC_SANS}` }
  return [
    ...(head && !(noHead1 && page === 0) ? [{ text: head, y: 24, c: '#A6392C', ...font }] : []),
    ...(noFoot1 && page === 0 ? [] : [{ text: `${page + 1} / ${pages}`, y: QW_PDF.H - 18, c: '#888888', ...font }]),
  ]
}
