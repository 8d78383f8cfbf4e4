/** Starts the shell's listeners. Called once, when the page's markup is there. */
import { late } from '../base/actions.ts'
import { guard } from '../base/guard.ts'
import { startWalks } from '../base/walk.ts'
import { noteHere, qwHistSync } from './back_stack.ts'
import { onFormTouch } from './form_baseline.ts'
import { onUnload } from './leave_app.ts'
import './links.ts'
import { qwNativeBack } from './native_back.ts'
import { listenForKeys } from './overlays.ts'
import { activeScreen, qwOnShowAdd } from './screens.ts'
import { qwTabSync } from './tabs.ts'
import { onBarTap, qwTopA11y } from './to_top.ts'
import { onHistoryStep, watchFirstEntry } from './travel.ts'

export function startShell(): void {
  // there from the first paint, but the keyboard meets what is on the page first
  const tabs = document.querySelector('.tabbar')
  if (tabs) document.body.append(tabs)
  Object.assign(window, { qwNativeBack })
  // screens find their own place (`backToPlace`); the browser would scroll one to where another was left
  history.scrollRestoration = 'manual'
  qwHistSync(activeScreen(), true)
  let told = false
  window.addEventListener('popstate', event => {
    // nearly all screens come with the second part of the app; who was told that it cannot be had may leave
    void late.loaded().then(loaded => {
      if (loaded || told) guard('history step', () => onHistoryStep(event))
      told = !loaded
    })
  })
  watchFirstEntry()
  window.addEventListener('beforeunload', onUnload)
  for (const kind of ['pointerdown', 'click', 'keydown']) {
    window.addEventListener(kind, () => noteHere(activeScreen()), true)
  }
  listenForKeys()
  startWalks()
  document.addEventListener('click', onBarTap)
  // iOS 12 has no pointer events
  for (const touch of ['pointerdown', 'touchstart', 'keydown']) document.addEventListener(touch, onFormTouch, true)
  qwOnShowAdd(qwTopA11y)
  qwTabSync(activeScreen())
  qwTopA11y()
}
