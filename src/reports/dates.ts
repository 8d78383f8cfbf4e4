/** Times of the service as people read them. */
import { hm, ymd } from '../calendar/date_text.ts'
import { localDay } from '../calendar/dates.ts'
import { serviceTime } from '../cloud/service_time.ts'

/** 2025-03-01 09:15 by this device's clock; '' for what is no time. */
export function qwRqTime(text: string): string {
  const date = new Date(serviceTime(text))
  if (Number.isNaN(date.getTime())) return ''
  return `${ymd(localDay(date))} ${hm({ h: date.getHours(), mi: date.getMinutes() })}`
}
