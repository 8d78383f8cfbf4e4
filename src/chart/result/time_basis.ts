/**
 * True solar time or clock time: the user's setting for all charts, its meeting with the account's copy, and the switch
 * that puts a single chart on the other basis.
 */
import { changeRecord } from '../../archive/change.ts'
import { ppGetRecords } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { guard, runSteps } from '../../base/guard.ts'
import { asRecord, local } from '../../base/storage.ts'
import { undecided } from '../../cloud/brought.ts'
import { qwNsKey } from '../../cloud/keys.ts'
import { QC } from '../../cloud/qc.ts'
import { ppTstIsGz, ppTstPinOf, qwTstOn } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { QW_APP } from '../../shell/mode.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { ppTstSync } from '../form/preview.ts'
import { chartCalls } from '../ports.ts'
import { changeShown, chartFor, ppFamousView, ppLastInput } from '../state.ts'
import { boundId, ppInfoOn, ppInfoToggle } from './header.ts'
import { renderPaiPan } from './result.ts'
import { ppLastRender } from './shown_data.ts'
import { slots } from './slots.ts'

// ---- The setting ----

const KEY = 'qw_tst'
const KEY_AT = 'qw_tst_at'

/** The value that the screens were last made for. */
let qwTstShown: boolean | null = null

/** When the setting was last changed, in ms; 0 for never. */
export function qwTstAt(): number {
  return Number(local.read(qwNsKey(KEY_AT))) || 0
}

/** Stores the setting and the time of its change; false, and nothing changed, when the device cannot. */
function qwTstWrite(on: boolean, at: number): boolean {
  const key = qwNsKey(KEY)
  const before = local.read(key)
  if (local.write(key, on ? '1' : '0') && local.write(qwNsKey(KEY_AT), String(at))) return true
  if (before === null) local.remove(key)
  else local.write(key, before)
  return false
}

/** Changes the setting. With `at` the change comes from the account and is neither told nor sent back. */
export function qwTstSet(on: boolean, { at }: { at?: number } = {}): boolean {
  const before = qwTstOn()
  // a clock that was put back must not make this change look older than the last one
  const stored = qwTstWrite(on, at ?? Math.max(Date.now(), qwTstAt() + 1))
  if (!stored && at === undefined) {
    appToast(qnT('本机存储已满，设置没有保存', 'Local storage is full; the setting was not saved'))
  }
  if (qwTstOn() !== before || (stored && on !== qwTstShown)) qwTstApply()
  else qwTstPaint()
  if (!stored) return false
  if (at === undefined) {
    appToast(changedText(on, ppGetRecords().filter(record => !ppTstIsGz(record) && ppTstPinOf(record)).length))
    qwTstPushSoon()
  }
  return true
}

/** What the user is told; `pinned` charts keep their own basis. */
export function changedText(on: boolean, pinned: number): string {
  const done = on
    ? qnT('已改为按真太阳时排盘', 'Now charting by true solar time')
    : qnT('已改为按钟表时间排盘', 'Now charting by clock time')
  if (!pinned) return done
  const kept =
    pinned > 1 ? 'charts set individually keep their own settings' : 'chart set individually keeps its own setting'
  return done + qnT(`；单独设置过的 ${pinned} 张时间局不受影响`, `; ${pinned} ${kept}`)
}

/** Lets the screens follow when another user's setting holds now. */
export function qwTstNsCheck(): void {
  const on = qwTstOn()
  if (qwTstShown !== null && qwTstShown !== on) qwTstApply()
  else {
    qwTstShown = on
    qwTstPaint()
  }
}

/** Brings everything that depends on the setting up to date. */
function qwTstApply(): void {
  qwTstShown = qwTstOn()
  runSteps([
    ['time basis texts', qwTstPaint],
    ['form time', ppTstSync],
    ['result', qwTstRedrawResult],
    ['records', () => activeScreen() === 'screen-records' && redraw.renderRecords()],
    ['recent charts', () => activeScreen() === 'screen-paipan' && redraw.renderPaipanRecent()],
    ['birth times', chartCalls.ppReverseLookup],
    ['reports', () => activeScreen() === 'screen-myreports' && slots.qwMyReportsLoad()],
  ])
}

// ---- Texts that follow the setting ----

interface BasisText {
  where: string
  /** By true solar time, and by clock time. */
  s: string
  c: string
}

const HOUR_UNKNOWN =
  '※ 时辰未知：在出生时间滚轮里勾选后只排年、月、日柱，日柱按出生地当天的日历日期取（真太阳时 23:00 换日不适用），时柱相关内容不出，五行只计六字。'

const QW_TST_TX: readonly BasisText[] = [
  { where: '#pp-tst-say', s: '统一按出生地真太阳时排盘', c: '按出生地钟表时间排盘' },
  {
    where: '#pp-pl-lab',
    s: '出生地（必填 · 省 → 市 → 区县，用于真太阳时 / 时区校准）',
    c: '出生地（必填 · 省 → 市 → 区县，用于时区 / 夏令时校准）',
  },
  {
    where: '#pp-tst-m1',
    s: '※ 选出生地后，按当地经度 + 时区换算「真太阳时」排盘；海外城市自动套用其时区。',
    c: '※ 已关闭「采用真太阳时」：日柱、时柱按出生地钟表时间（夏令时按标准时）排，年柱、月柱仍按节气交接的实际时刻；海外城市自动套用其时区。',
  },
  {
    where: '#screen-paipan .pp-hu-help',
    s: HOUR_UNKNOWN,
    c: HOUR_UNKNOWN.replace('（真太阳时 23:00', '（23:00'),
  },
  { where: '#pp-place-req', s: '请选择出生地（真太阳时需要经度）', c: '请选择出生地（用于确定时区与夏令时）' },
  {
    where: '#qw-splash .sp-tst',
    s: QW_APP ? '默认按出生地真太阳时，可在「我的」里关闭' : '默认按出生地真太阳时，可在首页底部设置里关闭',
    c: QW_APP ? '当前按出生地钟表时间排盘，可在「我的」里改回' : '当前按出生地钟表时间排盘，可在首页底部设置里改回',
  },
]

/** Sets the switches of this setting, and the texts that follow it. */
export function qwTstPaint(): void {
  const on = qwTstOn()
  for (const button of all('#home-tst-tg, [data-k="qw_tst"]')) {
    button.classList.toggle('on', on)
    button.setAttribute('aria-checked', String(on))
  }
  const form = on ? 's' : 'c'
  for (const text of QW_TST_TX) {
    for (const el of all(text.where)) {
      // a text that stands already has been put into the page's language since
      if (el.dataset.tsm === form) continue
      el.dataset.tsm = form
      el.textContent = text[form]
    }
  }
}

// ---- The account's copy ----

let timer = 0
let busy = false
let again = false

/** Sends the setting once no further change has come for a moment. */
function qwTstPushSoon(): void {
  clearTimeout(timer)
  timer = window.setTimeout(() => void qwTstSync(), 600)
}

/** Brings this device and the signed-in account together: the later change wins. Never fails. */
export async function qwTstSync(): Promise<void> {
  guard('time basis', qwTstNsCheck)
  if (busy) {
    again = true
    return
  }
  busy = true
  try {
    await meet()
  } catch {
    // the next sync tries again
  }
  busy = false
  if (!again) return
  again = false
  await qwTstSync()
}

async function meet(): Promise<void> {
  if (!QC.user()) return
  const { on, at } = asRecord(QC.prefs()?.tst)
  const there = typeof at === 'number' && Number.isFinite(at) ? at : 0
  const here = qwTstAt()
  if (typeof on === 'boolean' && there > here) qwTstSet(on, { at: there })
  // until the user has answered, it may be what a guest has chosen
  else if (here > there && !undecided()) await QC.setPrefs({ tst: { on: qwTstOn(), at: here } })
}

// ---- The chart on screen ----

/** Casts the chart on screen again, by the time basis that holds for it now; false when there is none to cast. */
function qwTstRedrawResult(): boolean {
  const state = ppLastRender
  const input = ppLastInput
  if (!byId('pp-result')?.firstChild || state?.type !== 'solar' || ppFamousView || !input) return false
  const chart = chartFor(input)
  if (!chart) return false
  const shown = activeScreen() === 'screen-paipan-result'
  const [top, info] = [window.pageYOffset, ppInfoOn()]
  let { place } = chart
  if (place && state.place?.est) place = { ...place, est: state.place.est }
  // a chart without a place may have been given a name for where the device was
  if (place && state.place && !input.place) place = { ...place, name: state.place.name }
  renderPaiPan({ ...chart, place })
  if (info) ppInfoToggle(true)
  if (shown) window.scrollTo(0, top)
  return true
}

/** Puts the chart on screen on the other time basis; a saved record keeps that at once. */
function ppTstChartToggle(): void {
  const state = ppLastRender
  const input = ppLastInput
  if (!input || state?.type !== 'solar' || ppFamousView) return
  if (ppTstIsGz(input)) {
    appToast(
      qnT(
        '按四柱反推的时间局固定在反推时的口径，要换口径请重新反推',
        'Charts found from the four pillars keep the setting used at that time; search again to change it',
      ),
    )
    return
  }
  const before = state.core.gz
  const basis = state.core.tstMode === 'clock' ? 'solar' : 'clock'
  const pin = basis === (qwTstOn() ? 'solar' : 'clock') ? undefined : basis
  changeShown({ ppLastInput: pinned(input, pin) })
  if (!qwTstRedrawResult()) {
    changeShown({ ppLastInput: input })
    return
  }
  const now = ppLastRender?.type === 'solar' ? ppLastRender.core.gz : before
  const message = switchedText(basis, before, input.hu ? now.slice(0, 3) : now)
  const id = boundId()
  if (!id) {
    appToast(message + qnT('，点「保存」存入记录', ' · tap Save to keep it'))
    return
  }
  const stored = changeRecord(id, record => pinned(record, pin))
  if (stored) chartCalls.ppShownSync()
  chartCalls.ppDirtyEval()
  if (stored) appToast(message)
}

function pinned<T extends ChartInput>({ tstMode: _, ...input }: T, tstMode: ChartInput['tstMode']): T {
  return (tstMode ? { ...input, tstMode } : input) as T
}

const NAMES = [
  ['年柱', 'year'],
  ['月柱', 'month'],
  ['日柱', 'day'],
  ['时柱', 'hour'],
] as const

/** Tells on which basis a chart stands now and which of its pillars that has changed. */
export function switchedText(basis: 'clock' | 'solar', before: readonly string[], now: readonly string[]): string {
  const done =
    basis === 'clock'
      ? qnT('本盘已改为按钟表时间排盘', 'This chart now uses clock time')
      : qnT('本盘已改为按真太阳时排盘', 'This chart now uses true solar time')
  const changed = NAMES.filter((_, i) => now[i] !== undefined && now[i] !== before[i])
  if (!changed.length) return done + qnT(' · 四柱未变', ' · pillars unchanged')
  const names = changed.map(([zh, en]) => qnT(zh, en)).join(qnT('、', ', '))
  return `${done} · ${names}${qnEn() ? ` pillar${changed.length > 1 ? 's' : ''} changed` : '有变化'}`
}

actions('tap', {
  qwTstToggle: () => qwTstSet(!qwTstOn()),
  ppTstChartToggle,
})
