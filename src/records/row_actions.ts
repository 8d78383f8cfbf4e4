/** Runs what is chosen in a row's panes, bar or menu, on the records screen and below the chart form. */
import './row_actions.css'
import { actions } from '../base/actions.ts'
import { qwOnShowAdd } from '../shell/screens.ts'
import { type ActName, ROW_ACTS } from './row_acts.ts'
import { recCmClose, startRowMenu } from './row_menu.ts'
import { recSwClose, startSwipe } from './swipe.ts'

/** Plugs the actions of the rows in. Called once. */
export function startRowActions(): void {
  actions('tap', {
    recSwAct({ dataset }) {
      recSwClose(true)
      recCmClose(true)
      ROW_ACTS[dataset.act as ActName].run(dataset.id ?? '')
    },
  })
  qwOnShowAdd(() => {
    recSwClose(true)
    recCmClose()
  })
  startSwipe()
  startRowMenu()
}
