/** What the page has laid out, as grounds, borders, characters and pictures with their places. */

export interface Rect {
  x: number
  y: number
  w: number
  h: number
}
export interface Glyph {
  ch: string
  /** Of the box around the character. */
  x: number
  y: number
  h: number
  /** Style and weight, size in px, families. */
  face: string
  size: number
  family: string
  c: string
  /** There is a blank before it. */
  gap: boolean
}
type Side = 'Top' | 'Right' | 'Bottom' | 'Left'

/** Everything in pixels of the layout, from the top left corner of the document. */
export interface PdfScan {
  boxes: { r: Rect; bg: string; rad: number }[]
  lines: { r: Rect; sd: Side; w: number; c: string }[]
  texts: Glyph[]
  imgs: { el: Element; r: Rect }[]
  /** What no page may cut, and what stays with whatever follows it. */
  keeps: Rect[]
  heads: Rect[]
  /** Heads of tables, which stand again on each page that a table goes on to, and where their tables end. */
  tops: { r: Rect; end: number }[]
  /** Where a page has to begin. */
  forced: number[]
}

const KEEPS =
  '.bj-cover, .bj-open, .bj-grid2, .bj-rel, .bj-dim, .bj-kw, .bj-trait-box, .bj-talent, .bj-mx-img, .bj-mx-scene, .bj-elem-grid, .bj-health, .bj-dy-row, .bj-ly, .bj-summary, .bj-enc, .bj-sign, .bj-ln-head, table, tr, li'
const HEADS = 'h1, h2, h3, h4, .bj-sec-h, .bj-subt, .bj-sec-t'
const SIDES: readonly Side[] = ['Top', 'Right', 'Bottom', 'Left']
const CODE = 'style, script, noscript, template'

/** Half of a Chinese dash, which is one long line: two dashes that are drawn by themselves do not meet. */
export const LONG_DASH = '─'

const clear = (colour: string): boolean => colour === 'transparent' || /^rgba\(.*, 0\)$/.test(colour)
const avoids = (value: string) => value === 'avoid' || value === 'avoid-page'

/** Reads a document. A generator, so that the page can be used meanwhile; it gives the part that is done. */
export function* qwPdfScan(root: Element): Generator<number, PdfScan> {
  const scan: PdfScan = { boxes: [], lines: [], texts: [], imgs: [], keeps: [], heads: [], tops: [], forced: [] }
  const { left, top } = root.getBoundingClientRect()
  const place = (r: DOMRect): Rect => ({ x: r.left - left, y: r.top - top, w: r.width, h: r.height })
  const elements = Array.from(root.querySelectorAll('*')).filter(el => !el.parentElement!.closest('svg'))
  /** Elements whose own text is seen. */
  const fonts = new Map<Element, Pick<Glyph, 'face' | 'size' | 'family' | 'c'>>()
  for (const [i, el] of elements.entries()) {
    if (i % 50 === 0) yield i / elements.length / 4
    const style = getComputedStyle(el)
    if (style.display === 'none' || style.visibility === 'hidden' || el.matches(CODE)) continue
    const r = place(el.getBoundingClientRect())
    breaks(el, style, r, scan)
    if (el.matches('svg, img, canvas')) {
      if (r.w && r.h && style.opacity !== '0') {
        scan.imgs.push({ el, r })
        scan.keeps.push(r)
      }
      continue
    }
    const { fontStyle, fontWeight, fontSize, fontFamily, color } = style
    fonts.set(el, {
      face: `${fontStyle} ${fontWeight}`,
      size: Number.parseFloat(fontSize),
      family: fontFamily,
      c: clear(color) ? '#2b2a28' : color,
    })
    if (r.w && r.h && style.opacity !== '0') paint(style, r, scan)
  }
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const nodes: Text[] = []
  while (walker.nextNode()) nodes.push(walker.currentNode as Text)
  const range = document.createRange()
  for (const [i, node] of nodes.entries()) {
    if (i % 20 === 0) yield 0.25 + (i / nodes.length) * 0.75
    const font = fonts.get(node.parentElement!)
    if (!font || !node.data.trim()) continue
    let [at, gap] = [0, false]
    for (const ch of node.data) {
      const from = at
      at += ch.length
      if (!ch.trim()) {
        gap = true
        continue
      }
      range.setStart(node, from)
      range.setEnd(node, at)
      // the character after a hyphen that parts a word has that hyphen's place as its first one
      const r = Array.from(range.getClientRects()).pop()
      if (!r?.width) continue
      const dashes = ch === '—' && (node.data[from - 1] === ch || node.data[at] === ch)
      // a soft hyphen has a width where a word is parted
      const drawn = dashes ? LONG_DASH : ch === '\u00ad' ? '-' : ch
      scan.texts.push({ ...font, ch: drawn, x: r.left - left, y: r.top - top, h: r.height, gap })
      gap = false
    }
  }
  return scan
}

/** Grounds and borders; none of what is transparent. */
function paint(style: CSSStyleDeclaration, r: Rect, { boxes, lines }: PdfScan): void {
  const { backgroundColor: bg } = style
  if (!clear(bg)) boxes.push({ r, bg, rad: Number.parseFloat(style.borderTopLeftRadius) || 0 })
  for (const sd of SIDES) {
    const w = Number.parseFloat(style[`border${sd}Width`])
    const c = style[`border${sd}Color`]
    if (w > 0 && style[`border${sd}Style`] !== 'none' && !clear(c)) lines.push({ r, sd, w, c })
  }
}

function breaks(el: Element, style: CSSStyleDeclaration, r: Rect, { keeps, heads, tops, forced }: PdfScan): void {
  if (!r.h) return
  if (el.matches('thead')) {
    heads.push(r)
    tops.push({ r, end: r.y + el.parentElement!.getBoundingClientRect().bottom - el.getBoundingClientRect().top })
  }
  // a table of a document is told by its own rules
  const kept = el.matches(KEEPS) && !(el.matches('table') && el.closest('.qwdoc'))
  if (kept || avoids(style.breakInside)) keeps.push(r)
  if (el.matches(HEADS) || avoids(style.breakAfter)) heads.push(r)
  if (style.breakBefore === 'page' || style.breakBefore === 'always') forced.push(r.y)
}
