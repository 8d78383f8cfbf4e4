/** Readings whose chart is cast differently by now, and the way to a new one. */
import type { ChartRecord } from '../archive/record.ts'
import { seeRecord } from '../archive/store.ts'
import { ppRecPillars } from '../archive/summary.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { runTap } from '../base/run_tap.ts'
import { asRecord } from '../base/storage.ts'
import { settle } from '../chart/keep/after_paint.ts'
import { ppReplaceGuard } from '../chart/keep/leave_guard.ts'
import { chartCalls } from '../chart/ports.ts'
import { ppShownId } from '../chart/state.ts'
import type { ReportItem } from '../cloud/wire.ts'
import { inputOf } from '../engine/record_input.ts'
import { qnT } from '../i18n/lang.ts'
import { appToast } from '../shell/toast.ts'

const items = new Map<string, ReportItem>()

interface Stale {
  now: string
  was: string
  /** The saved chart, when this device has it. */
  record?: ChartRecord
}

function qwChartFixReportStale({ pillars, reportType, recId, input }: ReportItem): Stale | null {
  if (!pillars || reportType !== 'baojie') return null
  const record = seeRecord(recId)
  const sent = asRecord(input)
  if (!record && (!input || sent.famousId)) return null
  const now = guard('pillars', () => ppRecPillars(inputOf(record ?? sent)), null)?.join(' ')
  const was = pillars.trim().replace(/\s+/g, ' ')
  return now && now !== was ? { now, was, record } : null
}

/** What stands below a reading that its chart has left behind. */
export function staleHtml(item: ReportItem): Markup | false {
  const stale = item.stored && qwChartFixReportStale(item)
  if (!stale) return false
  items.set(item.id, item)
  return html`<p class="mr-stale"><span title="${stale.was} → ${stale.now}">${qnT('待更新', 'Needs update')}</span><button data-tap="qwChartFixRegen" data-id="${item.id}">${qnT('重新生成', 'Regenerate')}</button></p>`
}

/** Opens the chart of a reading and has another one written. */
export function qwChartFixRegen(id: string): void {
  const item = items.get(id)
  const record = item && qwChartFixReportStale(item)?.record
  if (!record) {
    const text = qnT(
      '原记录已不在本机，请重新排盘后再打开深度解读',
      'The original chart is no longer on this device — chart it again, then open the Deep Reading',
    )
    appToast(text, 3000)
    return
  }
  if (ppReplaceGuard(() => qwChartFixRegen(id))) return
  chartCalls.ppLoadRecord(record.id)
  if (ppShownId !== record.id) return
  // the chart is a step of its own on the way back
  settle()
  runTap('openBaojie')
}
