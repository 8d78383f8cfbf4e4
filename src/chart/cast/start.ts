/** Opening the chart form, and what the chart floor offers to the rest of the app. */
import { seeRecord } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { qwFormDirty } from '../../shell/form_baseline.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { buildPPSelects, ppNewChartReset } from '../form/form.ts'
import { qwRelRender } from '../form/marks.ts'
import { wheelOpenPlace } from '../form/wheels.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppReplaceGuard } from '../keep/leave_guard.ts'
import { chartCalls } from '../ports.ts'
import { PP_FORM_SHOWN, ppFormHoldsShown, ppLastInput, ppShownId, setFormChart } from '../state.ts'
import { ppStartPaiPan } from './cast.ts'
import { startHalfFilled } from './half_filled.ts'
import { ppInstantPan } from './instant.ts'
import { fillForm, ppLoadRecord } from './load_record.ts'
import { startPillarCast } from './pillar_cast.ts'

/** Opens the form. Whoever has begun a chart goes on with that, and everybody else finds it empty. */
function openPaiPan(): void {
  if (activeScreen() === 'screen-paipan' && qwFormDirty()) {
    window.scrollTo(0, 0)
    return
  }
  if (ppReplaceGuard(openPaiPan)) return
  if (qwFormDirty() || chartCalls.takeUp()) show('screen-paipan')
  else beginChart()
}

function beginChart(): void {
  if (ppReplaceGuard(beginChart)) return
  buildPPSelects()
  qwRelRender()
  ppNewChartReset()
  ppSetEditMode(null)
  show('screen-paipan')
}

/** Leads from a chart without a birthplace to the wheels that give it one. */
function ppPlaceFix(): void {
  const record = seeRecord(ppShownId)
  if (record && ppReplaceGuard(ppPlaceFix)) return
  if (record) ppLoadRecord(record.id, true)
  else {
    if (ppLastInput && !ppFormHoldsShown()) {
      fillForm({ ...ppLastInput, id: PP_FORM_SHOWN })
      ppSetEditMode(null)
      setFormChart({ ppFormRecId: PP_FORM_SHOWN })
    }
    show('screen-paipan')
  }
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
  chartCalls.provide({ beginChart, ppStartPaiPan, ppLoadRecord, fillForm })
  actions('tap', { openPaiPan, ppInstantPan, ppPlaceFix })
  startPillarCast()
  startHalfFilled()
}
