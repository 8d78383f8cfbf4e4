/** What the almanac asks of others. Until it is plugged in, nothing happens. */
import { port } from '../base/port.ts'

export const termPictures = port({
  /** Makes the picture to share of a term (0 to 23) of a year and shows it. */
  jqShare: (_term: number, _year: number): unknown => undefined,
  /** A term is being looked at: whoever will want a link to it can ask for one now. */
  jqLinkSoon: (_term: number, _year: number): unknown => undefined,
})
