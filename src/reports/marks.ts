/** Which saved charts have a deep reading: known from the list of reports, and from what this device has made since. */
import type { ChartRecord } from '../archive/record.ts'
import { seeRecord } from '../archive/store.ts'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { asRecord, local } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'
import { qnT } from '../i18n/lang.ts'
import { qwChartKey, qwRqSnap } from '../reading/chart_key.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { heardOf } from './known_readings.ts'
import { refreshEntry } from './services.ts'
import { qwRqRecId, shownKey } from './shown_chart.ts'

export interface ReportMark {
  /** How many readings were made. */
  n: number
  /** The key of the chart when the last one was. */
  ck: string
  at: string
}

const AGAIN_AFTER = 600_000
const LOOKED_AT = 200

const qwRqMarksKey = () => `qw_rq_marks_${QC.user()?.id ?? '-'}`

let kept: { key: string; text: string | null; marks: Record<string, ReportMark> } | undefined

/** By the id of the saved chart. Lists ask for each of their rows, so a text is parsed once. */
function qwRqMarks(): Record<string, ReportMark> {
  const [key, text] = [qwRqMarksKey(), local.read(qwRqMarksKey())]
  if (kept?.key !== key || kept.text !== text) {
    kept = { key, text, marks: asRecord(asRecord(local.readJson(key)).r) as Record<string, ReportMark> }
  }
  return kept.marks
}

function save(marks: Record<string, ReportMark>): void {
  local.writeJson(qwRqMarksKey(), { r: marks })
}

/** A reading of a saved chart was made, and perhaps kept. */
export function qwRqMark(id: string, chartKey: string, stored: boolean): void {
  if (!id) return
  const n = qwRqMarks()[id]?.n ?? 0
  save({ ...qwRqMarks(), [id]: { n: stored || !n ? n + 1 : n, ck: chartKey, at: new Date().toISOString() } })
  qwRqBadgesRefresh()
}

/** What lists and badges say of a saved chart; null when there is no reading. */
export function reportMark(record: ChartRecord, chartKey?: string): { count: number; changed: boolean } | null {
  const { n = 0, ck = '' } = asRecord(qwRqMarks()[record.id]) as Partial<ReportMark>
  if (!n) return null
  const changed = guard('report mark', () => ck !== '' && (chartKey ?? qwChartKey(qwRqSnap(record))) !== ck, false)
  return { count: n, changed }
}

/** The badge of a saved chart; '' without a reading. */
function qwRqRecBadge(record: ChartRecord, chartKey?: string): Markup | '' {
  const mark = reportMark(record, chartKey)
  if (!mark) return ''
  const { count, changed } = mark
  const text = [
    qnT('已出报告', 'Exported'),
    count > 1 ? ` ×${count}` : '',
    changed ? qnT(' · 信息已改', ' · details changed') : '',
  ]
  return html`<span class="gtag rq-mk${changed && ' chg'}" id="pp-rq-mk">${text}</span>`
}

/** Puts the badge of the chart on the result under its name. */
export function qwRqHeadBadge(): void {
  byId('pp-rq-mk')?.remove()
  const id = qwRqRecId()
  const record = seeRecord(id)
  const badge = record && qwRqRecBadge(record, shownKey())
  if (badge) document.querySelector('#pp-result .hd-title p')?.insertAdjacentHTML('beforeend', String(badge))
}

function qwRqBadgesRefresh(): void {
  if (activeScreen() === 'screen-records') guard('records', redraw.renderRecords)
  guard('report badge', qwRqHeadBadge)
}

const calls = loadOnce(() => import('../cloud/reports.ts'))
/** When the list was last asked for, and for whom. */
let pulled = { at: 0, key: '' }

/** Reads the marks from the list of reports, not more often than every ten minutes. */
export async function qwRqMarksPull(force = false): Promise<void> {
  const key = qwRqMarksKey()
  const recent = pulled.key === key && Date.now() - pulled.at < AGAIN_AFTER
  if (!QC.base || !QC.loggedIn() || (recent && !force)) return
  pulled = { at: Date.now(), key }
  try {
    const { myReportList } = await calls()
    const wanted = `reportType = 'baojie' && recId != '' && (kind = 'export' || (kind = 'generate' && stored = true))`
    const { items } = await myReportList(1, LOOKED_AT, wanted)
    // somebody else may be signed in by now
    if (qwRqMarksKey() !== key) return
    heardOf(items.filter(({ stored, chartKey }) => stored && chartKey))
    refreshEntry()
    const marks = marksOf(items)
    if (JSON.stringify(marks) === JSON.stringify(qwRqMarks())) return
    save(marks)
    qwRqBadgesRefresh()
  } catch {
    pulled = { at: 0, key: '' }
  }
}

type Entry = { recId: string; chartKey: string; created: string; stored: boolean }

/** Of entries in any order. A chart that was only exported counts as one reading. */
function marksOf(entries: readonly Entry[]): Record<string, ReportMark> {
  const marks: Record<string, ReportMark> = {}
  for (const { recId, chartKey, created, stored } of entries) {
    const mark = (marks[recId] ??= { n: 0, ck: '', at: '' })
    if (stored) mark.n++
    if (created > mark.at) Object.assign(mark, { at: created, ck: chartKey || '' })
  }
  for (const mark of Object.values(marks)) mark.n ||= 1
  return marks
}
