/** Which reading is on the screen. */

export interface ShownReport {
  /** The entry of My Reports that keeps it; '' when that is not known. */
  reportId: string
  chartKey: string
  /** Made ready for file names. */
  chartName: string
  pillars: string
  /** `gen`: written for the chart on the result; `item`: opened from My Reports. */
  from: 'gen' | 'item'
}

/** Null while there is none, or none yet. */
export let shownReport: ShownReport | null = null

export function setShownReport(report: ShownReport | null): void {
  shownReport = report
}
