/**
 * What birthday cards say, in Chinese only.
 *
 * `birthdays.txt`: kind | element | text.
 *
 * - self: a greeting to somebody whose day master is of the element; four for each, 57 to 76 characters, a birthday wish
 *   at the end.
 * - year: on the virtue of the element that rules the year, with a wish; four for each, 43 to 59 characters.
 * - strong, weak: one for each, 12 to 20 characters, without a mark at the end. They are put into a sentence:
 *   "你的八字里木气最足——{strong}；水稍弱，{weak}。" or, where an element is missing, "五行里少了水，{weak}。"
 * - wish: for a chart that cannot be read; no element.
 */
import { QN_WX, type Wx } from '../../engine/elements.ts'
import birthdays from './birthdays.txt?raw'
import { rows } from './rows.ts'

type OfElements<T> = Readonly<Record<Wx, T>>

const ROWS = rows(birthdays)

function of(kind: string, wx: string): string[] {
  return ROWS.filter(row => row[0] === kind && row[1] === wx).map(row => row[2]!)
}

const each = <T>(read: (wx: Wx) => T) => Object.fromEntries(QN_WX.map(wx => [wx, read(wx)])) as OfElements<T>

export const CELEB = {
  self: each(wx => of('self', wx)),
  liunian: each(wx => of('year', wx)),
}
export const BDAY_STRONG = each(wx => of('strong', wx)[0]!)
export const BDAY_WEAK = each(wx => of('weak', wx)[0]!)
/** For a chart that cannot be read. */
export const BDAY_WISH = of('wish', '')[0]!
