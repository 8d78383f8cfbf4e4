/** Opening the chart form, and what the chart floor offers to the rest of the app. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { buildPPSelects, ppNewChartReset } from '../form/form.ts'
import { qwRelRender } from '../form/marks.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppLeaveGuard } from '../keep/leave_guard.ts'
import { findRecord } from '../keep/shown.ts'
import { chartCalls } from '../ports.ts'
import { ppShownId, setChart } from '../state.ts'
import { wheelOpenPlace } from '../wheel/form_wheels.ts'
import { doPaiPan, ppStartPaiPan } from './cast.ts'
import { ppInstantPan } from './instant.ts'
import { ppLoadRecord } from './load_record.ts'
import { startPillarCast } from './pillar_cast.ts'

/** Opens the form for a new chart. */
export function openPaiPan(): void {
  if (ppLeaveGuard(openPaiPan)) return
  buildPPSelects()
  qwRelRender()
  setChart({ ppEditingId: null })
  ppSetEditMode(null)
  ppNewChartReset()
  show('screen-paipan')
}

/** Leads from a chart without a birthplace to the wheels that give it one. */
function ppPlaceFix(): void {
  const record = findRecord(ppShownId)
  if (record) ppLoadRecord(record.id, true)
  else show('screen-paipan')
  setTimeout(() => {
    if (activeScreen() !== 'screen-paipan') return
    const field = byId('pp-place-field')
    field?.classList.add('need')
    field?.scrollIntoView({ block: 'center' })
    wheelOpenPlace()
  }, 80)
}

/** Plugs casting in. Called once. */
export function startCast(): void {
  chartCalls.provide({ doPaiPan, ppStartPaiPan, ppLoadRecord })
  actions('tap', { openPaiPan, ppInstantPan, ppPlaceFix })
  startPillarCast()
}
