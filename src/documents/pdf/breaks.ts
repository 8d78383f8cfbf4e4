/** Where the pages of a laid-out document end. */
import type { PdfScan, Rect } from './scan.ts'

type Band = Pick<Rect, 'y' | 'h'>
export type Breakable = Pick<PdfScan, 'boxes' | 'lines' | 'texts' | 'imgs' | 'keeps' | 'heads' | 'tops' | 'forced'>

/** Lines of text and pictures from the top down. */
function rowsOf({ texts, imgs }: Breakable): Band[] {
  const rows = new Map<string, Band>()
  for (const { y, h } of texts) rows.set(`${Math.round(y)} ${Math.round(h)}`, { y, h })
  return [...rows.values(), ...imgs.map(({ r }) => r)].sort((a, b) => a.y - b.y)
}

/** The head of the table that a page begins within. */
export const headAgain = ({ tops }: Pick<PdfScan, 'tops'>, top: number): Rect | undefined =>
  tops.find(({ r, end }) => top > r.y + r.h - 1 && top < end - 2)?.r

/** All cuts from 0 to the end of a document of height `total`, for pages that hold `height`. */
export function qwPdfBreaks(scan: Breakable, total: number, height: number): number[] {
  const rows = rowsOf(scan)
  const forced = [...scan.forced].sort((a, b) => a - b)
  const filled = (from: number, to: number) => rows.some(({ y, h }) => y + h > from + 1 && y < to - 1)
  const cuts = [0]
  let top = 0
  while (total - top > 1) {
    const next = forced.find(y => y > top + 1)
    const page = height - (headAgain(scan, top)?.h ?? 0)
    if (next !== undefined && cuts.length > 1 && !filled(top, next)) {
      // nothing but space: the page before ends here instead
      top = cuts[cuts.length - 1] = next
      continue
    }
    const must = next !== undefined && next <= top + page
    let cut = must ? next : top + page
    if (next === undefined && (cut >= total || total - top <= page * 1.02)) return [...cuts, total]
    if (!must) {
      const whole = { ...scan, rows, top, page }
      cut = above(cut, { ...whole, most: 0.9 })
      // a page that would stay almost empty takes a part of what should have been kept together
      if (cut - top < page * 0.35) cut = above(top + page, { ...whole, most: 0.35 })
      if (cut - top < 1) cut = top + page
      if (next !== undefined) cut = withMore(cut, next, whole)
    }
    cuts.push(cut)
    top = cut
  }
  return cuts
}

interface Page extends Breakable {
  rows: readonly Band[]
  top: number
  page: number
}

/** The lowest place above `from` that cuts nothing. `most`: how tall a block may be to be kept whole, in pages. */
function above(from: number, { rows, keeps, heads, boxes, lines, top, page, most }: Page & { most: number }): number {
  const starts = ({ y }: Band) => y > top + 1
  const edges = [...boxes, ...lines].map(({ r }) => r).filter(r => r.h > 56 && starts(r))
  const whole = keeps.filter(r => r.h <= page * most && starts(r))
  const lone = rows.filter(r => r.h <= page && starts(r))
  let cut = from
  for (let round = 0; round < 60; round++) {
    let p = cut
    for (const band of [...lone, ...whole]) if (band.y < p && band.y + band.h > p) p = band.y
    for (const head of heads) {
      if (!starts(head) || head.y >= p) continue
      const end = head.y + head.h
      const first = rows.find(({ y }) => y >= end - 1)
      if (end > p || (first && first.y + first.h > p)) p = head.y
    }
    // the edge of a frame does not stand alone at the foot
    for (const { y } of edges) if (y < p && p - y < 56) p = y
    if (p === cut) break
    cut = p
  }
  return cut
}

/** So little is left for the next page that it takes the last section along. */
function withMore(cut: number, next: number, { rows, heads, top, page }: Page): number {
  const left = rows.filter(({ y }) => y >= cut - 1 && y < next).map(({ y, h }) => y + h)
  if (!left.length || Math.max(...left) - cut >= page * 0.08) return cut
  const starts = heads.map(({ y }) => y).filter(y => y > top + page * 0.5 && y < cut)
  return starts.length ? Math.max(...starts) : cut
}
