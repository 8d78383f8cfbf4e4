/** Dates and times as English pages write them: nobody takes them for the other order, or for the other half of the day. */
import { two } from '../base/text.ts'
import type { Day } from '../calendar/dates.ts'
import type { LunarDate } from '../calendar/lunar.ts'
import { EN_MONTHS } from './en_names.ts'

/** Jul 14 */
export const dayEn = ({ m, d }: Pick<Day, 'm' | 'd'>) => `${EN_MONTHS[m - 1]} ${d}`

/** Jul 14, 1992 */
export const dateEn = (day: Day) => `${dayEn(day)}, ${day.y}`

/** 7 pm */
export const hourEn = (h: number) => `${h % 12 || 12} ${h < 12 ? 'am' : 'pm'}`

/** 7:20 pm, and 7:20:05 pm with seconds. */
export function timeEn({ h, mi, s }: { h: number; mi: number; s?: number }): string {
  return hourEn(h).replace(' ', `:${two(mi)}${s === undefined ? '' : `:${two(s)}`} `)
}

/** month 6, day 15: figures alone would be read as a date of the common calendar. */
export function lunarEn({ month, day, leap }: Omit<LunarDate, 'year'>): string {
  return `${leap ? 'leap ' : ''}month ${month}, day ${day}`
}

const FIGURES = /(^|[^\w-])(\d{4})-(\d\d)-(\d\d)(?: (\d\d):(\d\d)(?::(\d\d))?)?(?![\w-])/g

/** A text with its dates in words; a time that follows one goes with it. */
export function withDatesEn(text: string): string {
  return text.replace(FIGURES, (all, before: string, ...parts: (string | undefined)[]) => {
    const [y, m, d, h, mi, s] = parts.map(part => (part === undefined ? undefined : Number(part)))
    if (!EN_MONTHS[m! - 1]) return all
    const date = before + dateEn({ y: y!, m: m!, d: d! })
    return h === undefined ? date : `${date}, ${timeEn({ h, mi: mi!, s })}`
  })
}
