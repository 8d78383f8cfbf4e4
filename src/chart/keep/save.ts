/** Saving at the user's wish: a chart as a record of its own, or the changes of a saved one. */
import { ppNextCaseName } from '../../archive/case_names.ts'
import { addRecord, changeRecord } from '../../archive/change.ts'
import { ppNameGate } from '../../archive/name_dialog.ts'
import { ppNameKey, ppNameTidy, ppNoName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { ppUniqueName } from '../../archive/unique_names.ts'
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { appDialog } from '../../shell/dialog.ts'
import { appToast } from '../../shell/toast.ts'
import { chartCalls } from '../ports.ts'
import { ppApplyName } from '../result/header.ts'
import { type DirtySnapshot, ppDirty, ppDirtySnap, ppEditingId, ppFamousView, ppLastInput, setChart } from '../state.ts'
import { ppBindSame, type SameChart } from './bind_same.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { ppInputDateOK, writtenOver } from './save_rules.ts'
import {
  findRecord,
  markDirty,
  ppBoundRec,
  ppBtnSync,
  ppDirtyEval,
  ppLeaveOK,
  ppShownBind,
  ppShownSync,
} from './shown.ts'
import { ppBadDateMsg, ppInRecordsMsg, ppNotSavedMsg, ppSavedMsg, ppSaveWhere, type Saved } from './texts.ts'

/** Until then taps on the result's save button do nothing: one save at a time, and none by a double tap. */
let ppHeadBusyUntil = 0

/** The result's save button: opens a saved chart on the form, saves one that is new or was changed. */
export async function ppHeadAction(): Promise<void> {
  if (ppFamousView || Date.now() < ppHeadBusyUntil) return
  const record = ppBoundRec()
  if (record && !ppDirty) return chartCalls.ppLoadRecord(record.id, true)
  ppHeadBusyUntil = Number.POSITIVE_INFINITY
  try {
    await (record ? ppSaveDirty() : ppSaveCurrent())
  } finally {
    ppBtnSync()
    ppHeadBusyUntil = Date.now() + 600
  }
}

/** Saves the chart on screen, and asks when another one bears its name. */
export async function ppSaveCurrent(): Promise<void> {
  if (!ppLastInput) return appToast('请先排一盘')
  if (!ppInputDateOK(ppLastInput)) return appToast(ppBadDateMsg())
  if (ppBoundRec()) {
    ppDirtyEval()
    if (ppDirty) await ppSaveDirty()
    return
  }
  setChart({ ppEditingId: null })
  ppSetEditMode(null)
  if (!ppNameTidy(ppLastInput.name)) {
    const name = ppNextCaseName()
    setChart({ ppAutoName: name })
    ppApplyName(name)
  }

  const input = { ...ppLastInput, name: ppNameTidy(ppLastInput.name) }
  const records = ppSeeRecords()
  const same = ppBindSame(records)
  if (same) return joined(same)
  const taken = records.find(record => ppNameKey(record.name) === ppNameKey(input.name))
  if (!taken) return kept(addRecord(input), 'saved')
  const answer = await askAboutName(taken, ppUniqueName(input.name, records))
  if (answer === 'overwrite') {
    const over = changeRecord(taken.id, old => writtenOver(old, input))
    kept(over, 'overwritten')
  } else if (answer === 'new') {
    const record = addRecord({ ...input, name: ppUniqueName(input.name, ppSeeRecords()) })
    if (record?.name) {
      ppApplyName(record.name)
      setChart({ ppAutoName: '' })
    }
    kept(record, 'saveas')
  }
}

async function joined({ rec, msg, marked }: SameChart): Promise<void> {
  ppShownBind(rec.id)
  if (marked) {
    markDirty(rec.id)
    await ppSaveDirty()
  } else {
    ppLeaveOK()
    appToast(msg || ppInRecordsMsg(rec.name || ppNoName()))
  }
}

/** The chart on screen belongs to this record now; one that could not be stored leaves everything as it was. */
function kept(record: ChartRecord | undefined, how: Saved): void {
  if (!record) {
    appToast(ppNotSavedMsg())
    return
  }
  ppShownBind(record.id)
  ppLeaveOK()
  appToast(ppSavedMsg(how, record.name))
}

function askAboutName({ name }: ChartRecord, free: string): Promise<unknown> {
  const bold = html`<b class="qw-raw">${name}</b>`
  return appDialog({
    type: 'warn',
    cancelValue: 'cancel',
    title: qnT('已有同名记录', 'Duplicate name'),
    message: qnEn() ? html`A chart named "${bold}" already exists.` : html`已存在名为「${bold}」的排盘记录。`,
    buttons: [
      { label: qnT('覆盖原记录', 'Overwrite'), value: 'overwrite', danger: true },
      { label: qnT(html`另存为「${qnRaw(free)}」`, html`Save as "${qnRaw(free)}"`), value: 'new', primary: true },
      { label: qnT('取消', 'Cancel'), value: 'cancel' },
    ],
  })
}

/** Writes the changes of the chart on screen into its record. False when they are still unsaved. */
export async function ppSaveDirty(quiet = false): Promise<boolean> {
  const snap = ppDirtySnap
  if (!ppDirty || !snap) return true
  if (!findRecord(snap.id)) return saveAnew(snap)
  if (!ppInputDateOK(snap.input)) {
    appToast(ppBadDateMsg())
    return false
  }
  const name = await ppNameGate(snap.input.name, snap.id)
  if (name === null) return false
  if (!changeRecord(snap.id, old => writtenOver(old, { ...snap.input, name }))) {
    appToast(ppNotSavedMsg())
    return false
  }
  if (ppEditingId === snap.id && ppLastInput && ppLastInput.name !== name) {
    ppApplyName(name)
    setChart({ ppAutoName: '' })
    const field = byId<HTMLInputElement>('pp-name')
    if (field) field.value = name
  }
  ppSetEditMode(null)
  ppShownSync()
  ppLeaveOK()
  if (!quiet) appToast(qnT('已保存修改', 'Changes saved') + ppSaveWhere())
  return true
}

/** The record was deleted meanwhile: the chart becomes a new one. */
async function saveAnew(snap: DirtySnapshot): Promise<boolean> {
  ppLeaveOK()
  await ppSaveCurrent()
  if (ppBoundRec()) return true
  setChart({ ppDirty: true, ppDirtySnap: snap })
  return false
}
