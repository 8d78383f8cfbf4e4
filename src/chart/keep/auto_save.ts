/** What happens to a chart that was just cast: it is saved, found in the records, or saved over the one being edited. */
import { addRecord, changeRecord } from '../../archive/change.ts'
import { ppDupSavedMsg } from '../../archive/names.ts'
import { ppDiffers } from '../../archive/same_chart.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { freeNameFor } from '../../archive/unique_names.ts'
import { guard } from '../../base/guard.ts'
import type { Markup } from '../../base/html.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { activeScreen } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { ppEditModeOn } from '../form/preview.ts'
import { ppApplyName } from '../result/header.ts'
import {
  PP_RESULT_GROUP,
  ppDirty,
  ppDirtySnap,
  ppEditingId,
  ppFamousView,
  ppLastInput,
  ppShownId,
  ppShownInput,
  ppViewRec,
  setChart,
} from '../state.ts'
import { afterPaint } from './after_paint.ts'
import { ppBindSame } from './bind_same.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { ppSaveDirty } from './save.ts'
import { instantAgain, instantRecord, losesDate } from './save_rules.ts'
import { findRecord, markDirty, ppBtnSync, ppDirtyEval, ppShownBind } from './shown.ts'
import { ppSavedMsg } from './texts.ts'
import { ppUndoShow } from './undo.ts'

/**
 * Saves the chart that was just cast, or finds its record. Called before it is drawn; what must be written follows right
 * after the paint. Settles with what to tell the user, or ''.
 */
export function ppAutoSaveNow(): Promise<Markup | string> {
  setChart({ ppDirty: false, ppDirtySnap: null })
  const input = ppLastInput
  if (!input) return nothing
  const records = ppSeeRecords()
  if (ppViewRec && findRecord(ppViewRec.id, records)) {
    setChart({ ppEditingId: ppViewRec.id })
    return nothing
  }
  if (ppEditingId && ppEditModeOn()) {
    const edited = findRecord(ppEditingId, records)
    if (edited) {
      if (ppDiffers(edited, input)) {
        markDirty(edited.id)
        afterPaint(() => void ppEditAutoRun().finally(ppBtnSync))
      }
      return nothing
    }
    ppSetEditMode(null)
  }
  setChart({ ppEditingId: null })
  const same = ppBindSame(records)
  if (!same) return saveNew(input, ppSavedMsg('auto'))
  setChart({ ppEditingId: same.rec.id })
  if (same.marked) markDirty(same.rec.id)
  return Promise.resolve(same.msg)
}

const nothing = Promise.resolve('')

/**
 * The same for a chart of the present moment. One record stands for it: the one with the id `again` once the place is
 * known better, or the one that was saved in this very minute.
 */
export function ppInstantAutoSave(again: string | null): Promise<Markup | string> {
  setChart({ ppDirty: false, ppDirtySnap: null, ppEditingId: null })
  const input = ppLastInput
  if (!input) return nothing
  const records = ppSeeRecords()
  const record = findRecord(again, records) ?? instantRecord(input, records)
  if (!record) return saveNew(input, '')
  const { id, name = '', fav = input.fav, rel = input.rel } = record
  Object.assign(input, { name, fav, rel })
  setChart({ ppEditingId: id })
  return written(() => {
    const stored = changeRecord(id, old => instantAgain(old, input))
    if (stored) ppShownBind(id)
    else ppDirtyEval()
    return ''
  })
}

/** Saves a chart as a new record, under another name when its own is taken. */
function saveNew(input: ChartInput, message: Markup | string): Promise<Markup | string> {
  return written(() => {
    const { name, renamed } = freeNameFor(input.name, ppSeeRecords())
    const record = addRecord({ ...input, name })
    if (record && ppShownInput === input) {
      if (name !== input.name) ppApplyName(name)
      ppShownBind(record.id)
    }
    ppBtnSync()
    if (!record) return ''
    return renamed ? ppDupSavedMsg(name) : message
  })
}

function written(write: () => Markup | string): Promise<Markup | string> {
  return new Promise(done => afterPaint(() => done(guard('save chart', write, ''))))
}

/** Saves the changes of the record being edited, and offers to take them back. */
async function ppEditAutoRun(): Promise<void> {
  const snap = ppDirtySnap
  const shown = ppEditModeOn() && ppShownId === snap?.id && ppShownInput === ppLastInput
  if (!ppDirty || !snap || ppFamousView || !shown || !PP_RESULT_GROUP.includes(activeScreen())) return
  const before = findRecord(snap.id)
  if (!before) return
  if (losesDate(before, snap.input)) {
    const text = qwL3(
      '只看四柱未自动保存（会清掉出生日期），要改请点「保存」',
      'Pillars-only view not auto-saved (it would drop the birth date). Tap Save to keep it',
    )
    return appToast(text, 3200)
  }
  if (!(await ppSaveDirty(true)) || ppDirty) return
  const after = findRecord(snap.id)
  if (!after) return
  ppSetEditMode(after)
  setChart({ ppFormRecId: after.id })
  ppUndoShow({ id: after.id, before, rev: after.rev ?? 0 })
}
