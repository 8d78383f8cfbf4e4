/**
 * The holidays of mainland China in a year whose plan is not announced yet: the days off that its law itself names. Which
 * days are joined to them, and which are worked instead, only the plan says.
 */
import { two } from '../../base/text.ts'
import { addDays, beijingDay, type Day, dateOfDay } from '../../calendar/dates.ts'
import { solarOf } from '../../calendar/lunar.ts'
import { jqYearTerms } from '../../calendar/terms.ts'
import type { HolidaySpan, HolidayYear } from '../../cloud/site_config.ts'

/** Of earlier years the plan is known, or nothing is said. */
export const LAW_SINCE = 2027

export function daysOffByLaw(year: number): HolidayYear {
  const lunar = (month: number, day: number) => solarOf({ year, month, leap: false, day })!
  const qingming = jqYearTerms(year).find(({ name }) => name === '清明')!
  const off = [
    span({ y: year, m: 1, d: 1 }, 1, '元旦', "New Year's Day"),
    span(addDays(lunar(1, 1), -1), 4, '春节', 'Spring Festival (Chinese New Year)'),
    span(dateOfDay(beijingDay(qingming.ms)), 1, '清明节', 'Qingming Festival (Tomb-Sweeping Day)'),
    span({ y: year, m: 5, d: 1 }, 2, '劳动节', 'Labour Day'),
    span(lunar(5, 5), 1, '端午节', 'Dragon Boat Festival'),
    span(lunar(8, 15), 1, '中秋节', 'Mid-Autumn Festival'),
    span({ y: year, m: 10, d: 1 }, 3, '国庆节', 'National Day'),
  ]
  return { off, work: [] }
}

function span(first: Day, days: number, zh: string, en: string): HolidaySpan {
  const day = ({ m, d }: Day) => `${two(m)}-${two(d)}`
  return [day(first), day(addDays(first, days - 1)), zh, en]
}
