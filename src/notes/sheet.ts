/** The one sheet of the notes: an event, or the settings of the fields (class `qn-cfg`). */
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { overlay } from '../shell/overlays.ts'

/** What had the focus before. */
let back: Element | null = null
let closed = () => {}

/** Shows the sheet, whose pane holds its content by now. `onClose` runs once it was closed in any way. */
export function openSheet(settings: boolean, onClose: () => void = () => {}): void {
  const sheet = byId('qn-sheet')
  if (!sheet) return
  if (!sheet.classList.contains('show')) back = document.activeElement
  closed = onClose
  sheet.classList.toggle('qn-cfg', settings)
  sheet.classList.add('show')
  const pane = byId('qn-pane')!
  pane.scrollTop = 0
  sheet.onpointerdown = event => {
    pressed = event.target
  }
}

export function qwNoteSheetClose(): void {
  const sheet = byId('qn-sheet')
  if (!sheet?.classList.contains('show')) return
  sheet.classList.remove('show', 'qn-cfg')
  focusBack(back)
  back = null
  closed()
  closed = () => {}
}

export const isOpen = (settings: boolean) =>
  document.querySelector(`#qn-sheet.show${settings ? '.qn-cfg' : ':not(.qn-cfg)'}`) !== null

/** Where the last press began: text that is marked beyond the pane's edge does not close it. */
let pressed: EventTarget | null = null

actions('tap', {
  qnVeil: (el, event) => {
    if (event.target === el && (pressed ?? el) === el) qwNoteSheetClose()
  },
  qwNoteSheetClose,
})
overlay({ id: 'qn-sheet', close: qwNoteSheetClose })
