/** The running number of charts that are saved without a name: 案主 #1, 案主 #2 … */
import type { ChartInput } from '../engine/chart_input.ts'
import { ppCaseMax, ppCaseNo, ppCasePrefix } from './names.ts'
import type { ChartRecord } from './record.ts'
import { ppSameInput } from './same_chart.ts'
import { ppGetRecords } from './store.ts'
import { ppGetTrash } from './trash.ts'

/** The highest number handed out since the page was loaded, so that numbers rise also after charts are deleted. */
let ppCaseSeqHint = 0

/** The next automatic name: one above every number in the store, in `records` and in the trash. */
export function ppNextCaseName(records: readonly ChartRecord[] = []): string {
  raiseCaseSeqHint(Math.max(...[ppGetRecords(), records, ppGetTrash()].map(ppCaseMax)))
  return ppCasePrefix() + ++ppCaseSeqHint
}

/**
 * The automatic name of a new chart. `given` is the one that was handed out last (the caller keeps it, empty for none):
 * it stays when the previous chart bears it and holds the same birth data.
 */
export function ppAutoNameFor(previous: ChartInput | null, input: ChartInput, given: string): string {
  return given && previous?.name === given && ppSameInput(previous, input) ? given : ppNextCaseName()
}

/** The chart that took this automatic name was saved already: the number is free again when it was the last one. */
export function returnCaseName(name: string): void {
  if (ppCaseSeqHint > 0 && ppCaseNo(name) === ppCaseSeqHint) ppCaseSeqHint--
}

/** Numbers up to this one are in use. */
export function raiseCaseSeqHint(number: number): void {
  ppCaseSeqHint = Math.max(ppCaseSeqHint, number)
}

/** Another user's records count from now on. */
export function resetCaseSeqHint(): void {
  ppCaseSeqHint = 0
}
