// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { local } from '../../base/storage.ts'
import { qwNsKey } from '../../cloud/keys.ts'
import { QC } from '../../cloud/qc.ts'
import { chartSettings, qwTstOn } from '../../engine/birth_chart.ts'
import { changedText, qwTstAt, qwTstSet, qwTstSync, switchedText } from './time_basis.ts'

const setPrefs = vi.fn(async (_patch: unknown) => true)
/**
 * Overwrites two methods on the shared QC object and nothing puts them back, so a test that syncs
 * has to call this first.
 */
const accountHolds = (prefs: object | null, set: (patch: object) => Promise<unknown> = setPrefs) =>
  Object.assign(QC, { prefs: () => prefs, setPrefs: set })
const toast = () => document.getElementById('app-toast')!.textContent

beforeEach(() => {
  localStorage.clear()
  localStorage.setItem('qc_auth', JSON.stringify({ token: 't', user: { id: 'u1' } }))
  document.body.innerHTML = '<div id="app-toast"></div><button data-k="qw_tst"></button><p id="pp-tst-say"></p>'
  chartSettings.provide({ read: key => local.read(qwNsKey(key)) })
  setPrefs.mockClear()
})

/**
 * Goes past qwTstSet, so no toast appears and no delayed sync is started.
 */
const store = (on: string, at: number) => {
  localStorage.setItem('qw_tst@u1', on)
  localStorage.setItem('qw_tst_at@u1', String(at))
}

test('the later change wins, silently', async () => {
  accountHolds({ tst: { on: false, at: 2000 } })
  store('1', 1000)
  await qwTstSync()
  expect([qwTstOn(), qwTstAt(), toast()]).toEqual([false, 2000, ''])
  expect(setPrefs).not.toHaveBeenCalled()
  expect(document.querySelector('button')!.getAttribute('aria-checked')).toBe('false')
  expect(document.getElementById('pp-tst-say')!.textContent).toBe('按出生地钟表时间排盘')

  // The stubbed account still answers 2000, so the device's 3000 is now the later change and is
  // sent.
  store('1', 3000)
  await qwTstSync()
  expect(setPrefs.mock.calls).toEqual([[{ tst: { on: true, at: 3000 } }]])

  // Equal times fall through both branches of meet(): nothing is taken over, and the count of
  // calls stays at 1.
  store('1', 2000)
  await qwTstSync()
  expect([qwTstOn(), setPrefs.mock.calls.length]).toEqual([true, 1])
})

// The first sync reaches the slow call before it yields, so answers[0] exists at once. The other
// two find it busy and only set one flag, which makes one further run, not two. That run is
// awaited inside the first promise, so awaiting it covers both.
test('a request during a sync runs it once more; an unusable answer does no harm', async () => {
  const answers: (() => void)[] = []
  const slow = vi.fn(() => new Promise<void>(done => answers.push(done)))
  accountHolds({ tst: 'damaged' }, slow)
  store('0', 5000)
  const first = qwTstSync()
  void qwTstSync()
  void qwTstSync()
  answers[0]!()
  await vi.waitFor(() => expect(slow).toHaveBeenCalledTimes(2))
  answers[1]!()
  await first
  expect(slow).toHaveBeenCalledTimes(2)
})

test('two quick changes are sent once, each later than every one before', async () => {
  vi.useFakeTimers({ now: 1000 })
  accountHolds(null)
  // stamped while the device's clock was ahead
  store('1', 9000)
  // The stored time outranks the clock: max(1000, 9000 + 1) gives 9001, and the next change gives
  // 9002. The second change also restarts the 600 ms timer, so 700 ms later only the last state is
  // sent.
  qwTstSet(false)
  expect(toast()).toBe('已改为按钟表时间排盘')
  qwTstSet(true)
  await vi.advanceTimersByTimeAsync(700)
  vi.useRealTimers()
  expect(setPrefs.mock.calls).toEqual([[{ tst: { on: true, at: 9002 } }]])
})

test('a full storage changes nothing, and says so', () => {
  store('1', 1000)
  const storage = localStorage
  const getItem = (key: string) => storage.getItem(key)
  // there is room for the first of the two values
  const setItem = (key: string, value: string) => {
    // The setting itself is already written as 0 when its time fails, so qwTstWrite has to put the
    // earlier 1 back.
    if (key.includes('_at')) throw new DOMException('full', 'QuotaExceededError')
    storage.setItem(key, value)
  }
  vi.stubGlobal('localStorage', { getItem, setItem })
  expect(qwTstSet(false)).toBe(false)
  vi.unstubAllGlobals()
  expect([qwTstOn(), qwTstAt(), toast()]).toEqual([true, 1000, '本机存储已满，设置没有保存'])
})

test('what the user is told', () => {
  expect(changedText(false, 2)).toBe('已改为按钟表时间排盘；单独设置过的 2 张时间局不受影响')
  const before = ['己卯', '丙子', '戊午', '戊午']
  // Day and hour differ (戊午 to 己未, 戊午 to 甲子), while year and month match and go unnamed.
  expect(switchedText('clock', before, ['己卯', '丙子', '己未', '甲子'])).toBe(
    '本盘已改为按钟表时间排盘 · 日柱、时柱有变化',
  )
  expect(switchedText('solar', before, before)).toBe('本盘已改为按真太阳时排盘 · 四柱未变')
})
