import { inScript, qnEn } from '../../i18n/lang.ts'
import type { DailyContext } from './day.ts'

/** The date in the page's language; the lunar date stays Chinese. */
export function dayWords({ date, dateLine }: DailyContext): string {
  if (!qnEn()) return inScript(dateLine)
  const words = new Date(`${date}T12:00`).toLocaleDateString('en-GB', {
    weekday: 'short',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
  })
  return `${words}\u3000${dateLine.split('\u3000')[1]}`
}
