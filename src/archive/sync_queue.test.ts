// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cloud } from './ports.ts'
import { ppSetRecords } from './store.ts'
import * as queue from './sync_queue.ts'

const qcSync = vi.fn(async () => {})
const qcPushOne = vi.fn(async () => {})
const chart = (id: string) => ({ id })

// Fake timers move Date.now as well, which the ten-minute test relies on. The queue module's
// variables live on from test to test, so a run must not be left open.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  cloud.provide({ syncOn: () => true, qcSync, qcPushOne })
})
afterEach(() => vi.useRealTimers())

test('a burst of writes leads to one sync, 1.2 s after the last', () => {
  for (let i = 0; i < 10; i++) {
    ppSetRecords([])
    vi.advanceTimersByTime(100)
  }
  // The loop ends 100 ms after the tenth write, so 1099 more make 1199, one short of the delay of
  // 1200.
  vi.advanceTimersByTime(1099)
  expect(qcSync).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(qcSync).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(5000)
  expect(qcSync).toHaveBeenCalledTimes(1)
})

test('a page that is hidden does not wait', () => {
  queue.qcSyncWaiting()
  expect(qcSync).not.toHaveBeenCalled()
  queue.qcSchedule()
  queue.qcSyncWaiting()
  vi.advanceTimersByTime(5000)
  expect(qcSync).toHaveBeenCalledTimes(1)
})

test('what the sync itself writes leads to no sync, also after a write that threw', () => {
  queue.qcApply(() => ppSetRecords([]))
  expect(() =>
    queue.qcApply(() => {
      throw new Error()
    }),
  ).toThrow()
  expect(queue.qcApplying).toBe(false)
  vi.advanceTimersByTime(5000)
  expect(qcSync).not.toHaveBeenCalled()
})

test('pushes go one after another, past one that fails', async () => {
  // A promise executor runs at once, so fail already holds the reject function when the first push
  // starts.
  let fail = (_error: Error) => {}
  qcPushOne.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
  const first = queue.qcPushNow(chart('c1'))
  const second = queue.qcPushNow(chart('c2'))
  await vi.advanceTimersByTimeAsync(10)
  expect(qcPushOne).toHaveBeenCalledTimes(1)
  fail(new Error('offline'))
  // The caller of the first push still gets the error, while the queue goes on from a promise that
  // has caught it; otherwise the second would never be sent.
  await expect(first).rejects.toThrow('offline')
  await second
  expect(qcPushOne).toHaveBeenLastCalledWith(chart('c2'))
})

test('a push during a sync asks for another run instead', () => {
  expect(queue.qcRunBegin()).toBe(true)
  expect(queue.qcPushNow(chart('c1'))).toBeUndefined()
  expect(queue.qcRerun).toBe(true)
  expect(queue.qcRunBegin()).toBe(false)
  // Sets qcSyncing back; while it is true, pushes are not sent and no other run can begin.
  queue.qcRunEnd(true)
  expect(queue.qcSyncing).toBe(false)
})

test('an expired sign-in is told once in ten minutes', () => {
  document.body.innerHTML = '<div id="app-toast"></div>'
  const toast = document.getElementById('app-toast')!
  const told = () => {
    toast.textContent = ''
    queue.qcWarnAuth()
    return toast.textContent !== ''
  }
  expect([told(), told()]).toEqual([true, false])
  // 300 s are under the limit of 600 s. The next 300 s reach it exactly, and as only less than
  // 600,000 ms keeps silent, the message comes again.
  vi.advanceTimersByTime(300_000)
  expect(told()).toBe(false)
  vi.advanceTimersByTime(300_000)
  expect(told()).toBe(true)
})

test('deletions to send are taken off one by one, and bear a damaged list', () => {
  // Valid JSON that is not an array counts as an empty list.
  localStorage.setItem('qc_pending_del', '{"a":1}')
  expect(queue.qcPendingDel()).toEqual([])
  localStorage.setItem('qc_pending_del', '["c1","c2"]')
  queue.qcUnqueueDel('c1')
  expect(queue.qcPendingDel()).toEqual(['c2'])
})
