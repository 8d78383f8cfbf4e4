/** ZIP archives: their directory, their entries, and how one of stored texts is written. */
import { type FlateError, Inflate } from 'fflate'

export interface ZipEntry {
  /** Method: 0 stored, 8 deflated. */
  m: number
  /** Size in the archive, size unpacked, and where the data begins. */
  c: number
  u: number
  d: number
}

const LOCAL = 0x04034b50
const CENTRAL = 0x02014b50
const END = 0x06054b50

/** The entries by name; undefined when the bytes are no archive. */
export function zipDir(bytes: Uint8Array): Map<string, ZipEntry> | undefined {
  if (bytes.length < 22) return undefined
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const u16 = (at: number) => view.getUint16(at, true)
  const u32 = (at: number) => view.getUint32(at, true)
  const begins = (at: number, signature: number, size: number) => at + size <= bytes.length && u32(at) === signature
  if (u32(0) !== LOCAL) return undefined
  let end = bytes.length - 22
  // an archive may close with a remark
  const first = Math.max(0, bytes.length - 65_557)
  while (end >= first && u32(end) !== END) end--
  if (end < first) return undefined

  const entries = new Map<string, ZipEntry>()
  let at = u32(end + 16)
  for (let i = u16(end + 10); i > 0 && begins(at, CENTRAL, 46); i--) {
    const name = utf8Decode(bytes.subarray(at + 46, at + 46 + u16(at + 28)))
    const local = u32(at + 42)
    if (begins(local, LOCAL, 30)) {
      const data = local + 30 + u16(local + 26) + u16(local + 28)
      entries.set(name, { m: u16(at + 10), c: u32(at + 20), u: u32(at + 24), d: data })
    }
    at += 46 + u16(at + 28) + u16(at + 30) + u16(at + 32)
  }
  return entries
}

export const TOO_LARGE = 'zip: too large'
/** A byte unpacks to about a thousand: so much is unpacked between two looks at the size. */
const PIECE = 8192
/** What was wrong with the data, by the library's numbers. */
const FAULTS = ['eof', 'bad block', 'bad length', 'far']

/** The unpacked bytes of DEFLATE data; with more than `most` it ends in an error. */
export function inflateRaw(data: Uint8Array, most = Number.POSITIVE_INFINITY): Uint8Array {
  if (!data.length) throw new Error('inflate: eof')
  const parts: Uint8Array[] = []
  let size = 0
  const stream = new Inflate(part => {
    size += part.length
    parts.push(part)
  })
  for (let at = 0; at < data.length; at += PIECE) {
    try {
      stream.push(data.subarray(at, at + PIECE), at + PIECE >= data.length)
    } catch (error) {
      throw new Error(`inflate: ${FAULTS[(error as FlateError).code] ?? 'bad code'}`)
    }
    if (size > most) throw new Error(TOO_LARGE)
  }
  return joined(parts, size)
}

function joined(parts: readonly Uint8Array[], size: number): Uint8Array {
  const all = new Uint8Array(size)
  let at = 0
  for (const part of parts) {
    all.set(part, at)
    at += part.length
  }
  return all
}

/** How many bytes may still be unpacked, over all entries of an archive. */
export interface Room {
  left: number
}

/** Sheets of people unpack to some twenty times their size; what unpacks to far more is nothing but repetition. */
const USUAL = 100
const SMALL = 8 * 1024 * 1024

/** The bytes of an entry. `own`: without the engine's own way of unpacking. */
export async function inflateEntry(bytes: Uint8Array, entry: ZipEntry, room: Room, own = false): Promise<Uint8Array> {
  const { m, c, d } = entry
  const data = bytes.subarray(d, d + c)
  if (m !== 0 && m !== 8) throw new Error(`zip: method ${m}`)
  if (m === 0) {
    take(room, data.length)
    return data
  }
  const most = Math.min(room.left, Math.max(SMALL, data.length * USUAL))
  const unpacked = (!own && (await inflateFast(data, most))) || inflateRaw(data, most)
  take(room, unpacked.length)
  return unpacked
}

function take(room: Room, size: number): void {
  if (size > room.left) throw new Error(TOO_LARGE)
  room.left -= size
}

type Unpacker = new (format: string) => GenericTransformStream

/** By the engine; undefined where it cannot, or refuses the data. */
async function inflateFast(data: Uint8Array, most: number): Promise<Uint8Array | undefined> {
  const { DecompressionStream: Stream } = globalThis as { DecompressionStream?: Unpacker }
  if (!Stream) return undefined
  const parts: Uint8Array[] = []
  let size = 0
  try {
    const reader = (
      new Blob([data as BlobPart]).stream().pipeThrough(new Stream('deflate-raw')) as ReadableStream<Uint8Array>
    ).getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      size += part.value.length
      if (size > most) {
        void reader.cancel()
        break
      }
      parts.push(part.value)
    }
  } catch {
    return undefined
  }
  if (size > most) throw new Error(TOO_LARGE)
  return joined(parts, size)
}

/** Without a byte-order mark; what is no UTF-8 becomes U+FFFD. */
export function utf8Decode(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes)
}

let table: Uint32Array | undefined

function crcTable(): Uint32Array {
  return Uint32Array.from({ length: 256 }, (_, byte) => {
    let value = byte
    for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1
    return value
  })
}

export function crc32(bytes: Uint8Array): number {
  table ??= crcTable()
  let crc = 0xffffffff
  for (let i = 0; i < bytes.length; i++) crc = table[(crc ^ bytes[i]!) & 255]! ^ (crc >>> 8)
  return (crc ^ 0xffffffff) >>> 0
}

/** An archive of texts, stored as they are. */
export function zipStore(files: readonly (readonly [name: string, text: string])[]): Uint8Array {
  const encoder = new TextEncoder()
  const parts: Uint8Array[] = []
  const directory: Uint8Array[] = []
  const sizeOf = (list: readonly Uint8Array[]) => list.reduce((sum, part) => sum + part.length, 0)
  for (const [name, text] of files) {
    const [title, content] = [encoder.encode(name), encoder.encode(text)]
    // version, flags (names in UTF-8), method, time, date (1980-01-01), then checksum, sizes and lengths
    const facts = [
      ...[u16(20), u16(0x0800), u16(0), u16(0), u16(33)],
      ...[u32(crc32(content)), u32(content.length), u32(content.length), u16(title.length), u16(0)],
    ].flat()
    const offset = sizeOf(parts)
    parts.push(Uint8Array.from([...u32(LOCAL), ...facts]), title, content)
    // remark, disk, inner and outer attributes
    const place = [u16(0), u16(0), u16(0), u32(0), u32(offset)].flat()
    directory.push(Uint8Array.from([...u32(CENTRAL), ...u16(20), ...facts, ...place]), title)
  }
  const end = [u32(END), u16(0), u16(0), u16(files.length), u16(files.length)]
  end.push(u32(sizeOf(directory)), u32(sizeOf(parts)), u16(0))
  const all = [...parts, ...directory, Uint8Array.from(end.flat())]
  const archive = new Uint8Array(sizeOf(all))
  let at = 0
  for (const part of all) {
    archive.set(part, at)
    at += part.length
  }
  return archive
}

const u16 = (value: number) => [value & 255, value >>> 8]
const u32 = (value: number) => [value & 255, (value >>> 8) & 255, (value >>> 16) & 255, value >>> 24]
