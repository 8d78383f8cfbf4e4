/** The way back to a chart: each step to one of the result's screens leads to the chart that was there. */
import { seeRecord } from '../../archive/store.ts'
import { ownerNow } from '../../cloud/keys.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { inputOf } from '../../engine/record_input.ts'
import type { Showing, Shown } from '../../shell/back_stack.ts'
import { qwFormDirty } from '../../shell/form_baseline.ts'
import { chartCalls } from '../ports.ts'
import { showOnResult } from '../result/result.ts'
import { PP_RESULT_GROUP, ppAutoName, ppLastInput, ppShownId, ppShownNo, setFormChart, shownFamous } from '../state.ts'
import { recall, waitsUnsaved } from './come_back.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { ppReplaceGuard } from './leave_guard.ts'

/** A chart that may have no record, or none any more. */
interface ChartThere {
  input: ChartInput
  auto: string
  /** Whose it is (`ownerNow`); a famous person's is nobody's. */
  by: string | null
}

/** A record's id, a famous person's, or the birth data of an unsaved chart. */
const keyNow = () => ppShownId ?? (shownFamous || JSON.stringify(ppLastInput))

/** Whether this is the chart on the result; its record may have been deleted since. */
const isOnResult = ({ key, data }: Shown) => [key, JSON.stringify((data as ChartThere).input)].includes(keyNow())

function now(): Shown | undefined {
  if (!ppLastInput) return undefined
  const data: ChartThere = { input: ppLastInput, auto: ppAutoName, by: shownFamous ? null : ownerNow() }
  return { key: keyNow(), data }
}

function again(step: Shown): void {
  const { key, data } = step
  // the chart of the page before may have changes that its record lacks
  if (!ppLastInput) recall(key)
  if (ppLastInput && isOnResult(step)) return
  const { input, auto } = data as ChartThere
  const record = seeRecord(key)
  const famous = record ? null : chartCalls.famousRec(key)
  const shown = record ? { ppShownId: key } : famous ? { shownFamous: key } : { ppAutoName: auto }
  const saved = record ?? famous
  if (!showOnResult(saved ? inputOf(saved) : input, shown) || !record || qwFormDirty()) return
  chartCalls.fillForm(record)
  setFormChart({ ppFormRecId: key })
  ppSetEditMode(null)
}

export const chartOnWayBack: Showing = {
  screens: PP_RESULT_GROUP,
  now,
  mark: () => ppShownNo,
  again,
  there: ({ key, data }) => !!(seeRecord(key) ?? chartCalls.famousRec(key)) || (data as ChartThere).by === ownerNow(),
  holds(step, retry) {
    if (!ppLastInput && waitsUnsaved()) recall()
    return !!ppLastInput && !isOnResult(step) && ppReplaceGuard(retry)
  },
}
