/*
 * Holds the reader to fixtures made by several programs, to what the writer produces and to small
 * workbooks built in place. The latter come from `book`, which zips one sheet with the least that
 * a workbook needs, and are mostly read through `rowsOf`. Unpacking, checksums and number formats
 * are also called directly, where a case is easier to state in bytes or single values. Unpacking
 * is tried both with the engine's stream and without it, as both ways must give the same bytes and
 * the same refusals.
 */
import { readFileSync } from 'node:fs'
import { constants, deflateRawSync } from 'node:zlib'
import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { numFmtKind, serialText } from './cells.ts'
import { readXlsx } from './read.ts'
import { xlsxBuild } from './write.ts'
import { crc32, inflateEntry, inflateRaw } from './zip.ts'

const fixture = (name: string) => readFileSync(new URL(`../fixtures/${name}.xlsx`, import.meta.url))

test.each(['openpyxl', 'libreoffice', 'xlsxwriter', 'xlsxwriter-1904', 'exceljs'])('a workbook by %s', async name => {
  const { sheets } = await readXlsx(fixture(name))
  // the one gives its times as texts with seconds
  const rows = sheets.find(sheet => sheet.name === '客户')!.rows.map(row => row.join('|').replace(':00|', '|'))
  // The replacement above turns 06:00:00 into 06:00, but a time given as 06:00 into 06, hence the
  // optional part in the pattern. 22:05 comes out the same either way.
  expect(rows).toEqual([
    '姓名|性别|出生日期|出生时间|出生地|备注',
    expect.stringMatching(/^韩松年\|男\|1962-12-12\|06(:00)?\|成都$/),
    expect.stringMatching(/^程听澜\|女\|1994-04-29\|22:05\|杭州\|A & B <c>$/),
    '𠮷田||1988-11-23|||两行\n备注',
  ])
  // Only the sheets are compared, as the result may carry `from1904` too.
  expect(await readXlsx(fixture(name), { noDS: true })).toMatchObject({ sheets })
})

test('what is written reads back', async () => {
  // The control character is lost in writing, while the blanks at the ends stay. The empty text
  // gets no cell and returns as the gap before C2. `_x0041_` is written as `_x005F_x0041_`, or it
  // would come back as A.
  const rows = [
    ['姓名', '备注'],
    [' a<&>"b\u0001 ', '', '_x0041_'],
    ['0012', '2'],
  ]
  const { sheets } = await readXlsx(xlsxBuild([{ name: 'a/b:c', rows }, { rows: [] }]))
  expect(sheets).toEqual([
    { name: 'a b c', rows: [rows[0], [' a<&>"b ', '', '_x0041_'], rows[2]] },
    { name: 'Sheet2', rows: [] },
  ])
})

test('data of every kind is unpacked without help', () => {
  // Nothing at all, 81,000 bytes of pure repetition, and 70,000 bytes that repeat far less.
  const texts = [
    Buffer.alloc(0),
    Buffer.from('青梧道'.repeat(9000)),
    Buffer.from(Array.from({ length: 70_000 }, (_, i) => (i * i) >> 3)),
  ]
  for (const text of texts) {
    // Level 0 gives stored blocks and Z_FIXED the fixed codes; the others leave the choice to
    // zlib.
    for (const options of [{}, { level: 0 }, { strategy: constants.Z_FIXED }, { level: 9 }]) {
      const data = deflateRawSync(text, options)
      expect(Buffer.from(inflateRaw(data)).equals(text)).toBe(true)
      // A limit of exactly the unpacked size must still pass.
      expect(Buffer.from(inflateRaw(data, text.length)).equals(text)).toBe(true)
    }
  }
  // The well-known check value of CRC-32.
  expect(crc32(Buffer.from('123456789'))).toBe(0xcbf43926)
})

// Bits count from the lowest: one marks the last block, the next two give its type. 0b001 is thus
// a stored block, which claims 5 bytes (250, 255 is the complement of 5, 0) but holds one, and
// 0b111 has type 3, which does not exist.
test.each([
  ['eof', []],
  ['eof', [0b001, 5, 0, 250, 255, 1]],
  ['bad block', [0b111]],
  // fixed codes: a length without a text before it
  ['far', [0b011, 0b00000010, 0]],
])('broken data: %s', (message, bytes) => {
  expect(() => inflateRaw(Uint8Array.from([...bytes]))).toThrow(`inflate: ${message}`)
})

// The fraction is a part of the day: 0.50001 is 43,200.864 seconds, shown rounded as 12:00:01.
// Values that are no usable day count, such as 1e300, must come back unchanged.
test.each([
  [14, undefined, '32470', '1988-11-23'],
  [22, undefined, '32470.75', '1988-11-23 18:00'],
  [20, undefined, '0.5625', '13:30'],
  [21, undefined, '0.50001', '12:00:01'],
  [165, 'yyyy/mm/dd', '32470', '1988-11-23'],
  [165, '[$-804]yyyy"年"m"月"d"日"', '32470', '1988-11-23'],
  [165, 'h:mm AM/PM', '0.5', '12:00'],
  [165, '0.00', '32470', '32470'],
  [165, '[Red]@', '32470', '32470'],
  [14, undefined, '五月', '五月'],
  [14, undefined, '1e300', '1e300'],
])('format %s %s of %s', (id, code, value, text) => {
  const kind = numFmtKind(id, code)
  expect(kind ? serialText(value, kind) : value).toBe(text)
})

/** A workbook with this sheet. */
const book = (sheet: string, more: Record<string, string> = {}) =>
  zipSync(
    Object.fromEntries(
      Object.entries({
        'xl/workbook.xml':
          '<workbook><sheets><sheet name="a" r:id="r1"/><sheet name="b" r:id="r1"/></sheets></workbook>',
        'xl/_rels/workbook.xml.rels': '<Relationships><Relationship Id="r1" Target="/xl/s.xml"/></Relationships>',
        'xl/s.xml': `<x:worksheet><x:sheetData>${sheet}</x:sheetData></x:worksheet>`,
        ...more,
      }).map(([name, text]) => [name, strToU8(text)]),
    ),
  )
/**
 * Both sheets of `book` claim the same part, which the reader gives to the first one.
 */
const rowsOf = async (sheet: string, more?: Record<string, string>) =>
  (await readXlsx(book(sheet, more))).sheets[0]!.rows

test('cells are read as the standard has them, whatever else stands there', async () => {
  const strings =
    '<sst><si><t>漢</t><rPh><t>kan</t></rPh></si><si><r><t>a</t></r><r><t xml:space="preserve"> b</t></r></si></sst>'
  // A9 and C9 leave a gap at B; the cells without a reference follow on as D to G. Of these the
  // empty one, the error and the index 9, beyond the two strings, all give empty texts. Neither
  // the ">" inside a value nor the row inside the remark may count as markup.
  expect(
    await rowsOf(
      "<x:row r='9'><x:c r='A9' t='s'><x:v>0</x:v></x:c><x:c r='C9' t='s'><f a='>'>1</f><x:v>1</x:v></x:c><x:c t='b'><x:v>1</x:v></x:c><x:c/>" +
        "<x:c t='e'><x:v>#REF!</x:v></x:c><x:c t='s'><x:v>9</x:v></x:c></x:row><!-- <row> --><x:row/>",
      { 'xl/sharedStrings.xml': strings },
    ),
  ).toEqual([['漢', '', 'a b', 'TRUE', '', '', ''], []])
})

test('what merged cells say holds for each of their rows', async () => {
  const row = (at: number, family: string, name: string) =>
    `<row r="${at}"><c r="A${at}" t="str"><v>${family}</v></c><c r="B${at}" t="str"><v>${name}</v></c></row>`
  const place = '<row r="5"><c r="B5" t="str"><v>丁</v></c><c r="D5" t="str"><v>福州</v></c></row>'
  // Row 3 is missing, so merged cells must be found by row number: D5:D6 means the fourth and
  // fifth of these rows.
  const sheet = `${row(1, '王家', '甲')}${row(2, '', '乙')}${row(4, '', '丙')}${place}${row(6, '', '戊')}`
  // A1:B1 covers no further row, so B1 keeps its own text.
  const cells = ['A1:A2', 'A1:B1', 'D5:D6'].map(ref => `<mergeCell ref="${ref}"/>`).join('')
  // `book` wraps the sheet in `sheetData`, so this closes it early and opens another for the
  // closing tag that follows.
  const merged = `</x:sheetData><mergeCells>${cells}</mergeCells><x:sheetData>`
  expect(await rowsOf(sheet + merged)).toEqual([
    ['王家', '甲'],
    ['王家', '乙'],
    ['', '丙'],
    ['', '丁', '', '福州'],
    // the covered cell is not in the file
    ['', '戊', '', '福州'],
  ])
})

test('a hostile workbook is read or refused, and takes no memory to speak of', async () => {
  // In the first case each of the three references becomes one U+FFFD, the cell beyond XFD is
  // dropped, and the empty XFD1 does not widen its row.
  const cell = (reference: string, text = 'x') => `<c r="${reference}" t="inlineStr"><is><t>${text}</t></is></c>`
  // columns beyond the last one, characters that do not exist, formatted ground
  expect(
    await rowsOf(`<row>${cell('A1', '&#x7fffffff;&#xd800;&#9999999999;')}${cell('ZZZZZZZ1')}<c r="XFD1"/></row>`),
  ).toEqual([['\ufffd\ufffd\ufffd']])
  // Each row is filled up to 16,384 cells, so 122 rows fit into the 2,000,000 and the 123rd is
  // refused.
  await expect(readXlsx(book(`<row>${cell('XFD1')}</row>`.repeat(300)))).rejects.toThrow('zip: too large')
  // tags that never end
  for (const open of ['<row><c><is>', '<row', '<!--', '<a "', '<c r="A1" '.repeat(3)]) {
    // A row counts once it is closed, so none does here.
    expect((await rowsOf(open.repeat(50_000))).length).toBe(0)
  }
  await expect(readXlsx(new Uint8Array(100))).rejects.toThrow('not_xlsx')
  await expect(readXlsx(zipSync({ a: new Uint8Array(1) }))).rejects.toThrow('not_xlsx')
})

test('a small file that unpacks to nothing but repetition is refused before it is unpacked', async () => {
  // This is less than the 64 MiB of room, so the ratio has to refuse it: repetition shrinks about
  // a thousandfold, a hundred times the packed size stays small, and the limit is the 8 MiB of
  // `SMALL`.
  const text = Buffer.alloc(50_000_000, '<c/>')
  const data = deflateRawSync(text)
  for (const own of [true, false]) {
    const entry = { m: 8, c: data.length, u: text.length, d: 0 }
    const room = { left: 64 * 1024 * 1024 }
    await expect(inflateEntry(data, entry, room, own)).rejects.toThrow('zip: too large')
  }
})

test('an entry takes no more room than there is, whatever size it claims', async () => {
  const data = deflateRawSync(Buffer.alloc(100_000))
  const entry = { m: 8, c: data.length, u: 4_000_000_000, d: 0 }
  for (const own of [true, false]) {
    // The first call takes 100,000 and leaves 50,000, too little for the second. The claimed size
    // plays no part.
    const room = { left: 150_000 }
    expect(await inflateEntry(data, entry, room, own)).toHaveLength(100_000)
    await expect(inflateEntry(data, entry, room, own)).rejects.toThrow('zip: too large')
  }
})
