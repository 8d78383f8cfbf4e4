/** The chart on the result, as readings know it: taken once, so that whatever is opened meanwhile changes nothing. */
import { NAME_MAX, ppNoName } from '../archive/names.ts'
import { cut } from '../base/text.ts'
import { localDay } from '../calendar/dates.ts'
import { jqCurTerm, QW_JQ_NAMES } from '../calendar/terms.ts'
import { ppData, ppLastRender } from '../chart/result/shown_data.ts'
import { ppLastInput, ppShownId, shownFamous } from '../chart/state.ts'
import type { ReportRequest } from '../cloud/wire.ts'
import { qwPrintCleanName } from '../documents/file_names.ts'
import { qnT } from '../i18n/lang.ts'
import { qwChartKey, qwRqSnap, type ReportSnapshot } from '../reading/chart_key.ts'
import { pillarsText, type ReadingInput, readingInput } from '../reading/input.ts'
import { grownOn } from '../reading/report/parts.ts'
import { isNativeApp, nativePlatform } from '../shell/bridge.ts'
import { APP_VERSION, QW_LOCAL } from '../shell/mode.ts'
import { qwLiuNianYear } from '../shell/this_year.ts'

/** What calls about a report say of its chart. */
export type ReportedChart = Pick<ReportRequest, 'chartKey' | 'chartName' | 'recId' | 'input' | 'pillars'>

/** What the chart on the result is recognised by; null before the first one. */
export function qwRqInput(): ReportSnapshot | null {
  return ppLastInput && qwRqSnap(ppLastInput, shownFamous)
}

/** The key of the chart on the result, '' for none. */
export function shownKey(): string {
  const input = qwRqInput()
  return input ? qwChartKey(input) : ''
}

/** The saved chart on the result, '' for none. */
export const qwRqRecId = () => (shownFamous ? '' : (ppShownId ?? ''))

export function shownChart(): ReportedChart | null {
  const input = qwRqInput()
  if (!input || !ppData) return null
  const known = ppData.hu ? 3 : 4
  return {
    input,
    chartKey: qwChartKey(input),
    recId: qwRqRecId(),
    chartName: qwPrintCleanName(ppLastInput!.name),
    pillars: pillarsText({ gans: ppData.gans.slice(0, known), zhis: ppData.zhis.slice(0, known) }),
  }
}

/** What the reading of the chart on the result is written from, but for those who have the same pillars. */
export function shownReading(): ReadingInput | null {
  if (!ppData || !ppLastInput) return null
  const { gz4, gender, hu, ex, daYun } = ppData
  // charts of early versions may have longer ones, which the service refuses
  const name = cut(ppLastInput.name || ppNoName(), NAME_MAX)
  const luck = daYun.map(pillar => ({
    gz: pillar.getGanZhi(),
    startAge: pillar.getStartAge(),
    startYear: pillar.getStartYear(),
  }))
  const grown = !!ex.civ && grownOn(localDay(), ex.civ)
  const chart = { gz4, gender, hu, birthYear: ex.civ?.y ?? null, grown, luck, jieqi: termOfBirth() }
  const about = { name, showAnhe: QW_LOCAL, famousMatch: null, lang: qnT('zh', 'en') } as const
  return readingInput(chart, qwLiuNianYear(), about)
}

/** As the hemisphere of the birthplace reads it; '' for a chart without a moment. */
function termOfBirth(): string {
  if (ppLastRender?.type !== 'solar' || ppLastRender.core.legacy) return ''
  const { utcMs, south } = ppLastRender.core
  const { i } = jqCurTerm(utcMs)
  return QW_JQ_NAMES[south ? (i + 12) % 24 : i]!
}

function qwRqClient(): ReportRequest['client'] {
  if (!isNativeApp()) return 'web'
  return nativePlatform().toLowerCase() === 'ios' ? 'app-ios' : 'app-android'
}

/** The body of a call about a report. */
export function qwRqBody(
  kind: ReportRequest['kind'],
  reportType: ReportRequest['reportType'],
  chart: ReportedChart,
  fileName = '',
): ReportRequest {
  return { ...chart, kind, reportType, fileName, client: qwRqClient(), appVersion: APP_VERSION }
}

/** The version that readings are asked for with: the service knows none before this one. */
export const QW_RQ_CV = atLeast(APP_VERSION, [1, 40, 0]) ? APP_VERSION : '1.40.0'

function atLeast(version: string, least: readonly number[]): boolean {
  const parts = version.split('.').map(part => Number.parseInt(part, 10) || 0)
  const differing = least.findIndex((n, i) => (parts[i] ?? 0) !== n)
  return differing < 0 || (parts[differing] ?? 0) > least[differing]!
}
