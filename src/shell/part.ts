/** Parts of the app that are loaded when somebody opens them. */
import { NotCome } from '../base/bring.ts'
import { faults } from '../base/guard.ts'
import { qnT } from '../i18n/lang.ts'
import { activeScreen, qwOnShowAdd } from './screens.ts'
import { appToast } from './toast.ts'

/** Tells the user that something could not be loaded, or cannot run here: then no network and no second try helps. */
export function notLoaded(error?: unknown): void {
  if (error instanceof Error && !(error instanceof NotCome)) {
    faults.note('part', error)
    appToast(
      qnT(
        '这部分在这台设备上打不开，更新系统或浏览器后再试',
        "This part can't run here. Try again after a system or browser update.",
      ),
    )
    return
  }
  appToast(qnT('还没有加载完，请检查网络后再试一次', 'Not fully loaded yet. Check your connection and try again.'))
}

/** Loads a part and does something with it; the user is told when it cannot be had. */
export async function withPart<T>(load: () => Promise<T>, run: (part: T) => unknown): Promise<void> {
  const part = await load().catch(notLoaded)
  if (part) await run(part)
}

/** For a dialog or a card of the shown screen: who has left that while it was loaded is left in peace. */
export function onThisScreen<T>(run: (part: T) => unknown): (part: T) => unknown {
  const screen = activeScreen()
  return part => activeScreen() === screen && run(part)
}

/** Loads what stands on the shown screen. Without a network it is drawn as soon as there is one again. */
export async function fillScreen<T>(load: () => Promise<T>, run: (part: T) => unknown): Promise<void> {
  const screen = activeScreen()
  const later = () => void (activeScreen() === screen && fillScreen(load, run))
  const part = await load().catch(error => {
    notLoaded(error)
    window.addEventListener('online', later, { once: true })
  })
  if (part) await run(part)
}

/** Brings a part to whoever stays on a screen: it leads there in a moment, perhaps where there is no network any more. */
export function bringOn(screen: string, load: () => Promise<unknown>): void {
  qwOnShowAdd(id => {
    const bring = () => activeScreen() === screen && load().catch(() => {})
    if (id === screen) setTimeout(bring, 1500)
  })
}

/** Brings what is likely to be wanted next, once the screen has settled, so that it is there at once. */
export function partSoon(load: () => Promise<{ ready(): unknown }>): void {
  const bring = () =>
    load().then(
      ({ ready }) => ready(),
      () => {},
    )
  setTimeout(() => void bring(), 700)
}
