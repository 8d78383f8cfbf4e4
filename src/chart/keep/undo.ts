/** The bar that offers to take back a change which was saved by itself. */
import { seeRecord } from '../../archive/store.ts'
import './keep.css'
import { changeRecord } from '../../archive/change.ts'
import { type ChartRecord, isSameVersion } from '../../archive/record.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { appToast } from '../../shell/toast.ts'
import { ppDirty, ppFormHoldsShown, ppShownId } from '../state.ts'
import { ppSetEditMode } from './edit_mode.ts'
import { changedBack } from './save_rules.ts'
import { ppDirtyEval, ppShownSync } from './shown.ts'
import { ppNotSavedMsg } from './texts.ts'

/** How long the bar stays, in ms. */
const PP_UNDO_MS = 1500

export interface EditUndo {
  /** The record before the change, and after it. */
  before: ChartRecord
  after: ChartRecord
}

let ppEditUndo: EditUndo | null = null
let timer = 0

export function ppUndoShow(undo: EditUndo): void {
  ppEditUndo = undo
  const bar = ppUndoEl()
  setHtml(
    bar,
    html`<span>${qwL3('已自动保存修改', 'Changes saved')}</span><button data-tap="ppUndoGo">${qwL3('撤销', 'Undo')}</button>`,
  )
  byId('app-toast')?.classList.remove('show')
  bar.classList.add('show')
  clearTimeout(timer)
  timer = window.setTimeout(ppUndoHide, PP_UNDO_MS)
}

function ppUndoEl(): HTMLElement {
  const present = byId('pp-undo')
  if (present) return present
  const bar = document.createElement('div')
  bar.id = 'pp-undo'
  bar.className = 'toast'
  bar.setAttribute('role', 'status')
  document.body.append(bar)
  return bar
}

function ppUndoHide(): void {
  byId('pp-undo')?.classList.remove('show')
  clearTimeout(timer)
  ppEditUndo = null
}

/** Puts the record back, unless it was changed once more. The chart on screen then has unsaved changes. */
function ppUndoGo(): void {
  const undo = ppEditUndo
  ppUndoHide()
  const record = undo && seeRecord(undo.after.id)
  if (!undo || !record) return
  if (!isSameVersion(record, undo.after)) {
    appToast(qwL3('这条记录刚又改过，没有撤销', 'This record changed again; not undone'))
    return
  }
  const restored = changeRecord(record.id, old => changedBack(old, undo.before))
  if (!restored) {
    appToast(ppNotSavedMsg())
    return
  }
  if (ppShownId === record.id) {
    ppShownSync()
    ppDirtyEval()
    // the form may hold another chart by now
    if (ppDirty && ppFormHoldsShown()) ppSetEditMode(restored)
  }
  appToast(qwL3('已撤销，记录恢复到修改前', 'Undone. Record restored'))
}

actions('tap', { ppUndoGo })
