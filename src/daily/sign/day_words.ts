import { lunarOf } from '../../calendar/lunar.ts'
import { inScript, qnEn } from '../../i18n/lang.ts'
import type { DailyContext } from './day.ts'

/** The date with its lunar one, in the page's language. */
export function dayWords({ date, dateLine }: DailyContext): string {
  if (!qnEn()) return inScript(dateLine)
  const [y, m, d] = date.split('-').map(Number) as [number, number, number]
  const { month, day, leap } = lunarOf(y, m, d)
  const words = new Date(`${date}T12:00`).toLocaleDateString('en-GB', {
    weekday: 'short',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
  })
  return `${words}\u3000${leap ? 'Leap lunar' : 'Lunar'} month ${month}, day ${day}`
}
