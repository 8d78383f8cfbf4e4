/** Parts of the app that are loaded when somebody opens them. */
import { NotCome } from '../base/bring.ts'
import { faults } from '../base/guard.ts'
import { pauseOrOnline } from '../base/pause.ts'
import { qnT } from '../i18n/lang.ts'
import { type Step, sameStep, showingOf } from './back_stack.ts'
import { activeScreen, qwOnShowAdd } from './screens.ts'
import { appToast } from './toast.ts'

/** The part is there, but cannot run here: no network and no second try helps. */
const cannotRun = (error: unknown) => error instanceof Error && !(error instanceof NotCome)

/** Tells the user that something could not be loaded, or cannot run here. */
export function notLoaded(error?: unknown): void {
  if (cannotRun(error)) {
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

/**
 * Remembers what a tap was meant for: the screen, and the chart, match or text that it shows. To be called at the tap; the
 * answer tells later whether that is still there. Who has moved on gets nothing of what they began.
 */
export function asMeant(): () => boolean {
  const seen = (): Step => ({ id: activeScreen(), of: showingOf(activeScreen())?.now() })
  const then = seen()
  const mark = showingOf(then.id)?.mark
  const marked = mark?.()
  return () => sameStep(seen(), then) || (!!mark && activeScreen() === then.id && mark() === marked)
}

/**
 * Loads a part and does with it what somebody has tapped, unless they have moved on meanwhile. They are told when it cannot
 * be had. What has to come wherever they are goes on from the part itself (`partOf`).
 */
export async function withPart<T>(load: () => Promise<T>, run: (part: T) => unknown): Promise<void> {
  const isMeant = asMeant()
  const part = await partOf(load)
  if (part && isMeant()) await run(part)
}

/** The part, or nothing when it cannot be had: then the user has been told. */
export async function partOf<T>(load: () => Promise<T>): Promise<T | undefined> {
  return (await load().catch(notLoaded)) ?? undefined
}

/** How often a screen was to be filled: what is asked for last is what belongs there. */
let fills = 0

/**
 * Loads what stands on the shown screen, and fills it if it is still shown: whoever comes back asks again. Where it cannot be
 * had now it comes by itself later: the service may be away though the network is not.
 */
export async function fillScreen<T>(load: () => Promise<T>, run: (part: T) => unknown, tries = 1): Promise<void> {
  const screen = activeScreen()
  const isShown = () => activeScreen() === screen
  const fill = ++fills
  const part = await load().catch(error => {
    if (tries === 1 || cannotRun(error)) notLoaded(error)
    if (cannotRun(error)) return
    // soon at first, and less and less often
    void pauseOrOnline(Math.min(2000 + 1000 * tries, 30_000)).then(() => {
      if (isShown() && fill === fills) void fillScreen(load, run, tries + 1)
    })
  })
  if (part && isShown()) await run(part)
}

/** Brings a part to whoever stays on a screen: it leads there in a moment, perhaps where there is no network any more. */
export function bringOn(screen: string, load: () => Promise<unknown>): void {
  qwOnShowAdd(id => {
    const bring = () => activeScreen() === screen && load().catch(() => {})
    if (id === screen) setTimeout(bring, 1500)
  })
}

/**
 * Brings what is likely to be wanted next, once the screen has settled, so that it is there at once, also without a network;
 * a part that exports `ready` gets that done, too.
 */
export function partSoon(load: () => Promise<unknown>): void {
  const bring = () =>
    load().then(
      part => (part as { ready?(): unknown } | undefined)?.ready?.(),
      () => {},
    )
  setTimeout(() => void bring(), 700)
}
