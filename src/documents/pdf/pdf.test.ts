/*
 * Checks three steps of making a PDF without laying out a page. Page breaks are worked out from
 * hand-made boxes, an outline is traced from a computed bitmap, and a small file is built and read
 * back as bytes. The tests share no changing state, so their order is free.
 */
import { expect, test } from 'vitest'
import { type Breakable, qwPdfBreaks } from './breaks.ts'
import { qwPdfBuild } from './file.ts'
import type { Glyph, Rect } from './scan.ts'
import { traceOutline } from './trace.ts'

const PAGE = 1000
const band = (y: number, h: number): Rect => ({ x: 0, y, w: 600, h })
/** Lines of text, 20 high, from one place to another. */
const lines = (from: number, to: number) =>
  Array.from({ length: Math.floor((to - from) / 25) }, (_, i) => ({ y: from + i * 25, h: 20 }) as Glyph)
/**
 * Starts with every list empty, so a case names only what affects its cuts.
 */
const scan = (parts: Partial<Breakable>): Breakable => ({
  boxes: [],
  lines: [],
  texts: [],
  imgs: [],
  keeps: [],
  heads: [],
  tops: [],
  forced: [],
  ...parts,
})

// Cuts include both 0 and the total. Lines from 10 stand 25 apart, so one spans 985 to 1005 and
// the cut moves up from 1000 to 985. A repeated head of 100 leaves 900 for the table: 1000, 1900,
// 2800.
test.each<[name: string, parts: Partial<Breakable>, total: number, cuts: number[]]>([
  ['what fits is one page', { texts: lines(0, 900) }, 900, [0, 900]],
  ['a little more than a page still is', { texts: lines(0, 1015) }, 1015, [0, 1015]],
  ['no line is cut', { texts: lines(10, 1900) }, 1900, [0, 985, 1900]],
  ['a block stays whole', { texts: lines(0, 1500), keeps: [band(800, 400)] }, 1500, [0, 800, 1500]],
  ['a heading goes along with its first line', { texts: lines(0, 1500), heads: [band(975, 20)] }, 1500, [0, 975, 1500]],
  [
    'a page begins where it has to, and none is empty',
    { texts: [...lines(0, 980), ...lines(1010, 1500)], forced: [1010] },
    1500,
    [0, 1010, 1500],
  ],
  [
    'a block that would leave a page almost empty is parted, and still no line of it',
    { texts: lines(10, 1900), keeps: [band(200, 850)] },
    1900,
    [0, 985, 1900],
  ],
  [
    'where a table goes on, its head takes room again',
    { texts: lines(0, 2900), tops: [{ r: band(500, 100), end: 2500 }] },
    2900,
    [0, 1000, 1900, 2800, 2900],
  ],
])('pages: %s', (_, parts, total, cuts) => {
  expect(qwPdfBreaks(scan(parts), total, PAGE)).toEqual(cuts)
})

test('the outline of a ring is two circles, the inner one the other way round', () => {
  const size = 64
  const data = new Uint8Array(size * size)
  for (let i = 0; i < data.length; i++) {
    const r = Math.hypot((i % size) - 32, Math.floor(i / size) - 32)
    // half covered where the edge runs
    const within = (edge: number) => Math.max(0, Math.min(1, edge - r + 0.5))
    // On either edge the coverage is a half, which gives 128; the subtraction empties the middle.
    data[i] = Math.round(255 * (within(20) - within(10)))
  }
  const outlines = traceOutline({ width: size, height: size, data })
  const area = (points: readonly { x: number; y: number }[]) =>
    points.reduce((sum, { x, y }, i) => {
      const next = points[(i + 1) % points.length]!
      // The sum is signed by direction, so sorting puts the hole, which runs the other way, first.
      return sum + (x * next.y - next.x * y) / 2
    }, 0)
  const areas = outlines.map(area).sort((a, b) => a - b)
  expect(areas).toHaveLength(2)
  expect(areas[0]! / (-Math.PI * 100)).toBeCloseTo(1, 1)
  expect(areas[1]! / (Math.PI * 400)).toBeCloseTo(1, 1)
  expect(outlines.flat().every(({ x, y }) => [10, 20].some(r => Math.abs(Math.hypot(x - 32, y - 32) - r) < 0.6))).toBe(
    true,
  )
})

test('every object of a file stands where its table says', async () => {
  const font = { glyphs: [{ width: 1000, outlines: [] }], texts: [''] }
  const file = qwPdfBuild([{ draw: 'q Q', images: [] }], 'abc', font)
  // Latin-1 gives one character per byte, so byte offsets serve as string indices.
  const text = new TextDecoder('latin1').decode(await file.arrayBuffer())
  expect(text).toContain('<FEFF006100620063>')
  const table = text.slice(Number(/startxref\n(\d+)/.exec(text)![1]))
  // Only entries in use end in `n`; skipping the free one makes index 0 object 1.
  const places = Array.from(table.matchAll(/^(\d{10}) 00000 n $/gm), ([, place]) => Number(place))
  // Without this, a table that matched nothing would pass the loop below.
  expect(places.length).toBeGreaterThan(6)
  places.forEach((place, i) => {
    expect(text.slice(place)).toMatch(new RegExp(`^${i + 1} 0 obj\\n`))
  })
})
