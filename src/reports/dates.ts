/** Times of the service as people read them. */
import { hm, ymd } from '../calendar/date_text.ts'
import { localDay } from '../calendar/dates.ts'

/** 2025-03-01 09:15 by this device's clock; '' for what is no time. */
export function qwRqTime(text: string): string {
  // a blank stands between date and time, which old engines do not read
  const date = new Date(text.replace(' ', 'T'))
  if (Number.isNaN(date.getTime())) return ''
  return `${ymd(localDay(date))} ${hm({ h: date.getHours(), mi: date.getMinutes() })}`
}
