// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { appDialogClose } from '../shell/dialog.ts'
import { writeLists } from './list_store.ts'
import { type CloudChartRow, cloud } from './ports.ts'
import type { ChartRecord } from './record.ts'
import { ppGetRecords, ppSetRecords } from './store.ts'
import { qcGone, qcPendingDel } from './sync_queue.ts'
import { ppGetTrash, trashPut } from './trash.ts'
import { ppDelRecord, ppOpenTrash, ppRestore } from './trash_sheet.ts'

const chart = (id: string, more: Partial<ChartRecord> = {}): ChartRecord => ({
  id,
  name: id,
  updatedAt: 5,
  rev: 3,
  ...more,
})
const setTrash = (trash: ChartRecord[]) => writeLists(trashPut(trash, ppGetTrash()))
const toast = () => document.getElementById('app-toast')!.textContent
const message = () => document.getElementById('ad-msg')!.textContent
const restore = vi.fn(async (_id: string): Promise<CloudChartRow | null> => null)
const noteSeen = vi.fn()

beforeEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
  document.body.innerHTML =
    '<div id="app-dialog"><div class="ad-card"><i id="ad-corner"></i><i id="ad-title"></i><div id="ad-msg"></div><i id="ad-btns"></i></div></div><div id="app-toast"></div>'
  cloud.provide({ syncOn: () => false, restore, noteSeen })
  ppSetRecords([chart('b', { name: '张三' })])
  setTrash([chart('a', { name: '张 三 ', deletedAt: 9 }), chart('c', { name: '张三', deletedAt: 8 })])
})

test('a restored chart comes first, under a free name, as a new change', async () => {
  // The restored chart must leave the list of deletions to send, or it would still count as one
  // the cloud has to delete; x, which nobody restores, stays.
  localStorage.setItem('qc_pending_del', '["c","x"]')
  await ppRestore('c')
  expect(ppGetRecords()[0]).toMatchObject({ id: 'c', name: '张三 2', rev: 4 })
  expect(ppGetRecords()[0]).not.toHaveProperty('deletedAt')
  expect(toast()).toBe('已有同名记录，已恢复为「张三 2」')
  expect(ppGetTrash().map(record => record.id)).toEqual(['a'])
  expect(qcPendingDel()).toEqual(['x'])
  await ppRestore('c')
  expect(toast()).toBe('这条记录已在列表中')
  await ppRestore('nobody')
  expect(toast()).toBe('未找到这条记录')
})

test('a chart that cannot be stored stays in the trash', async () => {
  const storage = localStorage
  const setItem = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  // Reads still reach the real storage through the constant, as the global name now stands for the
  // stub; each write fails as if the device were full.
  vi.stubGlobal('localStorage', { getItem: (key: string) => storage.getItem(key), setItem })
  await ppRestore('c')
  vi.unstubAllGlobals()
  expect(toast()).toBe('记录没有恢复成功，请再试一次')
  expect(ppGetRecords().map(record => record.id)).toEqual(['b'])
  expect(ppGetTrash().map(record => record.id)).toEqual(['a', 'c'])
})

// The trash copy of c has rev 3. A deleted row leaves the copy's contents in place but lifts the
// revision past its own: 7 gives 8. A live row with the higher rev 7 replaces the copy and keeps
// its number. The last row has a later cupd, 20 against 5, yet its rev 2 is below 3, so the
// contents of the trash copy win.
test.each<[string, CloudChartRow | null, Partial<ChartRecord>]>([
  ['no row', null, { rev: 4, name: '张三 2' }],
  ['a deleted row', { cid: 'c', rev: 7, cupd: 70, data: { name: '李四' } }, { rev: 8, name: '张三 2' }],
  [
    'a newer live row',
    { cid: 'c', rev: 7, cupd: 70, wasLive: true, data: { name: '李四' } },
    { rev: 7, name: '李四', updatedAt: 70 },
  ],
  [
    'an older live row',
    { cid: 'c', rev: 2, cupd: 20, wasLive: true, data: { name: '李四' } },
    { rev: 3, name: '张三 2' },
  ],
])('restoring with %s in the cloud', async (_, row, record) => {
  cloud.provide({ syncOn: () => true })
  restore.mockResolvedValueOnce(row)
  await ppRestore('c')
  expect(ppGetRecords()[0]).toMatchObject(record)
})

// z is in neither local list, so the row is all there is. Its cid overrides the id within data, y
// turns from text into a number, gan is dropped as it is no list, and rev goes from 2 to 3.
test('a chart deleted on another device comes from the cloud, checked', async () => {
  cloud.provide({ syncOn: () => true })
  restore.mockResolvedValueOnce({
    cid: 'z',
    rev: 2,
    data: { id: 'other', name: '李四', y: '1990', gan: 'x', place: 5 },
  })
  await ppRestore('z')
  expect(ppGetRecords()[0]).toMatchObject({ id: 'z', name: '李四', y: 1990, rev: 3 })
  expect(ppGetRecords()[0]).not.toHaveProperty('gan')
})

test('a refusal of the cloud ends the restoring, another failure does not', async () => {
  cloud.provide({ syncOn: () => true })
  // An error with status 400 is the cloud's own answer, so its message is shown and nothing is
  // restored; after one without a status the local trash copy is restored all the same.
  restore.mockRejectedValueOnce(Object.assign(new Error('记录太多'), { status: 400 }))
  await ppRestore('c')
  expect(toast()).toBe('记录太多')
  expect(ppGetRecords().length).toBe(1)
  restore.mockRejectedValueOnce(new Error('offline'))
  await ppRestore('c')
  expect(ppGetRecords().length).toBe(2)
})

test('a sync that brings the chart while the cloud is asked does not double it', async () => {
  cloud.provide({ syncOn: () => true })
  // The mock changes the list during the wait, so ppRestore cannot rely on what it saw in the list
  // before it asked the cloud.
  restore.mockImplementationOnce(async () => {
    ppSetRecords([chart('c'), ...ppGetRecords()])
    return null
  })
  await ppRestore('c')
  expect(ppGetRecords().map(record => record.id)).toEqual(['c', 'b'])
})

test('deleting asks first, and takes the chart as it is after the answer', async () => {
  const name = '<b>x</b>'
  ppSetRecords([chart('b', { name })])
  const refused = ppDelRecord('b')
  // textContent shows the tags only if the name was escaped; put in as markup, they would vanish
  // from it.
  expect(message()).toContain(`确定删除「${name}」？`)
  appDialogClose(false)
  await refused
  expect(ppGetRecords().length).toBe(1)
  const agreed = ppDelRecord('b')
  ppSetRecords([chart('b', { name, notes: { v: 1 } })])
  appDialogClose(true)
  await agreed
  expect(ppGetRecords()).toEqual([])
  expect(ppGetTrash()[0]).toMatchObject({ id: 'b', notes: { v: 1 } })
})

test('whoever deletes learns what the full trash will not keep any longer', async () => {
  const ask = async (entries: number) => {
    // The times differ, so the limit of 100 can cut between neighbours: with 100 entries the new
    // one makes 101, and t99 falls out. Entries that share the time of the hundredth would stay.
    setTrash(Array.from({ length: entries }, (_, i) => chart(`t${i}`, { deletedAt: 1000 - i })))
    const done = ppDelRecord('b')
    const text = message()
    appDialogClose(false)
    await done
    return text
  }
  expect(await ask(99)).not.toContain('不再保留')
  expect(await ask(100)).toContain('更早删除的 1 条将不再保留')
})

test('the sheet lists what was deleted here and elsewhere, the latest first', async () => {
  cloud.provide({
    syncOn: () => true,
    listDeleted: async () => [
      { cid: 'c', cupd: 20, data: {} },
      { cid: 'z', cupd: 10, data: { name: '李四' } },
      { cid: 'y', cupd: 30, data: 'broken' },
    ],
  })
  void ppOpenTrash()
  await vi.waitFor(() => expect(message()).toContain('李四'))
  const rows = Array.from(document.querySelectorAll<HTMLElement>('[data-tap="ppRestore"]'), el => el.dataset.id)
  // c was deleted at 8 here but has 20 in the cloud, which puts it before z with 10 and a with 9.
  // y is left out, as its data is a mere string.
  expect(rows).toEqual(['c', 'z', 'a'])
  expect(message()!.match(/云端有存/g)?.length).toBe(2)
  appDialogClose(false)

  cloud.provide({ listDeleted: () => Promise.reject(new Error('offline')) })
  setTrash([])
  void ppOpenTrash()
  await vi.waitFor(() => expect(message()).toBe('回收站是空的。云端回收站暂时拉不到，请稍后再试。'))
})

test('somebody else who has signed in meanwhile does not see what was deleted', async () => {
  const listDeleted = async () => {
    localStorage.setItem('qc_auth', JSON.stringify({ token: 't', user: { id: 'other' } }))
    return []
  }
  cloud.provide({ syncOn: () => true, listDeleted })
  // When the user has changed during the request, no dialog opens, which is why this call can be
  // awaited without closing one.
  await ppOpenTrash()
  expect(message()).toBe('')
})

test('a chart that has come back while the trash was being emptied stays', async () => {
  // Needs a signed-in user, since gonePut stores nothing for guests.
  localStorage.setItem('qc_auth', JSON.stringify({ token: 't', user: { id: 'u1' } }))
  ppSetRecords([chart('b')])
  setTrash([chart('a'), chart('c')])
  const done = ppOpenTrash()
  await vi.waitFor(() => expect(message()).toContain('恢复'))
  // in another tab
  ppSetRecords([chart('b'), chart('c')])
  appDialogClose(true)
  await vi.waitFor(() => expect(message()).toContain('彻底删除'))
  appDialogClose(true)
  await done
  // Both leave the trash, but only a is noted for removal from the cloud: c is among the records
  // again by then, and forget passes over such ids.
  expect([ppGetTrash(), qcGone()]).toEqual([[], ['a']])
})
