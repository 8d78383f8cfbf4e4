/** Calls that run upward inside the records floor. `records.ts` plugs them in. */
import { port } from '../base/port.ts'

export const recCalls = port({
  /**
   * Draws the list anew from its first row: another search, filter or order holds. The records are the same. `narrower`: all
   * that is wanted now is in the present list.
   */
  listAnew: (_narrower?: boolean): void => {},
  /** Draws the whole screen anew, from the first row of its list. */
  renderAnew: (): void => {},
})

/** What other houses know of saved charts. */
export const recViews = port({
  /** How many charts have their birthday today. Their button taps `bdayOpen`. */
  birthdaysToday: (): number => 0,
  /** The screen is being drawn: the marks of exported reports may be asked for again. */
  qwRqMarksPull: (): unknown => undefined,
})
