/** Leaving the app by the phone's back button, and what is asked before. */
import { guard } from '../base/guard.ts'
import { loadOnce } from '../base/load_once.ts'
import { capPlugin, isNativeApp, qwNativeHas } from './bridge.ts'
import { withPart } from './part.ts'
import { unsaved } from './ports.ts'

const loadQuestions = loadOnce(() => import('./leave_questions.ts'))

/** Whether the app can be sent to the background from here. */
function qwExitCan(protocol: unknown): boolean {
  const able = () =>
    protocol === 'v2' && isNativeApp() && !!capPlugin('QwWidget') && qwNativeHas('QwWidget', 'moveToBack') !== false
  return guard('exit', able, false)
}

/** Asks whether to leave: "1"; "0" when the native shell should answer the back button itself. */
export function qwExitAsk(protocol: unknown): '0' | '1' {
  if (!qwExitCan(protocol)) return '0'
  void withPart(loadQuestions, ({ qwExitDlg }) => qwExitDlg())
  return '1'
}

/** Lets the browser ask before the page is closed with something unsaved on it. */
export function onUnload(event: BeforeUnloadEvent): void {
  const notesLost = guard('save notes', () => unsaved.qwNoteDirty() && !unsaved.qwNoteFlush())
  if (notesLost) guard('keep draft', unsaved.qnDraftSave)
  if (!notesLost && guard('unsaved chart', unsaved.changedChart, null) === null) return
  event.preventDefault()
  event.returnValue = ''
}
