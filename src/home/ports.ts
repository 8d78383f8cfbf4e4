/** What home shows of parts of the app that are loaded later or may not be there. Unplugged, nothing of it is shown. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'

export const parts = port({
  /** Home is being drawn: the seasonal look has no redraw to ask for any more. */
  qwJqHomeDrawn: (): unknown => undefined,
  /** The seal of the solar term, for the head of the daily sign while the page wears the term's colours. */
  qwJqSealHtml: (): Markup | null => null,
  /** Fills the live chart and the line of the solar term, and starts their clock. */
  renderHomeLive: (): unknown => undefined,
  /** Draws the account's place in home's top bar (`home-acct`). */
  renderHomeAcct: (): unknown => undefined,
  /** The day's blessing, with the user's name in it. */
  qwTodayBless: (): string => '',
  /** The reading stream for these card modules. */
  stream: (_cards: readonly string[]): Markup | null => null,
})

/** What decides whether a module may be seen and opened. */
export const access = port({
  /** Opens the account form to register; after that the user comes to this tab. */
  openAccount: (_tab: string): unknown => undefined,
  /** Whether the assistant is offered to this user. */
  qwAiEntryOn: (): boolean => false,
  /** Whether its chat is open to everybody. */
  qwAiPublic: (): boolean => false,
})
