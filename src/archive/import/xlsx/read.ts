/** Reads a workbook as sheets of cell texts. */
import type { ImportWorkbook } from '../sheets.ts'
import { type Progress, type Runner, straight } from '../steps.ts'
import { type CellKind, numFmtKind, serialText } from './cells.ts'
import { attribute, named, Tags, xmlUnescape } from './xml.ts'
import { inflateEntry, type Room, TOO_LARGE, utf8Decode, zipDir } from './zip.ts'

export interface ReadOptions {
  /** Unpack without the engine's help. */
  noDS?: boolean
  /** Runs the long steps; at once when missing. */
  run?: Runner
}

/** What a workbook may hold unpacked, in bytes and in cells: far more than any list of charts. */
const MOST_BYTES = 64 * 1024 * 1024
const MOST_CELLS = 2_000_000
/** The last column of a sheet, XFD. */
const LAST_COLUMN = 16_383
/** Empty cells further right are formatted ground, and left out. */
const WIDE = 255

export async function readXlsx(
  file: Uint8Array | ArrayBuffer,
  { noDS, run = straight }: ReadOptions = {},
): Promise<ImportWorkbook> {
  const bytes = file instanceof Uint8Array ? file : new Uint8Array(file)
  const entries = zipDir(bytes)
  if (!entries?.has('xl/workbook.xml')) throw new Error('not_xlsx')
  const room: Room = { left: MOST_BYTES }
  const part = async (name: string) => {
    const entry = entries.get(name.replace(/^\//, ''))
    return entry ? utf8Decode(await inflateEntry(bytes, entry, room, noDS)) : ''
  }
  const [book = '', links = '', strings = '', styles = ''] = await Promise.all(
    ['xl/workbook.xml', 'xl/_rels/workbook.xml.rels', 'xl/sharedStrings.xml', 'xl/styles.xml'].map(part),
  )

  const { sheets, from1904 } = sheetsOf(book, partsOf(links))
  const shared = await run(sharedStrings(strings))
  const kinds = cellKinds(styles)
  // a part that several sheets claim is the first one's
  const read = new Set<string>()
  const texts = await Promise.all(
    sheets.map(({ target }) => {
      if (!target || read.has(target)) return ''
      read.add(target)
      return part(target)
    }),
  )
  const cells: Cells = { shared, kinds, from1904, left: MOST_CELLS }
  const result: { name: string; rows: string[][] }[] = []
  for (const [i, { name }] of sheets.entries()) result.push({ name, rows: await run(sheetRows(texts[i]!, cells)) })
  return { sheets: result, ...(from1904 && { from1904 }) }
}

const ID = named('Id')
const TARGET = named('Target')

/** The parts of the workbook by the ids that it calls them by. */
function partsOf(links: string): Map<string, string> {
  const parts = new Map<string, string>()
  for (const { name, attributes } of each(links)) {
    const target = name === 'Relationship' && attribute(attributes, TARGET)
    if (!target) continue
    parts.set(
      attribute(attributes, ID) ?? '',
      target.startsWith('/') ? target.slice(1) : `xl/${target.replace(/^\.\//, '')}`,
    )
  }
  return parts
}

const NAME = named('name')
const RELATION = named('id', true)
const DATE1904 = named('date1904')

function sheetsOf(book: string, parts: ReadonlyMap<string, string>) {
  const sheets: { name: string; target?: string }[] = []
  let from1904 = false
  for (const { name, attributes, kind } of each(book)) {
    if (kind === 'close') continue
    if (name === 'workbookPr') from1904 = /^(?:1|true)$/i.test(attribute(attributes, DATE1904) ?? '')
    if (name !== 'sheet') continue
    sheets.push({
      name: attribute(attributes, NAME) ?? '',
      target: parts.get(attribute(attributes, RELATION) ?? ''),
    })
  }
  return { sheets, from1904 }
}

function* each(text: string) {
  const tags = new Tags(text)
  for (let tag = tags.next(); tag; tag = tags.next()) yield tag
}

const FORMAT_ID = named('numFmtId')
const FORMAT_CODE = named('formatCode')

/** What cells of each style show. */
function cellKinds(styles: string): CellKind[] {
  const codes = new Map<string, string>()
  const kinds: CellKind[] = []
  let inside = false
  for (const { name, attributes, kind } of each(styles)) {
    if (name === 'numFmt') codes.set(attribute(attributes, FORMAT_ID) ?? '', attribute(attributes, FORMAT_CODE) ?? '')
    if (name === 'cellXfs') {
      if (kind === 'close') break
      inside = true
    }
    if (!inside || name !== 'xf' || kind === 'close') continue
    const id = attribute(attributes, FORMAT_ID) ?? '0'
    kinds.push(numFmtKind(Number(id), codes.get(id)))
  }
  return kinds
}

/** Gathers the text of an element: all its `t`, without the readings that stand above the characters. */
class RichText {
  text = ''
  private from = -1
  private reading = false

  see(xml: string, { name, kind, from, to }: { name: string; kind: string; from: number; to: number }): void {
    if (name === 'rPh') this.reading = kind === 'open'
    else if (name !== 't' || this.reading) return
    else if (kind === 'open') this.from = to
    else if (kind === 'close' && this.from >= 0) {
      this.text += xmlUnescape(xml.slice(this.from, from))
      this.from = -1
    }
  }
}

/** How many tags are read between two steps. */
const STEP = 2000
/** No program writes a longer text into a cell. */
const LONGEST = 32_767

function* sharedStrings(xml: string): Generator<Progress, string[]> {
  const strings: string[] = []
  let item: RichText | undefined
  let seen = 0
  for (const tag of each(xml)) {
    if (++seen % STEP === 0) yield { done: tag.to, all: xml.length }
    if (tag.name !== 'si') item?.see(xml, tag)
    else if (tag.kind === 'open') item = new RichText()
    else {
      strings.push(item?.text.slice(0, LONGEST) ?? '')
      item = undefined
    }
  }
  return strings
}

interface Cells {
  shared: readonly string[]
  kinds: readonly CellKind[]
  from1904: boolean
  /** How many more there may be. */
  left: number
}

const REF = named('ref')
const ROW = named('r')
/** A2:A5: what stands in the first cell is said of the rows below, too. */
const MERGED = /^([A-Z]{1,3})(\d{1,7}):[A-Z]{1,3}(\d{1,7})$/

const CELL = /\s(r|s|t)\s*=\s*(?:"([^"]*)"|'([^']*)')/g

function* sheetRows(xml: string, cells: Cells): Generator<Progress, string[][]> {
  const rows: string[][] = []
  // rows without cells may be left out of the file
  const places = new Map<number, string[]>()
  let place = 0
  let row: string[] = []
  let column = -1
  let type = 'n'
  let style = 0
  let from = -1
  let value: string | undefined
  let inline: RichText | undefined

  const begin = (attributes: string): void => {
    let letters = ''
    type = 'n'
    style = 0
    value = undefined
    inline = undefined
    CELL.lastIndex = 0
    for (let match = CELL.exec(attributes); match; match = CELL.exec(attributes)) {
      const text = match[2] ?? match[3] ?? ''
      if (match[1] === 'r') letters = text
      else if (match[1] === 's') style = Number(text)
      else type = text
    }
    const named = colIndex(letters)
    column = named < 0 ? column + 1 : named
  }
  const end = (): void => {
    const text = cellText(value, inline?.text ?? '', type, style, cells)
    if (column > LAST_COLUMN || (!text && column > WIDE)) return
    cells.left -= Math.max(0, column + 1 - row.length)
    if (cells.left < 0) throw new Error(TOO_LARGE)
    while (row.length < column) row.push('')
    row[column] = text
  }

  let seen = 0
  for (const tag of each(xml)) {
    if (++seen % STEP === 0) yield { done: tag.to, all: xml.length }
    const { name, kind } = tag
    if (name === 'c') {
      if (kind !== 'close') begin(tag.attributes)
      if (kind !== 'open') end()
    } else if (name === 'v') {
      if (kind === 'open') from = tag.to
      else if (kind === 'close') value ??= xmlUnescape(xml.slice(from, Math.min(tag.from, from + LONGEST)))
    } else if (name === 'row') {
      if (kind !== 'close') {
        row = []
        column = -1
        place = Number(attribute(tag.attributes, ROW) ?? place + 1)
        places.set(place, row)
      }
      if (kind !== 'open') {
        rows.push(row)
      }
    } else if (name === 'mergeCell' && kind !== 'close') {
      spread(MERGED.exec(attribute(tag.attributes, REF) ?? ''), places)
    } else if (name === 'is') {
      if (kind === 'open') inline ??= new RichText()
    } else {
      inline?.see(xml, tag)
    }
  }
  return rows
}

/** Gives the rows of merged cells the text of the first one. */
function spread(merged: RegExpExecArray | null, places: ReadonlyMap<number, string[]>): void {
  if (!merged) return
  const [at, from, to] = [colIndex(merged[1]!), Number(merged[2]), Number(merged[3])]
  const text = places.get(from)?.[at]
  for (let i = from + 1; text && i <= to; i++) {
    const row = places.get(i)
    // each cell is filled once, however many claim it
    if (!row || at > WIDE || row[at]) return
    // many programs leave out what is covered
    while (row.length < at) row.push('')
    row[at] = text
  }
}

/** The column that the letters of a reference such as AA7 name, from 0; negative without letters. */
function colIndex(reference: string): number {
  let index = 0
  for (let i = 0; i < reference.length && index <= LAST_COLUMN + 1; i++) {
    const letter = reference.charCodeAt(i) - 64
    if (letter < 1 || letter > 26) break
    index = index * 26 + letter
  }
  return index - 1
}

function cellText(value = '', inline: string, type: string, style: number, { shared, kinds, from1904 }: Cells): string {
  if (type === 's') return shared[Number(value)] ?? ''
  if (type === 'inlineStr') return inline.slice(0, LONGEST)
  if (type === 'b') return value === '1' ? 'TRUE' : value === '0' ? 'FALSE' : value
  if (type === 'e') return ''
  const kind = type === 'str' || type === 'd' ? '' : kinds[style]
  return kind && value ? serialText(value, kind, from1904) : value
}
