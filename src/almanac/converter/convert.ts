/** From the solar to the lunar calendar and back. */
import { type Day, lastOfMonth } from '../../calendar/dates.ts'
import { type LunarDate, lunarOf, monthDays, solarOf } from '../../calendar/lunar.ts'
import { qnT } from '../../i18n/lang.ts'

export type Direction = 's2l' | 'l2s'

export interface Converted {
  solar: Day
  lunar: LunarDate
}

/** The date in both calendars, or why there is no such date. A leap month has a negative number. */
export function convert(direction: Direction, y: number, m: number, d: number): Converted | string {
  if (direction === 's2l') {
    const days = lastOfMonth(y, m)
    if (d > days) return onlyDays(days)
    return { solar: { y, m, d }, lunar: lunarOf(y, m, d) }
  }
  const lunar = { year: y, month: Math.abs(m), leap: m < 0, day: d }
  const solar = solarOf(lunar)
  return solar ? { solar, lunar } : onlyDays(monthDays(y, lunar.month, lunar.leap))
}

const onlyDays = (days: number) => qnT(`该月只有 ${days} 天`, `that month has only ${days} days`)
