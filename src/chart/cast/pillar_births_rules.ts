/** The births found for pillars: how they are written, and which one is chosen before anybody chooses. */
import { hm, ymd } from '../../calendar/date_text.ts'
import { type Day, localDay } from '../../calendar/dates.ts'
import { dayName, lunarOf, monthName, yearInChinese } from '../../calendar/lunar.ts'
import { type GZCandidate, ppGZCandKey } from '../../engine/reverse.ts'
import { lunarEn, timeEn } from '../../i18n/en_dates.ts'
import { qnT } from '../../i18n/lang.ts'

/** The date, with the time when the hour is known. */
export function solarText(birth: GZCandidate): string {
  return ymd(birth) + (birth.hu ? qnT(' 时辰未知', ', hour unknown') : ` ${hm(birth)}`)
}

export function lunarText(birth: GZCandidate): string {
  const { year, month, leap, day } = lunarOf(birth.y, birth.m, birth.d)
  const date = qnT(
    `${yearInChinese(year)}年${monthName(month, leap)}月${dayName(day)}`,
    `${year}, ${lunarEn({ month, day, leap })}`,
  )
  return birth.hu ? date : qnT(`${date} ${hm(birth)}`, `${date}, ${timeEn(birth)}`)
}

/**
 * The birth to begin with: the one of this key, else the one of the year asked for, else the latest until today, else
 * the earliest; -1 for none.
 */
export function ppGZDefIdx(births: readonly GZCandidate[], key: string, today = new Date()): number {
  const kept = births.findIndex(birth => ppGZCandKey(birth) === key)
  if (kept >= 0) return kept
  const asked = births.findIndex(({ sel }) => sel)
  if (asked >= 0) return asked
  const dateNumber = ({ y, m, d }: Day) => y * 10_000 + m * 100 + d
  const dates = births.map(dateNumber)
  const now = dateNumber(localDay(today))
  const past = dates.filter(date => date <= now)
  return dates.indexOf(past.length ? Math.max(...past) : Math.min(...dates))
}
