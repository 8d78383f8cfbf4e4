/** Nobody leaves a changed chart without a decision: save the changes, drop them, or stay. */
import { ppNoName } from '../../archive/names.ts'
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { replay } from '../../shell/back_stack.ts'
import { appDialog } from '../../shell/dialog.ts'
import { activeScreen } from '../../shell/screens.ts'
import { ppFormMarksSet } from '../form/marks.ts'
import { ppEditModeOn } from '../form/preview.ts'
import { chartCalls } from '../ports.ts'
import {
  type DirtySnapshot,
  PP_RESULT_GROUP,
  ppDirty,
  ppDirtySnap,
  ppFamousView,
  ppFormRecId,
  ppLastInput,
  setChart,
} from '../state.ts'
import { settle } from './after_paint.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { ppSaveDirty } from './save.ts'
import { findRecord, ppBoundRec, ppBtnSync, ppLeaveOK } from './shown.ts'

/** Whether leaving would lose changes. */
export function ppGuardOn(): boolean {
  return ppDirty && !!ppDirtySnap && !ppFamousView && PP_RESULT_GROUP.includes(activeScreen())
}

let ppGuardBusy = false

/** Asks about unsaved changes. True when it has taken over; `retry` is called once the user has saved or dropped them. */
export function ppLeaveGuard(retry: () => void, target = ''): boolean {
  if (PP_RESULT_GROUP.includes(target)) return false
  settle()
  if (!ppGuardOn()) return false
  const snap = ppDirtySnap!
  if (target === 'screen-paipan' && ppFormRecId === snap.id && ppBoundRec()) {
    changeOnForm(snap)
    return false
  }
  if (!ppGuardBusy) void ask(snap, retry)
  return true
}

/** The form holds this chart, so the changes move there. */
function changeOnForm(snap: DirtySnapshot): void {
  if (!ppEditModeOn()) ppSetEditMode(snap.input)
  ppFormMarksSet(ppLastInput ?? snap.input)
  ppLeaveOK()
  setChart({ ppPreviewPending: true })
}

async function ask({ input }: DirtySnapshot, retry: () => void): Promise<void> {
  ppGuardBusy = true
  let free = false
  try {
    const name = html`<b class="qw-raw">${input.name || ppNoName()}</b>`
    const answer = await appDialog({
      type: 'warn',
      stack: true,
      cancelValue: 'stay',
      title: qnT('修改还没保存', 'Unsaved changes'),
      message: qnEn()
        ? html`Changes to "${name}" are not saved yet. Save before leaving, or discard them?`
        : html`「${name}」的改动尚未保存。保存后离开，还是放弃这次修改？`,
      buttons: [
        { label: qnT('保存并离开', 'Save & leave'), value: 'save', primary: true },
        { label: qnT('放弃修改', 'Discard'), value: 'discard', danger: true },
        { label: qnT('继续修改', 'Keep editing'), value: 'stay' },
      ],
    })
    if (answer === 'discard') ppDiscardDirty()
    free = answer === 'discard' || (answer === 'save' && (await ppSaveDirty()))
  } finally {
    ppGuardBusy = false
  }
  if (free) guard('leave', retry)
}

/** Drops the changes: the result shows the record again. */
function ppDiscardDirty(): void {
  const snap = ppDirtySnap
  ppLeaveOK()
  if (snap && findRecord(snap.id)) guard('reload chart', () => replay(() => chartCalls.ppLoadRecord(snap.id)))
  ppBtnSync()
}

/** The result is left: it keeps the chart as it is now, and outside it nothing is unsaved any more. */
export function ppDropDirty(id: string): void {
  if (PP_RESULT_GROUP.includes(id) || !PP_RESULT_GROUP.includes(activeScreen())) return
  setChart({ ppShownInput: ppLastInput })
  if (ppDirty) ppLeaveOK()
}
