/** A TrueType font that holds just the characters of one document. */
import type { OutlinePoint } from './trace.ts'

/** In thousandths of the font's size, upwards from the baseline. */
export const EM = 1000

export interface FontGlyph {
  width: number
  outlines: OutlinePoint[][]
}

/**
 * A buffer that grows as it is written, with the high byte first as TrueType wants it. Writers
 * return the buffer itself so that calls can be chained.
 */
class Bytes {
  private bytes = new Uint8Array(256)
  length = 0

  private room(more: number): void {
    if (this.length + more <= this.bytes.length) return
    // Twice what is needed, so that many small writes seldom cause a copy.
    const larger = new Uint8Array(2 * (this.length + more))
    larger.set(this.bytes)
    this.bytes = larger
  }
  u8(value: number): this {
    this.room(1)
    this.bytes[this.length++] = value
    return this
  }
  u16(...values: number[]): this {
    // Negative numbers come out in two's complement: -120 is written as FF 88.
    for (const value of values) this.u8((value >> 8) & 255).u8(value & 255)
    return this
  }
  u32(...values: number[]): this {
    for (const value of values) this.u16(value >>> 16, value & 0xffff)
    return this
  }
  add(other: Uint8Array): this {
    this.room(other.length)
    this.bytes.set(other, this.length)
    this.length += other.length
    return this
  }
  /** To a multiple of four. */
  pad(): this {
    while (this.length % 4) this.u8(0)
    return this
  }
  done(): Uint8Array {
    // A view of the same memory, not a copy, and without the unused rest of the buffer.
    return this.bytes.subarray(0, this.length)
  }
}

/**
 * The last two have two meanings. Beside a short step they say that it is positive; without one
 * they say that the coordinate stays the same and takes no bytes.
 */
const [ON_CURVE, X_SHORT, Y_SHORT, X_SAME, Y_SAME] = [1, 2, 4, 16, 32]

/** The outlines of a character as the table `glyf` has them; nothing for a blank. */
function shape(outlines: readonly OutlinePoint[][]): Uint8Array {
  // Points are rounded before the steps between them are taken, so rounding errors cannot add up
  // along an outline.
  const points = outlines.flat().map(({ x, y, smooth }) => ({ x: Math.round(x), y: Math.round(y), smooth }))
  if (!points.length) return new Uint8Array()
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  const bytes = new Bytes().u16(outlines.length, Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys))
  // Each outline is given by the number of its last point: outlines of 4 and 3 points give 3 and
  // 6.
  let last = -1
  for (const { length } of outlines) bytes.u16((last += length))
  bytes.u16(0)
  const flags: number[] = []
  const [dxs, dys] = [new Bytes(), new Bytes()]
  let [x, y] = [0, 0]
  for (const point of points) {
    // Steps run on from the last point of one outline to the first of the next. A step of -5 is
    // one byte with its sign in the flag, 300 takes two bytes, and 0 none.
    const [dx, dy] = [point.x - x, point.y - y]
    let flag = point.smooth ? 0 : ON_CURVE
    if (dx === 0) flag |= X_SAME
    else if (Math.abs(dx) < 256) {
      flag |= X_SHORT | (dx > 0 ? X_SAME : 0)
      dxs.u8(Math.abs(dx))
    } else dxs.u16(dx)
    if (dy === 0) flag |= Y_SAME
    else if (Math.abs(dy) < 256) {
      flag |= Y_SHORT | (dy > 0 ? Y_SAME : 0)
      dys.u8(Math.abs(dy))
    } else dys.u16(dy)
    flags.push(flag)
    ;({ x, y } = point)
  }
  // All flags come first, then all x, then all y, which is why the steps were gathered apart.
  for (const flag of flags) bytes.u8(flag)
  return bytes.add(dxs.done()).add(dys.done()).pad().done()
}

/** The glyphs in the order of their numbers; the first one stands for characters that are missing. */
export function makeFont(glyphs: readonly FontGlyph[]): Uint8Array {
  // `loca` starts with 0 and gains the end of each glyph, so it has one entry more than there are
  // glyphs. A blank has equal start and end.
  const [glyf, loca, hmtx] = [new Bytes(), new Bytes().u32(0), new Bytes()]
  let [points, contours] = [0, 0]
  for (const { width, outlines } of glyphs) {
    glyf.add(shape(outlines))
    loca.u32(glyf.length)
    // readers move a glyph so that its left edge lies where this says
    const left = Math.min(...outlines.flat().map(({ x }) => Math.round(x)))
    // The smallest of no points is Infinity, so a blank gets 0.
    hmtx.u16(Math.round(width), Number.isFinite(left) ? left : 0)
    points = Math.max(points, outlines.flat().length)
    contours = Math.max(contours, outlines.length)
  }
  const widest = Math.max(...glyphs.map(({ width }) => Math.round(width)))
  // The 1 before the last 0 says that `loca` holds offsets of 32 bits, as written above.
  const head = new Bytes()
    .u32(0x10000, 0x10000, 0, 0x5f0f3cf5)
    .u16(0, EM)
    .u32(0, 0, 0, 0)
    .u16(-EM, -EM, 2 * EM, 2 * EM, 0, 8, 2, 1, 0)
  // The last value is the number of entries in `hmtx`, one for each glyph.
  const hhea = new Bytes().u32(0x10000).u16(880, -120, 0, widest, 0, 0, widest, 1, 0, 0, 0, 0, 0, 0, 0, glyphs.length)
  const maxp = new Bytes().u32(0x10000).u16(glyphs.length, points, contours, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0)
  return tables({ glyf, head, hhea, hmtx, loca, maxp })
}

function tables(all: Readonly<Record<string, Bytes>>): Uint8Array {
  const names = Object.keys(all).sort()
  // The largest power of two within the number of tables: six tables give 4, and from it 64, 2 and
  // 32 for searching.
  const size = 2 ** Math.floor(Math.log2(names.length))
  const file = new Bytes().u32(0x10000).u16(names.length, size * 16, Math.log2(size), (names.length - size) * 16)
  // Bodies begin after the directory, which for six tables ends at 12 + 96 = 108.
  let at = 12 + 16 * names.length
  const bodies = names.map(name => {
    // Taken before padding, because the directory gives the true length while offsets and sums go
    // by the padded body.
    const { length } = all[name]!
    const body = all[name]!.pad().done()
    for (const char of name) file.u8(char.charCodeAt(0))
    file.u32(checksum(body), at, length)
    at += body.length
    return body
  })
  for (const body of bodies) file.add(body)
  return file.done()
}

/**
 * Adds up words of 32 bits and lets the sum wrap. The length must be a multiple of four, or the
 * last read would run past the end and throw.
 */
function checksum(bytes: Uint8Array): number {
  let sum = 0
  // The bytes may be a view into a larger buffer, so their offset and length must be passed on.
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  for (let at = 0; at < bytes.length; at += 4) sum = (sum + view.getUint32(at)) >>> 0
  return sum
}
