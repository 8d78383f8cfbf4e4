/** Times of the service as people read them. */
import { two } from '../base/text.ts'

/** 2025-03-01 09:15 by this device's clock; '' for what is no time. */
export function qwRqTime(text: string): string {
  // a blank stands between date and time, which old engines do not read
  const date = new Date(text.replace(' ', 'T'))
  if (Number.isNaN(date.getTime())) return ''
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
  return `${day} ${two(date.getHours())}:${two(date.getMinutes())}`
}
