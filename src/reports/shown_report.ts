/** Which reading is on the screen. */
import type { ReportedChart } from './shown_chart.ts'

/** The name is made ready for file names. */
export interface ShownReport extends ReportedChart {
  /** The entry of My Reports that keeps it; '' when that is not known. */
  reportId: string
  /** `gen`: written for the chart on the result; `item`: opened from My Reports. */
  from: 'gen' | 'item'
}

/** Null while there is none, or none yet. */
export let shownReport: ShownReport | null = null

export function setShownReport(report: ShownReport | null): void {
  shownReport = report
}
