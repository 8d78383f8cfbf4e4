/** What the account asks of other parts of the app, and lower files of it of higher ones. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'
import type { Provider } from '../cloud/wire.ts'

/** What other parts bring up to date when somebody else is signed in, or nobody any more. */
export const userChanged = port({
  /** The chart on the result and the one on the form are those of a user who has left. */
  forgetCharts: (_former: string): unknown => undefined,
  /** So are the people of the open match. */
  forgetMatch: (): unknown => undefined,
  forgetBoard: (): unknown => undefined,
  /** Tabs, buttons and screens of modules that are taken down. */
  qwModApplyOff: (): unknown => undefined,
  qwFabSync: (): unknown => undefined,
  /** What was said to the assistant. */
  qwAiWipe: (): unknown => undefined,
})

export const accountScreen = port({
  /** Draws the account screen anew, if it is the one that is shown. */
  renderAccount: (): unknown => undefined,
  /** The same when something else than its user has changed: who is filling in the form keeps what they have typed. */
  changed: (): unknown => undefined,
  openAccount: (): unknown => undefined,
})

/** What is on the splash, which is loaded when that is shown. */
export const splashView = port({
  paint: (): unknown => undefined,
  /** Shows the ways of signing in, or the form for a code by SMS. */
  sub: (_view: 'main' | 'sms'): unknown => undefined,
  /** Goes back from that form to the ways; false when it is not open. */
  leaveSms: (): boolean => false,
})

/** The page behind an e-mailed link. */
export const linkPage = port({
  isOpen: (): boolean => false,
  /** Opens it for a new password, with the ticket that the phone's own number has brought. */
  newPassword: (_ticket: string): unknown => undefined,
})

/**
 * How the sheet in which a phone number is bound came about: to end a first sign-in elsewhere, because there must be a
 * number, because one was recommended, or by the user's own wish.
 */
export type BindMode = 'ticket' | 'force' | 'soft' | 'self'

export interface BindTicket {
  ticket: string
  provider: Provider
}

export const bindSheet = port({
  open: (_mode: BindMode, _pending?: BindTicket): unknown => undefined,
  isOpen: (): boolean => false,
  /** The user may not leave it but by binding a number or signing out. */
  holds: (): boolean => false,
})

/** The phone's own number, verified by its carrier. Unplugged, there is none. */
export const oneTap = port({
  /** It can be used. */
  on: (): boolean => false,
  /** It may be offered before that is certain. */
  shown: (): boolean => false,
  /** Finds out anew whether it can. */
  probe: (): unknown => undefined,
  /** Gets ready: somebody may use it soon. */
  warm: (): unknown => undefined,
  /** Lets go of that: the user has taken back that they agree. */
  unwarm: (): unknown => undefined,
})

/** What other houses show on the account screen. */
export const accountParts = port({
  /** Messages, and which of them the user wants. */
  notices: (): Markup | null => null,
  /** Where conversations with the assistant are kept. */
  assistant: (): Markup | null => null,
  /** An e-mail address for questions; empty while there is none. */
  contact: (): string => '',
  /** Somebody has just signed in. */
  signedIn: (): unknown => undefined,
  /** Offers notes that could not be saved when a session ended. */
  notesLeft: (): unknown => undefined,
  /** What exists on this device alone and goes when its user signs out, in a sentence; empty for nothing. */
  lostWithUser: (): string => '',
})

/** The consent to terms and privacy policy that the app keeps. */
export const consent = port({
  /** Somebody has agreed to the present version while signing in. */
  accept: (): unknown => undefined,
  /** Whether that has been accepted, here or at the first start. */
  accepted: (): boolean => false,
})

/** Writes which time charts are cast by, wherever the page says so. */
export const timeBasis = port({ paint: (): unknown => undefined })
