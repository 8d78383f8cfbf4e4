/** Dates and times in figures. */
import { two } from '../base/text.ts'
import { type DateFace, type Day, localDay } from '../calendar/dates.ts'

/** YYYY-MM-DD. */
export function ymd({ y, m, d }: Day): string {
  return `${String(y).padStart(4, '0')}-${two(m)}-${two(d)}`
}

/** HH:MM:SS. */
export function hms({ h, mi, s }: Pick<DateFace, 'h' | 'mi' | 's'>): string {
  return `${two(h)}:${two(mi)}:${two(s)}`
}

/** Today as 20260307, for the names of files. */
export function ppDateStamp(): string {
  return ymd(localDay()).replace(/-/g, '')
}
