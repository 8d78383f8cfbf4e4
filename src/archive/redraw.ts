/** Brings what lists or counts records up to date. */
import { whenStill } from '../base/press.ts'
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { shownChart, views } from './ports.ts'

/**
 * Screens draw their lists afresh whenever they are shown, so only the open one is redrawn: once no finger is on its way to
 * a row, and no row is open.
 */
export function redrawRecords(): void {
  const open = activeScreen()
  whenStill(redrawRecords, drawRows, views.rowOpen)
  if (open === 'screen-notes') redraw.qwNoteReload()
  views.qwMeCountSync()
  shownChart.ppEditCheck()
}

function drawRows(): void {
  const open = activeScreen()
  if (open === 'screen-records') redraw.followRecords()
  if (open === 'screen-paipan') redraw.renderPaipanRecent()
}
