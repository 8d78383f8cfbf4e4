/** Which record the result screen shows, and whether the chart on it differs from what is stored. */
import type { ChartRecord } from '../../archive/record.ts'
import { ppDiffers } from '../../archive/same_chart.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { all } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, setHtml } from '../../base/html.ts'
import { redraw } from '../../shell/ports.ts'
import { saveLabel } from '../result/header.ts'
import {
  PP_FORM_SHOWN,
  ppDirty,
  ppEditingId,
  ppFamousView,
  ppFormRecId,
  ppLastInput,
  ppShownId,
  ppShownRev,
  setChart,
} from '../state.ts'
import { waits } from './after_paint.ts'
import { copyOf } from './save_rules.ts'

export function findRecord(id: string | null, records?: readonly ChartRecord[]): ChartRecord | undefined {
  return id === null ? undefined : (records ?? ppSeeRecords()).find(record => record.id === id)
}

/** A result was drawn: it shows the chart that was cast last. */
export function ppShownMark(): void {
  setChart({ ppShownId: ppFamousView ? null : ppEditingId, ppShownInput: ppLastInput, ppPreviewPending: false })
  ppShownSync()
  setTimeout(() => guard('report badge', redraw.qwRqHeadBadge))
}

/** Takes over the `rev` of the record that is shown. */
export function ppShownSync(): void {
  const record = findRecord(ppShownId)
  setChart({ ppShownRev: record ? (record.rev ?? 0) : null })
}

/** The chart on screen was saved as this record, or found in it. */
export function ppShownBind(id: string): void {
  setChart({
    ppEditingId: id,
    ppShownId: id,
    ppFormRecId: ppFormRecId === PP_FORM_SHOWN ? id : ppFormRecId,
  })
  ppShownSync()
  guard('notes card', redraw.qwNoteCardRender)
}

/** The record of the chart on screen, as it is stored now. */
export function ppBoundRec(): ChartRecord | undefined {
  return ppFamousView || ppEditingId !== ppShownId ? undefined : findRecord(ppEditingId)
}

/** Whether the form holds the chart on screen. */
export function ppFormHoldsShown(): boolean {
  return ppFormRecId === PP_FORM_SHOWN || (ppShownId !== null && ppFormRecId === ppShownId)
}

/** Compares the chart on screen with its record. */
export function ppDirtyEval(): void {
  const record = ppBoundRec()
  if (record && ppLastInput && ppDiffers(record, ppLastInput)) markDirty(record.id)
  else ppLeaveOK()
}

/** The chart on screen has changes that this record lacks. */
export function markDirty(id: string): void {
  setChart({ ppDirty: true, ppDirtySnap: ppLastInput && { id, input: copyOf(ppLastInput) } })
  ppBtnSync()
}

/** Nothing is unsaved any more. */
export function ppLeaveOK(): void {
  setChart({ ppDirty: false, ppDirtySnap: null })
  ppBtnSync()
}

/** What the result's save buttons do: 修改 opens the record on the form, 保存 saves. */
export function ppBtnLab(): '保存' | '修改' {
  // a chart on its way into the store counts as saved, so that the label does not change a moment later
  const stored = waits() || (ppEditingId !== null && ppEditingId === ppShownId && ppShownRev !== null)
  return stored && !ppDirty && !ppFamousView ? '修改' : '保存'
}

/** Gives the save buttons their present label. */
export function ppBtnSync(): void {
  const label = ppBtnLab()
  for (const button of all('#pp-result .pp-save-btn')) {
    if (button.dataset.lab === label) continue
    button.dataset.lab = label
    setHtml(button, button.querySelector('.ico') ? saveLabel(label) : html`${label}`)
  }
}
