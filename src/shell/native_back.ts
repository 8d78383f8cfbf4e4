/** The phone's back button, which the native shell hands to the page. */
import { guard } from '../base/guard.ts'
import { screenBefore } from './back_stack.ts'
import { qwFormDirty } from './form_baseline.ts'
import { qwExitAsk } from './leave_app.ts'
import { QW_APP } from './mode.ts'
import { qwEscClose } from './overlays.ts'
import { phoneBack, redraw } from './ports.ts'
import { activeScreen, goBack } from './screens.ts'
import { qwTabCur, qwTabRoot } from './tabs.ts'
import { qwTab } from './travel.ts'

/**
 * Answers "1" when the page has dealt with the back button, "0" when the shell should act itself.
 * A shell that can send the app to the background calls with "v2".
 */
export function qwNativeBack(protocol?: unknown): '0' | '1' {
  return guard('phone back', () => answer(protocol), '0')
}

function answer(protocol: unknown): '0' | '1' {
  if (phoneBack.brandEnd()) return '1'
  if (qwEscClose()) return '1'
  const signIn = phoneBack.signInBack(protocol, qwExitAsk)
  if (signIn) return signIn

  const screen = activeScreen()
  if (screen === 'screen-records' && phoneBack.recSelecting()) redraw.recExitSel()
  else if (screen !== (QW_APP ? qwTabRoot(qwTabCur) : 'screen-cover')) goBack()
  else if (screen === 'screen-cover') return qwExitAsk(protocol)
  // somebody was looked up while a chart is being entered
  else if (screenBefore() === 'screen-paipan' && qwFormDirty()) goBack()
  else qwTab('home')
  return '1'
}
