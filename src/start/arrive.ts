/** Somebody has come to see one thing: by a shared link, a widget, a shortcut. */
import { holdGreetings } from '../daily/greeting.ts'
import { appDialogIdle } from '../shell/dialog.ts'
import { afterSplash } from './after_splash.ts'

/**
 * Opens it before anything greets them, but not over a sign-in or a dialog: the first start asks for consent, and after
 * that offers the sign-in. `delay` is counted from the end of the splash.
 */
export function arrive(open: () => unknown, delay = 0): void {
  holdGreetings(Number.POSITIVE_INFINITY)
  afterSplash(delay, async () => {
    await appDialogIdle()
    afterSplash(0, () => {
      holdGreetings(3000)
      return open()
    })
  })
}
