/** The running number of charts that are saved without a name: 案主 #1, 案主 #2 … */
import type { ChartInput } from '../engine/chart_input.ts'
import { ppCaseMax, ppCaseNo, ppCasePrefix } from './names.ts'
import type { ChartRecord } from './record.ts'
import { ppSameInput } from './same_chart.ts'
import { ppGetRecords } from './store.ts'
import { ppGetTrash } from './trash.ts'

/** The highest number handed out since the page was loaded, so that numbers rise also after charts are deleted. */
export let ppCaseSeqHint = 0
/** The automatic name of the present chart; empty when it has another name. */
export let ppAutoName = ''

/** The next automatic name: one above every number in the store, in `records` and in the trash. */
export function ppNextCaseName(records: readonly ChartRecord[] = []): string {
  ppCaseSeqHint = Math.max(ppCaseSeqHint, ppCaseMax(ppGetRecords()), ppCaseMax(records), ppCaseMax(ppGetTrash())) + 1
  return ppCasePrefix() + ppCaseSeqHint
}

/** The automatic name of a new chart; the same one again when `previous` bears it and holds the same birth data. */
export function ppAutoNameFor(previous: ChartInput | null, input: ChartInput): string {
  const again = ppAutoName !== '' && previous?.name === ppAutoName && ppSameInput(previous, input)
  return again ? ppAutoName : setAutoName(ppNextCaseName())
}

/** Notes which automatic name the present chart bears; the empty text for none. */
export function setAutoName(name: string): string {
  ppAutoName = name
  return name
}

/** The chart that took the last automatic name turned out to be saved already: its number is handed out again. */
export function returnAutoName(): void {
  if (ppAutoName && ppCaseNo(ppAutoName) === ppCaseSeqHint) ppCaseSeqHint--
  ppAutoName = ''
}

/** Numbers up to this one are in use. */
export function raiseCaseSeq(number: number): void {
  ppCaseSeqHint = Math.max(ppCaseSeqHint, number)
}

/** Another user's records count from now on. */
export function resetCaseSeq(): void {
  ppCaseSeqHint = 0
}
