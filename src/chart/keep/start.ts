/** What saving and unsaved changes give to the rest of the app. */
import { ppNoName } from '../../archive/names.ts'
import { shownChart } from '../../archive/ports.ts'
import { actions } from '../../base/actions.ts'
import { termPlaces } from '../../i18n/ports.ts'
import { keepOnWayBack } from '../../shell/back_stack.ts'
import { modules, moves, unsaved } from '../../shell/ports.ts'
import { chartCalls } from '../ports.ts'
import { ppDirty, ppEditModeOn, ppFamousView, ppLastInput, ppShownId } from '../state.ts'
import { settleBeforeAll } from './after_paint.ts'
import { followInSight, startComeBack } from './come_back.ts'
import { ppEditCheck } from './edit_mode.ts'
import { ppGuardOn, ppLeaveGuard } from './leave_guard.ts'
import { ppHeadAction, ppSaveDirty } from './save.ts'
import { ppBtnLab, ppDirtyEval, ppShownSync } from './shown.ts'
import { chartOnWayBack } from './way_back.ts'

/** Plugs keeping in. Called once. */
export function startKeep(): void {
  // Read at each call, since the chart changes after startup. An empty name falls back to
  // ppNoName() as well.
  const name = () => ppLastInput?.name || ppNoName()
  chartCalls.provide({ ppDirtyEval, ppShownSync, ppBtnLab })
  moves.provide({ ppLeaveGuard })
  // The first two exclude each other through ppGuardOn(), so a changed chart is reported by one of
  // them at most, and a preview only while it is dirty.
  unsaved.provide({
    changedChart: () => (ppGuardOn() ? name() : null),
    changedPreview: () => (ppDirty && !ppGuardOn() ? name() : null),
    ppSaveDirty: () => ppSaveDirty(),
  })
  shownChart.provide({
    editing: () => ppShownId,
    ppEditCheck: () => {
      ppEditCheck()
      followInSight()
    },
  })
  // A function, not the value: passing ppFamousView itself would freeze what it was at startup.
  modules.provide({ ppFamousView: () => ppFamousView })
  termPlaces.provide({ editing: ppEditModeOn })
  actions('tap', { ppHeadAction })
  settleBeforeAll()
  // Going back calls famousRec and fillForm of chartCalls, which startKeep does not provide, so
  // they must be plugged in before the first step back.
  keepOnWayBack(chartOnWayBack)
  startComeBack()
}
