/**
 * The chart on screen and the chart on the form: which input was cast, which record it belongs to, whether it has
 * unsaved changes. The values are live bindings; they are changed through `setChart` alone.
 */
import type { ChartRecord } from '../archive/record.ts'
import type { ChartInput } from '../engine/chart_input.ts'

/** `ppFormRecId` while the form holds the chart on screen and that chart has no record. */
export const PP_FORM_SHOWN = '~shown'

/** The screens that count as the result; moving among them never asks. */
export const PP_RESULT_GROUP: readonly string[] = [
  'screen-paipan-result',
  'screen-report',
  'screen-tushi',
  'screen-notes',
]

/** The difference between the chart on screen and its record, as it was when it was found. */
export interface DirtySnapshot {
  id: string
  input: ChartInput
}

interface ChartState {
  /** The input of the chart that was cast last. */
  ppLastInput: ChartInput | null
  /** A famous person's chart is shown, read-only. */
  ppFamousView: boolean
  /** The record that the chart is bound to or that the form edits. */
  ppEditingId: string | null
  /** The saved record that is being opened; set only during that cast. */
  ppViewRec: ChartRecord | null
  /** Which chart the form holds: a record's id, `PP_FORM_SHOWN`, or none. */
  ppFormRecId: string | null
  /** The record that the result screen shows; none for an unsaved chart and for a famous person. */
  ppShownId: string | null
  ppShownInput: ChartInput | null
  /** The record's `rev` when it was last shown. */
  ppShownRev: number | null
  /** The form holds unsaved changes of the chart on screen; the result is a preview of them. */
  ppPreviewPending: boolean
  /** The chart on screen differs from its record. */
  ppDirty: boolean
  ppDirtySnap: DirtySnapshot | null
  /** The case name that was given to the present unnamed chart; empty when a name was typed or taken over. */
  ppAutoName: string
}

export let ppLastInput: ChartInput | null = null
export let ppFamousView = false
export let ppEditingId: string | null = null
export let ppViewRec: ChartRecord | null = null
export let ppFormRecId: string | null = null
export let ppShownId: string | null = null
export let ppShownInput: ChartInput | null = null
export let ppShownRev: number | null = null
export let ppPreviewPending = false
export let ppDirty = false
export let ppDirtySnap: DirtySnapshot | null = null
export let ppAutoName = ''

/** Changes the named values and leaves the others. */
export function setChart(change: Partial<ChartState>): void {
  const next: ChartState = {
    ppLastInput,
    ppFamousView,
    ppEditingId,
    ppViewRec,
    ppFormRecId,
    ppShownId,
    ppShownInput,
    ppShownRev,
    ppPreviewPending,
    ppDirty,
    ppDirtySnap,
    ppAutoName,
    ...change,
  }
  ;({
    ppLastInput,
    ppFamousView,
    ppEditingId,
    ppViewRec,
    ppFormRecId,
    ppShownId,
    ppShownInput,
    ppShownRev,
    ppPreviewPending,
    ppDirty,
    ppDirtySnap,
    ppAutoName,
  } = next)
}
