/** The almanac's table by solar month and day pillar, as the Qing court's book of 1741 has it. */
import { ACTIVITY_NAMES, AVOID, BAD, BAD_GODS, DO, GOOD, GOOD_GODS } from './rows.data.ts'

/** What the table writes for a name, in the order of the names. No backslash and no quotation marks. */
export const LETTERS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz!#$%&()*+,-./:;<=>?@[]^_{|}~'

/** Everything that a day can be good for; the last one stands for all of them. */
export const ACTIVITIES: readonly string[] = ACTIVITY_NAMES.split(' ')
/** A day that forbids everything has this alone. */
export const NOTHING = '诸事不宜'

export interface AlmanacRow {
  /** The good and the bad gods of the day. */
  good: string[]
  bad: string[]
  /** What the day is good for, and what it forbids. */
  yi: string[]
  ji: string[]
}

const COLUMNS = {
  good: [GOOD_GODS.split(' '), GOOD.split(' ')],
  bad: [BAD_GODS.split(' '), BAD.split(' ')],
  yi: [ACTIVITIES, DO.split(' ')],
  ji: [ACTIVITIES, AVOID.split(' ')],
} as const

/** The row of a solar month (0 for 寅) and a day pillar (0 for 甲子). */
export function almanacRow(month: number, pillar: number): AlmanacRow {
  const cell = ([names, cells]: (typeof COLUMNS)[keyof AlmanacRow]) =>
    Array.from(cells[month * 60 + pillar]!, letter => names[LETTERS.indexOf(letter)]!)
  return { good: cell(COLUMNS.good), bad: cell(COLUMNS.bad), yi: cell(COLUMNS.yi), ji: cell(COLUMNS.ji) }
}
