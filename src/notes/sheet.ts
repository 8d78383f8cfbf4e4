/** The one sheet of the notes: an event, or the settings of the fields (class `qn-cfg`). */
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { overlay } from '../shell/overlays.ts'

/** What had the focus before. */
let back: Element | null = null

interface Use {
  /** Runs once the sheet was closed in any way. */
  closed?(): void
  /** Before a tap beside the sheet, Escape or a step back closes it: true when that would lose something, and has been taken over. */
  holds?(): boolean
}
let use: Use = {}

/** Shows the sheet, whose pane holds its content by now. */
export function openSheet(settings: boolean, now: Use): void {
  const sheet = byId('qn-sheet')
  if (!sheet) return
  if (!sheet.classList.contains('show')) back = document.activeElement
  use = now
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
  const { closed } = use
  use = {}
  closed?.()
}

function leaveSheet(): void {
  if (!use.holds?.()) qwNoteSheetClose()
}

export const isOpen = (settings: boolean) =>
  document.querySelector(`#qn-sheet.show${settings ? '.qn-cfg' : ':not(.qn-cfg)'}`) !== null

/** Where the last press began: text that is marked beyond the pane's edge does not close it. */
let pressed: EventTarget | null = null

actions('tap', {
  qnVeil: (el, event) => {
    if (event.target === el && (pressed ?? el) === el) leaveSheet()
  },
  qwNoteSheetClose,
})
overlay({ id: 'qn-sheet', close: leaveSheet })
