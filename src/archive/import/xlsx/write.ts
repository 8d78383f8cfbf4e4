/** Writes a workbook of texts: a bold first row that stays in sight, and cells that nobody takes for numbers. */
import { xmlEscape } from './xml.ts'
import { zipStore } from './zip.ts'

export interface SheetToWrite {
  name?: string
  /**
   * Rows may differ in length, and values of other kinds than text go through `String`.
   */
  rows: readonly (readonly unknown[])[]
  /** Of every column; 16 when missing. */
  width?: number
}

const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const SHEETML = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/**
 * The number of a sheet, counted from 1, ties its parts together: it stands in the file name, in
 * `sheetId` and in the `rId` that workbook.xml and its relationships must agree on. With two
 * sheets these are rId1 and rId2, and the styles take rId3.
 */
export function xlsxBuild(sheets: readonly SheetToWrite[]): Uint8Array {
  const each = (part: (sheet: SheetToWrite, n: number) => string) =>
    sheets.map((sheet, i) => part(sheet, i + 1)).join('')
  const link = (id: number, type: string, target: string) =>
    `<Relationship Id="rId${id}" Type="${OFFICE}/${type}" Target="${target}"/>`
  // The default for xml says only that a part is markup, so each sheet has to be declared a
  // worksheet by its own path.
  const types = each(
    (_, n) => `<Override PartName="/xl/worksheets/sheet${n}.xml" ContentType="${SHEETML}.worksheet+xml"/>`,
  )
  const files: [string, string][] = [
    [
      '[Content_Types].xml',
      `<Types xmlns="${PACKAGE}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Override PartName="/xl/workbook.xml" ContentType="${SHEETML}.sheet.main+xml"/><Override PartName="/xl/styles.xml" ContentType="${SHEETML}.styles+xml"/>${types}</Types>`,
    ],
    ['_rels/.rels', links(link(1, 'officeDocument', 'xl/workbook.xml'))],
    [
      'xl/workbook.xml',
      `<workbook xmlns="${MAIN}" xmlns:r="${OFFICE}"><sheets>${each(
        ({ name }, n) => `<sheet name="${sheetName(name, n)}" sheetId="${n}" r:id="rId${n}"/>`,
      )}</sheets></workbook>`,
    ],
    [
      'xl/_rels/workbook.xml.rels',
      links(
        each((_, n) => link(n, 'worksheet', `worksheets/sheet${n}.xml`)) +
          link(sheets.length + 1, 'styles', 'styles.xml'),
      ),
    ],
    ['xl/styles.xml', STYLES],
    ...sheets.map((sheet, i): [string, string] => [`xl/worksheets/sheet${i + 1}.xml`, sheetXml(sheet)]),
  ]
  // The declaration must be the very first thing in a part, so the texts above begin with their
  // root element.
  return zipStore(
    files.map(([name, xml]) => [name, `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${xml}`] as const),
  )
}

const links = (all: string) => `<Relationships xmlns="${PACKAGE}/relationships">${all}</Relationships>`

/** Formats 1 and 2 are texts, the second one bold. */
const STYLES = `<styleSheet xmlns="${MAIN}"><fonts count="2"><font><sz val="11"/><name val="Calibri"/></font><font><b/><sz val="11"/><name val="Calibri"/></font></fonts><fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills><borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders><cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs><cellXfs count="3"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/><xf numFmtId="49" fontId="0" fillId="0" borderId="0" xfId="0" applyNumberFormat="1"/><xf numFmtId="49" fontId="1" fillId="0" borderId="0" xfId="0" applyNumberFormat="1" applyFont="1"/></cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>`

/**
 * The name is cut to the 31 characters that Excel allows before it is escaped; cut afterwards, an
 * entity such as &amp; could be torn apart. An empty name counts as missing.
 */
function sheetName(name: string | undefined, n: number): string {
  return xmlEscape((name || `Sheet${n}`).replace(/[\\/?*[\]:]/g, ' ').slice(0, 31))
}

function sheetXml({ rows, width = 16 }: SheetToWrite): string {
  // The 0 stands in for a sheet without rows, where the maximum of nothing would be -Infinity.
  const columns = Math.max(0, ...rows.map(row => row.length))
  // An empty `cols` element is not valid, so without columns this is false and nothing is written
  // for it. Style 1 also makes texts of the cells that are left out below.
  const cols = columns > 0 && `<cols><col min="1" max="${columns}" width="${width}" style="1" customWidth="1"/></cols>`
  const cell = (value: unknown, column: number, row: number) => {
    // 0 and false still get a cell. A gap shifts nothing, since every written cell carries its own
    // reference.
    if (value == null || value === '') return ''
    const text = String(value)
    // Without this attribute a program may drop the blanks at either end.
    const space = /^\s|\s$/.test(text) ? ' xml:space="preserve"' : ''
    // a text that looks like an escaped sign is escaped itself
    const written = xmlEscape(text).replace(/_(?=x[0-9a-f]{4}_)/gi, '_x005F_')
    // The text stands in the cell itself, so the workbook needs no part for shared strings.
    return `<c r="${colLetters(column)}${row}" s="${row === 1 ? 2 : 1}" t="inlineStr"><is><t${space}>${written}</t></is></c>`
  }
  const lines = rows.map(
    (row, i) => `<row r="${i + 1}">${row.map((value, at) => cell(value, at, i + 1)).join('')}</row>`,
  )
  // The schema fixes this order: views, then columns, then data.
  return `<worksheet xmlns="${MAIN}"><sheetViews><sheetView workbookViewId="0"><pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView></sheetViews>${cols || ''}<sheetData>${lines.join('')}</sheetData></worksheet>`
}

/** The letters of a column from 0: A, Z, AA. */
function colLetters(index: number): string {
  // Letters count from A = 1 and know no zero, hence the - 1 before the next round: 27 gives the
  // letters of 0 and then B, so AB; 702 gives the letters of 26 and then A, so AAA.
  return (index > 25 ? colLetters(Math.floor(index / 26) - 1) : '') + String.fromCharCode(65 + (index % 26))
}
