/** Runs what is chosen in a row's panes, bar or menu, on the records screen and below the chart form. */
import './row_actions.css'
import { actions } from '../base/actions.ts'
import { qwOnShowAdd } from '../shell/screens.ts'
import { runAct } from './row_acts.ts'
import { recCmClose, startRowMenu } from './row_menu.ts'
import { recSwClose, startSwipe } from './swipe.ts'

/** Closes the menu of a row and its panes: the screen changes, or what they offer. */
export function closeRowActs(): void {
  recSwClose(true)
  recCmClose()
}

/** Plugs the actions of the rows in. Called once. */
export function startRowActions(): void {
  actions('tap', {
    recSwAct(button, event) {
      recSwClose(true)
      recCmClose(true)
      runAct(button, event)
    },
  })
  qwOnShowAdd(closeRowActs)
  startSwipe()
  startRowMenu()
}
