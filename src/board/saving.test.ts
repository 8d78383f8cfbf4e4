// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { cmbChange } from '../archive/combos.ts'
import { type BoardPerson, boardPersonInOrder } from './person.ts'
import { dbFollowSaved, dbLoad, dbSaveNow, dbSaveSoon, savedBoards } from './saving.ts'
import { DB, newBoard } from './state.ts'

/**
 * Checks when a board saves itself as a new record and when it replaces one, by filling DB, saving
 * and reading the list back. Each test starts with empty storage and a stopped clock, so a save
 * that waits for its second runs only when something settles it. Compared are name, revision and
 * cursor, the board saved last in front.
 */
const gz = ['庚辰', '丁亥', '甲戌', '戊辰']
/**
 * Everybody has the same pillars, so in a signature only the rid tells them apart.
 */
const person = (name: string): BoardPerson => boardPersonInOrder({ rid: `c${name}`, name, gender: 1, gz, by: 1940 })
const put = (names: string, more: Partial<typeof DB> = {}) => newBoard({ people: Array.from(names, person), ...more })
const saved = () => savedBoards().map(({ name, rev, cursor }) => `${name}/${rev}/${cursor}`)

/** Somebody joins from a list. */
function gather(name: string): void {
  DB.people.push(person(name))
  dbSaveNow(true)
}

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  put('', { cursor: 2000 })
})

test('another year is no change of the board, another order is', () => {
  put('甲乙', { cursor: 2000 })
  dbSaveNow()
  DB.cursor = 2031
  dbSaveNow()
  expect(saved()).toEqual(['甲 · 乙/1/2031'])
  // The signature sorts its keys, so the same board is found; its list of people differs, which
  // makes revision 2.
  DB.people.reverse()
  dbSaveNow()
  expect(saved()).toEqual(['乙 · 甲/2/2031'])
})

test('who leaves makes another board, and the former one stays', () => {
  put('甲乙丙', { cursor: 2000 })
  dbSaveNow()
  DB.people.pop()
  dbSaveNow()
  DB.people.pop()
  dbSaveNow()
  expect(saved()).toEqual(['甲 · 乙/1/2000', '甲 · 乙 · 丙/1/2000'])
})

test('people who are gathered share one board that grows, until it has a name of its own', () => {
  put('', { tray: true, cursor: 2000 })
  gather('甲')
  expect(saved()).toEqual([])
  gather('乙')
  gather('丙')
  expect(saved()).toEqual(['甲 · 乙 · 丙/2/2000'])
  // A named board grows no more: 丁 leads to a new record of revision 1, and 老友 keeps its 2.
  cmbChange('db', ([board]) => [{ ...board!, name: '老友', named: 1 }])
  gather('丁')
  expect(saved()).toEqual(['甲 · 乙 · 丙 · 丁/1/2000', '老友/2/2000'])
})

test('a gathered set that was saved before does not make that board grow', () => {
  put('甲乙', { cursor: 2000 })
  dbSaveNow()
  put('', { tray: true, cursor: 2000 })
  // At 乙 the saved signature matches, so trayRec stays unset and 丙 finds no board to extend.
  for (const name of '甲乙丙') gather(name)
  expect(saved()).toEqual(['甲 · 乙 · 丙/1/2000', '甲 · 乙/1/2000'])
})

test('what was changed in the last second is saved before another board comes', () => {
  put('甲乙', { cursor: 2000 })
  dbSaveNow()
  const [first] = savedBoards()
  DB.people.push(person('丙'))
  dbSaveSoon()
  // dbLoad settles first; otherwise 丙 would be replaced while the timer still waits.
  dbLoad(first!)
  expect(saved()[0]).toBe('甲 · 乙 · 丙/1/2000')
})

test('a board that is deleted elsewhere leaves the screen, one that was joined with another stays', () => {
  put('甲乙', { cursor: 2000 })
  dbSaveNow()
  DB.trayRec = DB.recId
  cmbChange('db', ([board]) => [{ ...board!, id: 'd-joined' }])
  expect(dbFollowSaved()).toBe(false)
  expect([DB.recId, DB.trayRec, DB.people.length]).toEqual(['d-joined', 'd-joined', 2])
  cmbChange('db', () => [])
  expect(dbFollowSaved()).toBe(true)
  expect(DB.people).toEqual([])
})
