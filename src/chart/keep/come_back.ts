/** The result is entered from elsewhere: it shows its own chart again, with what was changed in the record meanwhile. */
import { ppNameTidy } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { qnT } from '../../i18n/lang.ts'
import { replay } from '../../shell/back_stack.ts'
import { activeScreen } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { ppFormMarksSet } from '../form/marks.ts'
import { ppEditModeOn } from '../form/preview.ts'
import { chartCalls } from '../ports.ts'
import { ppApplyName } from '../result/header.ts'
import {
  PP_RESULT_GROUP,
  ppEditingId,
  ppFamousView,
  ppLastInput,
  ppPreviewPending,
  ppShownId,
  ppShownInput,
  ppShownRev,
  setChart,
} from '../state.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { findRecord, ppBoundRec, ppBtnSync, ppDirtyEval, ppFormHoldsShown, ppLeaveOK, ppShownSync } from './shown.ts'

/** Called before a screen is shown. */
export function ppShownRestore(target: string): void {
  if (ppFamousView || !PP_RESULT_GROUP.includes(target) || PP_RESULT_GROUP.includes(activeScreen())) return
  const strayed = ppEditingId !== ppShownId
  if (strayed) {
    const id = findRecord(ppShownId)?.id ?? null
    setChart({ ppEditingId: id, ppShownId: id })
    ppSetEditMode(null)
  }
  setChart({ ppLastInput: ppShownInput })
  const record = ppBoundRec()
  const changed = record && (record.rev ?? 0) !== ppShownRev
  if (!record) setChart({ ppShownRev: null })
  if (ppPreviewPending) {
    setChart({ ppPreviewPending: false })
    if (changed) ppShownMerge(record)
    ppDirtyEval()
  } else if (changed && !ppEditModeOn()) {
    ppShownReload(record.id)
  } else if (strayed) {
    ppDirtyEval()
  } else {
    ppBtnSync()
  }
}

/** A chart with unsaved changes takes name, star and tag from its record, but not the birth data. */
function ppShownMerge(record: ChartRecord): void {
  const marks = { fav: !!record.fav, rel: record.rel ?? '' }
  setChart({ ppLastInput: { ...ppLastInput, ...marks } })
  if (ppFormHoldsShown()) ppFormMarksSet(marks)
  if (ppNameTidy(record.name) !== ppNameTidy(ppLastInput?.name)) {
    ppApplyName(record.name ?? '')
    if (ppEditModeOn()) ppSetEditMode(record)
  }
  ppShownSync()
  appToast(qnT('这条记录在别处改过，已套用', 'This record was changed elsewhere; those changes are applied.'))
}

/** Draws the record anew. The change of screen that is under way goes on from where it was. */
function ppShownReload(id: string): void {
  const from = activeScreen()
  guard('reload chart', () => replay(() => chartCalls.ppLoadRecord(id)))
  for (const screen of Array.from(document.querySelectorAll('.screen.active'))) screen.classList.remove('active')
  byId(from)?.classList.add('active')
  setChart({ ppShownId: id, ppEditingId: id })
  ppShownSync()
  ppLeaveOK()
}
