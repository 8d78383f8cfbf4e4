/** The saved record that the chart on the result belongs to, and whether the two differ. */
import type { ChartRecord } from '../../archive/record.ts'
import { ppDiffers } from '../../archive/same_chart.ts'
import { seeRecord } from '../../archive/store.ts'
import { all } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, setHtml } from '../../base/html.ts'
import { inputOf } from '../../engine/record_input.ts'
import { qwFormKept } from '../../shell/form_baseline.ts'
import { redraw } from '../../shell/ports.ts'
import { saveLabel } from '../result/header.ts'
import {
  changeShown,
  PP_FORM_SHOWN,
  ppDirty,
  ppFamousView,
  ppFormRecId,
  ppLastInput,
  ppShownAs,
  ppShownId,
  setFormChart,
} from '../state.ts'
import { waits } from './after_paint.ts'

/** The record of the chart on the result, as it is stored now. */
export function ppBoundRec(): ChartRecord | undefined {
  return seeRecord(ppShownId)
}

/** The chart on the result was saved as this record, or found in it. */
export function ppShownBind(id: string): void {
  changeShown({ ppShownId: id })
  if (ppFormRecId === PP_FORM_SHOWN) {
    setFormChart({ ppFormRecId: id })
    qwFormKept()
  }
  ppShownSync()
  guard('notes card', redraw.qwNoteCardRender)
}

/** Its record was written: the new version is the one that is shown. */
export function ppShownSync(): void {
  changeShown({ ppShownAs: ppBoundRec() ?? null })
}

/** The chart on the result may differ from its record now. What was unsaved when the record was deleted stays so. */
export function ppDirtyEval(): void {
  const record = ppBoundRec()
  setDirty(record && ppLastInput ? ppDiffers(inputOf(record), ppLastInput) : ppDirty)
}

export function setDirty(on: boolean): void {
  changeShown({ ppDirty: on })
  ppBtnSync()
}

/** What the result's save buttons do: 修改 opens the record on the form, 保存 saves. */
export function ppBtnLab(): '保存' | '修改' {
  // a chart on its way into the store counts as saved, so that the label does not change a moment later
  return (waits() || ppShownAs !== null) && !ppDirty && !ppFamousView ? '修改' : '保存'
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
