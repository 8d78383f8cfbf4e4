/** Whose birthday is today or tomorrow, by the saved charts. */
import { ppIsInstantName, ppNoName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { recRels } from '../../archive/rel_tags.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { guard } from '../../base/guard.ts'
import { ymd } from '../../calendar/date_text.ts'
import { addDays, type Day, localDay } from '../../calendar/dates.ts'
import { lunarOf } from '../../calendar/lunar.ts'

export interface BirthdayEntry {
  name: string
  when: '今天' | '明天'
  rec: Readonly<ChartRecord>
  /** It is the user's own. */
  isSelf: boolean
}

/** The last answer: among thousands of records it is asked for again and again. */
let last: { records: unknown; day: string; found: BirthdayEntry[] } | undefined

/** Those of today, then those of tomorrow, each in the order of the store. */
export function bdayList(): BirthdayEntry[] {
  const [records, today] = [ppSeeRecords(), localDay()]
  const day = ymd(today)
  if (last?.records !== records || last.day !== day)
    last = { records, day, found: guard('birthdays', () => birthdaysIn(records, today), []) }
  return last.found
}

export function birthdaysIn(records: readonly Readonly<ChartRecord>[], today: Day): BirthdayEntry[] {
  const days = [
    ['今天', today],
    ['明天', addDays(today, 1)],
  ] as const
  return days.flatMap(([when, day]) => {
    const isOn = birthdayOn(day)
    return records.filter(isOn).map(rec => ({
      name: rec.name || ppNoName(),
      when,
      rec,
      isSelf: recRels(rec).includes('本人'),
    }))
  })
}

/**
 * Whether a record has its birthday on a date: by the calendar in which it was entered. A leap month counts as the month
 * of its number, and a day that a month lacks this year has no birthday.
 */
function birthdayOn({ y, m, d }: Day): (record: Readonly<ChartRecord>) => boolean {
  const lunar = lunarOf(y, m, d)
  return record => {
    if (!record || record._famous || (record.src === 'now' && ppIsInstantName(record.name))) return false
    const [month, day] = [Number(record.m), Number(record.d)]
    if (record.cal === 'lunar') return Math.abs(month) === lunar.month && day === lunar.day
    return (record.cal ?? 'solar') === 'solar' && month === m && day === d
  }
}
