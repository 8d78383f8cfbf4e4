// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { ppAutoNameFor, ppNextCaseName, resetCaseSeqHint, returnCaseName } from './case_names.ts'
import { writeLists } from './list_store.ts'
import { cloud } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { ppGetRecords, ppSetRecords } from './store.ts'
import { trashPut } from './trash.ts'
import { freeNameFor, ppEnsureUniqueNames } from './unique_names.ts'

/**
 * Runs the naming pass over small lists written to the happy-dom localStorage, then reads the list
 * back to see which chart kept its name and which got a number. The ids and `updatedAt` values
 * decide who comes first, so they are chosen for each case. Case numbers and the sync switch
 * outlive a single test and are set back before each one.
 */
const chart = (id: string, name?: string, updatedAt = 1): ChartRecord => ({ id, name, updatedAt, rev: 1 })
const names = () => Object.fromEntries(ppGetRecords().map(record => [record.id, record.name]))

// Without the reset, a number handed out in one test would raise the next, and the `案主 #1`
// expected in the last test would depend on order.
beforeEach(() => {
  localStorage.clear()
  resetCaseSeqHint()
  cloud.provide({ syncOn: () => false })
})

test('the older chart keeps the name', () => {
  ppSetRecords([chart('c1700000000002', '张三'), chart('c1700000000003', '张 三'), chart('c1700000000001', '张三')])
  expect(ppEnsureUniqueNames()).toBe(1)
  // `张 三` stays because a space inside a name gives it another key.
  expect(names()).toEqual({ c1700000000001: '张三', c1700000000002: '张三 2', c1700000000003: '张 三' })
  expect(ppEnsureUniqueNames()).toBe(0)
})

test('a chart just added yields, even an older one, and is numbered past names that come later', () => {
  // `taken` holds every name in the list from the start, so the yielding chart skips `张三 2` and
  // gets 3.
  ppSetRecords([chart('c1700000000009', '张三'), chart('c1700000000008', '张三 2'), chart('c1700000000001', '张三')])
  ppEnsureUniqueNames({ last: 'c1700000000001' })
  expect(names()).toMatchObject({ c1700000000009: '张三', c1700000000008: '张三 2', c1700000000001: '张三 3' })
})

test('thousands of one name are told apart in one go', () => {
  const compared = vi.spyOn(String.prototype, 'normalize')
  ppSetRecords(Array.from({ length: 2000 }, (_, i) => chart(`c${1_700_000_000_000 + i}`, '张三')))
  expect(ppEnsureUniqueNames({ quiet: true })).toBe(1999)
  // A search restarting at 2 for each chart would need about two million comparisons; the bound
  // allows 40,000 calls.
  expect(compared.mock.calls.length).toBeLessThan(20 * 2000)
  compared.mockRestore()
  expect(ppGetRecords()[1999]?.name).toBe('张三 2000')
})

test('unnamed charts and second ones of a number get the next numbers', () => {
  // A lone space has an empty key and counts as unnamed. The highest number is 3, so the second
  // `#3` becomes 4 and the blank one 5.
  ppSetRecords([chart('c1700000000001', '案主 #3'), chart('c1700000000002', '案主 #3'), chart('c1700000000003', ' ')])
  ppEnsureUniqueNames()
  expect(Object.values(names())).toEqual(['案主 #3', '案主 #4', '案主 #5'])
  expect(ppNextCaseName()).toBe('案主 #6')
})

test('with sync on, only charts just added are renamed before the next sync', () => {
  cloud.provide({ syncOn: () => true })
  ppSetRecords([chart('a', '张三'), chart('b', '张三'), chart('c', '李四'), chart('d', '李四')])
  // `b` repeats `a`, but with nothing added and no merge the pass ends before it reads the list.
  expect(ppEnsureUniqueNames()).toBe(0)
  expect(ppEnsureUniqueNames({ last: ['d'] })).toBe(1)
  expect(names()).toEqual({ a: '张三', b: '张三', c: '李四', d: '李四 2' })
  // Even an empty `merged` map stands for a finished sync and lifts the restriction, so `b` is now
  // renamed.
  expect(ppEnsureUniqueNames({ merged: new Map() })).toBe(1)
})

test('a rename is marked when nothing else had changed since the last sync', () => {
  localStorage.setItem('qc_lastsync', '500')
  ppSetRecords([chart('a', '张三', 1), chart('b', '张三', 400), chart('c', '张三', 600)])
  ppEnsureUniqueNames()
  const [, b, c] = ppGetRecords()
  // 400 is not after the last sync at 500, so the rename carries the mark, with the old time in
  // `tidyFrom`.
  expect(b).toMatchObject({ name: '张三 2', rev: 2, tidied: b!.updatedAt, tidyFrom: 400 })
  expect(c).toMatchObject({ name: '张三 3', rev: 2 })
  // 600 is after the last sync: this chart has a change of its own, which must not lose as a mere
  // rename would.
  expect(c).not.toHaveProperty('tidied')
})

test('after a merge, a rename is marked when the merge gave that version', () => {
  ppSetRecords([chart('a', '张三', 1), chart('b', '张三', 400), chart('c', '张三', 600)])
  ppEnsureUniqueNames({
    merged: new Map([
      ['b', 400],
      ['c', 500],
    ]),
  })
  // `b` still has the 400 the merge gave it; `c` has 600 instead of 500, so it changed since and
  // stays unmarked.
  expect(ppGetRecords().map(record => record.tidyFrom)).toEqual([undefined, 400, undefined])
})

test('case numbers go past the trash and what was handed out', () => {
  ppSetRecords([chart('a', '案主 #3')])
  writeLists(trashPut([chart('b', '案主 #5')], []))
  expect(ppNextCaseName()).toBe('案主 #6')
  expect(ppNextCaseName()).toBe('案主 #7')
  returnCaseName('案主 #6')
  returnCaseName('案主 #7')
  // `#6` came back while `#7` was still out and is not reused; `#7`, the latest, is.
  expect(ppNextCaseName()).toBe('案主 #7')
})

test('the same chart cast again keeps its automatic name', () => {
  const birth = { cal: 'solar', y: 1990, m: 3, d: 7 } as const
  const name = ppAutoNameFor(null, birth, '')
  expect(ppAutoNameFor({ ...birth, name }, birth, name)).toBe(name)
  expect(ppAutoNameFor({ ...birth, name }, { ...birth, d: 8 }, name)).not.toBe(name)
  expect(ppAutoNameFor({ ...birth, name: '张三' }, birth, name)).not.toBe(name)
})

test('a silent rename is told only when a name was taken', () => {
  const records = [chart('a', '张三')]
  expect(freeNameFor(' 张三', records)).toEqual({ name: '张三 2', renamed: true })
  // An empty name cannot be taken, so the new one does not count as a rename.
  expect(freeNameFor('', records)).toEqual({ name: '案主 #1', renamed: false })
})
