/** Brings what lists or counts records up to date. */
import { redraw } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { shownChart, views } from './ports.ts'

/** Screens draw their lists afresh whenever they are shown, so only the open one is redrawn. */
export function redrawRecords(): void {
  const open = activeScreen()
  if (open === 'screen-records') redraw.renderRecords()
  if (open === 'screen-paipan') redraw.renderPaipanRecent()
  if (open === 'screen-notes') redraw.qwNoteReload()
  views.qwMeCountSync()
  shownChart.ppEditCheck()
}
