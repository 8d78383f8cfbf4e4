/** What the almanac asks of others. Until it is plugged in, nothing happens. */
import type { Markup } from '../base/html.ts'
import { port } from '../base/port.ts'

export const termPictures = port({
  /** Makes the picture to share of a term (0 to 23) of a year and shows it. */
  jqShare: (_term: number, _year: number): unknown => undefined,
  /** A term is being looked at: whoever will want a link to it can ask for one now. */
  jqLinkSoon: (_term: number, _year: number): unknown => undefined,
  /** The drawing that belongs to a term as it is read, for behind its name (class `jq-art`). */
  drawing: (_shown: number): Markup | null => null,
})

/** The notices of a signed-in user. */
export const notices = port({
  /** Whether they are on: they tell of solar terms too. */
  on: (): boolean => false,
})
