/*
 * Checks the saving rules on plain objects, with no store or screen involved. Cases spread one
 * solar birth, 1990-05-12 08:30, and change just the fields under test, so records and inputs
 * agree except where a case makes them differ.
 */
import { expect, test } from 'vitest'
import type { ChartRecord } from '../../archive/record.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import {
  changedBack,
  instantAgain,
  instantRecord,
  isSomebodyElse,
  losesDate,
  ppInputDateOK,
  sameRecord,
  writtenOver,
} from './save_rules.ts'

const birth: ChartInput = {
  name: '张三',
  gender: 1,
  cal: 'solar',
  y: 1990,
  m: 5,
  d: 12,
  h: 8,
  mi: 30,
  place: '',
  dst: false,
}
/**
 * `more` is spread last, so it can replace fields of the birth, as PILLARS does with the calendar
 * and year.
 */
const record = (id: string, more: Partial<ChartRecord> = {}): ChartRecord => ({ ...birth, id, rev: 3, ...more })

test('a chart joins the record of its name, and with an automatic name any record', () => {
  // The first record shares the day but not the minute: it passes the quick day check and has to
  // be dropped by ppSameChart.
  const records = [record('other', { mi: 31 }), record('李四', { name: '李四' }), record('张三')]
  const idOf = (input: ChartInput, auto = false) => sameRecord(input, records, auto)?.id
  expect(idOf(birth)).toBe('张三')
  expect(idOf({ ...birth, name: ' 張三' })).toBeUndefined()
  // No record has this name, and both 李四 and 张三 hold the chart, so list order decides.
  expect(idOf({ ...birth, name: '案主 #2' }, true)).toBe('李四')
  expect(idOf({ ...birth, name: '案主 #2', d: 13 }, true)).toBeUndefined()
  // cast by another clock, it is another chart
  expect(idOf({ ...birth, tstMode: 'clock' })).toBeUndefined()
})

test('one record stands for all instant charts of a minute', () => {
  const now: ChartInput = { ...birth, name: '即时盘 05-12 08:30', src: 'now', tzid: 'Asia/Tokyo', south: true }
  const saved = record('now', { ...now, name: '即时盘 05-12 08:30', fav: true })
  // The typed record has the same minute but no src 'now', so it is passed over.
  expect(instantRecord(now, [record('typed'), saved])).toBe(saved)
  expect(instantRecord({ ...now, mi: 31 }, [saved])).toBeUndefined()
  // a name of the user's own says that the chart is kept for itself
  expect(instantRecord(now, [{ ...saved, name: '开业' }])).toBeUndefined()

  // The new cast has neither field, so the old values vanish only if instantAgain deletes them
  // before spreading the cast.
  const { tzid, south, ...located } = now
  const again = instantAgain(
    { ...saved, notes: { v: 1 } },
    { ...located, name: 'x', fav: false, place: '当前位置|139|9|0|Asia/Tokyo' },
  )
  expect(again).toMatchObject({
    id: 'now',
    name: saved.name,
    fav: true,
    notes: { v: 1 },
    place: '当前位置|139|9|0|Asia/Tokyo',
  })
  // toMatchObject ignores extra keys, so fields that must be gone need their own check.
  expect([again.tzid, again.south]).toEqual([undefined, undefined])
})

test('notes survive whatever is written over a record, and tags while the first one stays', () => {
  const old = record('c1', { rel: '家人', rels: ['家人', '朋友'], notes: { v: 1 }, src: 'ganzhi' })
  const written = writtenOver(old, { ...birth, name: '王五', rel: '家人' })
  // The old rev 3 and src are absent: the result starts from the input and takes over just id,
  // notes, rels and fixLog.
  expect(written).toEqual({ ...birth, id: 'c1', name: '王五', rel: '家人', rels: ['家人', '朋友'], notes: { v: 1 } })
  // The old list starts with 家人, so it cannot stand behind 朋友 as first tag.
  expect(writtenOver(old, { ...birth, rel: '朋友' }).rels).toBeUndefined()
  expect(writtenOver({ ...old, fixLog: [{ rule: 'zi23-v1' }] }, birth).fixLog).toHaveLength(1)
  // emptied notes stay empty
  expect(writtenOver({ ...old, notes: null }, birth).notes).toBeNull()

  const changed = record('c1', { mi: 45, notes: { v: 2 } })
  expect(changedBack(changed, old)).toMatchObject({ mi: 30, src: 'ganzhi', notes: { v: 2 } })
  // `old` has notes, yet the key must be absent: notes removed since the change do not come back.
  expect('notes' in changedBack(record('c1'), old)).toBe(false)
})

// Lunar 2023 has a leap second month and 2022 has none, so the same leap date exists in just one
// of them.
test.each<[boolean, ChartInput]>([
  [true, birth],
  [false, { ...birth, m: 2, d: 30 }],
  [true, { ...birth, cal: 'lunar', y: 2023, m: 2, d: 10, leap: true }],
  [false, { ...birth, cal: 'lunar', y: 2022, m: 2, d: 10, leap: true }],
  [true, { cal: 'ganzhi' }],
])('there is such a date: %s', (exists, input) => expect(ppInputDateOK(input)).toBe(exists))

test('pillars alone are not saved over a date by themselves', () => {
  const pillars: ChartInput = { cal: 'ganzhi', gan: ['甲'], zhi: ['子'] }
  expect([
    losesDate(record('c1'), pillars),
    losesDate({ id: 'c2', ...pillars }, pillars),
    losesDate(record('c1'), birth),
  ]).toEqual([true, false, false])
})

/** The pillars of that birth, without a date. */
const PILLARS: Partial<ChartRecord> = { cal: 'ganzhi', gan: [...'庚辛丁甲'], zhi: [...'午巳丑辰'], y: 0 }

// Name and day must both differ. Lunar 1990-4-18 is solar 1990-05-12, so that row compares equal
// days. Against PILLARS the pillars of year, month and day are compared instead, 庚午, 辛巳, 丁丑, and
// the 13th already has another day pillar.
test.each<[boolean, string, ChartInput, Partial<ChartRecord>?]>([
  [true, 'another name and day', { ...birth, name: '李四', d: 13 }],
  [false, 'a corrected name', { ...birth, name: '张珊' }],
  [false, 'a corrected day', { ...birth, d: 13 }],
  [false, 'the same day in the other calendar', { ...birth, name: '张珊', cal: 'lunar', m: 4, d: 18 }],
  [false, 'a day that never was, which is refused anyway', { ...birth, name: '李四', m: 2, d: 30 }],
  [false, 'a name for a chart that had none', { ...birth, name: '李四', d: 13 }, { name: '案主 #3' }],
  [false, 'a corrected name with a birth for the pillars', { ...birth, name: '张珊' }, PILLARS],
  [true, 'another name and a birth with other pillars', { ...birth, name: '李四', d: 13 }, PILLARS],
])('whether the chart entered over a record is somebody else’s: %s for %s', (expected, _, input, about) =>
  expect(isSomebodyElse(record('c1', about), input)).toBe(expected),
)
