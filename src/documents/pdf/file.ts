/** Writes a PDF file of finished pages. */
import { strToU8, zlibSync } from 'fflate'
import { EM, type FontGlyph, makeFont } from './font.ts'
import { QW_PDF } from './settings.ts'

/** A picture as JPEG, with its size in pixels. */
export interface PdfImage {
  /**
   * Goes into the file byte for byte, as the PDF filter for JPEG reads it directly.
   */
  jpg: Uint8Array
  w: number
  h: number
}

/** A page: what is drawn on it, where `/Im0`, `/Im1` … are its pictures and `/F` is the font. */
export interface PdfPage {
  draw: string
  images: readonly PdfImage[]
}

/**
 * Both lists run by glyph number: entry 5 of `texts` tells what entry 5 of `glyphs` means. The
 * text drawn on pages names glyphs by these same numbers, in four hex digits each.
 */
export interface PdfFont {
  glyphs: readonly FontGlyph[]
  /** What each glyph stands for. */
  texts: readonly string[]
}

type Part = string | Uint8Array

const hex4 = (n: number) => n.toString(16).toUpperCase().padStart(4, '0')
/**
 * Works on UTF-16 units and not on whole characters, so 😀 becomes the pair D83DDE00 that PDF
 * expects.
 */
const utf16 = (text: string) =>
  text
    .split('')
    .map(unit => hex4(unit.charCodeAt(0)))
    .join('')

/**
 * The length counts the data alone, without the line break before `endstream`.
 */
const stream = (entries: string, data: Uint8Array): Part[] => [
  `<< ${entries} /Length ${data.length} >>\nstream\n`,
  data,
  '\nendstream',
]
const packed = (data: Uint8Array, entries = ''): Part[] => stream(`${entries} /Filter /FlateDecode`, zlibSync(data))

/**
 * Collects all objects first and writes them last, because the table at the end of the file needs
 * the place of each. Without a font the pages simply have no font entry.
 */
export function qwPdfBuild(pages: readonly PdfPage[], title: string, font: PdfFont | null, lang = 'zh-Hans'): Blob {
  const objects: Part[][] = []
  /** Its number, by which others name it. */
  const add = (...parts: Part[]) => objects.push(parts)
  // `push` returns the new length, which is the object's number counted from 1. These two are
  // reserved empty as 1 and 2, since each page must name its parent before the list of pages is
  // known; they are filled in below at number minus 1.
  const [catalog, tree] = [add(), add()]
  const fontId = font && addFont(add, font)
  const kids = pages.map(({ draw, images }) => {
    const pictures = images.map(({ jpg, w, h }) =>
      add(
        ...stream(
          `/Type /XObject /Subtype /Image /Width ${w} /Height ${h} /ColorSpace /DeviceRGB /BitsPerComponent 8 /Filter /DCTDecode`,
          jpg,
        ),
      ),
    )
    const content = add(...packed(strToU8(draw)))
    const names = pictures.map((id, i) => `/Im${i} ${id} 0 R`).join(' ')
    const resources = `<<${fontId ? ` /Font << /F ${fontId} 0 R >>` : ''} /XObject << ${names} >> >>`
    const page = `<< /Type /Page /Parent ${tree} 0 R /MediaBox [0 0 ${QW_PDF.W} ${QW_PDF.H}] /Resources ${resources} /Contents ${content} 0 R >>`
    return add(page)
  })
  objects[catalog - 1] = [
    `<< /Type /Catalog /Pages ${tree} 0 R /Lang (${lang}) /ViewerPreferences << /DisplayDocTitle true >> >>`,
  ]
  objects[tree - 1] = [`<< /Type /Pages /Kids [${kids.map(id => `${id} 0 R`).join(' ')}] /Count ${kids.length} >>`]
  // The title is written in hex after the byte order mark FEFF, so Chinese is kept and brackets
  // need no escaping.
  const info = add(`<< /Title <FEFF${utf16(title)}> /Producer (QingWu Dao) >>`)
  return written(objects, `/Root ${catalog} 0 R /Info ${info} 0 R`)
}

/**
 * Puts the objects one after another and notes where each begins. Strings must be ASCII: `at`
 * counts their characters, while the Blob stores them as UTF-8, and one wider character would
 * shift all later places.
 */
function written(objects: readonly Part[][], trailer: string): Blob {
  const file: Part[] = []
  let at = 0
  const write = (part: Part) => {
    file.push(part)
    at += part.length
  }
  write('%PDF-1.4\n')
  // tells programs that the file is not only text
  write(new Uint8Array([37, 226, 227, 207, 211, 10]))
  // The first object begins at 15, after 9 bytes of version line and 6 of the binary mark.
  const places = objects.map((parts, i) => {
    const place = at
    for (const part of [`${i + 1} 0 obj\n`, ...parts, '\nendobj\n']) write(part)
    return place
  })
  const from = at
  // An entry has exactly 20 bytes, including the space before the line break, because readers
  // reach it by multiplication. Place 15 becomes 0000000015.
  const entries = places.map(place => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  // One more than the objects, for the free entry 0 that heads the table.
  const size = objects.length + 1
  write(`xref\n0 ${size}\n0000000000 65535 f \n${entries}`)
  write(`trailer\n<< /Size ${size} ${trailer} >>\nstartxref\n${from}\n%%EOF\n`)
  return new Blob(file as BlobPart[], { type: 'application/pdf' })
}

/**
 * Builds the chain from the inside out, as each object names the one before it: font file,
 * descriptor, font by glyph number, then the font that pages use. The number of the last is
 * returned.
 */
function addFont(add: (...parts: Part[]) => number, { glyphs, texts }: PdfFont): number {
  // `Length1` is the size before packing, so the font is made before it is compressed.
  const data = makeFont(glyphs)
  const file = add(...packed(data, `/Length1 ${data.length}`))
  const descriptor = add(
    `<< /Type /FontDescriptor /FontName /QWDOCS+Text /Flags 4 /FontBBox [${-EM} ${-EM} ${2 * EM} ${2 * EM}] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 700 /StemV 80 /FontFile2 ${file} 0 R >>`,
  )
  // PDF counts widths in thousandths of the size, which is also the unit of the glyphs, so they
  // need no scaling.
  const widths = glyphs.map(({ width }) => width).join(' ')
  const descendant = add(
    `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /QWDOCS+Text /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> /FontDescriptor ${descriptor} 0 R /DW ${EM} /W [0 [${widths}]] /CIDToGIDMap /Identity >>`,
  )
  const meanings = add(...packed(strToU8(toUnicode(texts))))
  return add(
    `<< /Type /Font /Subtype /Type0 /BaseFont /QWDOCS+Text /Encoding /Identity-H /DescendantFonts [${descendant} 0 R] /ToUnicode ${meanings} 0 R >>`,
  )
}

/**
 * Lets readers copy and search the text, which on the pages is only glyph numbers.
 */
function toUnicode(texts: readonly string[]): string {
  // Glyphs with an empty text are left out, but the numbers of the others stay, since `id` is the
  // place in the full list.
  const lines = texts.flatMap((text, id) => (text ? [`<${hex4(id)}> <${utf16(text)}>`] : []))
  let map = ''
  // a block takes a hundred
  for (let at = 0; at < lines.length; at += 100) {
    const block = lines.slice(at, at + 100)
    map += `${block.length} beginbfchar\n${block.join('\n')}\nendbfchar\n`
  }
  return `/CIDInit /ProcSet findresource begin
12 dict begin
begincmap
/CIDSystemInfo << /Registry (Adobe) /Ordering (UCS) /Supplement 0 >> def
/CMapName /Adobe-Identity-UCS def
/CMapType 2 def
1 begincodespacerange
<0000> <FFFF>
endcodespacerange
${map}endcmap
CMapName currentdict /CMap defineresource pop
end
end`
}
