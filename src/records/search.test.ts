/*
 * Checks which of three charts a typed query, a pillar or a set of filters lets through. Each
 * table row filters the same list and compares the result, order included. The charts are shared
 * by all tests and never changed, since the finder remembers what it worked out for a record.
 */
import { expect, test, vi } from 'vitest'
import type { ChartRecord } from '../archive/record.ts'
import { loadPinyin } from '../i18n/pinyin.ts'
import { recFilter } from './filters.ts'
import { type Pillar, recFinder, recQueryOf } from './search.ts'

const base = { cal: 'solar', y: 2000, m: 1, d: 1, h: 12, mi: 0, place: '杭州|120.15|8|0|Asia/Shanghai' } as const
/** 己卯 丙子 戊午 戊午 */
const zhang: ChartRecord = { ...base, id: 'c1', name: '张三', rel: '朋友', rels: ['朋友', '同事'], fav: true }
/**
 * The unknown hour leaves a "—" in the hour pillar, which can be searched for. The name tries ü
 * typed as v, a surname with its own reading, and a capital with an accent.
 */
const noHour: ChartRecord = { ...base, id: 'c2', name: '吕曾 Émile', hu: true, notes: { v: 1, ren: { job: '木匠' } } }
/**
 * A name that is a number and a month that does not exist must not make the search throw. The "8"
 * is still found, but "—" does not find this record.
 */
const broken = { id: 'c3', name: 8, y: 2000, m: 13, d: 1, rel: '家人' } as unknown as ChartRecord
const all = [zhang, noHour, broken]

test('before the pinyin is there, names are found as they stand', async () => {
  // Gives a copy of the modules whose pinyin table is still empty. The same finder must succeed
  // after loading, so words gathered without the table must not be kept.
  vi.resetModules()
  const fresh = (await import('./search.ts')).recFinder
  expect([fresh('张')(zhang), fresh('zs')(zhang)]).toEqual([true, false])
  await (await import('../i18n/pinyin.ts')).loadPinyin()
  expect(fresh('zs')(zhang)).toBe(true)
  await loadPinyin()
})

test.each<[typed: string, found: ChartRecord[], pillar?: Pillar]>([
  ['', all],
  [' ZhangSan ', [zhang]],
  ['angs', [zhang]],
  ['zhang san', [zhang]],
  ['z s', [zhang]],
  ['san zhang', []],
  ['lv', [noHour]],
  ['ceng', [noHour]],
  ['zeng', []],
  ['ÉMILE', [noHour]],
  ['同', [zhang]],
  ['friend', []],
  ['木匠', [noHour]],
  ['8', [broken]],
  // pillars, also across two of them, but not from the last back to the first
  ['丙子', [zhang, noHour]],
  ['子戊', [zhang, noHour]],
  ['己卯 丙子 戊午 戊午', [zhang]],
  ['午己卯', []],
  ['—', [noHour]],
  // in one pillar nothing else counts
  ['戊午', [zhang], '时'],
  ['戊午', [], '年'],
  ['子戊', [], '月'],
  ['张', [], '日'],
  ['—', [noHour], '时'],
])('%j finds %#', async (typed, found, pillar) => {
  await loadPinyin()
  // "子戊" runs from the month 丙子 into the day 戊午 once blanks are gone; within the month alone it
  // finds nothing.
  expect(all.filter(recFinder(recQueryOf(typed), pillar))).toEqual(found)
})

test.each([
  [[], ['朋友', '家人'], [zhang, broken]],
  [['notes'], [], [noHour]],
  [['nopl'], [], [broken]],
  [['nohu'], [], [noHour, broken]],
  [['fav', 'notes'], [], []],
  [['fav'], ['同事'], [zhang]],
])('of the filters %j all must hold, of the tags %j one', (show, rel, found) => {
  expect(all.filter(recFilter({ show, rel }))).toEqual(found)
})
