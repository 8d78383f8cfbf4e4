/** What consent asks of parts of the app that come and go. Unplugged, nothing of it is there. */
import { port } from '../../base/port.ts'

/** What may begin once the privacy notice is accepted. */
export const afterConsent = port({
  /** Syncs comparisons and matches. */
  qwCmbAckKick: (): unknown => undefined,
  /** Looks in the clipboard of a fresh install for a share link, once. */
  qwDeferredRef: (): unknown => undefined,
})

/** The sign-in splash, which is offered after the first consent. */
export const splash = port({
  /** Whether it was shown since the page was loaded; true also while there is none. */
  qwSplashSeen: (): boolean => true,
  qwSplashShow: (): unknown => undefined,
  /** Settles once it has closed. */
  qwSplashIdle: (): Promise<unknown> => Promise.resolve(),
})
