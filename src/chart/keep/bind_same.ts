/** A chart that is saved already is not saved twice: it joins the record that holds it. */
import { returnCaseName } from '../../archive/case_names.ts'
import { ppNameKey } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { isDated, ppSrcMirror } from '../../archive/same_chart.ts'
import type { Markup } from '../../base/html.ts'
import { ppApplyName } from '../result/header.ts'
import { ppAutoName, ppLastInput, setChart } from '../state.ts'
import { sameRecord } from './save_rules.ts'
import { ppInRecordsMsg } from './texts.ts'

export interface SameChart {
  rec: ChartRecord
  /** What to tell the user; empty when there is nothing to tell. */
  msg: Markup | string
  /** The chart was given a star or a tag that the record lacks. */
  marked: boolean
}

/** The record that holds the chart on screen; the chart takes from it what it does not say itself. */
export function ppBindSame(records: readonly ChartRecord[]): SameChart | null {
  const input = ppLastInput
  const rec = input && sameRecord(input, records, ppAutoName !== '' && input.name === ppAutoName)
  if (!input || !rec) return null
  if (isDated(input)) ppSrcMirror(rec, input)
  const { name = '', fav = false, rel = '' } = rec
  if (!name || ppNameKey(name) === ppNameKey(input.name)) {
    const marked = (!!input.fav && !fav) || (!!input.rel && input.rel !== rel)
    if (!marked) Object.assign(input, { fav, rel })
    return { rec, msg: '', marked }
  }
  // the chart had an automatic name: the record's own is better, and the number is free again
  returnCaseName(ppAutoName)
  setChart({ ppAutoName: '' })
  Object.assign(input, { fav, rel })
  ppApplyName(name)
  return { rec, msg: ppInRecordsMsg(name), marked: false }
}
