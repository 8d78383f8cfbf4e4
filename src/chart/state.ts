/**
 * The chart on the result and the chart on the form. Each is one piece: whoever puts another chart there says in the same
 * step which saved record it belongs to, and drawing it anew changes nothing about that. The values are live bindings;
 * the functions here alone change them.
 */
import type { ChartRecord } from '../archive/record.ts'
import { ppTstOf, type TrueSolarResult } from '../engine/birth_chart.ts'
import type { ChartInput } from '../engine/chart_input.ts'

/** The screens that count as the result; moving among them never asks. */
export const PP_RESULT_GROUP: readonly string[] = [
  'screen-paipan-result',
  'screen-report',
  'screen-tushi',
  'screen-notes',
]

// ---- The result ----

/** The birth data of the chart on the result; null before the first one. */
export let ppLastInput: ChartInput | null = null
/** The saved record that it belongs to; none for an unsaved chart and for a famous person's. */
export let ppShownId: string | null = null
/** That record as it is shown: what was changed on the result and not saved is told by it. */
export let ppShownAs: Readonly<ChartRecord> | null = null
/** The famous person whose chart it is, read-only; empty for any other. */
export let shownFamous = ''
export let ppFamousView = false
/** It has changes that its record lacks. */
export let ppDirty = false
/** Its automatic name; empty when the name was typed or comes from a record. */
export let ppAutoName = ''
/** Another number for every chart that comes on the result: tells whether the same one is still there. */
export let ppShownNo = 0

interface Shown {
  ppLastInput: ChartInput
  ppShownId: string | null
  ppShownAs: Readonly<ChartRecord> | null
  shownFamous: string
  ppDirty: boolean
  ppAutoName: string
}

/** Puts another chart on the result. Whatever is not named is that of a chart without a record. */
export function newShown(chart: Pick<Shown, 'ppLastInput'> & Partial<Shown>): void {
  ppShownNo++
  if (ppFormRecId === PP_FORM_SHOWN) ppFormRecId = null
  const blank = { ppShownId: null, ppShownAs: null, shownFamous: '', ppDirty: false, ppAutoName: '' }
  changeShown({ ...blank, ...chart })
}

/** Changes the named values of the chart on the result and leaves the others. */
export function changeShown(change: Partial<Shown>): void {
  const now = { ppLastInput, ppShownId, ppShownAs, shownFamous, ppDirty, ppAutoName, ...change }
  ;({ ppLastInput, ppShownId, ppShownAs, shownFamous, ppDirty, ppAutoName } = now)
  ppFamousView = shownFamous !== ''
}

/** Leaves the result without a chart, as at the start. */
export function noneShown(): void {
  ppShownNo++
  ppLastInput = null
  changeShown({ ppShownId: null, ppShownAs: null, shownFamous: '', ppDirty: false, ppAutoName: '' })
}

/** The chart of birth data, a famous person's or not, whoever is on the result now; null for a date that never was. */
export function chartFor(input: ChartInput, famous = ''): TrueSolarResult | null {
  const shown = shownFamous
  changeShown({ shownFamous: famous })
  try {
    return ppTstOf(input)
  } finally {
    changeShown({ shownFamous: shown })
  }
}

// ---- The form ----

/** `ppFormRecId` while the form holds the chart on the result and that one has no record. */
export const PP_FORM_SHOWN = '~shown'

/** Which chart the form holds: a record's id, `PP_FORM_SHOWN`, or null for a new one. */
export let ppFormRecId: string | null = null
/** The saved record that the form edits: casting changes it. */
export let ppEditingId: string | null = null

export function setFormChart(change: { ppFormRecId?: string | null; ppEditingId?: string | null }): void {
  const now = { ppFormRecId, ppEditingId, ...change }
  ;({ ppFormRecId, ppEditingId } = now)
}

/** Whether the form holds the chart on the result. */
export function ppFormHoldsShown(): boolean {
  return ppFormRecId === PP_FORM_SHOWN || (ppShownId !== null && ppFormRecId === ppShownId)
}

/** Whether a saved record is being edited on the form. */
export function ppEditModeOn(): boolean {
  return ppEditingId !== null
}
