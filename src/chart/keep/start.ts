/** What saving and unsaved changes give to the rest of the app. */

import { ppNoName } from '../../archive/names.ts'
import { shownChart } from '../../archive/ports.ts'
import { ppDiffers } from '../../archive/same_chart.ts'
import { actions } from '../../base/actions.ts'
import { termPlaces } from '../../i18n/ports.ts'
import { modules, moves, unsaved } from '../../shell/ports.ts'
import { ppEditModeOn } from '../form/preview.ts'
import { chartCalls } from '../ports.ts'
import { ppDirtySnap, ppEditingId, ppFamousView, ppPreviewPending, ppShownId, ppShownInput } from '../state.ts'
import { settleBeforeAll } from './after_paint.ts'
import { ppShownRestore } from './come_back.ts'
import { ppEditBannerSync, ppEditCheck } from './edit_mode.ts'
import { ppDropDirty, ppGuardOn, ppLeaveGuard } from './leave_guard.ts'
import { ppHeadAction, ppSaveDirty } from './save.ts'
import { findRecord, ppBtnLab, ppDirtyEval, ppShownMark, ppShownSync } from './shown.ts'

/** Plugs keeping in. Called once. */
export function startKeep(): void {
  chartCalls.provide({ ppDirtyEval, ppShownMark, ppShownSync, ppBtnLab, ppEditBannerSync })
  moves.provide({ ppLeaveGuard, ppDropDirty, ppShownRestore })
  unsaved.provide({ changedChart, changedPreview, ppSaveDirty: () => ppSaveDirty() })
  shownChart.provide({ editing: () => ppEditingId, ppEditCheck })
  modules.provide({ ppFamousView: () => ppFamousView })
  termPlaces.provide({ editing: ppEditModeOn })
  actions('tap', { ppHeadAction })
  settleBeforeAll()
}

function changedChart(): string | null {
  return ppGuardOn() ? ppDirtySnap!.input.name || ppNoName() : null
}

/** The form holds changes of the chart on the result, which is their preview. */
function changedPreview(): string | null {
  const record = ppPreviewPending && ppShownInput ? findRecord(ppShownId) : undefined
  return record && ppDiffers(record, ppShownInput!) ? ppShownInput!.name || ppNoName() : null
}
