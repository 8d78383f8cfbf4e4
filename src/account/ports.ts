/** What the account asks of other parts of the app, and lower files of it of higher ones. */
import { port } from '../base/port.ts'

/** What other parts bring up to date when somebody else is signed in, or nobody any more. */
export const userChanged = port({
  /** The settings of the note fields. */
  qnPrefsSync: (): unknown => undefined,
  /** True solar time or clock time. */
  qwTstSync: (): unknown => undefined,
  /** Tabs, buttons and screens of modules that are taken down. */
  qwModApplyOff: (): unknown => undefined,
  qwFabSync: (): unknown => undefined,
})

export const accountScreen = port({
  /** Draws the account screen anew, if it is the one that is shown. */
  renderAccount: (): unknown => undefined,
})

/** Signing in by SMS, which the splash does. */
export const smsSignIn = port({
  on: (): boolean => false,
  /** Goes on there with a number that was typed elsewhere. */
  begin: (_phone: string): unknown => undefined,
})
