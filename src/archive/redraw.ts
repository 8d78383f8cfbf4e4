/** Brings what lists or counts records up to date. */
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { shownChart, views } from './ports.ts'

/** The records screen draws itself afresh whenever it is shown, so it is redrawn only while it is open. */
export function redrawRecords(): void {
  if (activeScreen() === 'screen-records') redraw.renderRecords()
  views.qwMeCountSync()
  shownChart.ppEditCheck()
}
