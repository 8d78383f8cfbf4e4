/** Times of the service as people read them. */
import { two } from '../base/text.ts'
import { qnT } from '../i18n/lang.ts'

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

/** A blank stands between date and time, which old engines do not read. */
function dateOf(text: string): Date | null {
  const date = new Date(text.replace(' ', 'T'))
  return Number.isNaN(date.getTime()) ? null : date
}

const dayOf = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** 2025-03-01 09:15 by this device's clock; '' for what is no time. */
export function qwRqTime(text: string): string {
  const date = dateOf(text)
  return date ? `${dayOf(date)} ${two(date.getHours())}:${two(date.getMinutes())}` : ''
}

/** 2025-03-01, or 3 月 1 日 where it is short. */
export function qwRqDate(text: string, short = false): string {
  const date = dateOf(text)
  if (!date) return ''
  const [month, day] = [date.getMonth(), date.getDate()]
  return short ? qnT(`${month + 1} 月 ${day} 日`, `${MONTHS[month]} ${day}`) : dayOf(date)
}
