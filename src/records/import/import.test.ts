/*
 * Sends charts and short texts through the import and checks what comes out at the other end.
 * Sheets written by ppRecordsCsv go back into analyze, and names, known charts and time basis must
 * survive the round trip; hand-written tables and free text take the same way in. The tests about
 * questions change rows in place, so each expectation depends on the answers given before it.
 * Known also remembers new charts it is asked about, so the order of its calls counts.
 */
import { expect, test } from 'vitest'
import { analyze } from '../../archive/import/analyze.ts'
import { issue } from '../../archive/import/issues.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppRecordsCsv } from '../../archive/records_csv.ts'
import { DISTRICTS, REGIONS } from '../../engine/places.ts'
import { ppPyCap } from '../../i18n/place_names.ts'
import { Known, nameMatches } from './duplicates.ts'
import { answerAll, answeredAs, answerName, isOpen, type MarkedRow } from './questions.ts'
import { importDeps, isLunarDate, loadPlaceTables, loadReader, ppPlaceResolve, simplifiedText } from './services.ts'
import { templateCsv } from './template.ts'
import { timeBasis } from './time_basis.ts'

// A stored number counts as a repeat only if it is higher than the imported one: 3 repeats 2, but
// 2 does not repeat 3. Imported numbers with a leading zero (05) or three digits (100) are taken
// as part of the name. In 1990-5 the digit follows a hyphen, so it is no counter either, while
// 1990-05 8 is simply the whole name with a number added.
test.each([
  ['张三', '张三', true],
  ['张三', '張三', false],
  ['张三 2', '张三', true],
  ['张三 3', '张三 2', true],
  ['张三 3', '张三2', true],
  ['张三 2', '张三 3', false],
  ['张三 6', '张三 05', false],
  ['张三 101', '张三 100', false],
  ['1990-05 8', '1990-05', true],
  ['1990- 8', '1990-5', false],
  ['', '张三', false],
])('a stored %s repeats an imported %s: %s', (stored, imported, same) => {
  expect(nameMatches(stored, imported)).toBe(same)
})

// 乾 and 後 must stay as they are, while the characters around them fold: 合盤 becomes 合盘, but 後天
// remains.
test('traditional characters fold, but for those that mean something else', () => {
  expect(simplifiedText('農曆閏月 張三 乾造 後天 合盤')).toBe('农历闰月 张三 乾造 後天 合盘')
})

test('every place of the table is found again by the name that the sheet of charts gives it', async () => {
  await loadPlaceTables()
  const lost: string[] = []
  for (const [prov, rows] of REGIONS) {
    for (const [name, lng] of rows) {
      const districts = DISTRICTS.get(`${prov}|${name}`) ?? []
      // Rows without a longitude are passed over. The empty district stands for the city alone, so
      // each city is looked up once by itself and once with each of its districts.
      for (const dist of lng === '' ? [] : ['', ...districts.map(([district]) => district)]) {
        const found = ppPlaceResolve([name, dist].filter(Boolean).join('·'))
        const names = [found?.prov, found?.place.split('|')[0], found?.dist.split('|')[0]]
        // A place that is not found gives three undefined parts, which join to two commas; it
        // lands in the list of lost names instead of throwing.
        if (names.join() !== [prov, name, dist].join()) lost.push(`${name}·${dist}`)
      }
    }
  }
  expect(lost).toEqual([])
})

test('every city at home is found by its English name', async () => {
  await loadPlaceTables()
  const cities = Array.from(REGIONS).flatMap(([prov, rows]) =>
    prov.includes('海外') ? [] : rows.flatMap(([name, lng]) => (lng === '' ? [] : [{ prov, name }])),
  )
  const lost = cities.filter(({ prov, name }) => {
    // Of a name with a dot only the last part is romanised, yet the answer must be the full name
    // of the table.
    const found = ppPlaceResolve(`${ppPyCap(name.split('·').pop()!)}, ${ppPyCap(prov)}`)
    return found?.place.split('|')[0] !== name
  })
  expect(lost).toEqual([])
})

test("nobody is lost on the way through the app's own sheet, whatever they are called", () => {
  const chart = { gender: 1, cal: 'solar', y: 1988, m: 11, d: 23, h: 14, mi: 20 } as const
  // The first three names could be mistaken for a sample row or a remark; the template's own
  // examples are skipped, these people must not be.
  const names = ['示例', 'Example Chen', '#小明', '林一']
  const csv = ppRecordsCsv(names.map((name, i) => ({ ...chart, id: `c${i}`, name })))
  expect(analyze(csv, importDeps()).rows.map(({ rec }) => rec?.name)).toEqual(names)
})

test("the app's own sheet brings no chart twice, also not those that were found from pillars", () => {
  const [born, place] = [{ y: 1990, m: 5, d: 12, h: 8, mi: 30 }, '杭州|120.2|8|0|Asia/Shanghai']
  const pillars = { gan: [...'庚辛乙庚'], zhi: [...'午巳亥辰'] }
  // Each chart holds something that the comparison must overlook: the first has pillars, src and
  // tstMode beside its date, the second a place that was only noted, the third no cal, which
  // counts as solar.
  const charts: ChartRecord[] = [
    { id: 'c1', name: '甲', gender: 1, cal: 'solar', ...born, ...pillars, place: '', src: 'ganzhi', tstMode: 'clock' },
    { id: 'c2', name: '乙', gender: 0, cal: 'ganzhi', ...pillars, np: { prov: '浙江', place, dist: '' } },
    { id: 'c3', name: '丙', gender: 1, ...born, place },
  ]
  const { rows } = analyze(ppRecordsCsv(charts), importDeps())
  const known = new Known(charts)
  expect(rows.map(({ rec }) => known.repeats(rec!))).toEqual([true, true, true])
  // One minute more gives another moment of birth, so no stored chart is even compared.
  expect(known.repeats({ ...rows[0]!.rec!, mi: 31 })).toBe(false)
})

test("charts that were cast by the clock come back so from the app's own sheet, and from no other", () => {
  const born = { name: '甲', gender: 1, cal: 'solar', y: 1990, m: 5, d: 6, h: 7, mi: 0, prov: '四川' } as const
  const place = '成都|104.07|8|0|Asia/Shanghai'
  const csv = ppRecordsCsv([
    { ...born, id: 'c1', place, tstMode: 'clock' },
    { ...born, id: 'c2', place },
  ])
  const basis = (text: string) => {
    const source = analyze(text, importDeps())
    return source.rows.map(row => timeBasis(row, source).tstMode)
  }
  expect(basis(csv)).toEqual(['clock', undefined])
  // With one heading changed, the sheet no longer passes for the app's own, and the clock setting
  // is not taken over.
  expect(basis(csv.replace('生肖', '属相'))).toEqual([undefined, undefined])
})

test('summer time counts as on the form, but where a table shows how its charts were cast', () => {
  const summer = (text: string) => {
    const source = analyze(text, importDeps())
    return source.rows.map(row => timeBasis(row, source).dst)
  }
  const born = ['甲,1988-07-01 8:30,成都', '乙,1988-07-01 辰时,成都', '丙,1988-12-01 8:30,成都', '丁,1988-07-01 8:30,']
  // Only the first row has all that is needed: a clock time, a day in the summer time of 1988 and
  // a place. The others lack one each: 辰时 is a double hour, December is outside the period, and
  // the last has no place.
  expect(summer(['姓名,生日,出生地', ...born].join('\n'))).toEqual([true, undefined, undefined, undefined])
  expect(summer(['姓名,生日,出生地,夏令时', ...born].join('\n'))[0]).toBe(undefined)
  expect(summer('陆晴 女 1990年7月6日 8:30 成都')).toEqual([true])
})

test('lunar days exist or do not', () => {
  // 1990 had a leap fifth month but no leap sixth, and no lunar month reaches 31 days.
  expect([isLunarDate(1990, 5, 12, true), isLunarDate(1990, 6, 1, true), isLunarDate(1990, 2, 31, false)]).toEqual([
    true,
    false,
    false,
  ])
})

test.each(['zh', 'tw', 'en'] as const)('the template in %s is all examples, and its columns are known', async lang => {
  await loadPlaceTables()
  const { counts, mapping, rows } = analyze(templateCsv(lang), importDeps())
  // Example rows are counted as skipped but stay in the list of rows, hence two of them below.
  expect(counts).toEqual({ ok: 0, warn: 0, err: 0, skip: 2 })
  expect(mapping.join()).toBe('name,gender,date,time,place,cal,leap,unk,rel,notes')
  expect(rows).toHaveLength(2)
})

test('a doubtful name stops no import, and can be chosen or typed', () => {
  const [row] = analyze('张三 男 1990-5-6 8:30 杭州', importDeps()).rows as MarkedRow[]
  row!.issues = [issue('name_amb', { ways: [{ name: '张三' }, { name: '' }] })]
  expect(isOpen(row!)).toBe(false)
  // For a single row, i is its index and way the position among the ways of its question, both as
  // text; way 1 is the empty name here.
  answerAll([row!], { i: '0', code: 'name_amb', way: '1' })
  expect(row!.rec!.name).toBe('')
  answerName(row!, ' 张三丰 ')
  expect(row!.rec!.name).toBe('张三丰')
  // the same text once more
  const again = [{ ...row!, rec: row!.read!, issues: [issue('name_amb', { ways: [{ name: '张三' }] })] }]
  // The fresh row starts from the record as it was read, and its question offers only 张三. The
  // typed name must come over all the same.
  answeredAs(again, [row!])
  expect(again[0]!.rec!.name).toBe('张三丰')
})

test('of whom is left out nothing more is asked, until the user changes their mind', () => {
  const [row] = analyze('张三 1990-5-6 8:30', importDeps()).rows as MarkedRow[]
  row!.issues.push(issue('left_over', { ways: [{}, { out: true }] }))
  answerAll([row!], { i: '0', code: 'left_over', way: '1' })
  // Leaving somebody out silences the row's questions without answering them: once way 0 takes the
  // person back, the row is open again.
  expect([isOpen(row!), row!.out]).toEqual([false, true])
  answerAll([row!], { i: '0', code: 'left_over', way: '0' })
  expect([isOpen(row!), row!.out]).toEqual([true, false])
})

test('one answer for all means the same in each row, whichever reading is the likeliest there', () => {
  const rows = analyze('甲 男 05/03/1990\n乙 男 06/07/1991\n丙 男 1992-8-9', importDeps()).rows as MarkedRow[]
  // The ways of the second row are turned round so that a mere position would not do.
  rows[1]!.issues.find(({ code }) => code === 'date_amb')!.ways!.reverse()
  const day = (m: number, d: number, lunar: boolean) => ({ day: { y: 1992, m, d, lunar, leap: false } })
  rows[2]!.issues = [issue('cal_amb', { ways: [day(8, 9, true), day(8, 9, false)] })]
  // With i at -1, way names a meaning, not a place in the row's list: 1 reads the day first, so
  // 06/07/1991 becomes month 7, day 6. For cal_amb, 0 means solar, although the lunar reading
  // stands first in the third row.
  answerAll(rows, { i: '-1', code: 'date_amb', way: '1' })
  answerAll(rows, { i: '-1', code: 'cal_amb', way: '0' })
  expect(rows.map(({ rec }) => [rec!.cal, rec!.m, rec!.d].join(' '))).toEqual(['solar 3 5', 'solar 7 6', 'solar 8 9'])
})

test('whether somebody was born on a day is asked once', async () => {
  await Promise.all([loadPlaceTables(), loadReader()])
  const text = 'DOB 03/04/1990, around 8, Ashley\n\nBorn either on the 14th or 15th of July 1952, my mother Ann'
  const [, ann] = analyze(text, importDeps()).rows
  // Several questions may concern Ann, but only one of them may offer to leave her out.
  const outs = ann!.issues.filter(({ ways }) => ways?.some(({ out }) => out))
  expect(outs.map(({ code }) => code)).toEqual(['left_over'])
})
