/*
 * Words the date for the reader: Chinese takes the ready dateLine through inScript, while English
 * is built anew from the ISO date, because dateLine holds Chinese text.
 */
import { weekdayName } from '../../calendar/dates.ts'
import { lunarOf } from '../../calendar/lunar.ts'
import { dateEn, lunarEn } from '../../i18n/en_dates.ts'
import { EN_WD } from '../../i18n/en_names.ts'
import { inScript, qnEn } from '../../i18n/lang.ts'
import type { DailyContext } from './day.ts'

/** The date with its lunar one, in the page's language. */
export function dayWords({ date, dateLine }: DailyContext): string {
  if (!qnEn()) return inScript(dateLine)
  const [y, m, d] = date.split('-').map(Number) as [number, number, number]
  const day = { y, m, d }
  return `${EN_WD[weekdayName(day)]}, ${dateEn(day)}\u3000Lunar ${lunarEn(lunarOf(y, m, d))}`
}
