/**
 * The outline of a shape that was drawn in pixels. Its edge runs where a pixel is half covered, so that outlines are many
 * times finer than the pixels.
 */

/** On the curve or, with `smooth`, a control point of it; between two of those lies a point of the curve. */
export interface OutlinePoint {
  x: number
  y: number
  smooth: boolean
}

/** What can differ from the drawing, in pixels. */
const TOLERANCE = 0.22

/** A piece of the edge by the corners that are covered: from which side of the cell to which. The shape lies on its right. */
const [TOP, RIGHT, BOTTOM, LEFT] = [0, 1, 2, 3]
const PIECES: readonly (readonly number[])[] = [
  [],
  [TOP, LEFT],
  [RIGHT, TOP],
  [RIGHT, LEFT],
  [BOTTOM, RIGHT],
  [TOP, LEFT, BOTTOM, RIGHT],
  [BOTTOM, TOP],
  [BOTTOM, LEFT],
  [LEFT, BOTTOM],
  [TOP, BOTTOM],
  [RIGHT, TOP, LEFT, BOTTOM],
  [RIGHT, BOTTOM],
  [LEFT, RIGHT],
  [TOP, RIGHT],
  [LEFT, TOP],
  [],
]
/** The same where two opposite corners belong together. */
const JOINED: Readonly<Record<number, readonly number[]>> = {
  5: [BOTTOM, LEFT, TOP, RIGHT],
  10: [LEFT, TOP, RIGHT, BOTTOM],
}

/** How much of each pixel is covered, from 0 to 255, a row after the other. The shape must not touch the border. */
export interface Coverage {
  width: number
  height: number
  data: Uint8Array
}

const HALF = 127.5

/** From each crossing of the grid to the next one along the edge; 0 for none, as it is again after each shape. */
let next = new Int32Array(0)
/** The crossings of one edge. All of this is used again for each shape, for a document has a thousand of them. */
let [xs, ys, kept] = [new Float32Array(0), new Float32Array(0), new Uint8Array(0)]

export function traceOutline({ width, height, data }: Coverage): OutlinePoint[][] {
  const most = 2 * width * height + 2
  if (next.length < most) {
    next = new Int32Array(most)
    ;[xs, ys, kept] = [new Float32Array(most), new Float32Array(most), new Uint8Array(most)]
  }
  const starts = link(data, width, height)
  const outlines: OutlinePoint[][] = []
  for (const start of starts) {
    let n = 0
    for (let id = start; next[id]; n++) {
      const down = (id - 1) & 1
      const cell = (id - 1) >> 1
      const from = data[cell]!
      const share = (HALF - from) / (data[cell + (down ? width : 1)]! - from)
      xs[n] = (cell % width) + (down ? 0 : share)
      ys[n] = Math.floor(cell / width) + (down ? share : 0)
      const following = next[id]!
      next[id] = 0
      id = following
    }
    const outline = n > 3 ? curved(fewer(n)) : []
    if (outline.length > 2) outlines.push(outline)
  }
  return outlines
}

/** Joins the pieces of all edges, and gives the crossings where pieces begin. */
function link(data: Uint8Array, width: number, height: number): number[] {
  const starts: number[] = []
  for (let y = 0; y < height - 1; y++) {
    const row = y * width
    let a = data[row]!
    let d = data[row + width]!
    for (let x = row; x < row + width - 1; x++) {
      const b = data[x + 1]!
      const c = data[x + 1 + width]!
      const kind = (a > HALF ? 1 : 0) | (b > HALF ? 2 : 0) | (c > HALF ? 4 : 0) | (d > HALF ? 8 : 0)
      if (kind && kind !== 15) {
        const pieces = (a + b + c + d > 4 * HALF && JOINED[kind]) || PIECES[kind]!
        for (let i = 0; i < pieces.length; i += 2) {
          const start = crossing(x, pieces[i]!, width)
          next[start] = crossing(x, pieces[i + 1]!, width)
          starts.push(start)
        }
      }
      a = b
      d = c
    }
  }
  return starts
}

/** The number of the crossing on a side of a cell. */
function crossing(cell: number, side: number, width: number): number {
  const upper = 2 * cell + 1
  if (side === TOP) return upper
  if (side === LEFT) return upper + 1
  return side === RIGHT ? upper + 3 : upper + 2 * width
}

type Point = readonly [x: number, y: number]

/** The corners that are needed so that none of `n` crossings lies further from the outline than the tolerance. */
function fewer(n: number): Point[] {
  const second = farthest(0, n)
  kept.fill(0, 0, n)
  // the edge is closed: behind the last crossing comes the first one
  xs[n] = xs[0]!
  ys[n] = ys[0]!
  const spans = [0, second, second, n]
  while (spans.length) {
    const end = spans.pop()!
    const start = spans.pop()!
    kept[start] = 1
    const ax = xs[start]!
    const ay = ys[start]!
    const dx = xs[end]! - ax
    const dy = ys[end]! - ay
    let most = TOLERANCE * (Math.sqrt(dx * dx + dy * dy) || 1)
    let at = 0
    for (let i = start + 1; i < end; i++) {
      const distance = Math.abs(dx * (ys[i]! - ay) - dy * (xs[i]! - ax))
      if (distance > most) {
        most = distance
        at = i
      }
    }
    if (at) spans.push(start, at, at, end)
  }
  const corners: Point[] = []
  for (let i = 0; i < n; i++) if (kept[i]) corners.push([xs[i]!, ys[i]!])
  return corners
}

function farthest(from: number, n: number): number {
  let [best, most] = [0, -1]
  for (let i = 0; i < n; i++) {
    const distance = (xs[i]! - xs[from]!) ** 2 + (ys[i]! - ys[from]!) ** 2
    if (distance > most) [best, most] = [i, distance]
  }
  return best
}

/** Corners that a curve can pass without leaving them by more than the tolerance become its control points. */
function curved(corners: readonly Point[]): OutlinePoint[] {
  const n = corners.length
  const smooth = corners.map(([x, y], i) => {
    const [px, py] = corners[(i + n - 1) % n]!
    const [qx, qy] = corners[(i + 1) % n]!
    return Math.abs(px - 2 * x + qx) + Math.abs(py - 2 * y + qy) < 8 * TOLERANCE * 1.4
  })
  const outline: OutlinePoint[] = []
  corners.forEach(([x, y], i) => {
    const after = (i + 1) % n
    outline.push({ x, y, smooth: smooth[i]! })
    // a curve ends in the middle of its last side, not at the corner behind it
    if (smooth[i] !== smooth[after]) {
      const [qx, qy] = corners[after]!
      outline.push({ x: (x + qx) / 2, y: (y + qy) / 2, smooth: false })
    }
  })
  return outline
}
