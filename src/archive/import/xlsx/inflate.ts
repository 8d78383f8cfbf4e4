/** Unpacks DEFLATE data (RFC 1951), for engines that cannot do it themselves and for data that they refuse. */

/** A code as counts of its words by length, and the symbols in the order of their words. */
interface Code {
  counts: Uint16Array
  symbols: Uint16Array
}

const LONGEST = 15

function codeOf(lengths: ArrayLike<number>): Code {
  const counts = new Uint16Array(LONGEST + 1)
  const starts = new Uint16Array(LONGEST + 2)
  const symbols = new Uint16Array(lengths.length)
  for (let i = 0; i < lengths.length; i++) counts[lengths[i]!]!++
  counts[0] = 0
  for (let length = 1; length <= LONGEST; length++) starts[length + 1] = starts[length]! + counts[length]!
  for (let i = 0; i < lengths.length; i++) if (lengths[i]) symbols[starts[lengths[i]!]!++] = i
  return { counts, symbols }
}

/** Lengths and distances: where each symbol begins, and how many bits follow it. */
const LENGTHS = steps(3, [0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 5, 5, 5, 5])
const DISTANCES = steps(
  1,
  [0, 0, 0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 8, 8, 9, 9, 10, 10, 11, 11, 12, 12, 13, 13],
)
// the longest copy has a symbol of its own
LENGTHS.push([258, 0])

function steps(first: number, bits: readonly number[]): [start: number, bits: number][] {
  let start = first
  return bits.map(extra => {
    const step: [number, number] = [start, extra]
    start += 1 << extra
    return step
  })
}

/** The order in which the lengths of the code for code lengths are written. */
const ORDER = [16, 17, 18, 0, 8, 7, 9, 6, 10, 5, 11, 4, 12, 3, 13, 2, 14, 1, 15]

/**
 * The unpacked bytes. `size` is how many are expected, 0 when that is not known; with more than `most` it ends in an
 * error, whatever was expected.
 */
export function inflateRaw(data: Uint8Array, size = 0, most = Number.POSITIVE_INFINITY): Uint8Array {
  // a byte unpacks to about a thousand at most: a larger expectation is a false one
  let out = new Uint8Array(Math.min(size > 0 ? size : Math.max(1024, data.length * 4), data.length * 1032 + 1024, most))
  let length = 0
  let at = 0
  let held = 0
  let count = 0

  const bits = (need: number): number => {
    while (count < need) {
      if (at >= data.length) throw new Error('inflate: eof')
      held |= data[at++]! << count
      count += 8
    }
    const value = held & ((1 << need) - 1)
    held >>>= need
    count -= need
    return value
  }

  const symbol = ({ counts, symbols }: Code): number => {
    let word = 0
    let first = 0
    let index = 0
    for (let size = 1; size <= LONGEST; size++) {
      if (count === 0) {
        if (at >= data.length) throw new Error('inflate: eof')
        held = data[at++]!
        count = 8
      }
      word |= held & 1
      held >>>= 1
      count--
      const words = counts[size]!
      if (word - words < first) return symbols[index + word - first]!
      index += words
      first = (first + words) << 1
      word <<= 1
    }
    throw new Error('inflate: bad code')
  }

  const room = (more: number): void => {
    const needed = length + more
    if (needed > most) throw new Error(TOO_LARGE)
    if (needed <= out.length) return
    const larger = new Uint8Array(Math.min(Math.max(out.length * 2, needed), most))
    larger.set(out.subarray(0, length))
    out = larger
  }

  const stored = (): void => {
    held = 0
    count = 0
    if (at + 4 > data.length) throw new Error('inflate: eof')
    const bytes = data[at]! | (data[at + 1]! << 8)
    at += 4
    if (at + bytes > data.length) throw new Error('inflate: eof')
    room(bytes)
    out.set(data.subarray(at, at + bytes), length)
    at += bytes
    length += bytes
  }

  const packed = (literals: Code, distances: Code): void => {
    for (;;) {
      const next = symbol(literals)
      if (next === 256) return
      if (next < 256) {
        room(1)
        out[length++] = next
        continue
      }
      const run = LENGTHS[next - 257]
      if (!run) throw new Error('inflate: bad length')
      const copied = run[0] + bits(run[1])
      const way = DISTANCES[symbol(distances)]
      if (!way) throw new Error('inflate: bad dist')
      const distance = way[0] + bits(way[1])
      if (distance > length) throw new Error('inflate: far')
      room(copied)
      // byte by byte, for a copy may read what it has just written
      for (let end = length + copied; length < end; length++) out[length] = out[length - distance]!
    }
  }

  const dynamic = (): void => {
    const literals = bits(5) + 257
    const all = literals + bits(5) + 1
    const order = ORDER.slice(0, bits(4) + 4)
    const short = new Uint8Array(19)
    for (const i of order) short[i] = bits(3)
    const code = codeOf(short)
    const lengths = new Uint8Array(all)
    for (let i = 0; i < all; ) {
      const next = symbol(code)
      if (next < 16) {
        lengths[i++] = next
        continue
      }
      if (next === 16 && i === 0) throw new Error('inflate: bad repeat')
      const value = next === 16 ? lengths[i - 1]! : 0
      const times = next === 16 ? 3 + bits(2) : next === 17 ? 3 + bits(3) : 11 + bits(7)
      if (i + times > all) throw new Error('inflate: bad lengths')
      lengths.fill(value, i, i + times)
      i += times
    }
    packed(codeOf(lengths.subarray(0, literals)), codeOf(lengths.subarray(literals)))
  }

  for (let last = false; !last; ) {
    last = bits(1) === 1
    const type = bits(2)
    if (type === 0) stored()
    else if (type === 1) {
      fixed ??= {
        literals: codeOf(Array.from({ length: 288 }, (_, i) => (i < 144 ? 8 : i < 256 ? 9 : i < 280 ? 7 : 8))),
        distances: codeOf(new Array(30).fill(5)),
      }
      packed(fixed.literals, fixed.distances)
    } else if (type === 2) dynamic()
    else throw new Error('inflate: bad block')
  }
  return out.subarray(0, length)
}

let fixed: { literals: Code; distances: Code } | undefined

export const TOO_LARGE = 'zip: too large'
