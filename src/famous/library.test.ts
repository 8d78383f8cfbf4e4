// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { isDate } from '../calendar/dates.ts'
import { ppCoreOf } from '../engine/birth_chart.ts'
import type { FamousEntry } from './people.ts'

const EINSTEIN = '阿尔伯特·爱因斯坦'

/** The library, with what the service has sent before. */
async function libraryWith(sent: Partial<FamousEntry>[] = []) {
  // The list must be stored before the import, and the reset makes the modules run anew; otherwise
  // a later test would get the lists built for an earlier one. Both imports follow the same reset,
  // so they share one `FAMOUS`.
  localStorage.setItem('qw_famous_x', JSON.stringify(sent))
  vi.resetModules()
  return { ...(await import('./library.ts')), ...(await import('./people.ts')) }
}

beforeEach(() => localStorage.clear())

test('everybody in the library can be cast both ways', async () => {
  const { FAMOUS, famousGzClk, famousGzTst, famousPlOf } = await libraryWith()
  // `everybody` keeps one person for each name, so a repeated name would silently drop somebody.
  expect(new Set(FAMOUS.map(({ name }) => name)).size).toBe(FAMOUS.length)
  for (const person of FAMOUS) {
    const { name, y, m, d, hour, timeConf, brief, name_en, brief_en, place_en } = person
    // `<` binds tighter than `===`: the hour is negative exactly when `timeConf` is 缺.
    const whole = isDate(y, m, d) && hour < 0 === (timeConf === '缺') && brief.length >= 5 && brief.length <= 30
    expect([name, whole, !!(name_en && brief_en && place_en), famousPlOf(person).miss]).toEqual([
      name,
      true,
      true,
      false,
    ])
    // An unknown hour still yields four pillars, because noon is cast in its place.
    expect([name, famousGzClk(person)?.length, famousGzTst(person)?.length]).toEqual([name, 4, 4])
  }
})

test('a chart by the clock is that of the recorded time, whatever the place', async () => {
  const { FAMOUS, famousGz, famousTstDiff, setFamousTst } = await libraryWith()
  const einstein = FAMOUS.find(({ name }) => name === EINSTEIN)!
  // 11:30 in Ulm
  expect(famousGz(einstein)).toEqual(['己卯', '丁卯', '丙申', '甲午'])
  // At longitude 0 with a clock 0.5 hours ahead, 23:10 is about 22:40 by the sun. That falls
  // before 23:00, where the expected hour and day pillars both change.
  const late = { ...einstein, hour: 23, minute: 10, pl: '某地|0|0.5|0|' }
  expect(famousTstDiff(late, true)).toEqual({ hour: '己亥', day: '丙申' })
  expect(famousTstDiff(late, false)).toEqual({ hour: '庚子', day: '丁酉' })
  expect(famousTstDiff({ ...late, hour: -1 }, true)).toBeNull()
  setFamousTst(true)
  expect(famousGz(late)?.[2]).toBe('丙申')
})

test('whom the service describes, it describes in place of the app', async () => {
  const [name, born] = [EINSTEIN, { y: 1879, m: 3, d: 14, hour: 11, minute: 30 }]
  const { everybody, famousPlOf, famousRec, FAMOUS } = await libraryWith([
    { _id: 'x1', name, ...born, south: true, gender: true },
    { _id: 'x2', name: '新人', ...born, pl: '远方|200|8|0|', gender: false },
    { _id: 'x3', name: '南方人', ...born, pl: '悉尼|151.2|10|1|', gender: false },
  ])
  const listed = everybody()
  // Three people were sent, but one takes the place of a built-in person, so the list grows by
  // two.
  expect(listed.length).toBe(FAMOUS.length + 2)
  expect(listed.filter(({ person }) => person.name === name).map(({ id }) => id)).toEqual(['fb:x1'])
  // the birthplace is that of the app, its hemisphere that of the service
  expect(famousPlOf(listed[0]!.person).pl.split('|').slice(0, 4)).toEqual(['德国·乌尔姆', '9.99', '0.666', '1'])
  // A token of its own is never replaced by a built-in one, even when its longitude of 200 is out
  // of range.
  expect(famousPlOf(listed[1]!.person)).toEqual({ pl: '', dst: false, miss: true, badPl: true })
  expect(famousPlOf(listed[2]!.person).pl).toBe('悉尼|151.2|10|1|')
  expect(ppCoreOf(famousRec('fb:x2')!)?.gz[3]).toBe('甲午')
  // `fm` has no number, `fm9999` points past the list and `fb:none` matches no `_id`.
  expect(['fm', 'fm9999', 'fb:none'].map(famousRec)).toEqual([null, null, null])
})
